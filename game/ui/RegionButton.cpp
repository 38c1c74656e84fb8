/*
 * Widens the click area of a control by laying an empty text over it that is larger than the
 * control. Expand can run again after a change, because it looks for the child by name before
 * making one.
 */
#include "game/ui/RegionButton.h"

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"
#include "game/core/GameConfig.h"

void RegionButton::Describe(ClassDescription<RegionButton>& about) {
    about.Field("extraPixels", &RegionButton::extraPixels);
    about.Field("pivot", &RegionButton::pivot);
    about.Field("expansion", &RegionButton::expansion);
    about.Operation("Expand", &RegionButton::Expand);
}

void RegionButton::Expand() {
    if (!expansion) {
        Ref<SceneObject> child = Place().Find("Expansion");
        if (!child) {
            child = SceneObject::CreateRect("Expansion", &Place());
            child->SetLayer(GameConfig::LayerUI);
        }
        expansion = &child->GetOrAddComponent<Text>();
    }
    expansion->SetText("");
    RectTransform& area = expansion->Rect();
    area.Stretch();
    area.SetPivot(pivot);
    area.SetAnchoredPosition({});
    // With the default pivot, extraPixels of 20 by 10 turn a control of 100 by 40 into an area of
    // 120 by 50, 10 more at left and right.
    area.SetSizeDelta(extraPixels);
}
