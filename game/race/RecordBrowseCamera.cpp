#include "game/race/RecordBrowseCamera.h"

#include <algorithm>

#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/render/SmoothFollowCamera.h"

void RecordBrowseCamera::Describe(ClassDescription<RecordBrowseCamera>& about) {
    about.Field("lookType", &RecordBrowseCamera::lookType);
    about.Field("offset", &RecordBrowseCamera::offset);
}

void RecordBrowseCamera::OnStart() {
    viewPos = Place().ChildCount() == 1 ? Place().Child(0).Position() : Place().Position();
}

void RecordBrowseCamera::OnTriggerEnter(Collider& other) {
    RecordBrowseCameraManager& cameras = RecordBrowseCameraManager::Instance();
    RigidBody* body = other.AttachedBody();
    if (body && cameras.TraceCamera() && &body->Place() == cameras.TraceCamera()->target.Get()) cameras.Add(*this);
}

void RecordBrowseCamera::OnTriggerExit(Collider&) { RecordBrowseCameraManager::Instance().Remove(*this); }

RecordBrowseCameraManager& RecordBrowseCameraManager::Instance() {
    static auto* manager = new RecordBrowseCameraManager;
    return *manager;
}

void RecordBrowseCameraManager::Init(SmoothFollowCamera& traceCam) {
    browseCams.clear();
    traceCamera = &traceCam;
}

void RecordBrowseCameraManager::Add(RecordBrowseCamera& camera) {
    if (std::find(browseCams.begin(), browseCams.end(), &camera) == browseCams.end()) browseCams.push_back(&camera);
}

void RecordBrowseCameraManager::Remove(RecordBrowseCamera& camera) {
    std::erase_if(browseCams, [&](auto& one) { return !one || one.Get() == &camera; });
}

void RecordBrowseCameraManager::Update() {
    auto race = RaceMode::instance()->RaceController();
    if (browseCams.empty() || !traceCamera || !race || race->raceType != RaceType::eRecordRace || !race->isPlaying ||
        !race->localCarScript)
        return;
    Ref<RecordBrowseCamera> camera = browseCams.front();
    if (!camera) return browseCams.clear();

    const Transform& car = race->localCarScript->Place();
    Vector3 beside = car.Position() + car.Rotation() * camera->offset;
    Transform& view = traceCamera->Place();
    switch (camera->lookType) {
        case RecordBrowseCamera::LookType::eLookCarAtFixPoint:
            view.SetPosition(camera->viewPos);
            view.LookAt(car.Position());
            break;
        case RecordBrowseCamera::LookType::eLookForwardAtCarSide:
            view.SetPosition(beside);
            view.LookAt(beside + car.Forward());
            break;
        case RecordBrowseCamera::LookType::eLookBackAtCarFront:
            view.SetPosition(beside);
            view.LookAt(beside - car.Forward());
            break;
        case RecordBrowseCamera::LookType::eLookDownAtCarTop:
            view.SetPosition(beside);
            view.LookAt(beside - car.Up(), car.Forward());
            break;
    }
}
