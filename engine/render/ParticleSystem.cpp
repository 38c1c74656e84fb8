/*
 * Simulates particles on demand: nothing here runs per frame, but whoever asks for particles or
 * changes the state first goes through CatchUp, which works off the game time since the last look.
 * It skips what is too long ago, then alternates Move and EmitSome in short steps while the
 * emitter travels from its last position to the present one. EmitFromShape gives a new particle
 * its place, direction and start values, and Move ages, pushes and removes it. The emission clock,
 * the delay and the fraction of a particle still owed carry over from step to step.
 */
#include "engine/render/ParticleSystem.h"

#include <algorithm>

#include "engine/classes/Describe.h"
#include "engine/render/ParticleRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"

namespace engine {

namespace {
// Upper limit for one step of Move and EmitSome; longer gaps are cut into several.
constexpr float longestStep = 1.0f / 30;
constexpr float longestCatchUp = 3;  ///< s of movement that are made up for, however long nobody has looked
constexpr float gravityOfEarth = 9.81f;
}  // namespace

/// Files may write a plain number, or [least, most] for one that each particle draws.
static void ReadInto(ParticleCurve& to, const Value& v, const Resolver* resolver) {
    // A list of another length, or a map, falls through to the general conversion below. Both
    // number types are asked for, as a file may say 2 or 2.0.
    auto* list = v.As<std::shared_ptr<Container>>();
    if (list && !(*list)->IsMap() && (*list)->Count() == 2)
        to = {float(NumberOf((*list)->At(0))), float(NumberOf((*list)->At(1)))};
    else if (v.As<int64_t>() || v.As<double>()) to = float(NumberOf(v));
    else Convert<ParticleCurve>::Into(to, v, resolver);
}

void ParticleCurve::Describe(ClassDescription<ParticleCurve>& about) {
    about.ForScripts();
    about.Field("mode", &ParticleCurve::mode);
    about.Field("constantMin", &ParticleCurve::constantMin);
    about.Field("constantMax", &ParticleCurve::constantMax);
    about.Field("curveMin", &ParticleCurve::curveMin);
    about.Field("curveMax", &ParticleCurve::curveMax);
    about.Field("multiplier", &ParticleCurve::multiplier);
}

// The caller decides what random means: start values pass a fresh draw, while Move passes the
// particle's own number, which keeps it on the same line between both curves for its whole life.
float ParticleCurve::Evaluate(float time, float random) const {
    switch (mode) {
        case Mode::Constant: return constantMax;
        case Mode::TwoConstants: return engine::Lerp(constantMin, constantMax, random);
        case Mode::Curve: return curveMax.Evaluate(time) * multiplier;
        case Mode::TwoCurves:
            return engine::Lerp(curveMin.Evaluate(time), curveMax.Evaluate(time), random) * multiplier;
    }
    // Reached only when mode holds a number outside the enum.
    return 0;
}

void ParticleBurst::Describe(ClassDescription<ParticleBurst>& about) {
    about.Field("time", &ParticleBurst::time);
    about.Field("count", &ParticleBurst::count);
}

void EmitParams::Describe(ClassDescription<EmitParams>& about) {
    about.ForScripts();
    about.Field("position", &EmitParams::position);
    about.Field("velocity", &EmitParams::velocity);
    about.Field("rotation", &EmitParams::rotation);
    about.Field("angularVelocity", &EmitParams::angularVelocity);
    about.Field("lifetime", &EmitParams::lifetime);
    about.Field("size", &EmitParams::size);
    about.Field("color", &EmitParams::color);
    about.Field("randomSeed", &EmitParams::randomSeed);
}

void ParticleSystem::Describe(ClassDescription<ParticleSystem>& about) {
    about.ForScripts();
    about.Field("duration", &ParticleSystem::duration);
    about.Field("isLooping", &ParticleSystem::isLooping);
    about.Field("playsAtStart", &ParticleSystem::playsAtStart);
    about.Field("startDelay", &ParticleSystem::startDelay);
    about.Field("maxParticles", &ParticleSystem::maxParticles);
    about.Field("rate", &ParticleSystem::rate);
    about.Field("ratePerMetre", &ParticleSystem::ratePerMetre);
    about.Field("bursts", &ParticleSystem::bursts);
    about.Field("shape", &ParticleSystem::shape);
    about.Field("radius", &ParticleSystem::radius);
    about.Field("angle", &ParticleSystem::angle);
    about.Field("boxSize", &ParticleSystem::boxSize);
    about.Field("startLifetime", &ParticleSystem::startLifetime);
    about.Field("startSpeed", &ParticleSystem::startSpeed);
    about.Field("startSize", &ParticleSystem::startSize);
    about.Field("startRotation", &ParticleSystem::startRotation);
    about.Field("angularVelocity", &ParticleSystem::angularVelocity);
    about.Field("startColor", &ParticleSystem::startColor);
    about.Field("startColorMin", &ParticleSystem::startColorMin);
    about.Field("isInWorld", &ParticleSystem::isInWorld);
    about.Field("gravity", &ParticleSystem::gravity);
    about.Field("forceX", &ParticleSystem::forceX);
    about.Field("forceY", &ParticleSystem::forceY);
    about.Field("forceZ", &ParticleSystem::forceZ);
    about.Field("velocityX", &ParticleSystem::velocityX);
    about.Field("velocityY", &ParticleSystem::velocityY);
    about.Field("velocityZ", &ParticleSystem::velocityZ);
    about.Field("speedLimit", &ParticleSystem::speedLimit);
    about.Field("dampen", &ParticleSystem::dampen);
    about.Field("sizeOverLife", &ParticleSystem::sizeOverLife);
    about.Field("colorOverLife", &ParticleSystem::colorOverLife);
    about.Field("tiles", &ParticleSystem::tiles);
    // Called without arguments, so Play, Stop and Clear take their defaults here and reach the
    // children too.
    about.Operation("Play", [](ParticleSystem& self) { self.Play(); });
    about.Operation("Stop", [](ParticleSystem& self) { self.Stop(); });
    about.Operation("Clear", [](ParticleSystem& self) { self.Clear(); });
    about.Operation("Emit", [](ParticleSystem& self, int count) { self.Emit(count); });
    about.Property("isPlaying", &ParticleSystem::IsPlaying);
    about.Property("isStopped", &ParticleSystem::IsStopped);
    about.Property("particleCount", &ParticleSystem::ParticleCount);
}

// --- playing --------------------------------------------------------------------------------------------------------

template <class Call>
void ParticleSystem::ForTree(bool withChildren, Call call) {
    call(*this);
    if (!withChildren) return;
    // The tree search can return this system as well, which has had its call already and must not
    // get a second one.
    for (Ref<ParticleSystem> system : Owner().GetComponentsInTree<ParticleSystem>())
        if (system && system != Ref<ParticleSystem>(this)) call(*system);
}

void ParticleSystem::Play(bool withChildren) {
    ForTree(withChildren, [](ParticleSystem& system) {
        // Settles the time so far under the old state. Otherwise a system that lay idle for 10 s
        // would count those seconds as emission once isEmitting is set.
        system.CatchUp();
        // A single round that ran to its end starts over. A system that still emits keeps its
        // clock and gets no new delay.
        if (!system.isEmitting && system.time >= system.duration) system.time = 0;
        if (!system.isEmitting) system.waitLeft = system.startDelay;
        system.isEmitting = true;
        // The way the object went before this must not be filled with a trail.
        system.hasLastPosition = false;
    });
}

void ParticleSystem::Stop(bool withChildren) {
    ForTree(withChildren, [](ParticleSystem& system) {
        // Particles due before the stop still have to be born, so this comes before isEmitting is
        // cleared.
        system.CatchUp();
        system.isEmitting = false;
        system.time = 0;
    });
}

void ParticleSystem::Clear(bool withChildren) {
    ForTree(withChildren, [](ParticleSystem& system) { system.particles.clear(); });
}

void ParticleSystem::SetTime(float seconds) {
    // Time still due belongs to the old clock; left open, it would be added to the new one at the
    // next look.
    CatchUp();
    time = seconds;
    emitRest = 0;
}

void ParticleSystem::OnEnabled() {
    // Seeded by id, so systems with different ids do not start from the same seed.
    random.Seed(uint64_t(InstanceId()));
    // Called for its side effect: it adds the renderer if the object has none.
    Renderer();
    // Must come before Play, whose CatchUp would otherwise reckon with the time before the system
    // was enabled.
    simulatedUntil = Time::GameTime();
    // Without children, as each of them decides by its own playsAtStart when it is enabled.
    if (playsAtStart) Play(false);
}

void ParticleSystem::OnDisabled() {
    isEmitting = false;
    particles.clear();
    time = 0;
}

bool ParticleSystem::IsStopped() const {
    // A looping emission does not end by itself, so the answer is known without moving a particle.
    // A single round may have ended since the last look and needs CatchUp.
    if (isEmitting && isLooping) return false;
    CatchUp();
    return !isEmitting && particles.empty();
}
bool ParticleSystem::IsEmitting() const {
    if (!isLooping) CatchUp();
    return isEmitting;
}
int ParticleSystem::ParticleCount() const { return int(Particles().size()); }
const std::vector<Particle>& ParticleSystem::Particles() const {
    // The caller gets the live vector, not a copy. Asking again at the same game time changes
    // nothing, but a later look or an Emit may move its elements.
    CatchUp();
    return particles;
}

ParticleRenderer& ParticleSystem::Renderer() {
    if (!shownBy) shownBy = &Owner().GetOrAddComponent<ParticleRenderer>();
    return *shownBy;
}

// --- new particles --------------------------------------------------------------------------------------------------

void ParticleSystem::Emit(const EmitParams& one) {
    // Before the particle is added, or it would be aged by time that passed before its birth.
    CatchUp();
    if (int(particles.size()) >= maxParticles) return;
    Random own(one.randomSeed);
    // Seed 0 means none given: the number then comes from the system's own sequence. Lifetime
    // stays above 0 because others divide by it.
    particles.push_back({one.position, one.velocity, one.rotation, one.angularVelocity, one.size, 0,
                         std::max(one.lifetime, 0.01f), one.color, one.randomSeed ? own.Value() : random.Value()});
}

void ParticleSystem::Emit(int count) {
    CatchUp();
    for (int i = 0; i < count; ++i) EmitFromShape(Place().Position());
}

void ParticleSystem::EmitFromShape(Vector3 origin) {
    if (int(particles.size()) >= maxParticles) return;
    Vector3 offset, way = Vector3::Forward();
    // A point in the unit ball, drawn for each shape although only Sphere and Cone use it.
    Vector3 ball = random.InsideUnitBall();
    switch (shape) {
        case EmitterShape::Point: break;
        case EmitterShape::Sphere:
            offset = ball * radius;
            way = ball.Normalized();
            break;
        case EmitterShape::Cone: {
            Vector3 disc = Vector3{ball.x, ball.y, 0};
            offset = disc * radius;
            // The tilt grows with the distance from the axis: at 45 degrees a particle on the rim
            // leaves at 45 and one halfway out at about 27. The limit of 89 keeps the tangent from
            // running off at 90.
            way = (Vector3::Forward() + disc * std::tan(std::min(angle, 89.0f) * degreesToRadians)).Normalized();
            break;
        }
        case EmitterShape::Box:
            offset = Scale(boxSize, {random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f)});
            break;
        case EmitterShape::Circle: {
            float around = random.Range(0.0f, 2 * pi);
            way = {std::cos(around), std::sin(around), 0};
            offset = way * radius;
            break;
        }
    }
    // share is how far the emission round has come, and start curves are read there. luck stays
    // with the particle for the curves over its life; each start value draws its own number, so a
    // large one need not be fast too.
    float share = duration > 0 ? Clamp01(time / duration) : 0, luck = random.Value();
    Particle one;
    one.random = luck;
    one.lifetime = std::max(startLifetime.Evaluate(share, random.Value()), 0.01f);
    one.size = startSize.Evaluate(share, random.Value());
    one.rotation = startRotation.Evaluate(share, random.Value());
    one.angularVelocity = angularVelocity.Evaluate(share, random.Value());
    // A negative red marks the second colour as not set.
    one.color = startColorMin.r < 0 ? startColor : engine::Lerp(startColorMin, startColor, random.Value());
    // World particles take scale and rotation now and then keep clear of the object. Local ones
    // stay in its space, and the renderer converts them when it draws.
    one.position = isInWorld ? origin + Place().Rotation() * Scale(offset, Place().WorldScale()) : offset;
    one.velocity = (isInWorld ? Place().Rotation() * way : way) * startSpeed.Evaluate(share, random.Value());
    particles.push_back(one);
}

void ParticleSystem::EmitSome(float seconds, Vector3 from, Vector3 to) {
    if (!isEmitting) return;
    if (waitLeft > 0) {
        // The step in which the delay runs out emits nothing yet, and waitLeft may end below 0.
        waitLeft -= seconds;
        return;
    }
    float before = time;
    time += seconds;
    // The start of the step counts and its end does not, so a burst on the border between two
    // steps goes off in one of them only.
    for (const ParticleBurst& burst : bursts)
        if (burst.time >= before && burst.time < time)
            for (int i = 0; i < burst.count; ++i) EmitFromShape(from);

    // Whole particles are made and the fraction is kept: 10 per second over 1/30 s adds a third,
    // so about each third step makes one. Without the rest, low rates would emit nothing.
    emitRest += std::max(rate.Evaluate(duration > 0 ? Clamp01(before / duration) : 0, random.Value()), 0.0f) * seconds;
    emitRest += isInWorld ? ratePerMetre * Distance(from, to) : 0;
    // What exceeds maxParticles is dropped and not owed, since the next line keeps only the
    // fraction.
    int count = std::min(int(emitRest), maxParticles);
    emitRest -= std::floor(emitRest);
    // Spread along the way, or a fast emitter would leave puffs instead of a trail.
    for (int i = 0; i < count; ++i) EmitFromShape(engine::Lerp(from, to, (float(i) + 0.5f) / float(count)));

    EndRound();
}

void ParticleSystem::EndRound() {
    if (time < duration) return;
    // The overshoot is kept, so rounds do not drift: 5.02 s of 5 becomes 0.02. A duration of 0 is
    // caught because fmod by 0 is not a number.
    if (isLooping) time = duration > 0 ? std::fmod(time, duration) : 0;
    else isEmitting = false;
}

// --- movement -------------------------------------------------------------------------------------------------------

void ParticleSystem::CatchUp() const {
    double now = Time::GameTime();
    // Subtracted as doubles and then narrowed, or small steps would be lost in a long game.
    auto due = float(now - simulatedUntil);
    if (due <= 0) return;
    auto* self = const_cast<ParticleSystem*>(this);  // only what was due anyway
    // Set before the return below, so that time spent idle or not running is dropped and not made
    // up for later.
    self->simulatedUntil = now;
    if (!IsRunning() || (!isEmitting && particles.empty())) return;
    Vector3 to = Place().Position(), from = hasLastPosition ? lastPosition : to;
    // With 10 s due and a longest life of 2 s, 8 s are skipped and 2 s are simulated in 60 steps.
    float longest = std::min(LongestLife(), longestCatchUp);
    if (due > longest) {  // what was born earlier is gone by now
        self->Skip(due - longest);
        due = longest;
    }
    // The small deduction keeps a due time of just over one step, through rounding, from costing
    // two. Very short times round to 0 and still need one step.
    int steps = std::max(int(std::ceil(due / longestStep - 0.01f)), 1);
    for (int i = 0; i < steps; ++i) {
        // Moving comes first, so particles born in this step are not aged or moved by it.
        self->Move(due / float(steps));
        self->EmitSome(due / float(steps), engine::Lerp(from, to, float(i) / float(steps)),
                       engine::Lerp(from, to, float(i + 1) / float(steps)));
    }
    self->lastPosition = to;
    self->hasLastPosition = true;
}

/// Time passes, and nothing is made or moved.
void ParticleSystem::Skip(float seconds) {
    // Those past their lifetime stay in the list until the Move that CatchUp runs next.
    for (Particle& particle : particles) particle.age += seconds;
    if (!isEmitting) return;
    // The delay uses up its part first: 2 s left of 5 s skipped leave 3 s for the clock. waitLeft
    // can be negative, hence the lower bound.
    float waited = std::clamp(waitLeft, 0.0f, seconds);
    waitLeft -= waited;
    time += seconds - waited;
    EndRound();
}

/// Of those that live and those that may come.
float ParticleSystem::LongestLife() const {
    bool isPlain =
        startLifetime.mode == ParticleCurve::Mode::Constant || startLifetime.mode == ParticleCurve::Mode::TwoConstants;
    // A curve's largest value is not looked up. The limit of CatchUp stands in for it, which is
    // the most that would be used anyway.
    float longest = isPlain ? std::max(startLifetime.constantMin, startLifetime.constantMax) : longestCatchUp;
    for (const Particle& particle : particles) longest = std::max(longest, particle.lifetime);
    return longest;
}

void ParticleSystem::Move(float seconds) {
    Vector3 down{0, -gravityOfEarth, 0};
    // Local particles need gravity in the object's space, or a tilted object would make them fall
    // sideways.
    if (!isInWorld) down = Place().DirectionToLocal(down);
    // The test also does the work: survivors are moved in the same pass that drops the expired.
    std::erase_if(particles, [&](Particle& particle) {
        particle.age += seconds;
        if (particle.age >= particle.lifetime) return true;
        float life = particle.age / particle.lifetime, luck = particle.random;
        Vector3 force{forceX.Evaluate(life, luck), forceY.Evaluate(life, luck), forceZ.Evaluate(life, luck)};
        // Added to the position only, so it neither builds up in velocity nor counts towards the
        // speed limit.
        Vector3 push{velocityX.Evaluate(life, luck), velocityY.Evaluate(life, luck), velocityZ.Evaluate(life, luck)};
        particle.velocity += (down * gravity.Evaluate(life, luck) + force) * seconds;
        // Only the part above the limit shrinks: speed 10, limit 4 and dampen 0.5 give 7 after
        // 1/30 s. The exponent makes two half steps lose as much as a whole one, and dampen is
        // held to 1 because a negative base has no real power.
        if (float speed = particle.velocity.Length(); dampen > 0 && speed > speedLimit)
            particle.velocity *=
                (speedLimit + (speed - speedLimit) * std::pow(1 - std::min(dampen, 1.0f), seconds * 30)) / speed;
        // Uses the velocity just changed, so this step's gravity already counts.
        particle.position += (particle.velocity + push) * seconds;
        particle.rotation += particle.angularVelocity * seconds;
        return false;
    });
}

}  // namespace engine
