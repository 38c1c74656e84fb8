#pragma once

#include <memory>

#include "game/core/Singleton.h"

namespace engine { class Texture; }

class CarEmissionManager final : public Singleton<CarEmissionManager> {
public:
    void CreateEmissionEffect() {}
    void Clear() {}
    std::shared_ptr<engine::Texture> GetEmissionScreenTexture() const { return nullptr; }
};
