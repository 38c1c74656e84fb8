// Pictures that shaders name as the standard for a texture: "white", "black", "gray", "soft" (a round, soft spot) and
// the cube map "sky", which mirrors the surroundings.
#pragma once

#include <memory>
#include <string_view>

namespace engine {

class Texture;

const std::shared_ptr<Texture>& StockTexture(std::string_view name);  ///< white for an unknown one

}  // namespace engine
