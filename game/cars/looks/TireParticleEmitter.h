// Makes the smoke and dust of tyres, one particle at a time: the particle system beside it never emits by itself.
#pragma once

#include "game/core/Game.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

class TireParticleEmitter final : public Component {
public:
    /// What makes the smoke last: how long the tyre has slipped, or how fast it moves.
    enum class Mode : int { PressureAndSkid = 0, PressureAndVelocity = 1 };

    TireParticleEmitter() : instID(sInstID++) {}
    static void Describe(ClassDescription<TireParticleEmitter>& about);
    int INST_ID() const { return instID; }
    static int64_t GetInstIDCombine(const TireParticleEmitter& pe);  ///< leaves room for a wheel's number

    /// Smoke. Emits what is due since `lastParticleTime` (-1: never) and gives the time to pass next time.
    float EmitParticle(float angularVelocity, Vector3 position, Vector3 wheelVelocity, Vector3 tireVelocity,
                       float pressureRatio, float intensityRatio, float lastParticleTime, float emitCountScale);
    /// Dust of a landing: a ring around `trans`, or all at `position` without one.
    void EmitParticle(Vector3 position, Vector3 velocity, const Transform* trans);

    void OnEnabled() override;

    Mode mode = Mode::PressureAndVelocity;
    float emissionRate = 10;                  ///< per second; of a landing all at once
    float emissionShuffle = 0;                ///< irregularity, in intervals between two particles
    float maxLifetime = 7;                    ///< s
    float minVelocity = 1, maxVelocity = 15;  ///< m/s from no smoke to the longest
    float tireVelocityRatio = 0.5f;
    Color Color1{1, 1, 1, 1}, Color2{0.5f, 0.5f, 0.5f, 1};
    bool randomColor = false;  ///< between the two colours
    bool overrideStartLifeTime = true, overrideStartColor = true, overrideStartSize = true,
         overrideStartRotation = true;

private:
    void CalcAndEmit(Vector3 position, Vector3 velocity, float angularVelocity, float lifetime, Color color);
    Color CallColor() const;

    static inline int sInstID = 1;
    int instID;
    Ref<ParticleSystem> m_particles;
};
