/*
 * Describes the colliders' fields by name and works out their boxes and surfaces. Enabling or
 * disabling a collider adds it to PhysicsWorld or removes it. WorldBox turns the shape's
 * LocalBounds into a box in the world and remembers it; Triangles stays in the collider's own
 * space, so callers apply the object's transform themselves.
 */
#include "engine/physics/Collider.h"

#include <cstring>

#include "engine/classes/Describe.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Mesh.h"
#include "engine/scene/SceneObject.h"

namespace engine {

void SurfaceMaterial::Describe(ClassDescription<SurfaceMaterial>& about) {
    about.Field("friction", &SurfaceMaterial::friction);
    about.Field("bounciness", &SurfaceMaterial::bounciness);
}

void Collider::Describe(ClassDescription<Collider>& about) {
    about.Field("isTrigger", &Collider::isTrigger);
    about.Field("material", &Collider::material);
    about.ForScripts();  // where it is and whether it is enabled
}
void BoxCollider::Describe(ClassDescription<BoxCollider>& about) {
    about.Base<Collider>();
    about.Field("center", &BoxCollider::center);
    about.Field("size", &BoxCollider::size);
    about.ForScripts();
}
void SphereCollider::Describe(ClassDescription<SphereCollider>& about) {
    about.Base<Collider>();
    about.Field("center", &SphereCollider::center);
    about.Field("radius", &SphereCollider::radius);
    about.ForScripts();
}
void MeshCollider::Describe(ClassDescription<MeshCollider>& about) {
    about.Base<Collider>();
    about.Field("mesh", &MeshCollider::mesh);
    about.Field("isConvex", &MeshCollider::isConvex);
    about.ForScripts();
}

RigidBody* Collider::AttachedBody() const { return body.Get(); }
void Collider::OnEnabled() { PhysicsWorld::Get().Add(*this); }
void Collider::OnDisabled() { PhysicsWorld::Get().Remove(*this); }

OrientedBox Collider::WorldBox() const {
    const Bounds local = LocalBounds();
    const uint32_t version = Place().Version();
    // The bounds are compared as well as the place, since a change of center, radius or size
    // leaves the object's version as it was.
    if (known.version == version && !std::memcmp(&known.local, &local, sizeof local)) return known.box;
    const Matrix4& toWorld = Place().LocalToWorld();
    Vector3 half = local.HalfSize();
    OrientedBox box{toWorld.Point(local.Center()), {}, {}};
    float* size[] = {&box.half.x, &box.half.y, &box.half.z};
    const float halves[] = {half.x, half.y, half.z};
    for (int i = 0; i < 3; ++i) {
        // A column is where one local axis lands in the world, and its length is the scale along
        // it: a half size of 0.5 under scale 2 becomes 1. An axis scaled to nothing becomes a zero
        // vector and is not divided by zero.
        Vector3 column{toWorld.m[i * 4], toWorld.m[i * 4 + 1], toWorld.m[i * 4 + 2]};
        float scale = column.Length();
        box.axis[i] = scale > nearZeroLength ? column / scale : Vector3{};
        *size[i] = halves[i] * scale;
    }
    known = {version, local, box};
    return box;
}

namespace {
/// Twelve triangles with their front sides, clockwise, outwards.
std::vector<Vector3> BoxTriangles(const Bounds& box) {
    // Each bit of the number picks max over min for one axis: 5 is max x, min y, max z.
    auto corner = [&](int i) {
        return Vector3{i & 1 ? box.max.x : box.min.x, i & 2 ? box.max.y : box.min.y, i & 4 ? box.max.z : box.min.z};
    };
    static constexpr int quads[6][4] = {{0, 2, 3, 1}, {5, 7, 6, 4}, {4, 6, 2, 0},
                                        {1, 3, 7, 5}, {2, 6, 7, 3}, {4, 0, 1, 5}};
    std::vector<Vector3> triangles;
    for (auto& q : quads)
        for (int i : {0, 1, 2, 0, 2, 3}) triangles.push_back(corner(q[i]));
    return triangles;
}
}  // namespace

std::vector<Vector3> BoxCollider::Triangles() const { return BoxTriangles(LocalBounds()); }

/// A cube whose sides are divided and pushed out to the sphere.
std::vector<Vector3> SphereCollider::Triangles() const {
    std::vector<Vector3> triangles = BoxTriangles({-Vector3::One(), Vector3::One()});
    // Each round cuts every triangle into four, 12 to 48 to 192, and keeps the parent's winding so
    // the fronts stay outwards.
    for (int round = 0; round < 2; ++round) {
        std::vector<Vector3> finer;
        for (size_t i = 0; i < triangles.size(); i += 3) {
            Vector3 a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            Vector3 ab = (a + b) / 2, bc = (b + c) / 2, ca = (c + a) / 2;
            for (Vector3 p : {a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca}) finer.push_back(p);
        }
        triangles = std::move(finer);
    }
    // Pushed out only after the last cut: the corners lie on the sphere, the faces slightly
    // inside.
    for (Vector3& p : triangles) p = center + p.Normalized() * radius;
    return triangles;
}

// Without a mesh the bounds are the default ones and Triangles is empty.
Bounds MeshCollider::LocalBounds() const { return mesh ? mesh->LocalBounds() : Bounds{}; }

std::vector<Vector3> MeshCollider::Triangles() const {
    std::vector<Vector3> triangles;
    if (!mesh) return triangles;
    for (auto& indices : mesh->triangles)
        for (uint32_t i : indices) triangles.push_back(mesh->positions.at(i));
    return triangles;
}

}  // namespace engine
