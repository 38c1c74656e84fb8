#include "game/cars/looks/ParticleSystemSpeedChange.h"

#include "engine/classes/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"

void ParticleSystemSpeedChange::Describe(ClassDescription<ParticleSystemSpeedChange>& about) {
    about.Field("maxSpeed", &ParticleSystemSpeedChange::maxSpeed);
    about.Operation("UpdateParticleCount", &ParticleSystemSpeedChange::UpdateParticleCount);
}

void ParticleSystemSpeedChange::OnCreate() {
    particleSystem = GetComponent<ParticleSystem>();
    if (particleSystem) maxParticles = particleSystem->maxParticles;
}

void ParticleSystemSpeedChange::UpdateParticleCount(float curSpeed) {
    if (!particleSystem || maxSpeed <= 0) return;
    int count = particleSystem->ParticleCount();
    float wanted = std::clamp(float(maxParticles) * curSpeed / maxSpeed, 0.0f, float(maxParticles));
    if (int missing = int(std::nearbyint(wanted)) - count; missing > 0) particleSystem->Emit(missing);
}
