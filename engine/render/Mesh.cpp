/*
 * Empties meshes and derives bounds and normals from their positions and triangles. LocalBounds
 * computes again only when `version` differs from the one it last saw; a mesh without positions
 * gets default bounds.
 */
#include "engine/render/Mesh.h"

namespace engine {

void Mesh::Clear() {
    positions.clear(), normals.clear(), tangents.clear(), uvs.clear(), uvs2.clear(), colors.clear(), triangles.clear();
    Changed();
}

const Bounds& Mesh::LocalBounds() const {
    if (boundsVersion == version) return bounds;
    bounds = positions.empty() ? Bounds{} : Bounds{positions[0], positions[0]};
    for (Vector3 p : positions) bounds.Include(p);
    boundsVersion = version;
    return bounds;
}

void Mesh::ComputeNormals() {
    // Starts from zero, since each triangle adds to its three corners; shared vertices thus end up
    // with a blend of their neighbours.
    normals.assign(positions.size(), {});
    for (auto& indices : triangles)
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {
            uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
            // Not normalised: large triangles count for more.
            Vector3 normal = Cross(positions[b] - positions[a], positions[c] - positions[a]);
            normals[a] += normal, normals[b] += normal, normals[c] += normal;
        }
    for (Vector3& normal : normals) normal = normal.Normalized();
    Changed();
}

}  // namespace engine
