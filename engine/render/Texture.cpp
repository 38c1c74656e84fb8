/*
 * Keeps a picture in main memory and converts it from and to picture files with stb, which is
 * compiled in here with static linkage. Changes to existing pixels pass through MarkRows, which
 * widens the range of touched rows and raises the version. Files start with the top row, so both
 * loading and saving turn the rows around.
 */
#include "engine/render/Texture.h"

#include <algorithm>
#include <cstring>

#include "engine/classes/Describe.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace engine {

void Texture::Describe(ClassDescription<Texture>& about) {
    about.ForScripts();
    about.Property(
        "name", [](Texture& self) { return self.name; }, [](Texture& self, std::string name) { self.name = name; });
    about.Property("width", &Texture::Width);
    about.Property("height", &Texture::Height);
    about.NotForScripts();
    about.Field("isSmooth", &Texture::isSmooth);
    about.Field("isRepeated", &Texture::isRepeated);
}

// Sizes below 1 become 1, so there is at least one pixel. The pixel count needs width and height
// to be declared before pixels, and this-> picks the clamped members instead of the parameters of
// the same name.
Texture::Texture(int width, int height, Color32 fill)
    : width(std::max(width, 1)), height(std::max(height, 1)), pixels(size_t(this->width) * this->height, fill) {
    dirty = {0, this->height};
}

std::shared_ptr<Texture> Texture::FromPicture(const std::string& bytes) {
    auto texture = std::make_shared<Texture>();
    return texture->LoadPicture(bytes) ? texture : nullptr;
}

const std::shared_ptr<Texture>& Texture::White() {
    static const auto white = std::make_shared<Texture>(4, 4);
    return white;
}

// Outside coordinates read the nearest border pixel, so x = -3 gives column 0; SetPixel ignores
// them instead.
Color32 Texture::Pixel(int x, int y) const {
    if (pixels.empty()) return {};
    return pixels[size_t(std::clamp(y, 0, height - 1)) * width + std::clamp(x, 0, width - 1)];
}

void Texture::SetPixel(int x, int y, Color32 color) {
    if (x < 0 || y < 0 || x >= width || y >= height || pixels.empty()) return;
    pixels[size_t(y) * width + x] = color;
    MarkRows(y, y + 1);
}

void Texture::SetPixels(std::vector<Color32> all) { SetPixels(width, height, std::move(all)); }

void Texture::SetPixels(int newWidth, int newHeight, std::vector<Color32> all) {
    // Checked before anything is assigned, so the old picture survives a throw.
    if (newWidth <= 0 || newHeight <= 0 || all.size() != size_t(newWidth) * newHeight)
        throw Error("a picture of " + std::to_string(newWidth) + " x " + std::to_string(newHeight) + " got " +
                    std::to_string(all.size()) + " pixels");
    width = newWidth, height = newHeight;
    pixels = std::move(all);
    MarkRows(0, height);
}

// Parts beyond the picture repeat its border through Pixel, and a width or height of zero or less
// gives an empty block.
std::vector<Color32> Texture::Block(int x, int y, int blockWidth, int blockHeight) const {
    std::vector<Color32> block;
    block.reserve(size_t(std::max(blockWidth, 0)) * std::max(blockHeight, 0));
    for (int row = y; row < y + blockHeight; ++row)
        for (int column = x; column < x + blockWidth; ++column) block.push_back(Pixel(column, row));
    return block;
}

void Texture::MarkRows(int first, int end) {
    // An empty range is replaced, as merging with its 0 would pull the start down to row 0.
    // Marking {2, 3} and then {6, 7} gives {2, 7}, with the untouched rows between.
    dirty = dirty.end > dirty.first ? DirtyRows{std::min(dirty.first, first), std::max(dirty.end, end)}
                                    : DirtyRows{first, end};
    ++version;
}

bool Texture::LoadPicture(const std::string& bytes) {
    constexpr int longestSide = 8192;  // a damaged file of a few bytes may claim to be much larger
    int w = 0, h = 0, channels = 0;
    auto* file = reinterpret_cast<const stbi_uc*>(bytes.data());
    // Reads only the header, so that an oversized picture is turned down before its pixels are
    // decoded.
    if (!stbi_info_from_memory(file, int(bytes.size()), &w, &h, &channels) || std::max(w, h) > longestSide)
        return false;
    // The last argument asks for four channels whatever the file holds; the copy below counts on 4
    // bytes per pixel.
    stbi_uc* rows = stbi_load_from_memory(file, int(bytes.size()), &w, &h, &channels, 4);
    if (!rows) return false;
    std::vector<Color32> all(size_t(w) * h);
    // With h = 3, the file's rows 0, 1, 2 land in rows 2, 1, 0.
    for (int row = 0; row < h; ++row)
        std::memcpy(&all[size_t(h - 1 - row) * w], rows + size_t(row) * w * 4, size_t(w) * 4);
    stbi_image_free(rows);
    SetPixels(w, h, std::move(all));
    return true;
}

std::string Texture::ToPng() const {
    std::string bytes;
    if (pixels.empty()) return bytes;
    auto append = [](void* to, void* data, int size) {
        static_cast<std::string*>(to)->append(static_cast<char*>(data), size_t(size));
    };
    // The last row comes first in the file; a negative stride walks upwards.
    stbi_write_png_to_func(append, &bytes, width, height, 4, &pixels[size_t(height - 1) * width], -width * 4);
    return bytes;
}

}  // namespace engine
