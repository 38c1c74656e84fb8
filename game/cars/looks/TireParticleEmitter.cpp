#include "game/cars/looks/TireParticleEmitter.h"

#include "engine/base/Random.h"
#include "engine/classes/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/ProfileTool.h"

namespace {

float Draw(const ParticleCurve& curve) {
    return curve.mode == ParticleCurve::Mode::TwoConstants
               ? Random::Shared().Range(curve.constantMin, curve.constantMax)
               : curve.constantMax;
}

float InverseLerp(float low, float high, float value) {
    return high > low ? Clamp01((value - low) / (high - low)) : value >= high;
}

}  // namespace

void TireParticleEmitter::Describe(ClassDescription<TireParticleEmitter>& about) {
    about.Field("mode", &TireParticleEmitter::mode);
    about.Field("emissionRate", &TireParticleEmitter::emissionRate);
    about.Field("emissionShuffle", &TireParticleEmitter::emissionShuffle);
    about.Field("maxLifetime", &TireParticleEmitter::maxLifetime);
    about.Field("minVelocity", &TireParticleEmitter::minVelocity);
    about.Field("maxVelocity", &TireParticleEmitter::maxVelocity);
    about.Field("tireVelocityRatio", &TireParticleEmitter::tireVelocityRatio);
    about.Field("Color1", &TireParticleEmitter::Color1);
    about.Field("Color2", &TireParticleEmitter::Color2);
    about.Field("randomColor", &TireParticleEmitter::randomColor);
    about.Field("overrideStartLifeTime", &TireParticleEmitter::overrideStartLifeTime);
    about.Field("overrideStartColor", &TireParticleEmitter::overrideStartColor);
    about.Field("overrideStartSize", &TireParticleEmitter::overrideStartSize);
    about.Field("overrideStartRotation", &TireParticleEmitter::overrideStartRotation);
}

void TireParticleEmitter::OnEnabled() {
    m_particles = GetComponent<ParticleSystem>();
    if (m_particles) m_particles->Stop();
}

int64_t TireParticleEmitter::GetInstIDCombine(const TireParticleEmitter& pe) {
    return int32_t(uint32_t(pe.instID) << (sInstID < 255 ? 24 : 16));
}

float TireParticleEmitter::EmitParticle(float angularVelocity, Vector3 position, Vector3 wheelVelocity,
                                        Vector3 tireVelocity, float pressureRatio, float intensityRatio,
                                        float lastParticleTime, float emitCountScale) {
    if (!IsRunning() || emissionRate <= 0) return -1;
    float now = float(Time::GameTime());
    if (lastParticleTime < 0) lastParticleTime = now - 1 / emissionRate;
    float elapsed = std::min(now - lastParticleTime, Time::longestFrame);
    int due = int(elapsed * emissionRate);
    if (due < 1) due = int(Time::FrameTime() * emissionRate);
    if (due < 1) return lastParticleTime;

    float lifetime = maxLifetime * pressureRatio;
    if (mode == Mode::PressureAndSkid) lifetime *= intensityRatio;
    else lifetime *= InverseLerp(minVelocity, maxVelocity, tireVelocity.Length() + wheelVelocity.Length());
    if (lifetime <= 0) return -1;

    ProfileSample sample("EmitParticle");
    int count = std::max(int(float(due) * emitCountScale), 1);
    Vector3 velocity = wheelVelocity * 0.9f + tireVelocity * tireVelocityRatio;
    Color color = CallColor();
    for (int i = 0; i < count; ++i) CalcAndEmit(position, velocity, angularVelocity, lifetime, color);
    return now + Random::Shared().Range(-emissionShuffle, emissionShuffle) / emissionRate;
}

void TireParticleEmitter::EmitParticle(Vector3 position, Vector3 velocity, const Transform* trans) {
    if (!IsRunning()) return;
    float lifetime = maxLifetime * InverseLerp(minVelocity, maxVelocity, velocity.Length());
    Color color = CallColor();
    for (int emitted = 0; float(emitted) < emissionRate; ++emitted) {
        Vector3 from = position;
        if (trans) from = trans->Position() + ProjectOnPlane(Random::Shared().InsideUnitBall(), trans->Up());
        CalcAndEmit(from, velocity, 0, lifetime, color);
    }
}

Color TireParticleEmitter::CallColor() const { return Lerp(Color1, Color2, Random::Shared().Value()); }

void TireParticleEmitter::CalcAndEmit(Vector3 position, Vector3 velocity, float angularVelocity, float lifetime,
                                      Color color) {
    if (!m_particles) return;
    Random& random = Random::Shared();
    EmitParams one;
    one.position = position;
    one.velocity = velocity;
    one.angularVelocity = angularVelocity;
    one.lifetime = overrideStartLifeTime ? lifetime * random.Range(0.6f, 1.4f) : Draw(m_particles->startLifetime);
    one.size = overrideStartSize ? random.Range(0.8f, 1.4f) * one.lifetime / std::max(maxLifetime, 0.01f)
                                 : Draw(m_particles->startSize);
    one.rotation = overrideStartRotation ? random.Range(0.0f, 360.0f) : Draw(m_particles->startRotation);
    one.randomSeed = uint32_t(random.Range(0, 20000));
    one.color = !overrideStartColor ? m_particles->startColor : randomColor ? color : Color1;
    m_particles->Emit(one);
}
