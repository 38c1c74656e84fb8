// A tween of one value that an object has, read and written through two functions.
#pragma once

#include "engine/tween/Tween.h"

namespace engine {

// Not clamped: some easings overshoot.
inline float Blend(float a, float b, float t) { return a + (b - a) * t; }
inline Vector2 Blend(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
inline Vector3 Blend(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }

// Alpha is blended like the other channels, and an overshooting easing can carry a channel past
// its end: from 0 to 1 at t = 1.1 gives 1.1.
inline Color Blend(Color a, Color b, float t) {
    return {Blend(a.r, b.r, t), Blend(a.g, b.g, t), Blend(a.b, b.b, t), Blend(a.a, b.a, t)};
}

template <class T, class Target>
class PropertyTween : public Tween {
public:
    PropertyTween(Target& object, T (*get)(Target&), void (*set)(Target&, T), T to)
        : object(&object), get(get), set(set), to(to) {}

protected:
    // Read at the first step and not when made, so changes during the delay count.
    void Begin() override { from = get(*object); }
    // A length of 0 goes straight to the end without dividing by it. At 0.5 s of 2, t is 0.25,
    // which OutQuad turns into 0.4375.
    void Apply(float seconds) override {
        set(*object, Blend(from, to, ApplyEase(ease, duration > 0 ? seconds / duration : 1)));
    }
    Ref<Target> object;
    T (*get)(Target&);
    void (*set)(Target&, T);
    T from{}, to;
};

template <class T, class Target>
Tween::Handle Tweens::Make(Target& target, T (*get)(Target&), void (*set)(Target&, T), T to, float seconds) {
    return Add(std::make_shared<PropertyTween<T, Target>>(target, get, set, to), &target, seconds);
}

}  // namespace engine
