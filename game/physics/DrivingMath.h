// Small rules that every part of the driving model reckons with.
#pragma once

#include "engine/base/Math.h"

constexpr float kmhPerMs = 3.6f;       ///< speeds are m/s unless their name ends in KMH
constexpr float worldGravity = 9.81f;  ///< m/s², straight down

/// The part of a ramp of `time` seconds that `dt` covers; a ramp without length is done at once.
inline float ShareOfTime(float dt, float time) { return time > 0 ? dt / time : 1; }

/// Where `at` lies between two figures, 0 .. 1.
inline float ShareOfWay(float from, float to, float at) {
    return at >= to ? 1 : engine::Clamp01((at - from) / (to - from));
}

inline bool IsUsable(engine::Quaternion rotation) {
    float length = engine::Dot(rotation, rotation);
    return std::isfinite(length) && length > 1e-6f;
}

/// A turn about the car's own up axis; positive is to the right.
inline engine::Quaternion Yaw(float degrees) { return engine::Quaternion::AngleAxis(degrees, engine::Vector3::Up()); }

/// Standing on `up` and looking along `forward` as far as that allows; `now` where the two leave no choice.
inline engine::Quaternion StandOn(engine::Quaternion now, engine::Vector3 forward, engine::Vector3 up) {
    engine::Vector3 along = engine::ProjectOnPlane(forward, up).Normalized();
    if (along.SquaredLength() == 0 || up.SquaredLength() == 0) return now;
    return engine::Quaternion::LookRotation(along, up);
}

/// `velocity` turned into a plane.
inline engine::Vector3 DirectionOn(engine::Vector3 velocity, engine::Vector3 planeNormal) {
    return engine::ProjectOnPlane(velocity, planeNormal).Normalized();
}
