// The solid or sensing volume of an object. A collider below a RigidBody moves with it; others stand still, until the game
// moves them.
#pragma once

#include <memory>
#include <vector>

#include "engine/base/Math.h"
#include "engine/physics/SurfaceMaterial.h"
#include "engine/scene/Component.h"

namespace engine {

class RigidBody;

/// A box anywhere in space.
struct OrientedBox {
    Vector3 center, axis[3], half;

    float Radius(Vector3 direction) const {
        return half.x * std::fabs(Dot(direction, axis[0])) + half.y * std::fabs(Dot(direction, axis[1])) +
               half.z * std::fabs(Dot(direction, axis[2]));
    }
    bool Contains(Vector3 point) const {
        Vector3 way = point - center;
        return std::fabs(Dot(way, axis[0])) <= half.x && std::fabs(Dot(way, axis[1])) <= half.y &&
               std::fabs(Dot(way, axis[2])) <= half.z;
    }
    Bounds AxisBounds() const {
        Vector3 reach{Radius(Vector3::Right()), Radius(Vector3::Up()), Radius(Vector3::Forward())};
        return {center - reach, center + reach};
    }
};

class Collider : public Component {
public:
    static void Describe(ClassDescription<Collider>& about);

    RigidBody* AttachedBody() const;         ///< null when it stands still
    virtual Bounds LocalBounds() const = 0;  ///< in the object's own space
    Bounds WorldBounds() const { return WorldBox().AxisBounds(); }
    OrientedBox WorldBox() const;  ///< around the whole collider, turned with it
    /// Its surface in its own space, three vertices per triangle, front sides outwards.
    virtual std::vector<Vector3> Triangles() const = 0;
    virtual bool IsConvex() const { return true; }

    void OnEnabled() override;
    void OnDisabled() override;

    bool isTrigger = false;  ///< tells what is inside and stops nothing
    std::shared_ptr<SurfaceMaterial> material;

private:
    friend class PhysicsWorld;
    /// What WorldBox found last; it holds until the object or the collider's own size changes.
    struct Known {
        uint32_t version = 0;  ///< of the object's place; no real one is 0
        Bounds local;
        OrientedBox box;
    };
    mutable Known known;
    Ref<RigidBody> body;
    int lastMove = -1000;  ///< the fixed step in which the game last moved it while it stood still
};

class BoxCollider final : public Collider {
public:
    static void Describe(ClassDescription<BoxCollider>& about);
    Bounds LocalBounds() const override { return Bounds::Around(center, size); }
    std::vector<Vector3> Triangles() const override;

    Vector3 center, size{1, 1, 1};
};

class SphereCollider final : public Collider {
public:
    static void Describe(ClassDescription<SphereCollider>& about);
    Bounds LocalBounds() const override { return Bounds::Around(center, Vector3::One() * (2 * radius)); }
    std::vector<Vector3> Triangles() const override;

    Vector3 center;
    float radius = 0.5f;
};

class Mesh;

/// A convex one may move; any other stands still.
class MeshCollider final : public Collider {
public:
    static void Describe(ClassDescription<MeshCollider>& about);
    Bounds LocalBounds() const override;
    std::vector<Vector3> Triangles() const override;
    bool IsConvex() const override { return isConvex; }

    std::shared_ptr<Mesh> mesh;
    bool isConvex = false;
};

}  // namespace engine
