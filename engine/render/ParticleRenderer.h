// Draws the particles of the system on its object.
#pragma once

#include "engine/render/Renderer.h"

namespace engine {

class ParticleSystem;

enum class ParticleFacing { Camera = 0, Stretched = 1, Horizontal = 2, Vertical = 3 };

class ParticleRenderer final : public Renderer {
public:
    static void Describe(ClassDescription<ParticleRenderer>& about);
    ParticleRenderer();

    ParticleFacing facing = ParticleFacing::Camera;
    float lengthScale = 1, speedScale = 0;  ///< of stretched ones: times the size, and s of flight

    Bounds WorldBounds() const override;
    void Collect(DrawQueue& queue, const Camera& camera) override;

private:
    ParticleSystem* System() const;
    void Fill(const ParticleSystem& system, const Camera& camera);

    mutable Ref<ParticleSystem> system;
    std::shared_ptr<Mesh> mesh;
};

}  // namespace engine
