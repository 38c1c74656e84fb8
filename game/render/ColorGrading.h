#pragma once

#include <memory>

#include "game/core/Game.h"

namespace engine { class Texture; }

class ColorGrading final : public Component {
public:
    static void Describe(ClassDescription<ColorGrading>&) {}
    std::shared_ptr<Texture> lutTex;
};
