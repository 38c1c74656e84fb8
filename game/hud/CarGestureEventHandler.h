// Recognises swipes of a finger or of the mouse, by their length and direction.
#pragma once

#include <map>

#include "game/core/Game.h"

class CarGestureEventHandler {
public:
    void Init();
    void ProcessGestureFrameUpdate() { UpdateMobilePlatform(); }  ///< once per fixed step
    void UpdatePcPlatform();                                      ///< mouse drags instead of fingers
    void DoFingerAction(float deltaX, float deltaY);
    void OnDestroy();

    Delegate<> swipeUpEvt, swipeDownEvt, swipeLeftEvt, swipeRightEvt;
    float SwipeSensitivity = 0.1f;        ///< shortest swipe, as a share of the screen's height
    bool TriggerSwipeEventOnMove = true;  ///< else only when the finger lifts
    float triggerHorzSwipeDegree = 45;    ///< steeper ones are vertical
    /// At most one swipe in each direction until all fingers are lifted.
    bool triggerUpOnce = true, triggerDownOnce = true, triggerLeftOnce = true, triggerRightOnce = true;

private:
    enum FingerState { FINGER_STATE_NULL, FINGER_STATE_TOUCH, FINGER_STATE_ADD };

    void UpdateMobilePlatform();
    void ClearTriggered() { hasTriggerUp = hasTriggerDown = hasTriggerLeft = hasTriggerRight = false; }
    static void Trigger(const Delegate<>& event, bool isOnce, bool& hasTriggered);

    bool hasTriggerUp = false, hasTriggerDown = false, hasTriggerLeft = false, hasTriggerRight = false;
    float fingerActionSensitivity = 0;  ///< px
    std::map<int, Vector2> fingerStartPositions;
    Vector2 fingerBegin;  ///< of the mouse
    FingerState fingerTouchState = FINGER_STATE_NULL;
};
