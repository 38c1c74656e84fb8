// Simple meshes that content describes: { "box": [2, 1, 4] }, { "sphere": 0.5 }, { "cylinder": [radius, height] },
// { "quad": [width, height] }, { "ground": [width, length] }. All in metres.
#pragma once

#include <memory>
#include <string_view>

namespace engine {

class Mesh;

std::shared_ptr<Mesh> ReadShape(std::string_view text);  ///< throws for an unknown one

}  // namespace engine
