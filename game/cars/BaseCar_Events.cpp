// What a car does when its physics announces something, and how it dies and comes back.
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/cars/BuffStateSystem.h"
#include "game/cars/CarOperateFeedbackSystem.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/cars/RecordModel.h"
#include "game/cars/looks/CarEffectController.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/DeadZone.h"
#include "game/physics/DrivingMath.h"
#include "game/render/CameraEffectMgr.h"
#include "game/render/SmoothFollowCamera.h"
#include "game/track/LapCollector.h"

using Event = CarRunningEventType;

void BaseCar::OnTriggerCarRunningEvent(Event evtType) {
    if (evtType < Event::eMax) carRunningEvents[int(evtType)] = true;
}

void BaseCar::UpdateCarEvents() {
    for (int i = 0; i < int(Event::eMax); ++i) {
        if (!carRunningEvents[i]) continue;
        carStatisticInfo->OnCarRunningEvent(*this, Event(i));
        carRunningEvtHandler(*this, Event(i));
        React(Event(i));
        carRunningEvents[i] = false;
    }
}

void BaseCar::React(Event evtType) {
    using Feedback = CarOperateFeedbackSystem::eOperateFeedbackType;
    auto feedback = [this](Feedback type) { carOperateFeedbackSystem->AddOperateFeedbackRecord(type, 0); };
    auto cameraTime = [this](Event type, float time) { SetCarRunningTypeStartTime(type, time); };
    float now = float(Time::RealTime());
    CarEffectController* effects = carFxCtrl.get();

    switch (evtType) {
        case Event::eEnterDrifting:
            EnableEmission(true);
            if (effects) effects->SwitchTaillight(true);
            evtNitrogenBarMode(evtType);
            cameraTime(Event::eEnterDrifting, now);
            buffStateSystem->StopSpeedBuff();
            feedback(Feedback::Drifting);
            break;
        case Event::eLeaveDrifting:
            EnableEmission(false);
            if (effects) effects->SwitchTaillight(false);
            evtNitrogenBarMode(evtType);
            cameraTime(Event::eEnterDrifting, 0);
            break;
        case Event::eEnterNitroEjecting:
            if (effects) effects->OnStartNitroEject(true);
            evtNitrogenBarMode(evtType);
            cameraTime(Event::eEnterNitroEjecting, now);
            feedback(Feedback::Nitro1);
            break;
        case Event::eEnterNitroEjectingLv2:
            if (effects) effects->OnStartL2NitroEject();
            evtNitrogenBarMode(evtType);
            cameraTime(Event::eEnterNitroEjectingLv2, now);
            cameraTime(Event::eEnterNitroEjecting, 0);
            feedback(Feedback::Nitro2);
            break;
        case Event::eLeaveNitroEjecting: {
            CarStateData& state = carDync->CarDataCurrentFrame();
            bool isSecondLevel = state.isCarEjectingNitro2;
            if (effects && isSecondLevel) effects->OnStopL2NitroEject();
            else if (effects) effects->OnStopNitroEject(true);
            state.isCarEjectingNitro = false;
            state.carEjectingNitroLevel = -1;
            evtNitrogenBarMode(evtType);
            cameraTime(isSecondLevel ? Event::eEnterNitroEjectingLv2 : Event::eEnterNitroEjecting, 0);
            break;
        }
        case Event::eEnterJumping:
            cameraTime(Event::eEnterJumping, now);
            if (effects && GetJumpData().rollType != RollType::eRollDrifting && carDync->CarSpeedKMH() > 5)
                effects->SetCarFlyEffectActive(true);
            if (!IsRecordCar())  // the take-off belongs into every record, whatever its rhythm
                if (RaceState* race = RaceState::Current())
                    RecordModel::instance()->RecordPlayerData(*this, race->raceFrame, RaceIndex);
            buffStateSystem->StopSpeedBuff();
            feedback(Feedback::Jumping);
            break;
        case Event::eLeaveJumping:
            cameraTime(Event::eEnterJumping, 0);
            if (effects) effects->SetCarFlyEffectActive(false);
            break;
        case Event::eCarDead:
            OnCarDead(false);
            buffStateSystem->StopAll();
            break;
        case Event::eEnterReverseAlignment: OnCarDead(true); break;
        case Event::eCarReborn:
        case Event::eLeaveReverseAlignment: OnCarReborn(); break;
        case Event::eCarLanding: OnCarLanding(); break;
        case Event::eEnterTurbo:
            if (effects) effects->OnStartTurbo();
            feedback(Feedback::Turbo);
            break;
        case Event::eLeaveTurbo:
            if (effects) effects->OnStopTurbo();
            break;
        case Event::eTriggerTurboNitroLV1: feedback(Feedback::CW); break;
        case Event::eTriggerNitroLV1Turbo: feedback(Feedback::WC); break;
        case Event::eTriggerNitroLV1TurboNitroLV2: feedback(Feedback::WCW); break;
        default: break;
    }
}

void BaseCar::SetCarRunningTypeStartTime(Event evtType, float startTime) {
    if (carType == CAR_TYPE::Local && cameraEffMgr) cameraEffMgr->SetRunningTypeStartTime(evtType, startTime);
}

void BaseCar::OnCarLanding() {
    if (carType == CAR_TYPE::Local && carDync && carDync->CollisionCalcData().camShakeAction) {
        float lost = carDync->DebugData().CommonCalcData.carSpeedKMHLostOnLanding;
        Vector3 ground = carDync->CarDataCurrentFrame().groundNormal;
        carDync->CollisionCalcData().camShakeAction(lost, ShakeType::eVert, -ground * (lost / kmhPerMs));
    }
    if (carFxCtrl) carFxCtrl->TriggerLandingFx();
}

// --- death and rebirth ----------------------------------------------------------------------------------------------

void BaseCar::OnCarDead(bool isReverseAlignment) {
    if (!carDync || carDync->IsCarDeadAndFreeze()) return;
    DeadAndReborn& death = *deadAndReborn;
    CarCollisionCalcData& collision = carDync->CollisionCalcData();
    bool tumbles = false;
    if (isReverseAlignment) {
        if (!carLapCollector) return;
        death.rebornWaitTime = 2;
        death.rebornWayPointID = carLapCollector->PointIndex();
        death.rebornCarSpeedKMH = carDync->CarSpeed() * kmhPerMs / 3;
        death.isInDeadZone = false;
    } else {
        DeadZone* zone = collision.hitDeadZone.Get();
        if (!zone) return;
        // The countdown runs only while above 0: a zone without a wait would keep the car for good.
        death.rebornWaitTime = std::max(zone->rebornWaitTime, 0.001f);
        death.rebornWayPointID = zone->rebornWayPointID;
        death.rebornCarSpeedKMH = zone->rebornCarSpeedKMH;
        tumbles = zone->Owner().Layer() == GameConfig::LayerDeadCollider;
        death.isInDeadZone = !tumbles;
    }
    death.rebornCountDown = death.rebornWaitTime;
    death.isReverseAlignment = isReverseAlignment;

    RigidBody* body = GetCarRigidbody();
    if (tumbles) {  // keeps gravity and velocity, and flies off what it hit
        collision.hitRolloverCountDown = death.rebornWaitTime;
        Vector3 center = carDync->StructureData().carCenterOfMass;
        if (body) {
            body->SetCenterOfMass({center.x, 0.5f, center.z});
            body->SetDrag(1);
        }
        if (carFxCtrl) carFxCtrl->TriggerCarBrokenFx();
    } else {
        collision.hitRolloverCountDown = 0;
        if (body) {
            body->SetUseGravity(false);
            body->SetVelocity({});
        }
        carDync->SetCarVelocity({}, true);
    }
    if (carFxCtrl) carFxCtrl->SetCarFlyEffectActive(false);
    carDync->SetIsCarDeadAndFreeze(true);
}

void BaseCar::UpdateDeadAndReborn() {
    ProfileSample sample("BaseCar.UpdateDeadAndReborn");
    DeadAndReborn& death = *deadAndReborn;
    if (death.rebornCountDown <= 0) return;
    bool wasReverse = death.isReverseAlignment;
    if (wasReverse && carDync->IsCarDeadAndFreeze()) carDync->SetCarLeaveReverseAlignment();

    death.rebornCountDown -= Time::FrameTime();
    float& rollover = carDync->CollisionCalcData().hitRolloverCountDown;
    if (rollover > 0) rollover = death.rebornCountDown;
    if (death.isInDeadZone || wasReverse) {
        float blink = wasReverse ? 0.001f : 0.1f;
        SetCarVisiable(int((death.rebornWaitTime - death.rebornCountDown) / blink) % 2 == 1);
    }
    if (death.rebornCountDown > 0) return;
    SetCarVisiable(true);
    if (!wasReverse) carDync->SetCarReborn();
    death.rebornCountDown = 0;
}

void BaseCar::OnCarReborn() {
    if (!carDync) return;
    if (!ResetToWayPoint(deadAndReborn->rebornWayPointID) && !ResetCar()) {
        const CarJumpCalcData& jump = GetJumpData();
        bool hasJumped = !(jump.lastEnterJumpBoardPos == Vector3{});
        carDync->SetCarTransform(hasJumped ? jump.lastEnterJumpBoardPos : posOnStartRace,
                                 hasJumped ? jump.lastEnterJumpBoardRot : rotOnstartRace, true, true);
    }
    SetCarStateOnReborn();
    if (carLapCollector && carLapCollector->IsReverse()) carLapCollector->ResetFromReverseState();
}

void BaseCar::SetCarStateOnReborn() {
    if (GetJumpData().isJumping) carDync->SetCarJumping(false);
    carDync->StopDriftingAndNitro();
    float speed = deadAndReborn->rebornCarSpeedKMH / kmhPerMs;
    carDync->SetCarVelocity(speed > 0 ? carDync->CarTransDummy()->Forward() * speed : Vector3{}, true);
    carDync->CollisionCalcData().hitRolloverCountDown = 0;
    if (RigidBody* body = GetCarRigidbody()) {
        body->SetCenterOfMass(carDync->StructureData().carCenterOfMass);
        body->SetAngularDrag(1);
        body->SetDrag(0);
    }
}

namespace {
/// Several cars may come back to one waypoint at once: the later ones stand beside it instead of inside each other.
Vector3 FreePlaceAt(const BaseCar& car, Vector3 position, Quaternion rotation) {
    RaceState* race = RaceState::Current();
    if (!race || car.IsGhostCar) return position;
    constexpr float lane = 2.5f, carLength = 4.5f;
    for (float side : {0.0f, lane, -lane}) {
        Vector3 place = position + rotation * Vector3::Right() * side;
        bool isTaken = std::any_of(race->carList.begin(), race->carList.end(), [&](const Ref<BaseCar>& other) {
            if (!other || other.Get() == &car || other->IsGhostCar) return false;
            Vector3 apart = rotation.Inverse() * (other->Place().Position() - place);
            return std::fabs(apart.x) < lane * 0.9f && std::fabs(apart.y) < 2 && std::fabs(apart.z) < carLength;
        });
        if (!isTaken) return place;
    }
    return position;
}
}  // namespace

void BaseCar::PlaceAndStop(Vector3 position, Quaternion rotation) {
    carDync->BeginRun();
    buffStateSystem->StopSpeedBuff();
    carDync->SetCarTransform(FreePlaceAt(*this, position, rotation), rotation, true, true);
    carDync->ForceStopDriftingAndNitro(true, true, true, true);
}

bool BaseCar::ResetToWayPoint(int id) {
    Transform* point = carLapCollector ? carLapCollector->GetWayPointTrans(id) : nullptr;
    if (!point) return false;
    float lift = deadAndReborn->isReverseAlignment ? 1 : 0;
    PlaceAndStop(point->Position() + Vector3::Up() * lift, point->Rotation());
    return true;
}

bool BaseCar::ResetCar() {
    if (!carLapCollector || !carLapCollector->matchStatus.curWayPt) return false;
    Transform& point = *carLapCollector->matchStatus.curWayPt;
    if (carLapCollector->HasPassedWayPoint()) PlaceAndStop(point.Position(), point.Rotation());
    else PlaceAndStop(posOnStartRace, rotOnstartRace);
    return true;
}

void BaseCar::ForceResetCar(Vector3 pos, Quaternion rot, Vector3 velo) {
    carDync->SetCarTransform(pos, rot, true, true);
    carDync->SetCarVelocity(velo, true);
    SetCarStateOnReborn();
    if (carLapCollector && carLapCollector->IsReverse()) carLapCollector->ResetFromReverseState();
}

RollType BaseCar::GetCarRollingType() const {
    return GetJumpData().isJumping ? GetJumpData().rollType : RollType::eRollNone;
}

// --- what buffs and combinations change -----------------------------------------------------------------------------

void BaseCar::AddNitro(float power) {
    if (carDync) carDync->ChangeCurrentNitroVolumeLeft(power);
}

void BaseCar::UpdateAddSpeedValue(float time, float value) {
    if (!carDync) return;
    float gain = time > 0 ? value / kmhPerMs / time * Time::FrameTime() : INFINITY;
    // Without a boost that has raised the top speed there is nothing to gain; a push must not stop the car then.
    float ceiling = std::max(buffStateSystem->maxSpeed, carDync->CarSpeed());
    float speed = std::min(ceiling, carDync->CarSpeed() + gain);
    carDync->SetCarVelocity(carDync->CarVelocity().Normalized() * speed, true);
}

void BaseCar::SetNitroGlow(bool shown) {
    if (!carFxCtrl) return;
    if (shown) carFxCtrl->OnStartNitroEject(false);
    else carFxCtrl->OnStopNitroEject(false);
}

void BaseCar::AddMaxSpeed(float value) {
    if (!carDync) return;
    carDync->SetNeedLockCarTopSpeed(false);
    // In a drift the top speed is that of the drift, which a fast car is still far above: a boost must not brake it.
    buffStateSystem->maxSpeed = std::max(carDync->CarTopSpeedKMH() / kmhPerMs * value, carDync->CarSpeed());
    if (!IsNitroing() && !IsNitroing2()) SetNitroGlow(true);
}

void BaseCar::StopAddMaxSpeed() {
    if (!carDync || buffStateSystem->HasBuff(SkillBuff::ValueType::SpeedMax)) return;
    carDync->SetNeedLockCarTopSpeed(true);
    isFallingBack = true;
    SetNitroGlow(false);
}

/// From the speed of a boost that has ended to the car's own top speed: quickly, but not in one frame.
void BaseCar::FallBackToTopSpeed(float dt) {
    constexpr float deceleration = 30;  // m/s²
    float top = carDync->SpeedCurveData().speedLevels.empty()
                    ? 0
                    : carDync->SpeedCurveData().speedLevels.back().topSpeedKMH / kmhPerMs;
    isFallingBack = carDync->CarSpeed() > top && !IsNitroing() && !IsNitroing2() && carDync->NeedLockCarTopSpeed();
    if (!isFallingBack) return;
    float speed = MoveTowards(carDync->CarSpeed(), top, deceleration * dt);
    carDync->SetCarVelocity(carDync->CarVelocity().Normalized() * speed, true);
}

void BaseCar::AddBuff(int id, float time) { buffStateSystem->AddBuff(id, time); }
void BaseCar::ClearBuff(int id) { buffStateSystem->StopBuff(id); }
