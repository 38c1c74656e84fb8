// Cars glow while they drift: their bodies are drawn once more, with their glow alone, into a picture that their glass
// shows.
#pragma once

#include <memory>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

namespace engine {
class Texture;
}
class CarEmissionEffect;

class CarEmissionManager final : public Singleton<CarEmissionManager> {
public:
    void CreateEmissionEffect();       ///< once per scene
    void Update(Transform* localCar);  ///< once per frame, with the player's car
    void Clear();
    std::shared_ptr<Texture> GetEmissionScreenTexture() const;  ///< null without one

private:
    Ref<SceneObject> emissionEffectObj;
    Ref<CarEmissionEffect> carEmission;
};
