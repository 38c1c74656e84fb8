/*
 * Declares a control that holds a number between two ends and mirrors it in the anchors of up to
 * two rectangles. The value and its ends change through setters that refit and redraw, while
 * wholeNumbers and direction are plain fields, read when the value is next fitted or shown.
 */
#pragma once

#include "engine/ui/Control.h"

namespace engine {

class RectTransform;

// The two upright directions must stay last, since the code tests for >= BottomToTop.
enum class SliderDirection { LeftToRight = 0, RightToLeft = 1, BottomToTop = 2, TopToBottom = 3 };

class Slider final : public Control {
public:
    static void Describe(ClassDescription<Slider>& about);

    float Value() const { return value; }
    void SetValue(float wanted);  ///< kept between the ends; notifies when the value changes
    float NormalizedValue() const;
    void SetNormalizedValue(float share);
    float MinValue() const { return minValue; }
    void SetMinValue(float end);
    float MaxValue() const { return maxValue; }
    void SetMaxValue(float end);
    bool wholeNumbers = false;
    SliderDirection direction = SliderDirection::LeftToRight;

    Delegate<float> onValueChanged;
    Ref<RectTransform> fillRect;    ///< its anchors follow the value
    Ref<RectTransform> handleRect;  ///< its anchors follow the value

    uint32_t ReceivedEvents() const override;
    void OnPointerDown(PointerData& data) override;
    void OnDrag(PointerData& data) override;
    void OnMove(PointerData& data) override;
    void OnEnabled() override;

private:
    float Fitting(float wanted) const;
    void FollowPointer(PointerData& data);
    void ShowValue();

    // Outside a scene, value may lie beyond the ends.
    float value = 0, minValue = 0, maxValue = 1;
};

}  // namespace engine
