#include "game/cars/RemotePlayerCarController.h"

#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "engine/scene/Transform.h"
#include "game/cars/AICarController.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveController.h"
#include "game/cars/NetSyncInfo.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/core/RaceState.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "messages/battle.pb.h"

using Action = ClientMessage::SProto_BattlePersonAction;
using Reason = NetSyncInfo::ForceSyncImmediateType;

namespace {
constexpr float MAX_TOR_DIST = 33.333336f;          ///< m
constexpr float blend = 0.03f;                      ///< share of the way to the received state, per frame
constexpr float usualDistance = 2, usualAngle = 2;  ///< m and degrees; a car that is further off comes back sooner,
constexpr float mostHaste = 5;                      ///< up to so many times
constexpr double freshFor = 0.15;                   ///< s for which a state is worth following
constexpr size_t mostEarlyActions = 256;
constexpr int mostDueActions = 2;     ///< each frame takes one of them; older ones are skipped
constexpr uint32_t earliest = 10000;  ///< ms ahead of the race; who sends more has another race in mind
constexpr float fastest = 150;        ///< m/s
constexpr float farthest = 10000;     ///< m from the origin; no angle and no time of a car is larger either

/// What the sender's keys and his car do; bits.
namespace Key {
enum : uint32_t { throttle = 1, brake = 2, handBrake = 4, left = 8, right = 16, nitro = 32, turbo = 64 };
}
namespace Is {
enum : uint32_t { colliding = 1, drifting = 2, jumping = 4, dead = 8, inAir = 16, atJumpBoard = 32 };
}

Vector3 From(const Action::Vector3& v) { return {v.x(), v.y(), v.z()}; }
Quaternion From(const Action::Quaternion& q) { return Quaternion{q.x(), q.y(), q.z(), q.w()}.Normalized(); }

bool IsWithin(float limit, Vector3 v) { return Dot(v, v) <= limit * limit; }

/// Other players' programs fill these records: what is not a place, a direction or a speed never reaches the physics.
bool IsSound(const Action& action) {
    if (!action.has_carpostion() || !action.has_carquaternion() || !action.has_currentcarvelocity() ||
        !action.has_carsteering() || !action.has_jumpdata())
        return false;
    const Action::Quaternion& rotation = action.carquaternion();
    Quaternion raw{rotation.x(), rotation.y(), rotation.z(), rotation.w()};
    const Action::JumpData& jump = action.jumpdata();
    bool isJumpSound = IsWithin(farthest, {jump.rollangle(), jump.rolltime(), jump.rollcountdown()}) &&
                       IsWithin(farthest, {jump.rollspeed(), jump.rollattenuation(), 0}) &&
                       jump.rolltype() <= uint32_t(RollType::eRollDrifting);
    return IsWithin(farthest, From(action.carpostion())) && IsWithin(fastest, From(action.currentcarvelocity())) &&
           IsWithin(farthest, From(action.carsteering())) && raw.IsFinite() && Dot(raw, raw) > 0.01f && isJumpSound;
}

float BlendFor(float difference, float usual) { return blend * std::clamp(difference / usual, 1.0f, mostHaste); }
uint32_t RaceMilliseconds(const RaceState& race) { return uint32_t(race.RaceTime() * 1000 + Time::FrameTime() * 1000); }
RaceState* CurrentRace() { return RaceState::Current(); }
}  // namespace

RemotePlayerCarController::RemotePlayerCarController() : netSyncInfo(std::make_shared<NetSyncInfo>()) {}
RemotePlayerCarController::~RemotePlayerCarController() = default;

void RemotePlayerCarController::Init(BaseCar& car, CarDriveController& carController) {
    ProfileSample sample("RemotePlayerCarController.Init");
    CarDriveBase::Init(car, carController);
    carDynamic = car.GetCarDynamicSystem();
    aiCarCtrl = std::make_unique<AICarController>();
    aiCarCtrl->Init(car, carController);
    netSyncInfo->Reset();
}

// --- arrival --------------------------------------------------------------------------------------------------------

void RemotePlayerCarController::OnRecvPlayerSync(const NetAction& syncData) {
    ++NetSyncInfo::NetSyncCountTotal;
    if (!syncData || !carDynamic || !IsSound(*syncData)) {
        ++NetSyncInfo::NetSyncObsoleteCount;
        return;
    }
    uint32_t tick = syncData->totaltickcount();
    if (curNetAction && curNetAction != syncData && tick < curNetAction->totaltickcount()) {
        ++NetSyncInfo::NetSyncObsoleteCount;
        return;
    }
    if (carDynamic->IsCarHitRollover()) return;
    RaceState* race = CurrentRace();
    uint32_t now = race ? RaceMilliseconds(*race) : tick;
    if (now >= tick) {
        ProcessNetSync(syncData);
    } else if (tick - now <= earliest && cacheNetAction.size() < mostEarlyActions) {
        cacheNetAction.push_back(syncData);
    } else {
        ++NetSyncInfo::NetSyncObsoleteCount;
    }
}

RemotePlayerCarController::NetAction RemotePlayerCarController::GetCachedNetAction() {
    RaceState* race = CurrentRace();
    if (!race) return nullptr;
    auto isDue = [now = RaceMilliseconds(*race)](const NetAction& action) { return action->totaltickcount() < now; };
    auto first = [&] { return std::find_if(cacheNetAction.begin(), cacheNetAction.end(), isDue); };
    // Where states come quicker than frames are drawn, the car would fall further and further behind.
    while (std::count_if(cacheNetAction.begin(), cacheNetAction.end(), isDue) > mostDueActions) {
        pressed |= (*first())->inputstate();
        cacheNetAction.erase(first());
        ++NetSyncInfo::NetSyncObsoleteCount;
    }
    auto due = first();
    if (due == cacheNetAction.end()) return nullptr;
    NetAction action = *due;
    cacheNetAction.erase(due);
    return action;
}

// --- the frame ------------------------------------------------------------------------------------------------------

void RemotePlayerCarController::UpdateInput() {
    if (!carCtrl->active || carScript->IsCarOffLine() || !carDynamic) {
        pressed = 0;
        return;
    }
    if (NetAction due = GetCachedNetAction()) ProcessNetSync(due);
    else if (curNetAction) ProcessNetSync(curNetAction);
    else hasThrottle = true;
    uint32_t keys = std::exchange(pressed, 0);
    hasNitro |= bool(keys & Key::nitro), hasTurbo |= bool(keys & Key::turbo);

    bool isFresh = Time::GameTime() - netPreUpdateTime < freshFor;
    if (curNetAction && isFresh) {
        bool turnsOffWall = carDynamic->CollisionCalcData().needDamping;
        if ((curNetAction->carstate() & Is::colliding) || !turnsOffWall) ApplyTransAndVelo(*curNetAction);
        else needForceSync = true;
    }
    if (!carScript->EnableAutoDrive) return;
    aiCarCtrl->ResetInputState();
    aiCarCtrl->UpdateInput();
    CopyInputStateFrom(*aiCarCtrl);
    if (!isFresh) TellOthers();
}

/// Where a robot is that nobody else drives.
void RemotePlayerCarController::TellOthers() {
    RaceState* race = CurrentRace();
    int gap = std::max(GameConfig::Instance()->netSyncOption.netSyncRenderFrameGap, 1);
    if (race && race->raceFrame % gap == 0) sendToOthers(*carScript);
}

void RemotePlayerCarController::ProcessNetSync(const NetAction& action) {
    TakeKeys(*action);
    if (action == curNetAction) return;

    bool wasJumping = carDynamic->DebugData().JumpCalcData.isJumping;
    TakeState(*action);
    bool isForced = MustSyncAtOnce(*action, wasJumping);
    CollectDelayInfo();
    if (GameConfig::Instance()->useForceForCalculate) {
        ApplyToForceModel(*action);
    } else {
        if (isForced) {
            carDynamic->SetCarVelocity(From(action->currentcarvelocity()));
            carDynamic->SetCarTransform(From(action->carpostion()), From(action->carquaternion()), true, true);
        } else {
            ApplyTransAndVelo(*action);
        }
        carDynamic->AutoShiftGearOnCollision();
    }
    curNetAction = action;
}

void RemotePlayerCarController::TakeKeys(const Action& action) {
    uint32_t keys = action.inputstate();
    pressed |= keys;
    hasThrottle = keys & Key::throttle, hasBrake = keys & Key::brake, hasHandBrake = keys & Key::handBrake;
    hasLeft = keys & Key::left, hasRight = keys & Key::right, hasNitro = keys & Key::nitro,
    hasTurbo = keys & Key::turbo;
    carDynamic->SetKeyState(hasLeft, hasRight, hasBrake, hasHandBrake, hasThrottle, hasNitro, hasTurbo);
}

void RemotePlayerCarController::TakeState(const Action& action) {
    CarStateData& state = carDynamic->CarDataCurrentFrame();
    uint32_t sent = action.carstate();
    if (state.isCarDrifting != bool(sent & Is::drifting)) carDynamic->SetDriftingActive(sent & Is::drifting);
    // Nobody drifts while a hit holds him: only this screen has seen that one, and it would turn the nose out of the drift
    // and let it snap back.
    float& heldByHit = carDynamic->CollisionCalcData().lockSteeringAndThrottleCountDown;
    if ((sent & Is::drifting) && heldByHit > 0) {
        heldByHit = 0;
        carDynamic->SetCarVelocity(From(action.currentcarvelocity()));
    }
    // Nitro that was lit with one press burns on: a state doesn't tell of it, so it can't end it either. The press that ends
    // a drift comes with the drift: what doesn't burn yet isn't ended, or the end would be handled after the beginning.
    if (state.isCarEjectingNitro && (sent & (Is::inAir | Is::drifting))) carDynamic->SetNitroActive(false);

    Vector3 steering = From(action.carsteering());
    state.carSteering = steering.x;
    state.carMaxSteeringAngle = steering.y;
    state.carSteeringAngle = steering.x * steering.y;
    state.curRotSpeed = steering.z;

    CarJumpCalcData& jump = carDynamic->DebugData().JumpCalcData;
    const Action::JumpData& received = action.jumpdata();
    jump.isJumping = sent & Is::jumping;
    jump.rollType = RollType(received.rolltype());
    jump.rollTime = received.rolltime();
    jump.rollingSpeed = received.rollspeed();
    jump.rollCountDown = received.rollcountdown();
    jump.rollingAttenuation = received.rollattenuation();
    jump.rollAngle = received.rollangle();
}

bool RemotePlayerCarController::MustSyncAtOnce(const Action& action, bool wasJumping) {
    if (std::exchange(needForceSync, false)) return true;
    uint32_t sent = action.carstate();
    Vector3 position = From(action.carpostion());
    auto because = [](Reason reason) {
        NetSyncInfo::AddForceSyncTypeCount(reason);
        return true;
    };
    if ((sent & (Is::atJumpBoard | Is::colliding)) || ((sent & Is::jumping) && !wasJumping))
        return because(Reason::eRunningStateChange);
    if ((sent & Is::dead) && carDynamic->IsCarDeadAndFreeze()) {
        carScript->ForceResetCar(position, From(action.carquaternion()), From(action.currentcarvelocity()));
        return because(Reason::eDeadDiff);
    }
    if (carDynamic->CarInAirTimeLength() > 0.5f && (sent & Is::inAir)) return because(Reason::eFloatDiff);
    if (carDynamic->CollisionCalcData().hitObjectType & eHitWall) return because(Reason::eCollideDiff);
    if (Distance(position, carDynamic->CarDummyTransform()->Position()) >= MAX_TOR_DIST)
        return because(Reason::eTooFar);
    return false;
}

void RemotePlayerCarController::ApplyToForceModel(const Action& action) {
    if (!carScript->CarPhxBehaviour) return;
    CarPhysicSystem& model = carScript->CarPhxBehaviour->CarPhysicSys();
    model.ClearAllForceTorque();
    model.ClearAllStateRun();
    model.AddMuchStateRun(int(action.carstate()));
    Vector3 chassis = From(action.carsteering()), position = From(action.carpostion());
    model.SetChassisRotation({chassis.x, chassis.y, chassis.z, action.jumpdata().rolltime()});
    if (Distance(position, carScript->GetCarRigidbody()->Position()) > 2) model.RemotePos = position;
    carScript->SetCarVelocity(From(action.currentcarvelocity()));
    model.RemoteRot = From(action.carquaternion());
}

/// A little of the way to the received state. The place stays when something stands between the two.
void RemotePlayerCarController::ApplyTransAndVelo(const Action& action) {
    const Transform& car = carScript->Place();
    Vector3 wanted = From(action.carpostion()), way = car.Position() - wanted,
            velocity = From(action.currentcarvelocity());
    Vector3 above = wanted - carDynamic->DebugData().GravitySetting.gravityDir;
    uint32_t solid =
        LayerBit(GameConfig::LayerTrack) | LayerBit(GameConfig::LayerTrackFence) | LayerBit(GameConfig::LayerJumpBoard);
    RayHit hit;
    if (!Physics::RayCast(above, way.Normalized(), way.Length(), solid, hit)) {
        float share = BlendFor(way.Length(), usualDistance);
        carDynamic->SetDummyAndRigidTransform(Lerp(car.Position(), wanted, share),
                                              Slerp(car.Rotation(), From(action.carquaternion()), share), true, true);
    }
    Vector3 now = carDynamic->CarVelocity().Normalized(), then = velocity.Normalized();
    carDynamic->SetCarVelocity(Slerp(now, then, BlendFor(Angle(now, then), usualAngle)) * velocity.Length());
}

void RemotePlayerCarController::CollectDelayInfo() {
    double now = Time::GameTime();
    if (netPreUpdateTime > 0 && now > netPreUpdateTime) netSyncInfo->CollectDelayInfo(float(now - netPreUpdateTime));
    netPreUpdateTime = now;
}
