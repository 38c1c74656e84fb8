// Simple meshes made by code. All are 1 m in size and stand around the origin.
#pragma once

#include <memory>

#include "engine/render/Mesh.h"

namespace engine {

/// In the xy plane, seen from -z; turned by Euler (90, 0, 0) it faces up.
std::shared_ptr<Mesh> MakeQuad(float width = 1, float height = 1);
std::shared_ptr<Mesh> MakeBox(Vector3 size = Vector3::One());
std::shared_ptr<Mesh> MakeSphere(float radius = 0.5f, int rings = 16, int sides = 24);
std::shared_ptr<Mesh> MakeGround(float width, float length, int cells = 1, float metresPerTile = 4);  ///< faces up
std::shared_ptr<Mesh> MakeCylinder(float radius = 0.5f, float height = 1, int sides = 16);

}  // namespace engine
