/*
 * Puts the texture of a car's own reflection probe on its glass and changes the smoothness of the
 * painted parts to match. Init has to find the probe first; without one, no show system is taken
 * and the other methods change nothing on the car.
 */
#include "game/cars/looks/CarGlassReflection.h"

#include "engine/render/Light.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarShowSystem.h"
#include "game/ui/UIManager.h"

void CarGlassReflection::Init(SceneObject& car) {
    carObj = &car;
    Ref<SceneObject> surroundings = car.Place().Find("EnvironmentRefl");
    reflProbe = surroundings ? surroundings->GetComponent<ReflectionProbe>() : nullptr;
    if (!reflProbe) return;
    reflProbe->SetEnabled(false);
    if (Ref<BaseCar> entity = car.GetComponent<BaseCar>()) carShowSystem = entity->GetCarShowSystem();
}

void CarGlassReflection::Update() {
    if (isUsingEnvMap) {
        if (settingCubeMap) ResetReflectMap();
        return;
    }
    if (!reflProbe || !carObj) return;
    Ref<SceneObject> panels = UIManager::instance()->panelLayer();
    // While the own map is not in use, the probe may stay on only as long as the "SingleRace"
    // panel exists.
    if (!panels || !panels->Place().Find("SingleRace")) reflProbe->SetEnabled(false);
}

void CarGlassReflection::ResetReflectMap() {
    if (!reflProbe || !carShowSystem) return;
    carShowSystem->SetGlassReflectionMap(reflProbe->texture);
    isUsingEnvMap = true;
    settingCubeMap = false;
    SetCarMaterialValues(realtimeEnviornmentSmoothness);
}

void CarGlassReflection::ToggleDynamicEnvMap(bool bChecked) {
    // Only switching off is handled here; ResetReflectMap is what puts the own map into use.
    if (bChecked) return;
    isUsingEnvMap = false;
    SetCarMaterialValues(defaultSmoothness);
}

void CarGlassReflection::SetCarMaterialValues(float smooth) {
    if (!carShowSystem) return;
    // The glass is not among these parts: it gets the map, while the paint gets the smoothness.
    for (CarParts part : {CarParts::Body, CarParts::Spoiler, CarParts::Cover})
        carShowSystem->SetMaterialFloatValue("_Smoothness", smooth, part);
}

void CarGlassReflection::Clear() {
    if (reflProbe) reflProbe->SetEnabled(false);
    reflProbe = nullptr;
    carObj = nullptr;
}
