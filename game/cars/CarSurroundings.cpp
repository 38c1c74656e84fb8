#include "game/physics/CarSurroundings.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/core/GameConfig.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/race/TestStart.h"
#include "game/track/LapCollector.h"

namespace CarSurroundings {
namespace {

/// A scene may stand without a configuration; then everything is as it is by default.
template <class T>
T Setting(T GameConfig::*value, T otherwise) {
    const GameConfig* config = GameConfig::Instance().Get();
    return config ? config->*value : otherwise;
}

}  // namespace

bool UsesForceModel() { return Setting(&GameConfig::useForceForCalculate, false); }
bool MovesBodiesLate() { return Setting(&GameConfig::enableSyncCarInRenderFrame, false); }
bool HasMovingWheels() { return Setting(&GameConfig::enableWheelVibration, false); }
int TargetFrameRate() { return Setting(&GameConfig::targetFrameRate, 60); }

bool IsWaitingForStart() {
    const RaceState* race = RaceState::Current();
    return race && race->CurrentRaceStatus() < RaceStatus::eRacingContinue;
}

bool IsRaceRunning() {
    const RaceState* race = RaceState::Current();
    return race && race->CurrentRaceStatus() == RaceStatus::eRacingContinue;
}

bool IsMatchOver(const CarDynamicSystem& car) {
    const BaseCar* entity = car.CarScript();
    return entity && entity->IsCarMatchOver();
}

bool IsWhiteBoxTest() { return TestStart::WHITEBOX_TEST_ENABLE; }

const GroundMaterial* GroundMaterialOf(const engine::Collider& ground) {
    GroundMaterialManager* registry = GroundMaterialManager::GetInstance();
    return registry && ground.material ? registry->GetGroundMaterial(ground.material.get()) : nullptr;
}

PassedWayPoint LastWayPoint(const CarDynamicSystem& car) {
    const BaseCar* entity = car.CarScript();
    const LapCollector* laps = entity ? entity->GetLapCollector() : nullptr;
    PassedWayPoint passed;
    passed.last = laps ? laps->GetLastThroughWayPointTrans() : nullptr;
    if (passed.last) laps->GetPointPreAndNextTransform(passed.previous, passed.next, -1);
    return passed;
}

void PassOnTriggerEnter(engine::SceneObject& car, engine::Collider& other) {
    if (Ref<BaseCar> entity = car.GetComponent<BaseCar>()) entity->DoTriggerEnter(other);
}
void PassOnContactEnter(engine::SceneObject& car, const engine::Contact& contact) {
    if (Ref<BaseCar> entity = car.GetComponent<BaseCar>()) entity->DoCollisionEnter(contact);
}
void PassOnContactStay(engine::SceneObject& car, const engine::Contact& contact) {
    if (Ref<BaseCar> entity = car.GetComponent<BaseCar>()) entity->DoCollisionStay(contact);
}
void PassOnContactExit(engine::SceneObject& car, const engine::Contact& contact) {
    if (Ref<BaseCar> entity = car.GetComponent<BaseCar>()) entity->DoCollisionExit(contact);
}

}  // namespace CarSurroundings
