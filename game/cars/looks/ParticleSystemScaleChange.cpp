#include "game/cars/looks/ParticleSystemScaleChange.h"

#include "engine/classes/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/render/SmoothFollowCamera.h"

void ParticleSystemScaleChange::Describe(ClassDescription<ParticleSystemScaleChange>& about) {
    about.Field("carObject", &ParticleSystemScaleChange::carObject);
    about.Field("endScale", &ParticleSystemScaleChange::endScale);
}

void ParticleSystemScaleChange::OnCreate() {
    if (Ref<ParticleRenderer> renderer = GetComponent<ParticleRenderer>()) material = renderer->OwnMaterial();
    FindCar();
}
void ParticleSystemScaleChange::OnStart() {
    if (material) OriginalScale = material->GetFloat("_ScaleFactor");
}
void ParticleSystemScaleChange::OnFrame() {
    if (carEffectController.expired()) FindCar();
}

void ParticleSystemScaleChange::FindCar() {
    if (!carObject) {
        Ref<SceneObject> camera = SceneObject::Find("TraceCamera");
        Ref<SmoothFollowCamera> follower = camera ? camera->GetComponent<SmoothFollowCamera>() : nullptr;
        if (follower && follower->target) carObject = &follower->target->Owner();
    }
    Ref<BaseCar> car = carObject ? carObject->GetComponent<BaseCar>() : nullptr;
    if (car) carEffectController = car->carFxCtrl;
}
