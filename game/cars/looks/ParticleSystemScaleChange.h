// Knows the effects of the car that it belongs to: the one set in its template, else the one that the camera follows.
#pragma once

#include <memory>

#include "game/core/Game.h"

namespace engine {
class Material;
}
class CarEffectController;

class ParticleSystemScaleChange final : public Component {
public:
    static void Describe(ClassDescription<ParticleSystemScaleChange>& about);
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    Ref<SceneObject> carObject;
    float endScale = 1;

private:
    void FindCar();

    std::weak_ptr<CarEffectController> carEffectController;
    std::shared_ptr<Material> material;
    float OriginalScale = 1;
};
