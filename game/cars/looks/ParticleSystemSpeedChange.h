// The faster a car, the more particles.
#pragma once

#include "game/core/Game.h"

namespace engine {
class ParticleSystem;
}

class ParticleSystemSpeedChange final : public Component {
public:
    static void Describe(ClassDescription<ParticleSystemSpeedChange>& about);
    void OnCreate() override;
    /// Adds what is missing to the share of the most particles that `curSpeed` has of `maxSpeed`.
    void UpdateParticleCount(float curSpeed);

    float maxSpeed = 250;

private:
    Ref<ParticleSystem> particleSystem;
    int maxParticles = 0;
};
