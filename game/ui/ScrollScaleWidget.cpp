/*
 * Scales the items of a horizontal row by their distance from the scroll position and lets the
 * view come to rest on one of them. Init collects the items and measures dist and
 * mapContentLength, on which the other methods depend. Scroll events then rescale the items, while
 * the end of a drag or a toggle switched on leads to ScrollToItem, whose tween moves the view.
 */
#include "game/ui/ScrollScaleWidget.h"

#include <algorithm>
#include <cmath>

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "engine/ui/EventTrigger.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"

void ScrollScaleWidget::Describe(ClassDescription<ScrollScaleWidget>& about) {
    about.ForScripts();
    about.Field("horizentalGroup", &ScrollScaleWidget::horizentalGroup);
    about.Field("minScale", &ScrollScaleWidget::minScale);
    about.Field("maxScale", &ScrollScaleWidget::maxScale);
    about.Operation("Init", &ScrollScaleWidget::Init);
    about.Operation("ScrollToItem", &ScrollScaleWidget::ScrollToItem);
}

void ScrollScaleWidget::OnCreate() {
    scrlRect = GetComponent<ScrollView>();
    if (!scrlRect) return Log::Error("ScrollScaleWidget need use with ScrollRect");
    scrlRect->onValueChanged.Add(this, &ScrollScaleWidget::OnScrollValueChanged);
    EventTrigger& trigger = Owner().GetOrAddComponent<EventTrigger>();
    if (!trigger.FindEntry(PointerEventKind::EndDrag))
        trigger.AddListener(PointerEventKind::EndDrag, {this, &ScrollScaleWidget::AttachToNearestItem});
    Init(true);
}

Ref<Toggle> ScrollScaleWidget::ToggleOf(const Ref<SceneObject>& item) {
    return item ? item->GetComponentInWholeTree<Toggle>() : nullptr;  // the view may just be waking up
}

void ScrollScaleWidget::Init(bool needClearToggle) {
    if (!scrlRect || !horizentalGroup) return;
    scrlRect->SetHorizontalNormalizedPosition(0);
    // Has to come before items is cleared, since it walks the items of the previous Init; on the
    // first call there are none.
    if (needClearToggle)
        for (const Ref<SceneObject>& item : items)
            if (Ref<Toggle> toggle = ToggleOf(item)) toggle->onValueChanged.Clear();

    items.clear();
    // Inactive children are left out, so an index into items can differ from the child's index in
    // the group.
    for (Transform* child : horizentalGroup->Place().Children())
        if (child->Owner().IsActiveSelf()) items.push_back(&child->Owner());
    for (int i = 0; i < int(items.size()); ++i)
        if (Ref<Toggle> toggle = ToggleOf(items[i]))
            toggle->onValueChanged.Add([self = Ref<ScrollScaleWidget>(this), i](bool isOn) {
                // The toggle may outlive this widget, hence the test of self. Switching off is
                // ignored, so changing from one toggle to another scrolls once.
                if (isOn && self) self->ScrollToItem(i);
            });
    if (items.empty()) return;

    // The first item stands for all, so they need equal widths. With a width of 200, spacing 20
    // and 5 items, dist is 220 and mapContentLength 880.
    float width = items[0]->Rect().Size().x;
    dist = horizentalGroup->spacing + width;
    startPos = horizentalGroup->padding.left + width / 2;
    endPos = startPos + dist * (items.size() - 1);
    mapContentLength = endPos - startPos;
    // Matches the scroll position 0 set above, so the first item starts at maxScale.
    OnScrollValueChanged({});
}

void ScrollScaleWidget::OnScrollValueChanged(Vector2 position) {
    // Still 0 until an Init has found items; the scale below divides by it.
    if (dist == 0) return;
    for (size_t i = 0; i < items.size(); ++i) {
        if (!items[i]) continue;
        float distance = std::fabs(position.x * mapContentLength - i * dist);
        // Falls evenly with distance: with the default scales and a dist of 220, an item 110 away
        // gets 1 - 110 * 0.25 / 220 = 0.875.
        float scale = maxScale + distance * (minScale - maxScale) / dist;
        items[i]->Place().SetLocalScale({scale, scale, 1});
    }
}

void ScrollScaleWidget::AttachToNearestItem(PointerData&) {
    if (items.empty()) return;
    int nearest = 0;
    float shortest = dist, now = scrlRect->HorizontalNormalizedPosition() * mapContentLength;
    for (int i = 0; i < int(items.size()); ++i) {
        float distance = std::fabs(now - i * dist);
        // Position 0.3 of a length of 880 is 264, which is 44 from item 1 and 176 from item 2, so
        // item 1 wins. Between two equally near items the lower index stays.
        if (distance >= shortest) continue;
        shortest = distance;
        nearest = i;
    }
    if (Ref<Toggle> toggle = ToggleOf(items[nearest])) toggle->SetIsOn(true);
    // Also needed when the item has no toggle or its toggle was on already. If the toggle's
    // handler has scrolled too, ScrollToItem just replaces that tween.
    ScrollToItem(nearest);
}

void ScrollScaleWidget::ScrollToItem(int idx) {
    if (!scrlRect || items.empty()) return;
    idx = std::clamp(idx, 0, int(items.size()) - 1);
    // Turns an index into a scroll position: item 3 with the sizes above is 660 / 880 = 0.75. A
    // single item has length 0 and would divide by zero.
    float target = mapContentLength == 0 ? 0 : idx * dist / mapContentLength;
    Tweens::Kill(*scrlRect);  // only one may move it
    Tweens::Scroll(*scrlRect, {target, scrlRect->VerticalNormalizedPosition()}, 0.5f);
}
