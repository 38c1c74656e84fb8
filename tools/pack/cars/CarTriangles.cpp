#include "tools/pack/cars/CarTriangles.h"

#include <cmath>
#include <map>
#include <tuple>

using namespace engine;

namespace cars {

namespace {

/// Points closer than half a millimetre are one.
std::tuple<int, int, int> KeyOf(Vector3 p) {
    return {int(std::lround(p.x * 2000)), int(std::lround(p.y * 2000)), int(std::lround(p.z * 2000))};
}
Vector3 FaceNormal(const CarTriangle& face) { return Cross(face.at[1] - face.at[0], face.at[2] - face.at[0]); }
Vector3 Mirrored(Vector3 p) { return {-p.x, p.y, p.z}; }

}  // namespace

void CarTriangles::Add(Vector3 a, Vector3 b, Vector3 c) {
    if (Cross(b - a, c - a).Length() < 1e-6f) return;
    all.push_back({{a, b, c}, piece, tint, smoothing});
}

void CarTriangles::AddBothSides(Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
    AddQuad(a, b, c, d);
    AddQuad(Mirrored(d), Mirrored(c), Mirrored(b), Mirrored(a));
}

void CarTriangles::Smooth(float creaseDegrees) {
    std::map<std::tuple<int, int, int>, std::vector<const CarTriangle*>> around;
    for (const CarTriangle& face : all)
        for (Vector3 corner : face.at) around[KeyOf(corner)].push_back(&face);
    float limit = std::cos(creaseDegrees * degreesToRadians);
    for (CarTriangle& face : all) {
        Vector3 own = FaceNormal(face).Normalized();
        for (int i = 0; i < 3; ++i) {
            Vector3 sum;
            for (const CarTriangle* other : around[KeyOf(face.at[i])]) {
                if (other->smoothing != face.smoothing) continue;
                Vector3 normal = FaceNormal(*other);
                if (Dot(normal.Normalized(), own) >= limit) sum += normal;
            }
            face.normals[i] = sum.Length() > 0 ? sum.Normalized() : own;
        }
    }
}

std::shared_ptr<Mesh> CarTriangles::MakeMesh(CarPiece wanted) const {
    auto mesh = std::make_shared<Mesh>();
    mesh->triangles.resize(1);
    std::map<std::tuple<int, int, int, int, int, int, int, uint32_t>, uint32_t> known;
    for (const CarTriangle& face : all) {
        if (face.piece != wanted) continue;
        CarView view = ViewOf(FaceNormal(face).Normalized());
        uint32_t tint = uint32_t(face.tint.r) << 24 | uint32_t(face.tint.g) << 16 | uint32_t(face.tint.b) << 8 | face.tint.a;
        for (int i = 0; i < 3; ++i) {
            auto [x, y, z] = KeyOf(face.at[i]);
            Vector3 n = face.normals[i];
            auto key = std::make_tuple(x, y, z, int(std::lround(n.x * 100)), int(std::lround(n.y * 100)), int(std::lround(n.z * 100)), int(view), tint);
            auto [entry, isNew] = known.emplace(key, uint32_t(mesh->positions.size()));
            if (isNew) {
                mesh->positions.push_back(face.at[i]);
                mesh->normals.push_back(n);
                mesh->colors.push_back(face.tint);
                Vector3 half{std::fabs(face.at[i].x), face.at[i].y, face.at[i].z};
                mesh->uvs.push_back(PlaceInPicture(view, half));
            }
            mesh->triangles[0].push_back(entry->second);
        }
    }
    if (mesh->positions.empty()) return nullptr;
    mesh->uvs2 = mesh->uvs;  // decals lie on the same picture
    return mesh;
}

// The picture, from below: both sides as one, half of the top, half of front and rear at twice the size.
namespace {
constexpr float length = 5.0f, halfWidth = 1.0f, sideHeight = 1.5f, endHeight = 1.2f;
}

CarView ViewOf(Vector3 normal) {
    Vector3 n{std::fabs(normal.x), std::fabs(normal.y), std::fabs(normal.z)};
    if (n.y > 0.72f && n.y > n.z) return CarView::Top;
    if (n.x >= n.z * 0.9f && n.x > 0.25f) return CarView::Side;
    if (n.y > 0.8f * n.z + 0.2f) return CarView::Top;
    return normal.z > 0 ? CarView::Front : CarView::Rear;
}

Vector2 PlaceInPicture(CarView view, Vector3 point) {
    float along = point.z / length + 0.5f, out = std::min(point.x / halfWidth, 1.0f);
    switch (view) {
        case CarView::Side: return {along, 0.005f + Clamp01(point.y / sideHeight) * 0.29f};
        case CarView::Top: return {along, 0.305f + out * 0.19f};
        case CarView::Front: return {0.015f + out * 0.375f, 0.505f + Clamp01(point.y / endHeight) * 0.47f};
        default: return {0.415f + out * 0.375f, 0.505f + Clamp01(point.y / endHeight) * 0.47f};
    }
}

}  // namespace cars
