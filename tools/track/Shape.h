// Triangles with colours, put together face by face.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/render/Mesh.h"

namespace track {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

class Shape {
public:
    /// Corners clockwise, seen from the front; one normal for the whole face.
    void Triangle(Vector3 a, Vector3 b, Vector3 c, Color color);
    void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Color color);
    void Quad(const Vector3 (&corners)[4], const Vector3 (&normals)[4], const Vector2 (&uvs)[4], Color color);
    /// Another shape's triangles, turned, scaled and moved.
    void Add(const Shape& other, const engine::Matrix4& place, Color tint = {});

    bool IsEmpty() const { return positions.empty(); }
    const std::vector<Vector3>& Positions() const { return positions; }  ///< three per triangle
    const std::vector<Color>& Colors() const { return colors; }
    std::string MeshFile() const;       ///< for drawing
    std::string SolidMeshFile() const;  ///< for colliders: corners only, shared

private:
    std::vector<Vector3> positions, normals;
    std::vector<Color> colors;
    std::vector<Vector2> uvs;
};

}  // namespace track
