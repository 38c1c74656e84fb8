#include "engine/scene/RectTransform.h"
#include "engine/scene/Time.h"
#include "engine/scene/Transform.h"
#include "engine/tween/PropertyTween.h"

namespace engine {

namespace {

std::vector<Tween::Handle> live;  ///< in the order in which they were made; those in sequences are not here
bool isAdvancing = false;

/// Euler angles, each turning the shorter way.
class TurnTween final : public PropertyTween<Vector3, Transform> {
public:
    using PropertyTween::PropertyTween;

private:
    void Begin() override {
        PropertyTween::Begin();
        to = from + Vector3{DeltaAngle(from.x, to.x), DeltaAngle(from.y, to.y), DeltaAngle(from.z, to.z)};
    }
};

class NumberTween final : public Tween {
public:
    NumberTween(float from, float to, std::function<void(float)> set) : from(from), to(to), set(std::move(set)) {}

private:
    void Apply(float seconds) override { set(Blend(from, to, ApplyEase(ease, duration > 0 ? seconds / duration : 1))); }
    float from, to;
    std::function<void(float)> set;
};

void DropEnded() {
    // One that has ended without auto-kill stays only while somebody can still play it again.
    if (!isAdvancing)
        std::erase_if(live, [](const Tween::Handle& tween) {
            return !tween || !tween->IsAlive() || (tween.use_count() == 1 && tween->HasEnded());
        });
}

}  // namespace

Tween::Handle Tweens::Add(Tween::Handle tween, Object* target, float seconds) {
    tween->target = target;
    tween->hasTarget = target != nullptr;
    tween->duration = std::max(seconds, 0.0f);
    live.push_back(tween);
    return tween;
}

void Tweens::Release(const Tween::Handle& tween) {
    for (auto& entry : live)
        if (entry == tween) entry = nullptr;
    DropEnded();
}

Tween::Handle Tweens::Move(Transform& place, Vector3 to, float seconds) {
    return Make<Vector3, Transform>(
        place, [](Transform& t) { return t.Position(); }, [](Transform& t, Vector3 v) { t.SetPosition(v); }, to,
        seconds);
}
Tween::Handle Tweens::LocalMove(Transform& place, Vector3 to, float seconds) {
    return Make<Vector3, Transform>(
        place, [](Transform& t) { return t.LocalPosition(); }, [](Transform& t, Vector3 v) { t.SetLocalPosition(v); },
        to, seconds);
}
Tween::Handle Tweens::LocalMoveX(Transform& place, float to, float seconds) {
    return Make<float, Transform>(
        place, [](Transform& t) { return t.LocalPosition().x; },
        [](Transform& t, float x) {
            t.SetLocalPosition({x, t.LocalPosition().y, t.LocalPosition().z});
        },
        to, seconds);
}
Tween::Handle Tweens::Rotate(Transform& place, Vector3 toEulerAngles, float seconds) {
    auto get = [](Transform& t) { return t.EulerAngles(); };
    auto set = [](Transform& t, Vector3 v) { t.SetEulerAngles(v); };
    return Add(std::make_shared<TurnTween>(place, get, set, toEulerAngles), &place, seconds);
}
Tween::Handle Tweens::LocalRotate(Transform& place, Vector3 toEulerAngles, float seconds) {
    auto get = [](Transform& t) { return t.LocalEulerAngles(); };
    auto set = [](Transform& t, Vector3 v) { t.SetLocalEulerAngles(v); };
    return Add(std::make_shared<TurnTween>(place, get, set, toEulerAngles), &place, seconds);
}
Tween::Handle Tweens::Scale(Transform& place, Vector3 to, float seconds) {
    return Make<Vector3, Transform>(
        place, [](Transform& t) { return t.LocalScale(); }, [](Transform& t, Vector3 v) { t.SetLocalScale(v); }, to,
        seconds);
}
Tween::Handle Tweens::AnchoredMove(RectTransform& rect, Vector2 to, float seconds) {
    return Make<Vector2, RectTransform>(
        rect, [](RectTransform& r) { return r.AnchoredPosition(); },
        [](RectTransform& r, Vector2 v) { r.SetAnchoredPosition(v); }, to, seconds);
}
Tween::Handle Tweens::AnchoredMove3D(RectTransform& rect, Vector3 to, float seconds) {
    return Make<Vector3, RectTransform>(
        rect, [](RectTransform& r) { return r.AnchoredPosition3D(); },
        [](RectTransform& r, Vector3 v) { r.SetAnchoredPosition3D(v); }, to, seconds);
}

Tween::Handle Tweens::Number(float from, float to, float seconds, std::function<void(float)> set, Object* target) {
    return Add(std::make_shared<NumberTween>(from, to, std::move(set)), target, seconds);
}

std::shared_ptr<TweenSequence> Tweens::Sequence() {
    auto sequence = std::make_shared<TweenSequence>();
    Add(sequence, nullptr, 0);
    return sequence;
}

bool Tweens::IsTweening(const Object& target) {
    for (auto& tween : live)
        if (tween && tween->IsAlive() && tween->Drives(target)) return true;
    return false;
}

void Tweens::Kill(const Object& target) {
    auto snapshot = live;
    for (auto& tween : snapshot)
        if (tween && tween->Drives(target)) tween->KillFor(target);
    DropEnded();
}

void Tweens::Complete(const Object& target) {
    auto snapshot = live;
    for (auto& tween : snapshot)
        if (tween && tween->hasTarget && tween->Drives(target)) tween->Complete();
}

void Tweens::CompleteSilently(const Object& target) {
    auto snapshot = live;
    for (auto& tween : snapshot)
        if (tween && tween->hasTarget && tween->Drives(target)) tween->CompleteSilently();
}

void Tweens::PlayAll() {
    for (auto& tween : live)
        if (tween) tween->Play();
}

void Tweens::Advance() {
    if (live.empty()) return;
    isAdvancing = true;
    // Tweens made from here on wait for the next frame.
    for (size_t i = 0, count = live.size(); i < count; ++i) {
        Tween::Handle tween = live[i];
        if (!tween) continue;
        float seconds = tween->isUnscaled ? Time::UnscaledFrameTime() : Time::FrameTime();
        if (!Guarded("tween", [&] { tween->Advance(seconds); })) tween->Kill();
    }
    isAdvancing = false;
    DropEnded();
}

void Tweens::Stop() { live.clear(); }
size_t Tweens::Count() { return live.size(); }

}  // namespace engine
