/*
 * Keeps a list of the cars on the board and acts on them in two ways: each frame it adjusts the
 * speed and gravity of listed cars, and on exit it turns a car's state into a jump. A trigger
 * event is narrowed down to a car body, then passed on to the force model or handled by Enter and
 * Leave. Enter records the speed from which the gain is measured, and Leave settles the final
 * speed before it drops that record. Results go into the car's own JumpCalcData and
 * GravitySetting, which overlapping boards share.
 */
#include "game/physics/JumpingBoard.h"

#include "engine/classes/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"

void JumpingBoard::OnCreate() {
    // An object already assigned wins, then one found by name; a new one is made as a last resort.
    if (!jumpRotObj) jumpRotObj = Place().Find("jumpRotObj");
    if (!jumpRotObj) jumpRotObj = SceneObject::Create("jumpRotObj", &Place());
}

void JumpingBoard::OnFrame() {
    std::erase_if(triggerCars, [](const Guest& guest) { return !guest.car; });  // a destroyed car never leaves
    CalcSpeedModify();
    CalcGravity();
}

namespace {

/// The body of a car that touched the board; null for everything else.
RigidBody* CarBodyOf(Collider& other) {
    int layer = other.Owner().Layer();
    bool isCar =
        layer == GameConfig::LayerCar || layer == GameConfig::LayerCarLocal || layer == GameConfig::LayerNetShadowCar;
    return isCar ? other.AttachedBody() : nullptr;
}

}  // namespace

void JumpingBoard::OnTriggerEnter(Collider& other) {
    RigidBody* body = CarBodyOf(other);
    if (!body) return;
    // Under the force model the car is merely told about the board. It never becomes a guest, so
    // the speed and gravity steps of OnFrame pass it by.
    if (CarSurroundings::UsesForceModel()) {
        if (auto forces = body->GetComponent<CarPhysicBehaviour>()) forces->OnEnterJumpBoard();
        return;
    }
    if (auto car = body->GetComponent<CarDynamicSystem>()) Enter(*car);
}

void JumpingBoard::OnTriggerExit(Collider& other) {
    RigidBody* body = CarBodyOf(other);
    if (!body) return;
    if (CarSurroundings::UsesForceModel()) {
        if (auto forces = body->GetComponent<CarPhysicBehaviour>()) forces->OnExitJumpBoard();
        return;
    }
    if (auto car = body->GetComponent<CarDynamicSystem>()) Leave(*car);
}

JumpingBoard::Guest* JumpingBoard::FindGuest(const CarDynamicSystem& car) {
    for (Guest& guest : triggerCars)
        if (guest.car.Get() == &car) return &guest;
    return nullptr;
}

void JumpingBoard::Enter(CarDynamicSystem& car) {
    // Entering again while still listed keeps the first entry speed, since the gain is measured
    // from it.
    if (!FindGuest(car)) triggerCars.push_back({&car, car.CarSpeedKMH()});
    car.AddJumpBoard(*this);
    ApplyGravity(car);
    if (Transform* body = car.CarColliderTransform()) body->SetLocalPosition(carColliderLocalPosOnEnterJump);
    if (car.IsCarEjectingNitro()) car.SetNitroActive(false);
    if (car.IsTurboActive()) car.SetTurboActive(false);
    CarJumpCalcData& jump = car.DebugData().JumpCalcData;
    // A car that touches a board in mid-jump keeps the entry pose recorded earlier.
    if (jump.isJumping) return;
    jump.lastEnterJumpBoardPos = car.CarPosition();
    jump.lastEnterJumpBoardRot = car.CarRotation();
}

void JumpingBoard::Forget(CarDynamicSystem& car) {
    // With the record gone, a later exit event stops at the first check in Leave and starts no
    // jump.
    std::erase_if(triggerCars, [&](const Guest& guest) { return guest.car.Get() == &car; });
    if (Transform* body = car.CarColliderTransform()) body->SetLocalPosition(car.OriCarColliderPos());
}

void JumpingBoard::Leave(CarDynamicSystem& car) {
    if (!FindGuest(car)) return;  // it was put somewhere else, and jumps nowhere
    // Has to come before the erase, because the guest record holds the entry speed that sets the
    // limit.
    SetCarVelocityOnJumpOut(car, true);
    std::erase_if(triggerCars, [&](const Guest& guest) { return guest.car.Get() == &car; });
    car.RemoveJumpBoard(*this);
    if (car.CarDataCurrentFrame().isInJumpingBoardRange) return;  // still on another one
    car.DebugData().GravitySetting.Reset();
    if (Transform* body = car.CarColliderTransform()) body->SetLocalPosition(car.OriCarColliderPos());
    if (car.IsCarDrifting() && car.CurrentCarSteering() != 0) ProcDriftingJump(car);
    else ProcCommonJump(car);
}

void JumpingBoard::CalcGravity() {
    for (Guest& guest : triggerCars)
        if (guest.car) ApplyGravity(*guest.car);
}

// Repeated each frame because the direction to the board changes as the car moves. World gravity
// clears a setting left in another mode and leaves a matching one alone.
void JumpingBoard::ApplyGravity(CarDynamicSystem& car) const {
    CarGravitySetting& gravity = car.DebugData().GravitySetting;
    Vector3 toBoard = Place().Position() - car.CarPosition();
    switch (gravityMode) {
        case GravityMode::eUseWorldGravity:
            if (gravity.gravityMode != gravityMode) gravity.Reset();
            break;
        case GravityMode::eCustomizeDirAndSize: gravity.Set(gravityMode, gravityDir, gravitySize); break;
        case GravityMode::eSphereAttractive: gravity.Set(gravityMode, toBoard, gravitySize); break;
        case GravityMode::eSphereRepulsive: gravity.Set(gravityMode, -toBoard, gravitySize); break;
    }
}

void JumpingBoard::CalcSpeedModify() {
    if (speedAccumPerSecond == 0) return;
    for (Guest& guest : triggerCars)
        if (guest.car) SetCarVelocityOnJumpOut(*guest.car, false);
}

void JumpingBoard::SetCarVelocityOnJumpOut(CarDynamicSystem& carDync, bool isLeaveJumpBoard) {
    bool mayGain = !carDync.IsCarRealInAir() && !carDync.DebugData().JumpCalcData.isJumping;
    // A car in the air or already jumping gains nothing per frame, but the exit call still goes
    // through so that bonus and cap apply.
    if (!mayGain && !isLeaveJumpBoard) return;
    float own = carDync.CarSpeedKMH(), speed = own + speedAccumPerSecond * Time::FrameTime();
    if (speedAccumTotal != 0) {
        const Guest* guest = FindGuest(carDync);
        // Entered at 100 km/h with a total of 20, the limit is 120. A car now at 110 climbs
        // towards 120 frame by frame and is lifted straight to 120 on leaving; one that reached
        // 130 by itself stays at 130.
        float most = (guest ? guest->speedKMHOnEnter : own) + speedAccumTotal;
        // What its engine gives stays with the car, or one that starts on the board creeps over it.
        speed = std::max(isLeaveJumpBoard ? most : std::min(speed, most), own);
    }
    // Applied last, so it also slows a car whose own speed is above the cap. Zero counts as a cap
    // and stops the car.
    if (maxSpeedKMHOmLeaveJumpBoard >= 0) speed = std::min(speed, maxSpeedKMHOmLeaveJumpBoard);
    carDync.SetCarVelocitySplit(carDync.CarVelocity().Normalized(), speed / kmhPerMs);
}

void JumpingBoard::ProcDriftingJump(CarDynamicSystem& carDync) {
    CarJumpCalcData& jump = carDync.DebugData().JumpCalcData;
    if (jump.isJumping) return;
    float steering = carDync.CurrentCarSteering();
    // Harder steering spins faster, and its sign picks the side: with 10 and 60 as bounds, a
    // steering of -0.5 gives -35 degrees per s.
    float spin = Lerp(rollingSpeedMin, rollingSpeedMax, std::fabs(steering));
    jump.rollingSpeed = steering < 0 ? -spin : spin;
    jump.rollingAttenuation = rollingSpeedAttenuation;
    carDync.SetDriftingActive(false);
    StartJump(carDync, RollType::eRollDrifting);
}

void JumpingBoard::ProcCommonJump(CarDynamicSystem& carDync) {
    CarJumpCalcData& jump = carDync.DebugData().JumpCalcData;
    if (jump.isJumping) return;
    // The bank is folded into -180 .. 180, so a lean of 350 degrees counts as -10 and stays below
    // the threshold of 30.
    float bank = DeltaAngle(0, carDync.CarRotation().EulerAngles().z), rise = carDync.CarVelocity().y;
    RollType roll = RollType::eRollNone;
    if (rise > 0 && std::fabs(bank) > 30) {
        // Time to rise and fall back to the same height: 9.81 m/s upwards gives 2 s.
        float airTime = 2 * rise / worldGravity;
        float tilt = Angle(carDync.CarRotation() * Vector3::Up(), Vector3::Up());
        // An upright car rolls fastest and a tipped one slower; the floor of 1 keeps the division
        // by the rate from meeting zero.
        float rate = std::max(Lerp(rollingSpeedMin, rollingSpeedMax, std::cos(tilt * degreesToRadians)), 1.0f);
        float toUpright = bank >= 0 ? bank - 360 : bank + 360;  // the long way round
        float needed = std::fabs(toUpright) / rate;
        if (needed > airTime) {
            RememberWhereItLeft(carDync);
            return;  // too low to roll, and too far over for a plain jump
        }
        // Whole turns alone are added, so the roll still ends upright. With a rate of 360, a bank
        // of 40 and 2 s of air, the way is -320 degrees and needs 0.89 s; the 1.11 s left hold one
        // more turn, giving -680 degrees over about 1.78 s.
        float extraTurns = std::trunc(rate * (airTime - needed) / 360);
        jump.rollAngle = toUpright + (toUpright < 0 ? -360 : 360) * extraTurns;
        jump.rollTime = Lerp(needed, airTime, 0.8f);
        roll = RollType::eRollByZAxis;
    }
    jump.jumpDir = carDync.CarVelocity().Normalized();
    StartJump(carDync, roll);
}

void JumpingBoard::RememberWhereItLeft(CarDynamicSystem& car) const {
    car.DebugData().JumpCalcData.lastLeaveJumpBoardPos = car.CarPosition();
    car.DebugData().JumpCalcData.lastLeaveJumpBoardRot = car.CarRotation();
}

void JumpingBoard::StartJump(CarDynamicSystem& car, RollType rollType) {
    CarJumpCalcData& jump = car.DebugData().JumpCalcData;
    RememberWhereItLeft(car);
    jump.isJumping = true;
    jump.rollType = rollType;
    jump.rollCountDown = 0;
    // A roll about the z axis is the one type with a set angle to complete; for the others this
    // counts as done from the start.
    jump.isRollOver = rollType != RollType::eRollByZAxis;
    car.SetCarJumping(true);
}

void JumpingBoard::Describe(ClassDescription<JumpingBoard>& about) {
    about.Field("rollingSpeedMin", &JumpingBoard::rollingSpeedMin);
    about.Field("rollingSpeedMax", &JumpingBoard::rollingSpeedMax);
    about.Field("rollingSpeedAttenuation", &JumpingBoard::rollingSpeedAttenuation);
    about.Field("speedAccumPerSecond", &JumpingBoard::speedAccumPerSecond);
    about.Field("speedAccumTotal", &JumpingBoard::speedAccumTotal);
    about.Field("carColliderLocalPosOnEnterJump", &JumpingBoard::carColliderLocalPosOnEnterJump);
    about.Field("maxSpeedKMHOmLeaveJumpBoard", &JumpingBoard::maxSpeedKMHOmLeaveJumpBoard);
    about.Field("gravityMode", &JumpingBoard::gravityMode);
    about.Field("gravityDir", &JumpingBoard::gravityDir);
    about.Field("gravitySize", &JumpingBoard::gravitySize);
    about.Field("jumpRotObj", &JumpingBoard::jumpRotObj);
}
