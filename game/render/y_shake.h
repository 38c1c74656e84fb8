#pragma once

#include "engine/base/Curve.h"
#include "game/core/Game.h"

/// Shakes its object once, some time after it has appeared.
class y_shake final : public Component {
public:
    static void Describe(ClassDescription<y_shake>& about);

    float startTime = 1;  ///< s of waiting
    Vector3 directionStrength{0, 1, 0};
    float Speed = 1;
    Curve curve{{0, 0}, {0.13f, 0.4f}, {0.33f, -0.33f}, {0.5f, 0.17f}, {0.71f, -0.12f}, {1, 0}};

    void OnFixedStep() override;

private:
    float timer = 0;
    Vector3 shakePosition;  ///< in the object's position now
};
