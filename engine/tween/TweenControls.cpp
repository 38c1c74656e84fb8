#include "engine/tween/PropertyTween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/ScrollView.h"

namespace engine {

Tween::Handle Tweens::Fade(Graphic& graphic, float toAlpha, float seconds) {
    return Make<float, Graphic>(
        graphic, [](Graphic& g) { return g.Alpha(); }, [](Graphic& g, float alpha) { g.SetAlpha(alpha); }, toAlpha,
        seconds);
}
Tween::Handle Tweens::Fade(CanvasGroup& group, float toAlpha, float seconds) {
    return Make<float, CanvasGroup>(
        group, [](CanvasGroup& g) { return g.Alpha(); }, [](CanvasGroup& g, float alpha) { g.SetAlpha(alpha); },
        toAlpha, seconds);
}
Tween::Handle Tweens::Tint(Graphic& graphic, Color to, float seconds) {
    return Make<Color, Graphic>(
        graphic, [](Graphic& g) { return g.Color(); }, [](Graphic& g, Color color) { g.SetColor(color); }, to, seconds);
}
Tween::Handle Tweens::Scroll(ScrollView& view, Vector2 toNormalizedPosition, float seconds) {
    return Make<Vector2, ScrollView>(
        view, [](ScrollView& v) { return v.NormalizedPosition(); },
        [](ScrollView& v, Vector2 position) { v.SetNormalizedPosition(position); }, toNormalizedPosition, seconds);
}

}  // namespace engine
