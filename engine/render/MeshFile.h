// How the content build hands meshes over.
#pragma once

#include <memory>
#include <string>

#include "engine/render/Mesh.h"

namespace engine {

std::string WriteMesh(const Mesh& mesh);
std::shared_ptr<Mesh> ReadMesh(const std::string& bytes);  ///< throws for a damaged one

}  // namespace engine
