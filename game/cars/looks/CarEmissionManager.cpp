/*
 * Owns the scene object that carries the CarEmissionEffect, keeps it at the pose of the player's
 * car and passes on its texture. CreateEmissionEffect has to come first; before it, and after
 * Clear, Update does nothing and the texture is null.
 */
#include "game/cars/looks/CarEmissionManager.h"

#include "engine/render/RenderTexture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/looks/CarEmissionEffect.h"
#include "game/core/ProfileTool.h"

void CarEmissionManager::CreateEmissionEffect() {
    emissionEffectObj = SceneObject::Find("EmissionObject");
    if (!emissionEffectObj) emissionEffectObj = SceneObject::Create("EmissionObject");
    carEmission = &emissionEffectObj->AddComponent<CarEmissionEffect>();
}

void CarEmissionManager::Update(Transform* localCar) {
    if (!emissionEffectObj || !localCar) return;
    ProfileSample sample("CarEmissionEffect.Update");
    emissionEffectObj->Place().SetPose(localCar->Position(), localCar->Rotation());
}

void CarEmissionManager::Clear() {
    if (emissionEffectObj) emissionEffectObj->Destroy();
    emissionEffectObj = nullptr;
    carEmission = nullptr;
}

// Also null while the effect is still waiting for its material or found no camera.
std::shared_ptr<Texture> CarEmissionManager::GetEmissionScreenTexture() const {
    return carEmission ? carEmission->GetRenderTexture() : nullptr;
}
