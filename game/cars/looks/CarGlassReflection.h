// Lets a car mirror its own reflection probe instead of the scene's surroundings.
#pragma once

#include <memory>

#include "game/core/Game.h"

namespace engine {
class ReflectionProbe;
}
class CarShowSystem;

class CarGlassReflection {
public:
    void Init(SceneObject& car);
    void Update();
    void ToggleDynamicEnvMap(bool bChecked);
    void ResetReflectMap();
    void SetCarMaterialValues(float smooth);
    void Clear();  ///< switches the probe off

private:
    Ref<ReflectionProbe> reflProbe;
    std::shared_ptr<CarShowSystem> carShowSystem;
    Ref<SceneObject> carObj;
    bool isUsingEnvMap = false, settingCubeMap = false;
    float defaultSmoothness = 0.5f, realtimeEnviornmentSmoothness = 1;
};
