// Questions to the physical world.
#pragma once

#include <array>
#include <cstdint>

#include "engine/base/Math.h"

namespace engine {

class Collider;
class RigidBody;

struct RayHit {
    Vector3 point, normal;
    float distance = 0;
    Collider* collider = nullptr;
};

class Physics {
public:
    /// The nearest collider on one of the layers of `mask`, triggers included, that the ray meets from its front side. It
    /// does not see the volume in which it starts, nor the body that asks. The direction has length 1.
    static bool RayCast(Vector3 origin, Vector3 direction, float length, uint32_t mask, RayHit& hit,
                        const RigidBody* asking = nullptr);
    /// Four such rays side by side, for the price of two. Where one meets nothing, its hit has no collider.
    static std::array<RayHit, 4> RayCast4(const std::array<Vector3, 4>& origins, Vector3 direction, float length,
                                          uint32_t mask);
    /// The first solid collider that a moving box meets; those it overlaps at the start do not count.
    static bool BoxCast(Vector3 center, Vector3 halfSize, Quaternion rotation, Vector3 direction, float length,
                        uint32_t mask, RayHit& hit, const RigidBody* asking = nullptr);

    static void IgnoreLayers(int a, int b, bool ignored);
    static void IgnoreColliders(const Collider& a, const Collider& b, bool ignored);

    /// Ends a loading time: the first thing that falls or is knocked loose then holds up no frame.
    static void PrepareScene();
};

}  // namespace engine
