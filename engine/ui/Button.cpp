#include "engine/ui/Button.h"

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiEvents.h"

namespace engine {

void Button::Describe(ClassDescription<Button>& about) {
    about.Base<Control>();
    about.ForScripts();
    about.Field("onClick", &Button::onClick);
    about.Field("isWayBack", &Button::isWayBack);
}

bool Button::PressByKey() {
    Ref<Canvas> canvas = Owner().GetComponentInParents<Canvas>();
    if (!canvas) return false;
    Vector2 middle = Owner().Rect().LocalRect().Center();
    Vector2 onScreen = canvas->Root().ScreenPoint(Place().PointToWorld({middle.x, middle.y, 0}));
    if (UiEvents::ObjectAt(onScreen) != &Owner()) return false;
    UiEvents::Click(Owner());
    return true;
}

void Button::GoBack() {
    for (const Ref<Button>& button : SceneObject::FindAll<Button>())
        if (button->isWayBack && button->PressByKey()) return;
}

uint32_t Button::ReceivedEvents() const {
    return Control::ReceivedEvents() | EventBit(PointerEventKind::PointerClick) | EventBit(PointerEventKind::Submit);
}

void Button::OnPointerClick(PointerData&) {
    if (!IsUsable()) return;
    Pressed(Owner());
    onClick();
}
void Button::OnSubmit(PointerData& data) { OnPointerClick(data); }

}  // namespace engine
