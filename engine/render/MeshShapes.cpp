/*
 * Builds meshes from a few measures: each function fills a new Mesh with positions, normals and
 * uvs side by side, so that one index reads all three, and joins them in a single list of
 * triangles. Corners run clockwise for somebody who sees the front, with x to the right, y up and
 * z away. Vertices are shared within a smooth surface but doubled where the normal or the texture
 * coordinate jumps.
 */
#include "engine/render/MeshShapes.h"

namespace engine {

std::shared_ptr<Mesh> MakeQuad(float width, float height) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Quad";
    float x = width / 2, y = height / 2;
    mesh->positions = {{-x, -y, 0}, {-x, y, 0}, {x, y, 0}, {x, -y, 0}};
    mesh->normals.assign(4, {0, 0, -1});
    mesh->uvs = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    mesh->triangles = {{0, 1, 2, 0, 2, 3}};
    return mesh;
}

std::shared_ptr<Mesh> MakeBox(Vector3 size) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Cube";
    mesh->triangles.resize(1);
    static constexpr Vector3 normals[] = {{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}};
    // Four vertices for each face, 24 in the end, since the three faces that meet at a corner need
    // different normals there.
    for (Vector3 normal : normals) {
        // The top and bottom cannot take the y axis as up: it is parallel to their normal, and the
        // cross product would be zero.
        Vector3 up = normal.y == 0 ? Vector3::Up() : Vector3::Forward() * normal.y;
        Vector3 right = Cross(up, -normal);  // as seen by somebody who looks at this face
        auto first = uint32_t(mesh->positions.size());
        for (Vector2 corner : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}}) {
            // Corners of 0 .. 1 become -1 .. 1: with size (2, 4, 6) the corner (1, 1) of the -z
            // face is (1, 1, -1), scaled to (1, 2, -3).
            mesh->positions.push_back(
                Scale(normal + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1), size * 0.5f));
            mesh->normals.push_back(normal);
            mesh->uvs.push_back(corner);
        }
        auto& indices = mesh->triangles[0];
        indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    return mesh;
}

std::shared_ptr<Mesh> MakeSphere(float radius, int rings, int sides) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Sphere";
    mesh->triangles.resize(1);
    // One column more than sides: the last lies on the first but has u 0 instead of 1, or the
    // texture would run backwards across the last strip. Both counts divide, so neither may be 0.
    for (int ring = 0; ring <= rings; ++ring)
        for (int side = 0; side <= sides; ++side) {
            float down = pi * ring / rings, around = 2 * pi * side / sides;
            Vector3 normal{std::sin(down) * std::sin(around), std::cos(down), std::sin(down) * std::cos(around)};
            mesh->positions.push_back(normal * radius);
            mesh->normals.push_back(normal);
            mesh->uvs.push_back({1 - float(side) / sides, 1 - float(ring) / rings});
        }
    for (int ring = 0; ring < rings; ++ring)
        for (int side = 0; side < sides; ++side) {
            uint32_t a = uint32_t(ring * (sides + 1) + side), b = a + 1, c = a + uint32_t(sides) + 1, d = c + 1;
            auto& indices = mesh->triangles[0];
            // At a pole the whole ring is one point, so a and b, or c and d, coincide and that
            // triangle would have no area. 16 rings and 24 sides leave 720 triangles.
            if (ring > 0) indices.insert(indices.end(), {a, c, b});
            if (ring < rings - 1) indices.insert(indices.end(), {b, c, d});
        }
    return mesh;
}

std::shared_ptr<Mesh> MakeGround(float width, float length, int cells, float metresPerTile) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Ground";
    mesh->triangles.resize(1);
    for (int row = 0; row <= cells; ++row)
        for (int column = 0; column <= cells; ++column) {
            Vector3 at{width * (float(column) / cells - 0.5f), 0, length * (float(row) / cells - 0.5f)};
            mesh->positions.push_back(at);
            mesh->normals.push_back(Vector3::Up());
            // Taken from metres, so more cells leave the pattern as it is. 20 m at 4 m per tile
            // run from -2.5 to 2.5, which counts on a repeating texture.
            mesh->uvs.push_back({at.x / metresPerTile, at.z / metresPerTile});
        }
    for (int row = 0; row < cells; ++row)
        for (int column = 0; column < cells; ++column) {
            // b lies one row on in z: with 2 cells a row has 3 vertices, so row 1, column 1 gives
            // a = 4 and b = 7.
            uint32_t a = uint32_t(row * (cells + 1) + column), b = a + uint32_t(cells) + 1;
            auto& indices = mesh->triangles[0];
            indices.insert(indices.end(), {a, b, b + 1, a, b + 1, a + 1});
        }
    return mesh;
}

std::shared_ptr<Mesh> MakeCylinder(float radius, float height, int sides) {
    auto mesh = std::make_shared<Mesh>();
    mesh->name = "Cylinder";
    mesh->triangles.resize(1);
    auto& indices = mesh->triangles[0];
    auto add = [&](Vector3 position, Vector3 normal, Vector2 uv) {
        mesh->positions.push_back(position), mesh->normals.push_back(normal), mesh->uvs.push_back(uv);
    };
    for (int side = 0; side <= sides; ++side) {
        float share = float(side) / sides;
        Vector3 out{std::sin(2 * pi * share), 0, std::cos(2 * pi * share)};
        add(out * radius - Vector3::Up() * (height / 2), out, {1 - share, 0});
        add(out * radius + Vector3::Up() * (height / 2), out, {1 - share, 1});
        // The last pair only closes the seam and has no neighbour to join.
        if (side == sides) break;
        auto a = uint32_t(side * 2);
        indices.insert(indices.end(), {a, a + 3, a + 1, a, a + 2, a + 3});
    }
    // The caps need vertices of their own, as their normals point along the axis. Seen from below
    // the angle runs the other way, so the lower cap swaps two corners to face outward.
    for (float end : {1.0f, -1.0f}) {
        auto center = uint32_t(mesh->positions.size());
        add({0, end * height / 2, 0}, {0, end, 0}, {0.5f, 0.5f});
        for (int side = 0; side <= sides; ++side) {
            float angle = 2 * pi * side / sides;
            Vector3 out{std::sin(angle), 0, std::cos(angle)};
            add(out * radius + Vector3::Up() * (end * height / 2), {0, end, 0}, {out.x / 2 + 0.5f, out.z / 2 + 0.5f});
            if (side == sides) break;
            uint32_t a = center + 1 + uint32_t(side);
            if (end > 0) indices.insert(indices.end(), {center, a, a + 1});
            else indices.insert(indices.end(), {center, a + 1, a});
        }
    }
    return mesh;
}

}  // namespace engine
