/*
 * Maps a name to a shared texture. The four pictures made here are built together on the first
 * call and then kept until the program ends, while "sky" is looked up in the current environment
 * at each call.
 */
#include "engine/render/StockTextures.h"

#include "engine/render/Light.h"
#include "engine/render/Texture.h"

namespace engine {

namespace {
std::shared_ptr<Texture> MakeEven(Color32 color) {
    auto texture = std::make_shared<Texture>(4, 4, color);
    texture->isSmooth = texture->hasMipMaps = false;  // there is nothing to blend
    return texture;
}

std::shared_ptr<Texture> MakeSoft() {
    constexpr int size = 64;
    auto texture = std::make_shared<Texture>(size, size);
    texture->isRepeated = false;
    std::vector<Color32> pixels;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            Vector2 out{(x + 0.5f) / size * 2 - 1, (y + 0.5f) / size * 2 - 1};
            // 1 in the middle, 0 from the inscribed circle outwards, so the corners stay clear.
            // The alpha smooths this: 0.5 stays 0.25 * 2 = 0.5, but 0.75 becomes 0.5625 * 1.5 =
            // 0.84.
            float inside = Clamp01(1 - out.Length());
            pixels.push_back(Color{1, 1, 1, inside * inside * (3 - 2 * inside)});
        }
    texture->SetPixels(std::move(pixels));
    return texture;
}
}  // namespace

const std::shared_ptr<Texture>& StockTexture(std::string_view name) {
    static const auto black = MakeEven({0, 0, 0});
    static const auto gray = MakeEven({128, 128, 128});
    static const auto clear = MakeEven({0, 0, 0, 0});
    static const auto soft = MakeSoft();
    if (name == "sky") return Environment::Current().Reflection();
    return name == "black"   ? black
           : name == "gray"  ? gray
           : name == "clear" ? clear
           : name == "soft"  ? soft
                             : Texture::White();
}

}  // namespace engine
