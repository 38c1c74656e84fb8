#pragma once

#include "game/core/Game.h"

namespace engine { class SurfaceMaterial; }

struct GroundMaterial {
    float grip = 1, resistance = 0, driftRotSpeedScale = 1;
};

class GroundMaterialManager final : public Component {
public:
    static void Describe(ClassDescription<GroundMaterialManager>&) {}
    static GroundMaterialManager* GetInstance() { return nullptr; }
    const GroundMaterial* GetGroundMaterial(const SurfaceMaterial*) const { return nullptr; }
};
