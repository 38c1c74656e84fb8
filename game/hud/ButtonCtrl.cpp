#include "game/hud/ButtonCtrl.h"

#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"

void ButtonCtrl::Describe(ClassDescription<ButtonCtrl>& about) {
    about.Field("bPressModel", &ButtonCtrl::bPressModel);
    about.Field("longPressInterval", &ButtonCtrl::longPressInterval);
    about.Field("PointerDownEvent", &ButtonCtrl::PointerDownEvent);
    about.Field("PointerUpEvent", &ButtonCtrl::PointerUpEvent);
    about.Field("PointerEnterEvent", &ButtonCtrl::PointerEnterEvent);
    about.Field("PointerLeaveEvent", &ButtonCtrl::PointerLeaveEvent);
    about.Field("PressUpdateEvent", &ButtonCtrl::PressUpdateEvent);
    about.Field("LongPressEvent", &ButtonCtrl::LongPressEvent);
}

uint32_t ButtonCtrl::ReceivedEvents() const {
    using enum PointerEventKind;
    return EventBit(PointerDown) | EventBit(PointerUp) | EventBit(PointerExit) | EventBit(PointerClick) |
           EventBit(PointerEnter);
}

void ButtonCtrl::Hold() {
    isPointDown = true;
    LongPressLastInvokeTime = Time::GameTime();
}

void ButtonCtrl::OnPointerDown(PointerData&) {
    if (!bPressModel) return;
    Hold();
    PointerDownEvent();
}

void ButtonCtrl::OnPointerUp(PointerData&) {
    if (!bPressModel) return;
    isPointDown = false;
    PointerUpEvent();
}

void ButtonCtrl::OnPointerExit(PointerData&) {
    isPointDown = false;
    if (!bPressModel) PointerUpEvent();
    PointerLeaveEvent();
}

void ButtonCtrl::OnPointerClick(PointerData&) { isPointDown = false; }

void ButtonCtrl::OnPointerEnter(PointerData&) {
    if (bPressModel) return;
    Hold();
    PointerEnterEvent();
}

/// No finger can let go of what is hidden.
void ButtonCtrl::OnDisabled() {
    if (std::exchange(isPointDown, false)) PointerUpEvent();
}

void ButtonCtrl::OnFrame() {
    if (!isPointDown) return;
    PressUpdateEvent();
    if (Time::GameTime() - LongPressLastInvokeTime <= longPressInterval) return;
    LongPressEvent();
    LongPressLastInvokeTime = Time::GameTime();
}
