// When do two convex things overlap while one of them moves straight on? Each axis on which they could be apart narrows
// the answer down; what is left after all axes holds. Most things are far apart, and the first axis already says so.
#pragma once

#include <limits>

#include "engine/physics/Collider.h"

namespace engine {

struct Sweep {
    float enter = -std::numeric_limits<float>::infinity(), leave = std::numeric_limits<float>::infinity();
    Vector3 normal;  ///< the axis on which they met last

    /// `distance` from the moving centre to the other one, `speed` of the moving one along the axis per unit of the way,
    /// `radius` of both together. False once the two can't meet on the way.
    bool Narrow(Vector3 axis, float distance, float speed, float radius) {
        if (std::fabs(speed) < 1e-9f) return std::fabs(distance) <= radius;
        float from = (distance - radius) / speed, to = (distance + radius) / speed;
        if (from > to) std::swap(from, to);
        if (from > enter) enter = from, normal = speed > 0 ? -axis : axis;
        leave = std::min(leave, to);
        return enter <= leave && enter <= 1 && leave >= 0;
    }
};

/// `moving` starts where it is given and goes `way`.
inline bool SweepBoxes(const OrientedBox& moving, Vector3 way, const OrientedBox& other, Sweep& sweep) {
    Vector3 between = other.center - moving.center;
    // Two half sizes together, squared, are at most twice their squares: cheaper than any axis.
    float length = way.SquaredLength(), share = length > 0 ? Clamp01(Dot(between, way) / length) : 0;
    if ((between - way * share).SquaredLength() > 2 * (moving.half.SquaredLength() + other.half.SquaredLength()))
        return false;
    auto narrow = [&](Vector3 axis) {
        return sweep.Narrow(axis, Dot(axis, between), Dot(axis, way), moving.Radius(axis) + other.Radius(axis));
    };
    for (int i = 0; i < 3; ++i)
        if (!narrow(moving.axis[i]) || !narrow(other.axis[i])) return false;
    for (int i = 0; i < 3; ++i)
        for (int j = 0; j < 3; ++j) {
            Vector3 axis = Cross(moving.axis[i], other.axis[j]);
            if (axis.SquaredLength() > 1e-6f && !narrow(axis.Normalized())) return false;
        }
    return true;
}

inline bool SweepTriangle(const OrientedBox& moving, Vector3 way, Vector3 a, Vector3 b, Vector3 c, Sweep& sweep) {
    a -= moving.center, b -= moving.center, c -= moving.center;
    auto narrow = [&](Vector3 axis) {
        float pa = Dot(axis, a), pb = Dot(axis, b), pc = Dot(axis, c);
        float low = std::min({pa, pb, pc}), high = std::max({pa, pb, pc});
        return sweep.Narrow(axis, (low + high) / 2, Dot(axis, way), moving.Radius(axis) + (high - low) / 2);
    };
    Vector3 edges[] = {b - a, c - b, a - c};
    if (!narrow(Cross(edges[0], edges[1]).Normalized())) return false;
    for (Vector3 axis : moving.axis)
        if (!narrow(axis)) return false;
    for (Vector3 axis : moving.axis)
        for (Vector3 edge : edges) {
            Vector3 cross = Cross(axis, edge);
            if (cross.SquaredLength() > 1e-6f && !narrow(cross.Normalized())) return false;
        }
    return true;
}

}  // namespace engine
