#pragma once

#include <string>

#include "game/core/Game.h"

enum class CarRunningEventType : int;

/// The view of a running race.
class SingleRaceView final : public Component {
public:
    static void Describe(ClassDescription<SingleRaceView>& /*about*/) {}
    static Ref<SingleRaceView> Instance() { return inst; }

    void ChangeNitrogenBarMode(CarRunningEventType /*runningType*/) {}
    float GetScaleSpeed(float speed) const { return speed; }
    void ShowOperateFeedback(std::string /*word*/, std::string /*value*/, bool /*resetAni*/, int /*lv*/) {}

    static inline bool isStartCountDown = false;  ///< the countdown to the end runs
    bool displayMapSpeed = false;

private:
    static inline Ref<SingleRaceView> inst;
};
