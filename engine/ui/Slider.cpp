/*
 * Turns pointer positions, direction steps and calls from code into one number between two ends,
 * and shows it by moving the anchors of a fill and a handle. Pointer input becomes a share of the
 * track in FollowPointer, then goes through SetNormalizedValue to SetValue, which fits it, redraws
 * and notifies. Outside a scene the number is stored as given; OnEnabled fits it later without
 * notifying.
 */
#include "engine/ui/Slider.h"

#include "engine/classes/Describe.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace engine {

void Slider::Describe(ClassDescription<Slider>& about) {
    about.Base<Control>();
    about.ForScripts();
    about.Property("minValue", &Slider::MinValue, &Slider::SetMinValue);
    about.Property("maxValue", &Slider::MaxValue, &Slider::SetMaxValue);
    about.Field("wholeNumbers", &Slider::wholeNumbers);
    about.Field("direction", &Slider::direction);
    about.Field("onValueChanged", &Slider::onValueChanged);
    about.Field("fillRect", &Slider::fillRect);
    about.Field("handleRect", &Slider::handleRect);
    about.Property("value", &Slider::Value, &Slider::SetValue);
    about.Property("normalizedValue", &Slider::NormalizedValue);
}

// If the minimum lies above the maximum, the outer std::max wins and the result is minValue;
// std::clamp would be undefined there.
float Slider::Fitting(float wanted) const {
    // NaN alone is unequal to itself; it becomes the lower end.
    if (!(wanted == wanted)) return minValue;
    float fitting = std::max(minValue, std::min(wanted, maxValue));
    return wholeNumbers ? std::round(fitting) : fitting;
}

void Slider::SetValue(float wanted) {
    if (!IsInScene()) {  // a template may name its ends later
        value = wanted;
        return;
    }
    wanted = Fitting(wanted);
    // Also ends the recursion when a handler sets the same value again, as the value is stored
    // before the handler runs.
    if (wanted == value) return;
    value = wanted;
    ShowValue();
    onValueChanged(value);
}

float Slider::NormalizedValue() const {
    // Equal or swapped ends give 0, not a division by zero.
    return maxValue > minValue ? Clamp01((value - minValue) / (maxValue - minValue)) : 0;
}
void Slider::SetNormalizedValue(float share) { SetValue(minValue + (maxValue - minValue) * Clamp01(share)); }
void Slider::SetMinValue(float end) {
    minValue = end;
    SetValue(value);
    ShowValue();
}
void Slider::SetMaxValue(float end) {
    maxValue = end;
    SetValue(value);
    // SetValue returns early when the value still fits, yet its share has changed: 0.5 in 0 .. 1
    // moves from 0.5 to 0.25 when the maximum becomes 2.
    ShowValue();
}

uint32_t Slider::ReceivedEvents() const {
    using enum PointerEventKind;
    return Control::ReceivedEvents() | EventBit(Drag) | EventBit(Move);
}

void Slider::OnPointerDown(PointerData& data) {
    Control::OnPointerDown(data);
    FollowPointer(data);
}
void Slider::OnDrag(PointerData& data) { FollowPointer(data); }

void Slider::OnMove(PointerData& data) {
    if (!IsUsable()) return;
    float way = direction == SliderDirection::LeftToRight   ? data.moveDirection.x
                : direction == SliderDirection::RightToLeft ? -data.moveDirection.x
                : direction == SliderDirection::BottomToTop ? data.moveDirection.y
                                                            : -data.moveDirection.y;
    // A tenth of the range per step, so 5 in 0 .. 50; SetValue stops it at the ends.
    SetValue(value + way * (wholeNumbers ? 1 : (maxValue - minValue) / 10));
}

void Slider::OnEnabled() {
    Control::OnEnabled();
    value = Fitting(value);
    ShowValue();
}

void Slider::FollowPointer(PointerData& data) {
    if (!IsUsable()) return;
    // The rectangle that the anchors refer to, so that the handle lands under the pointer.
    const Transform* track = handleRect ? handleRect->Parent() : fillRect ? fillRect->Parent() : &Place();
    if (!track || !track->IsRect()) track = &Place();
    Ref<Canvas> canvas = Owner().GetComponentInParents<Canvas>();
    Vector2 at;
    if (!canvas || !canvas->PointOn(*track, data.position, at)) return;
    Rect rect = static_cast<const RectTransform*>(track)->LocalRect();
    bool isUpright = direction >= SliderDirection::BottomToTop;
    float length = isUpright ? rect.height : rect.width;
    if (length <= 0) return;
    // Measured from the rectangle's edge, as its origin may lie inside: x -50, width 200 and a
    // pointer at 0 give 0.25, or 0.75 when reversed. Beyond the track it leaves 0 .. 1 and is
    // clamped later.
    float share = (isUpright ? at.y - rect.y : at.x - rect.x) / length;
    bool isReversed = direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    SetNormalizedValue(isReversed ? 1 - share : share);
}

void Slider::ShowValue() {
    bool isUpright = direction >= SliderDirection::BottomToTop;
    bool isReversed = direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    // A share of 0.3 fills 0 .. 0.3, or 0.7 .. 1 when reversed; the handle sits at the moving end,
    // 0.3 or 0.7.
    float from = isReversed ? 1 - NormalizedValue() : 0, to = isReversed ? 1 : NormalizedValue();
    float end = isReversed ? from : to;
    auto place = [&](RectTransform& rect, float low, float high) {
        // Starts from the present anchors, so that those across the slider's axis stay as they
        // are.
        Vector2 min = rect.AnchorMin(), max = rect.AnchorMax();
        (isUpright ? min.y : min.x) = low;
        (isUpright ? max.y : max.x) = high;
        rect.SetAnchorMin(min);
        rect.SetAnchorMax(max);
    };
    if (fillRect) place(*fillRect, from, to);
    if (handleRect) place(*handleRect, end, end);
}

}  // namespace engine
