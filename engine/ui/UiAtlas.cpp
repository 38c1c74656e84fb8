#include "engine/ui/UiAtlas.h"

#include "engine/render/Texture.h"
#include "engine/ui/LookPictures.h"

namespace engine {

namespace {
constexpr int gap = 1;  ///< between areas: neighbours must not bleed in when pictures are scaled

struct State {
    std::shared_ptr<Texture> texture;
    int x = 0, y = 0, rowHeight = 0;  ///< where the next area goes
    uint32_t generation = 0;
    Rect white;
    bool isFull = false;
};
State atlas;

void StartAnew() {
    if (!atlas.texture) {
        atlas.texture = std::make_shared<Texture>(1, 1);
        atlas.texture->isRepeated = atlas.texture->hasMipMaps = false;
    }
    atlas.texture->SetPixels(UiAtlas::size, UiAtlas::size,
                             std::vector<Color32>(size_t(UiAtlas::size) * UiAtlas::size, Color32(255, 255, 255, 0)));
    atlas.x = atlas.y = 4;  // the corner stays empty: texture coordinates (0, 0) show nothing
    atlas.rowHeight = 0;
    atlas.isFull = false;
    ++atlas.generation;
    atlas.white = UiAtlas::Add(4, 4, std::vector<Color32>(16));
    look::AddPictures();  // always the first ones, so that they keep their places
}
}  // namespace

void UiAtlas::Stop() {
    uint32_t generation = atlas.generation;
    atlas = {};
    atlas.generation = generation;
}

Rect UiAtlas::Add(int width, int height, const std::vector<Color32>& pixels) {
    if (!atlas.texture) StartAnew();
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
        for (int column = 0; column < width; ++column)
            atlas.texture->SetPixel(atlas.x + column, atlas.y + row, pixels[size_t(row) * width + column]);
    Rect area{float(atlas.x), float(atlas.y), float(width), float(height)};
    atlas.x += width + gap;
    atlas.rowHeight = std::max(atlas.rowHeight, height);
    return area;
}

uint32_t UiAtlas::Generation() { return atlas.generation; }
Vector2 UiAtlas::WhiteUv() {
    if (!atlas.texture) StartAnew();
    return atlas.white.Center() / size;
}
const std::shared_ptr<engine::Texture>& UiAtlas::Texture() {
    if (!atlas.texture) StartAnew();
    return atlas.texture;
}
void UiAtlas::RenewIfFull() {
    if (atlas.isFull) StartAnew();
}

}  // namespace engine
