#include "engine/ui/UiMesh.h"

namespace engine {

void UiMesh::AddQuad(const UiVertex corners[4]) {
    auto first = uint32_t(vertices.size());
    vertices.insert(vertices.end(), corners, corners + 4);
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first, first + 2, first + 3);
}

void UiMesh::AddQuad(Rect place, Rect uv, Color32 color) {
    UiVertex corners[4] = {{.position = {place.x, place.y, 0}, .color = color, .uv = {uv.x, uv.y}},
                           {.position = {place.x, place.Top(), 0}, .color = color, .uv = {uv.x, uv.Top()}},
                           {.position = {place.Right(), place.Top(), 0}, .color = color, .uv = {uv.Right(), uv.Top()}},
                           {.position = {place.Right(), place.y, 0}, .color = color, .uv = {uv.Right(), uv.y}}};
    AddQuad(corners);
}

void UiMesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c) { indices.insert(indices.end(), {a, b, c}); }

}  // namespace engine
