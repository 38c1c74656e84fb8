// An effect that switches its object off when its last particle is gone, ready to be shown again.
#pragma once

#include <vector>

#include "game/core/Game.h"

namespace engine {
class ParticleSystem;
}

class ParticleSystemOneTime final : public Component {
public:
    static void Describe(ClassDescription<ParticleSystemOneTime>&) {}
    void OnCreate() override;
    void OnFrame() override;

private:
    std::vector<Ref<ParticleSystem>> particleSystem;
};
