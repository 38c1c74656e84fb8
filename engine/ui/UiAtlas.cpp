#include "engine/ui/UiAtlas.h"

#include "engine/render/Texture.h"
#include "engine/ui/LookPictures.h"

namespace engine {

namespace {
constexpr int gap = 1;  ///< between areas: neighbours must not bleed in when pictures are scaled

struct State {
    std::vector<Color32> pixels;
    std::shared_ptr<Texture> texture;
    int x = 0, y = 0, rowHeight = 0;  ///< where the next area goes
    int dirtyFrom = UiAtlas::size, dirtyTo = 0;
    uint32_t generation = 0;
    Rect white;
    bool isFull = false;
};
State atlas;

void StartAnew() {
    atlas.pixels.assign(size_t(UiAtlas::size) * UiAtlas::size, Color32(255, 255, 255, 0));
    atlas.x = atlas.y = 4;  // the corner stays empty: texture coordinates (0, 0) show nothing
    atlas.rowHeight = 0;
    atlas.dirtyFrom = 0, atlas.dirtyTo = UiAtlas::size;
    atlas.isFull = false;
    ++atlas.generation;
    atlas.white = UiAtlas::Add(4, 4, std::vector<Color32>(16));
    look::AddPictures();  // always the first ones, so that they keep their places
}
}  // namespace

void UiAtlas::Start() {
    StartAnew();
}

void UiAtlas::Stop() {
    uint32_t generation = atlas.generation;
    atlas = {};
    atlas.generation = generation;
}

Rect UiAtlas::Add(int width, int height, const std::vector<Color32>& pixels) {
    if (atlas.pixels.empty()) StartAnew();
    if (atlas.x + width + gap > size) {
        atlas.x = gap;
        atlas.y += atlas.rowHeight + gap;
        atlas.rowHeight = 0;
    }
    if (atlas.y + height + gap > size || width + 2 * gap > size) {
        atlas.isFull = true;
        return {};
    }
    for (int row = 0; row < height; ++row)
        std::copy_n(&pixels[size_t(row) * width], width, &atlas.pixels[size_t(atlas.y + row) * size + atlas.x]);
    Rect area{float(atlas.x), float(atlas.y), float(width), float(height)};
    atlas.x += width + gap;
    atlas.rowHeight = std::max(atlas.rowHeight, height);
    atlas.dirtyFrom = std::min(atlas.dirtyFrom, atlas.y);
    atlas.dirtyTo = std::max(atlas.dirtyTo, atlas.y + height);
    return area;
}

uint32_t UiAtlas::Generation() { return atlas.generation; }
Vector2 UiAtlas::WhiteUv() {
    if (atlas.pixels.empty()) StartAnew();
    return atlas.white.Center() / size;
}
const std::shared_ptr<engine::Texture>& UiAtlas::Texture() {
    if (atlas.pixels.empty()) StartAnew();
    if (!atlas.texture) { atlas.texture = std::make_shared<engine::Texture>(); atlas.texture->w = atlas.texture->h = size; }
    return atlas.texture;
}
void UiAtlas::Upload() {}
void UiAtlas::RenewIfFull() {
    if (atlas.isFull) StartAnew();
}

}  // namespace engine
namespace engine { const std::vector<Color32>& AtlasPixelsForDebug() { return atlas.pixels; } }
