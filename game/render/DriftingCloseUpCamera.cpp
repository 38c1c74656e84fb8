#include "game/render/DriftingCloseUpCamera.h"

#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/scene/LayerMask.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/physics/CarDynamicSystem.h"

void DriftingCloseUpCamera::Describe(ClassDescription<DriftingCloseUpCamera>& about) {
    about.Property(
        "driftCloseUpAreaLayer",
        [](const DriftingCloseUpCamera& self) { return LayersOfMask(self.driftCloseUpAreaLayer); },
        [](DriftingCloseUpCamera& self, const std::vector<std::string>& names) {
            self.driftCloseUpAreaLayer = MaskOfLayers(names);
        });
    about.Field("cameraTrns", &DriftingCloseUpCamera::cameraTrns);
    about.Field("lookAtTrans", &DriftingCloseUpCamera::lookAtTrans);
}

void DriftingCloseUpCamera::Init() {
    auto child = [this](const char* name) -> Ref<Transform> {
        Ref<SceneObject> found = Place().Find(name);
        return found ? &found->Place() : nullptr;
    };
    if (!cameraTrns) cameraTrns = child("camera");
    if (!lookAtTrans) lookAtTrans = child("lookAt");
    carDync = Owner().GetComponentInParents<CarDynamicSystem>();
    if (cameraTrns && lookAtTrans) viewDistance = (cameraTrns->Position() - lookAtTrans->Position()).Length();
}

void DriftingCloseUpCamera::OnFrame() {
    triggerTimeLength = triggerCloseUpCamera ? triggerTimeLength + Time::FrameTime() : 0;
}

bool DriftingCloseUpCamera::IsArea(const Collider& other) const {
    return driftCloseUpAreaLayer & LayerBit(other.Owner().Layer());
}
void DriftingCloseUpCamera::OnTriggerEnter(Collider& other) {
    if (IsArea(other)) triggerCloseUpCamera = true;
}
void DriftingCloseUpCamera::OnTriggerExit(Collider& other) {
    if (IsArea(other)) triggerCloseUpCamera = false;
}
