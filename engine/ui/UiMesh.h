// What a graphic draws: a few triangles in its own space, the pivot of its rectangle at the origin, y up.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/Math.h"

namespace engine {

struct UiVertex {
    Vector3 position;
    Color32 color;
    Vector2 uv;   ///< in the graphic's texture, y up
    Vector2 uv2;  ///< free for materials of one's own
    Vector3 normal{0, 0, -1};
    Vector4 tangent{1, 0, 0, -1};
};

/// Corners of a quad go lower left, upper left, upper right, lower right.
class UiMesh {
public:
    std::vector<UiVertex> vertices;
    std::vector<uint32_t> indices;  ///< three per triangle

    void Clear() { vertices.clear(), indices.clear(); }
    void AddQuad(const UiVertex corners[4]);
    void AddQuad(Rect place, Rect uv, Color32 color);
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
};

}  // namespace engine
