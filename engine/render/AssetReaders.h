// How pictures, shaders and materials are read from bundles.
//
// A material is JSON:
//     { "shader": "World", "keywords": ["LIGHT_MAP"], "queue": 2000,
//       "values": { "_Color": [1, 0.5, 0.2, 1], "_Smoothness": 0.8 },
//       "textures": { "_MainTex": "bricks", "_Cube": "scenes/harbour:sky" } }
// Textures are named as "asset" of the same bundle or as "bundle:asset"; a shader by its name, or in the same two ways.
#pragma once

#include <memory>
#include <string>

namespace engine {

class Material;

void AddRenderAssetReaders();
/// Throws what a person can mend: file, and what is wrong in it.
std::shared_ptr<Material> ReadMaterial(const std::string& bundle, const std::string& name, const std::string& text);

}  // namespace engine
