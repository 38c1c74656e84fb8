// A mark on whatever surface is there: cuts the triangles that lie below a rectangle out of meshes, lifts them a little and
// stretches one picture over them.
#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "game/core/Game.h"

namespace engine {
class Material;
class MeshHolder;
class Transform;
}  // namespace engine

class Decal {
public:
    using Verts = std::vector<Vector3>;       ///< each place once
    using Triangles = std::vector<uint32_t>;  ///< three indices each
    struct PlaceHash {
        size_t operator()(const Vector3& place) const;
    };
    struct SamePlace {
        bool operator()(const Vector3& a, const Vector3& b) const { return a.x == b.x && a.y == b.y && a.z == b.z; }
    };
    using Normals = std::unordered_map<Vector3, Vector3, PlaceHash, SamePlace>;  ///< by place, added up

    /// Around `p`, with `t` upwards on the surface and `n` out of it; m. Uses `root`, or makes an object when it is null.
    static Ref<SceneObject> CreateDecal(SceneObject* root, const std::vector<Ref<MeshHolder>>& contactMeshes, Vector3 p,
                                        Vector3 t, Vector3 n, float width, float height,
                                        const std::shared_ptr<Material>& mat, Vector2 tilling);

    /// Leaves only what lies before the plane (a, b, c, d).
    static void GetFrontVerts(const Transform* transPos, Vector4 plane, Verts& verts, Triangles& triangles,
                              Normals& normals);
    static Vector3 AddPoint(Vector3 point, Vector3 normal, Verts& verts, Normals& normals);
    static void AddTriangles(Vector3 p1, Vector3 p2, Vector3 p3, Vector3 normal, const Verts& verts,
                             Triangles& triangles);
    static void SeperateVerts(Vector3 p1, Vector3 p2, Vector3 p3, Vector4 plane, Verts& inVerts, Verts& outVerts);
    static Vector3 IntersectPoint(Vector3 p1, Vector3 p2, Vector4 plane);
    static bool FrontOfPlane(Vector3 point, Vector4 plane);
    static bool OutFolding(Vector3 p1, Vector3 p2, Vector3 p3, Vector3 normal);
};
