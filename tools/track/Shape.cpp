/*
 * Collects triangles as loose corners in four parallel arrays: positions, normals, colours and
 * UVs, three entries per triangle. Faces and whole shapes are only ever appended. Equal corners
 * are merged when a mesh is written: Index gives each distinct byte key a number and calls back to
 * store the corner the first time it turns up. The two writers differ only in what goes into that
 * key and what is stored.
 */
#include "tools/track/Shape.h"

#include <cstring>
#include <map>

#include "engine/render/MeshFile.h"

namespace track {

using namespace engine;

void Shape::Triangle(Vector3 a, Vector3 b, Vector3 c, Color color) {
    Vector3 normal = Cross(b - a, c - a).Normalized();
    // A triangle without area has no normal and is dropped, so callers may let corners coincide.
    if (normal == Vector3()) return;
    for (Vector3 corner : {a, b, c}) {
        positions.push_back(corner);
        normals.push_back(normal);
        colors.push_back(color);
        // Keeps the four arrays equally long, as Add and MeshFile read them with one index.
        uvs.push_back({});
    }
}

void Shape::Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color) {
    // Split along a–c, and each half gets its own normal, so a twisted quad shows a crease there.
    Triangle(a, b, c, color);
    Triangle(a, c, d, color);
}

void Shape::Quad(const Vector3 (&corners)[4], const Vector3 (&cornerNormals)[4], const Vector2 (&cornerUvs)[4],
                 Color color) {
    for (int corner : {0, 1, 2, 0, 2, 3}) {
        positions.push_back(corners[corner]);
        normals.push_back(cornerNormals[corner]);
        colors.push_back(color);
        uvs.push_back(cornerUvs[corner]);
    }
}

void Shape::Add(const Shape& other, const Matrix4& place, Color tint) {
    for (size_t i = 0; i < other.positions.size(); ++i) {
        positions.push_back(place.Point(other.positions[i]));
        // The matrix may scale, so the length is brought back to 1.
        normals.push_back(place.Direction(other.normals[i]).Normalized());
        colors.push_back(other.colors[i] * tint);
        uvs.push_back(other.uvs[i]);
    }
}

namespace {
/// Equal corners once.
template <class Key, class Put>
std::vector<uint32_t> Index(size_t count, Key&& keyOf, Put&& put) {
    std::map<std::string, uint32_t> known;
    std::vector<uint32_t> indices;
    for (size_t i = 0; i < count; ++i) {
        // The size is read before the insertion, so numbers run 0, 1, 2 in order of first
        // appearance and match the places that `put` fills. Corners A B C A C D give 0 1 2 0 2 3.
        auto [found, isNew] = known.emplace(keyOf(i), uint32_t(known.size()));
        if (isNew) put(i);
        indices.push_back(found->second);
    }
    return indices;
}
template <class T>
void Append(std::string& key, const T& value) {
    // Compares bits, not values: 0 and -0 count as different. Types with padding would not do as
    // T.
    key.append(reinterpret_cast<const char*>(&value), sizeof value);
}
}  // namespace

std::string Shape::MeshFile() const {
    Mesh mesh;
    bool hasUvs = std::any_of(uvs.begin(), uvs.end(), [](Vector2 uv) { return uv.x != 0 || uv.y != 0; });
    auto key = [&](size_t i) {
        std::string key;
        // Colours count as equal once they agree as Color32; the first corner's full colour is the
        // one kept.
        Append(key, positions[i]), Append(key, normals[i]), Append(key, uvs[i]), Append(key, Color32(colors[i]));
        return key;
    };
    mesh.triangles = {Index(positions.size(), key, [&](size_t i) {
        mesh.positions.push_back(positions[i]);
        mesh.normals.push_back(normals[i]);
        mesh.colors.push_back(colors[i]);
        if (hasUvs) mesh.uvs.push_back(uvs[i]);
    })};
    return WriteMesh(mesh);
}

std::string Shape::SolidMeshFile() const {
    Mesh mesh;
    auto key = [&](size_t i) {
        std::string key;
        // Normals and colours are no part of this key, so faces that meet at an edge share its
        // corners: a box needs 8, not 24.
        Append(key, positions[i]);
        return key;
    };
    mesh.triangles = {Index(positions.size(), key, [&](size_t i) { mesh.positions.push_back(positions[i]); })};
    return WriteMesh(mesh);
}

}  // namespace track
