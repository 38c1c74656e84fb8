/*
 * Builds a decal as a mesh of its own, cut out of the surfaces it lies on. CreateDecal moves each
 * contact mesh into world space and sends it through GetFrontVerts once for each of four planes,
 * which trims it to the decal's width and height. The planes share one map of normals by position,
 * which later lifts the corners off the surface. What is left is joined, given texture coordinates
 * and turned back into the object's own space.
 */
#include "game/render/Decal.h"

#include <algorithm>

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

namespace {

Vector3 NormalOf(Vector4 plane) { return {plane.x, plane.y, plane.z}; }
Vector4 Plane(Vector3 normal, float distance) { return {normal.x, normal.y, normal.z, distance}; }
Vector3 FaceNormal(Vector3 a, Vector3 b, Vector3 c) { return Cross(b - a, c - a); }

// Gives verts.size() for a point that isn't there; AddPoint relies on this to tell new points.
uint32_t IndexOf(Vector3 point, const Decal::Verts& verts) {
    return uint32_t(std::find_if(verts.begin(), verts.end(), [&](auto& v) { return Decal::SamePlace()(v, point); }) -
                    verts.begin());
}

}  // namespace

// Places that compare equal must hash alike. The different factors keep swapped coordinates, such
// as (1, 2, 0) and (2, 1, 0), apart.
size_t Decal::PlaceHash::operator()(const Vector3& place) const {
    std::hash<float> hash;  // the same for 0 and -0
    return hash(place.x) * 73856093 ^ hash(place.y) * 19349663 ^ hash(place.z) * 83492791;
}

// A point exactly on the plane counts as behind.
bool Decal::FrontOfPlane(Vector3 point, Vector4 plane) { return Dot(NormalOf(plane), point) + plane.w > 0; }

// Tells whether the corner at p2 turns against the normal. (0,0,0), (1,0,0), (1,1,0) gives false
// for a normal of +z and true for -z; a straight line gives false.
bool Decal::OutFolding(Vector3 p1, Vector3 p2, Vector3 p3, Vector3 normal) {
    return Dot(Cross(p2 - p1, p3 - p2), normal) < 0;
}

// Needs points on different sides, or the divisor may be 0. For the plane x = 2, with w = -2, and
// points at x = 0 and 4 the share is 2 / 4, which gives x = 2.
Vector3 Decal::IntersectPoint(Vector3 p1, Vector3 p2, Vector4 plane) {
    Vector3 normal = NormalOf(plane);
    return p1 + (p2 - p1) * ((-plane.w - Dot(normal, p1)) / Dot(normal, p2 - p1));
}

Vector3 Decal::AddPoint(Vector3 point, Vector3 normal, Verts& verts, Normals& normals) {
    if (IndexOf(point, verts) == verts.size()) verts.push_back(point);
    normals[point] += normal;
    return point;
}

void Decal::AddTriangles(Vector3 p1, Vector3 p2, Vector3 p3, Vector3 normal, const Verts& verts, Triangles& triangles) {
    // Neighbouring triangles of the strip in GetFrontVerts wind in opposite ways; the swap turns
    // each one to face like the triangle it was cut from.
    if (Dot(FaceNormal(p1, p2, p3), normal) <= 0) std::swap(p2, p3);
    for (Vector3 point : {p1, p2, p3}) triangles.push_back(IndexOf(point, verts));
}

void Decal::SeperateVerts(Vector3 p1, Vector3 p2, Vector3 p3, Vector4 plane, Verts& inVerts, Verts& outVerts) {
    for (Vector3 point : {p1, p2, p3}) (FrontOfPlane(point, plane) ? inVerts : outVerts).push_back(point);
}

// Replaces verts and triangles by what lies in front of the plane, so that the next plane cuts the
// result of this one.
void Decal::GetFrontVerts(const Transform*, Vector4 plane, Verts& verts, Triangles& triangles, Normals& normals) {
    Verts kept;
    Triangles faces;
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        Vector3 a = verts[triangles[i]], b = verts[triangles[i + 1]], c = verts[triangles[i + 2]];
        Vector3 normal = FaceNormal(a, b, c).Normalized();
        Verts corners, behind;
        SeperateVerts(a, b, c, plane, corners, behind);
        if (corners.empty()) continue;
        size_t before = corners.size();
        // One corner in front gives it and two cuts, thus one triangle. Two give a, b and the cuts
        // from a and b, thus the triangles a, b, cut a and b, cut a, cut b. The count is taken
        // beforehand because the list grows in the loop.
        for (size_t in = 0; in < before; ++in)
            for (Vector3 out : behind) corners.push_back(IntersectPoint(corners[in], out, plane));
        for (Vector3 corner : corners) AddPoint(corner, normal, kept, normals);
        if (behind.empty())
            for (Vector3 corner : corners) faces.push_back(IndexOf(corner, kept));
        else
            for (size_t first = 0; first + 2 < corners.size(); ++first)
                AddTriangles(corners[first], corners[first + 1], corners[first + 2], normal, kept, faces);
    }
    verts = std::move(kept);
    triangles = std::move(faces);
}

Ref<SceneObject> Decal::CreateDecal(SceneObject* root, const std::vector<Ref<MeshHolder>>& contactMeshes, Vector3 p,
                                    Vector3 t, Vector3 n, float width, float height,
                                    const std::shared_ptr<Material>& mat, Vector2 tilling) {
    if (contactMeshes.empty()) return root;
    t = t.Normalized(), n = n.Normalized();
    // t and n should be at right angles; otherwise side is shorter than 1 and the width no longer
    // holds.
    Vector3 side = Cross(t, n);
    // Each pair keeps a strip around p: with a height of 2, points less than 1 away along t. No
    // plane cuts along n, so the choice of meshes decides the depth.
    const Vector4 planes[] = {Plane(-t, height * 0.5f + Dot(t, p)), Plane(t, height * 0.5f - Dot(t, p)),
                              Plane(-side, width * 0.5f + Dot(side, p)), Plane(side, width * 0.5f - Dot(side, p))};
    Verts all;
    Triangles triangles;
    Normals normals;
    for (auto& holder : contactMeshes) {
        if (!holder || !holder->mesh) continue;
        Verts verts;
        for (Vector3 local : holder->mesh->positions) verts.push_back(holder->Place().PointToWorld(local));
        Triangles faces;
        for (auto& part : holder->mesh->triangles) faces.insert(faces.end(), part.begin(), part.end());
        for (Vector4 plane : planes) GetFrontVerts(&holder->Place(), plane, verts, faces, normals);
        // Indices count from the start of their own mesh, so they are shifted before its corners
        // are added: with 10 corners in all, index 2 becomes 12.
        for (uint32_t index : faces) triangles.push_back(index + uint32_t(all.size()));
        all.insert(all.end(), verts.begin(), verts.end());
    }

    Ref<SceneObject> object = root;
    if (!object) {
        object = SceneObject::Create("Decal");
        object->Place().SetPose(p, Quaternion::LookRotation(t));
    }
    MeshHolder& holder = object->GetOrAddComponent<MeshHolder>();
    // An object that already has a mesh gets that same mesh refilled, so whoever shares it sees
    // the new decal too.
    auto mesh = holder.mesh ? holder.mesh : std::make_shared<Mesh>();
    mesh->name = object->Name();
    mesh->Clear();
    for (Vector3 vertex : all) {
        // Lifted along the summed face normals, so that the decal doesn't flicker against the
        // surface below.
        Vector3 lifted = vertex + normals[vertex] * 0.001f;
        // Measured from p in world space: with a width of 2 and a tilling of 1, a point 0.5 along
        // side gets 0.75.
        mesh->uvs.push_back(
            {tilling.x * (Dot(side, lifted - p) / width + 0.5f), tilling.y * (Dot(t, lifted - p) / height + 0.5f)});
        mesh->positions.push_back(object->Place().PointToLocal(lifted));
    }
    mesh->triangles = {std::move(triangles)};
    mesh->Changed();
    holder.mesh = mesh;
    MeshRenderer& renderer = object->GetOrAddComponent<MeshRenderer>();
    renderer.SetSharedMaterial(mat);
    renderer.castsShadows = false;
    return object;
}
