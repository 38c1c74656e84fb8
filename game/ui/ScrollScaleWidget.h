#pragma once

#include <vector>

#include "engine/ui/PointerData.h"
#include "game/core/Game.h"

namespace engine {
class HorizontalLayoutGroup;
class ScrollView;
class Toggle;
}  // namespace engine

/// A row of items that are larger the nearer they are to the middle; a drag ends at the nearest one.
class ScrollScaleWidget final : public Component {
public:
    static void Describe(ClassDescription<ScrollScaleWidget>& about);

    Ref<HorizontalLayoutGroup> horizentalGroup;  ///< holds the items
    float minScale = 0.75f;                      ///< one item away from the middle
    float maxScale = 1;

    void Init(bool needClearToggle);  ///< after items came or went; with true also drops the handlers of their toggles
    void ScrollToItem(int idx);

    void OnCreate() override;

private:
    static Ref<Toggle> ToggleOf(const Ref<SceneObject>& item);
    void OnScrollValueChanged(Vector2 position);
    void AttachToNearestItem(PointerData& data);

    Ref<ScrollView> scrlRect;
    std::vector<Ref<SceneObject>> items;
    float startPos = 0, endPos = 0;  ///< middles of the first and the last item
    float mapContentLength = 0, dist = 0;
};
