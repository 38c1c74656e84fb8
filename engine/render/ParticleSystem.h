// Smoke, sparks, flames, rain. Playing while it emits or any particle lives; stopped when neither.
//
// Particles are only moved when somebody looks: a run that draws nothing pays next to nothing.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Curve.h"
#include "engine/base/Random.h"
#include "engine/render/ParticleRenderer.h"

namespace engine {

/// A number that each particle draws anew, or that changes over its life.
struct ParticleCurve {
    enum class Mode { Constant = 0, Curve = 1, TwoCurves = 2, TwoConstants = 3 };
    static void Describe(ClassDescription<ParticleCurve>& about);

    ParticleCurve() = default;
    ParticleCurve(float constant) : constantMin(constant), constantMax(constant) {}
    ParticleCurve(float min, float max) : mode(Mode::TwoConstants), constantMin(min), constantMax(max) {}
    /// `time` 0 .. 1 of the life, `random` 0 .. 1 stays with the particle.
    float Evaluate(float time, float random) const;

    Mode mode = Mode::Constant;
    float constantMin = 0, constantMax = 0;  ///< a plain constant reads the maximum
    Curve curveMin, curveMax;
    float multiplier = 1;  ///< of the curves
};

struct ParticleBurst {
    static void Describe(ClassDescription<ParticleBurst>& about);
    float time = 0;
    int count = 10;
};

enum class EmitterShape { Point = 0, Sphere = 1, Cone = 2, Box = 3, Circle = 4 };

/// One particle made by hand.
struct EmitParams {
    static void Describe(ClassDescription<EmitParams>& about);
    Vector3 position, velocity;               ///< in the space of the system's simulation
    float rotation = 0, angularVelocity = 0;  ///< degrees, degrees/s
    float lifetime = 1, size = 1;
    Color32 color;
    uint32_t randomSeed = 0;
};

struct Particle {
    Vector3 position, velocity;
    float rotation = 0, angularVelocity = 0, size = 1;
    float age = 0, lifetime = 1;
    Color32 color;
    float random = 0;
};

class ParticleSystem final : public Component {
public:
    static void Describe(ClassDescription<ParticleSystem>& about);

    void Play(bool withChildren = true);
    void Stop(bool withChildren = true);   ///< no new ones, live ones fade
    void Clear(bool withChildren = true);  ///< live ones vanish
    void Emit(int count);                  ///< now, whether playing or not
    void Emit(const EmitParams& one);
    float Time() const { return time; }
    void SetTime(float seconds);  ///< of the emission; 0 starts it over
    bool IsPlaying() const { return !IsStopped(); }
    bool IsStopped() const;
    bool IsEmitting() const;
    int ParticleCount() const;
    const std::vector<Particle>& Particles() const;
    ParticleRenderer& Renderer();  ///< added to the object when missing

    // emission
    float duration = 5;  ///< s
    bool isLooping = true, playsAtStart = true;
    float startDelay = 0;
    int maxParticles = 200;
    ParticleCurve rate = 10;  ///< per second
    float ratePerMetre = 0;   ///< of the object's way
    std::vector<ParticleBurst> bursts;
    EmitterShape shape = EmitterShape::Cone;
    float radius = 0.1f, angle = 15;  ///< m; degrees the cone opens
    Vector3 boxSize{1, 1, 1};

    // each new particle
    ParticleCurve startLifetime = 1, startSpeed = 1, startSize = 1, startRotation = 0, angularVelocity = 0;
    Color startColor, startColorMin{-1, 0, 0, 0};  ///< between both when the second is set
    bool isInWorld = true;                         ///< off: particles move with the object

    // over its life
    ParticleCurve gravity = 0;  ///< 1 falls like a stone
    ParticleCurve forceX = 0, forceY = 0, forceZ = 0;
    ParticleCurve velocityX = 0, velocityY = 0, velocityZ = 0;
    float speedLimit = 0, dampen = 0;  ///< share of what is above the limit that is lost per 1/30 s
    Curve sizeOverLife;                ///< factor; without keys 1
    std::vector<Color> colorOverLife;  ///< factors, evenly spread; empty: none
    Vector2 tiles{1, 1};               ///< pictures in the texture, played once over the life

    void OnEnabled() override;
    void OnDisabled() override;

private:
    template <class Call>
    void ForTree(bool withChildren, Call call);
    void CatchUp() const;  ///< moves particles up to now
    void Skip(float seconds);
    void EndRound();
    float LongestLife() const;
    void EmitSome(float seconds, Vector3 from, Vector3 to);
    void EmitFromShape(Vector3 origin);
    void Move(float seconds);

    std::vector<Particle> particles;
    Random random;
    Ref<ParticleRenderer> shownBy;
    double simulatedUntil = 0;  ///< game time
    float time = 0, waitLeft = 0, emitRest = 0;
    bool isEmitting = false, hasLastPosition = false;
    Vector3 lastPosition;
};

}  // namespace engine
