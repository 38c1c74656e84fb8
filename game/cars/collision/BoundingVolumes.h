// The shapes of the car-to-car test.
#pragma once

#include <array>

#include "game/core/Game.h"

/// Oriented box: all points center + x0 A0 + x1 A1 + x2 A2 with |xi| <= extent i. The axes are of unit length, square to
/// each other, and A0 x A1 = A2.
struct Box {
    Vector3 m_kCenter;
    std::array<Vector3, 3> m_akAxis;
    std::array<float, 3> m_afExtent{};

    Vector3 GetPoint(float fP0, float fP1, float fP2) const {
        return m_kCenter + m_akAxis[0] * fP0 + m_akAxis[1] * fP1 + m_akAxis[2] * fP2;
    }
    bool operator==(const Box&) const = default;
};

/// From the origin to origin + direction.
struct Segment {
    Vector3 m_kOrigin, m_kDirection;
    bool operator==(const Segment&) const = default;
};

struct Sphere {
    Vector3 m_kCenter;
    float m_fRadius = 0;
    bool operator==(const Sphere&) const = default;
};

class IBoundingVolume {
public:
    virtual ~IBoundingVolume() = default;
};

class SphereBoundingVolume final : public IBoundingVolume {
public:
    SphereBoundingVolume() : SphereBoundingVolume(1, {}) {}
    SphereBoundingVolume(float fRadius, Vector3 kCenter) : m_kSphere{kCenter, fRadius} {}

    Vector3 GetCenter() const { return m_kSphere.m_kCenter; }
    void SetCenter(Vector3 kCenter) { m_kSphere.m_kCenter = kCenter; }
    float GetRadius() const { return m_kSphere.m_fRadius; }
    void SetRadius(float fRadius) { m_kSphere.m_fRadius = fRadius; }

private:
    Sphere m_kSphere;
};
