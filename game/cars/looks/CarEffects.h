// Effects of a car that are switched in a way of their own.
#pragma once

#include "game/cars/looks/CarEffectController.h"

/// Once shown it stays: each puff of smoke ends by itself.
class ActiveEffect final : public EffectController::EffectBase {
public:
    void SetActive(bool bEnabled) override {
        if (bEnabled) EffectBase::SetActive(true);
    }
};

class HeadLightEffect final : public EffectController::EffectBase {
public:
    void SetActive(bool bEnabled) override;
};

class CarEffectController::CarCollisionEffect final : public EffectController::EffectBase {
public:
    using EffectBase::SetActive;
    /// Pieces switch themselves off when they are done. Null when this one is missing or already as wanted.
    SceneObject* SetActive(CAR_COLLISION_TYPE piece, bool bEnabled);
};
