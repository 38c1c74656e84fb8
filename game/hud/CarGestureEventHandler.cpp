#include "game/hud/CarGestureEventHandler.h"

#include <cmath>

#include "engine/input/Input.h"
#include "engine/render/Graphics.h"

void CarGestureEventHandler::Init() {
    fingerActionSensitivity = Graphics::ScreenSize().y * SwipeSensitivity;
    fingerBegin = {};
    fingerTouchState = FINGER_STATE_NULL;
    ClearTriggered();
}

void CarGestureEventHandler::OnDestroy() {
    for (Delegate<>* event : {&swipeUpEvt, &swipeDownEvt, &swipeLeftEvt, &swipeRightEvt}) event->Clear();
}

void CarGestureEventHandler::UpdateMobilePlatform() {
    if (Input::TouchCount() == 0) ClearTriggered();
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == TouchPhase::Began) {
            fingerStartPositions[touch.fingerId] = touch.position;
            continue;
        }
        bool hasEnded = touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Canceled;
        if (!hasEnded && !TriggerSwipeEventOnMove) continue;
        auto start = fingerStartPositions.find(touch.fingerId);
        if (start == fingerStartPositions.end()) continue;
        Vector2 way = touch.position - start->second;
        if (way.SquaredLength() > fingerActionSensitivity * fingerActionSensitivity) DoFingerAction(way.x, way.y);
        if (hasEnded) fingerStartPositions.erase(start);
    }
}

void CarGestureEventHandler::UpdatePcPlatform() {
    const Touch* button = Input::FindTouch(0);  // the left mouse button is finger 0
    bool isHeld = button && button->phase != TouchPhase::Ended && button->phase != TouchPhase::Canceled;
    if (isHeld && button->phase == TouchPhase::Began && fingerTouchState == FINGER_STATE_NULL) {
        fingerTouchState = FINGER_STATE_TOUCH;
        fingerBegin = button->position;
        ClearTriggered();
    }
    if (!isHeld) fingerTouchState = FINGER_STATE_NULL;
    if (fingerTouchState != FINGER_STATE_TOUCH) return;
    Vector2 way = button->position - fingerBegin;
    if (way.SquaredLength() <= fingerActionSensitivity * fingerActionSensitivity) return;
    if (!TriggerSwipeEventOnMove) fingerTouchState = FINGER_STATE_ADD;  // one swipe for each press
    DoFingerAction(way.x, way.y);
}

void CarGestureEventHandler::DoFingerAction(float deltaX, float deltaY) {
    float angle = std::atan2(std::fabs(deltaY), std::fabs(deltaX)) * 57.29578f;
    if (angle > triggerHorzSwipeDegree) {
        if (deltaY > 0) Trigger(swipeUpEvt, triggerUpOnce, hasTriggerUp);
        else if (deltaY < 0) Trigger(swipeDownEvt, triggerDownOnce, hasTriggerDown);
    } else {
        if (deltaX > 0) Trigger(swipeRightEvt, triggerRightOnce, hasTriggerRight);
        else if (deltaX < 0) Trigger(swipeLeftEvt, triggerLeftOnce, hasTriggerLeft);
    }
}

void CarGestureEventHandler::Trigger(const Delegate<>& event, bool isOnce, bool& hasTriggered) {
    if (isOnce && hasTriggered) return;
    event();
    hasTriggered = true;
}
