// A car in the world it drives in: contacts, triggers, the ground under it and its way along the track.
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/BuffStateSystem.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/CarOperateFeedbackSystem.h"
#include "game/cars/RecordModel.h"
#include "game/cars/collision/CarCollisionProcessor.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/cars/looks/GroundMaterialManager.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DeadZone.h"
#include "game/physics/WheelCollision.h"
#include "game/render/WeatherModule.h"
#include "game/track/ItemManager.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelManager.h"
#include "game/track/WaypointGizmos.h"

using CarSurroundings::UsesForceModel;

namespace {
RaceState* PlayingRace() {
    RaceState* race = RaceState::Current();
    return race && race->isPlaying ? race : nullptr;
}

void TouchSceneItem(RaceState& race, SceneObject& item, SceneObject& car) {
    if (race.LevelMgr()) ItemManager::ActiveItem(item, car);
}
}  // namespace

void BaseCar::OnTriggerEnter(Collider& other) {
    if (!UsesForceModel()) DoTriggerEnter(other);
}
void BaseCar::OnContactEnter(const Contact& collision) {
    if (!UsesForceModel()) DoCollisionEnter(collision);
}
void BaseCar::OnContactStay(const Contact& collision) {
    if (!UsesForceModel()) DoCollisionStay(collision);
}
void BaseCar::OnContactExit(const Contact& collision) {
    if (!UsesForceModel()) DoCollisionExit(collision);
}

void BaseCar::DoTriggerEnter(Collider& other) {
    RaceState* race = PlayingRace();
    if (!race) return;
    int layer = other.Owner().Layer();
    if (layer == GameConfig::LayerWaypoint && carLapCollector) {
        carLapCollector->OnTriggerEnter(other);
        if (IsLocalCar) carLapCollector->PerformFinishAnim();
        bool useWeather = carLapCollector->GetPointUseWeather();
        if (race->localCarScript == Ref<BaseCar>(this)) {
            WeatherModule::instance()->EnabledWeather(useWeather);
            carLapCollector->SetEnableTonemapping();
        }
        if (carFxCtrl) carFxCtrl->UpdateWeatherParticlesActiveState(curGroundMat, useWeather);
        UpdateReflection(useWeather);
    } else if (layer == GameConfig::LayerSceneItem) {
        TouchSceneItem(*race, other.Owner(), Owner());
    } else if (layer == GameConfig::LayerDeadZone && carDync) {
        if (Ref<DeadZone> zone = other.GetComponent<DeadZone>()) carDync->SetCarDead(zone.Get());
    }
}

void BaseCar::UpdateReflection(bool useWeather) {
    if (auto sky = useWeather ? WeatherModule::instance()->GetSkyBox() : nullptr) {
        SetReflectionMap(sky);
        matId = -1;
        return;
    }
    int id = carLapCollector->GetSectionTextureId();
    if (id == matId) return;
    matId = id;
    SetReflectionMap(carLapCollector->GetTextureById(id));
}

void BaseCar::DoCollisionEnter(const Contact& collision) {
    RaceState* race = PlayingRace();
    if (!race) return;
    if (collision.otherObject->Layer() == GameConfig::LayerSceneItem)
        TouchSceneItem(*race, *collision.otherObject, Owner());
    if (carFxCtrl) carFxCtrl->ProcessCollisionEnter(collision);
    if (carCollisionProcessor && !UsesForceModel()) carCollisionProcessor->ProcessCollisionEnter(collision);
    buffStateSystem->StopSpeedBuff();
    carOperateFeedbackSystem->ResetOperateFeedbackRecord(true);
}

void BaseCar::DoCollisionStay(const Contact& collision) {
    if (!PlayingRace()) return;
    if (carFxCtrl) carFxCtrl->ProcessCollisionStay(collision);
    if (carCollisionProcessor && !UsesForceModel()) carCollisionProcessor->ProcessCollisionStay(collision);
}

void BaseCar::DoCollisionExit(const Contact& collision) {
    if (!PlayingRace()) return;
    if (carFxCtrl) carFxCtrl->ProcessCollisionExit(collision);
    if (carCollisionProcessor && !UsesForceModel()) carCollisionProcessor->ProcessCollisionExit(collision);
}

// --- ground ---------------------------------------------------------------------------------------------------------

void BaseCar::UpdateWheelGroundMaterial() {
    GroundMaterialManager* registry = GroundMaterialManager::GetInstance();
    if (!registry) curGroundMat = nullptr;  // a script may have ended it, and with it each kind of ground
    if (!registry || !carDync) return;
    ProfileSample sample("BaseCar.UpdateWheelGroundMaterial");
    const GroundMaterial* previous = curGroundMat;
    const WheelCollision* wheel = carDync->GetWheelCollision(WheelIndex::backLeft);
    curGroundMat = wheel ? wheel->wheelState.groundMat : nullptr;
    const VertHitRay& below = carDync->RayTesterData().vertHit;
    if (!curGroundMat && below.hit && !carDync->IsCarRealInAir() && below.hitInfo.collider)
        curGroundMat = registry->GetGroundMaterial(below.hitInfo.collider->material.get());

    if (curGroundMat) {
        CarStateData& state = carDync->CarDataCurrentFrame();
        state.grip = curGroundMat->phySetting.grip;
        state.resistance = curGroundMat->phySetting.resistance;
        state.driftRotSpeedScale = curGroundMat->phySetting.driftRotSpeedScale;
        if (CarPhxBehaviour) CarPhxBehaviour->CarDataState().resistance = state.resistance;
    } else {
        UpdateCarPhyParams();
    }
    if (!carFxCtrl) return;
    if (wheel && wheel->wheelState.isOnGround) carFxCtrl->UpdateWeatherParticles(previous, curGroundMat);
    else carFxCtrl->UpdateWeatherParticles(curGroundMat, nullptr);
}

/// The car's own values, on ground that has none.
void BaseCar::UpdateCarPhyParams() {
    CarStateData& state = carDync->CarDataCurrentFrame();
    const CarSpeedCurve& own = carDync->SpeedCurveData();
    state.grip = own.grip, state.resistance = own.resistance, state.driftRotSpeedScale = own.driftRotSpeedScale;
}

void BaseCar::CloseAllWeatherParticles() {
    if (!carFxCtrl) return;
    carFxCtrl->UpdateWeatherParticles(curGroundMat, nullptr);
    carFxCtrl->UpdateWeatherParticles(nullptr, curGroundMat);
}
void BaseCar::UpdateWeatherParticles() {
    if (carFxCtrl) carFxCtrl->UpdateWeatherParticles(nullptr, curGroundMat);
}
void BaseCar::UpdateWeatherParticlesActiveState(bool bActive) {
    if (carFxCtrl) carFxCtrl->UpdateWeatherParticlesActiveState(curGroundMat, bActive);
}
void BaseCar::UpdateWeatherParticlesBySpeed() {
    ProfileSample sample("BaseCar.UpdateWeatherParticlesBySpeed");
    if (carFxCtrl && carDync)
        carFxCtrl->UpdateWeatherParticlesBySpeed(curGroundMat, carDync->CarTopSpeedKMH(), 0, carDync->CarSpeedKMH());
}
float BaseCar::GetWeatherParticlesOffsetPercentBySpeed() const {
    if (!carFxCtrl || !carDync || carDync->CarTopSpeedKMH() <= 0) return 0;
    return Clamp01(carDync->CarSpeedKMH() / carDync->CarTopSpeedKMH());
}

// --- progress -------------------------------------------------------------------------------------------------------

void BaseCar::UpdateLapCollector(float dt) {
    RaceState* race = PlayingRace();
    if (!race || !carLapCollector) return;
    ProfileSample sample("BaseCar.UpdateLapCollector");
    carLapCollector->Update(dt);
    EndRaceWhenDone(*race);
    if (!UpdateDrivingDistance()) return;
    drivingDist = carLapCollector->matchStatus.curDrivingDist;

    if (carLapCollector->matchStatus.reverseTime > 5) {
        if (carDync) carDync->SetCarEnterReverseAlignment();
        carLapCollector->matchStatus.reverseTime = 0;
    }
}

void BaseCar::EndRaceWhenDone(RaceState& race) {
    bool isOver = carLapCollector->isMatchOver;
    auto& config = *GameConfig::Instance();
    if (carType == CAR_TYPE::Local || (config.isAutoTest && !config.UseNetWork)) {
        if (isOver) race.SetCurrentRaceStatus(RaceStatus::eRaceOver);
        return;
    }
    // Recorded seconds are compared with a clock in ms: a record ends by its last frame, long before this could.
    bool isRecordOver = IsRecordCar() && RecordModel::instance()->IsRecordRaceEnd(race.RaceTime());
    if (isOver && carDriveCtrl) carDriveCtrl->active = false;
    if ((isOver || isRecordOver) && carDync) carDync->SetAcceptInput(false);
    if ((isOver || isRecordOver) && IsRecordCar() && IsLocalCar) race.SetCurrentRaceStatus(RaceStatus::eRaceOver);
}

/// False when the track has no answer in this frame.
bool BaseCar::UpdateDrivingDistance() {
    LapCollector& laps = *carLapCollector;
    float& distance = laps.matchStatus.curDrivingDist;
    if (laps.isMatchOver) {  // ahead of everybody who still drives, in the order of finishing
        distance = laps.TotalLength() * float(6 - Rank());
        return true;
    }
    WaypointGizmos *last = laps.GetLastThroughWayPointGiz(), *next = laps.GetNextWayPointGiz();
    if (!laps.HasPassedFirstPoint()) {
        if (last) distance = last->Place().PointToLocal(Place().Position()).z;
        return true;
    }
    if (!last || !next) return false;
    if (laps.IsCombinePoint(next->id))
        if (Transform* afterNext = laps.GetWayPointTrans(next->nextId))
            next->Place().SetForward((afterNext->Position() - last->Place().Position()).Normalized());

    float ahead = last->Place().PointToLocal(Place().Position()).z;
    if (last->roadId > 0) {  // a branch counts as much as the stretch of main road that it replaces
        float mainRoadLength, branchLength;
        laps.GetBranchLength(last->roadId, mainRoadLength, branchLength);
        ahead = branchLength > 0 ? mainRoadLength * ahead / branchLength : 0;
    }
    distance = laps.GetPointLength(-1) + ahead;
    return true;
}

float BaseCar::GetCarDrivingDistance() const {
    return carLapCollector ? carLapCollector->matchStatus.curDrivingDist : 0;
}
int BaseCar::Rank() const { return carLapCollector ? carLapCollector->matchStatus.rank : 0; }
int BaseCar::RankScore() const { return carLapCollector ? carLapCollector->RankScore() : 0; }
bool BaseCar::IsCarMatchOver() const { return carLapCollector && carLapCollector->isMatchOver; }

namespace {
bool HasWayPoint(const LapCollector* laps) { return laps && laps->matchStatus.curWayPt; }
}  // namespace
WaypointGizmos* BaseCar::GetCarCurWayPoint() const {
    return HasWayPoint(carLapCollector.get()) ? carLapCollector->GetLastThroughWayPointGiz() : nullptr;
}
WaypointGizmos* BaseCar::GetCarNextWayPoint() const {
    return HasWayPoint(carLapCollector.get()) ? carLapCollector->GetNextWayPointGiz() : nullptr;
}
Transform* BaseCar::GetCarCurWayPointTransform() const {
    return HasWayPoint(carLapCollector.get()) ? carLapCollector->matchStatus.curWayPt.Get() : nullptr;
}
Transform* BaseCar::GetCarNextWayPointTransform() const {
    return HasWayPoint(carLapCollector.get()) ? carLapCollector->GetLastThroughNextWayPoint() : nullptr;
}
