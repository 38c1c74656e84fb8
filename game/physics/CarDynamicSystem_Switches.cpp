// The states that others switch on and off, and the running events that tell of them. Events go out before the flag is
// stored: a listener still sees the old value.
#include "engine/physics/RigidBody.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DeadZone.h"
#include "game/physics/JumpingBoard.h"
#include "game/physics/WheelCollision.h"

// Switches drift, nitro, turbo, jumping and the dead state, and tells listeners through
// evtCarRunning. EjectNitro and EjectTurbo decide what a request leads to, then SetNitroActive and
// SetTurboActive raise the event and store the flag. The states lean on each other: leaving a
// drift settles whether the collected turbo is kept, and starting nitro or turbo can end a drift
// by way of EndDriftForEjection. Turbo volume, stand-by and combination state sit in the shared
// CommonCalcData.
void CarDynamicSystem::SetKeyState(bool left, bool right, bool brake, bool handBrake, bool throttle, bool nitro,
                                   bool turbo) {
    carDebug.KeyStateData = {left, right, brake, handBrake, throttle, nitro, turbo};
}

// Clears turbo in a copy, so a held turbo key alone still counts as no operation and the stored
// keys stay as they are.
bool CarDynamicSystem::IsNullOperation() const {
    KeyState keys = carDebug.KeyStateData;
    keys.turboPressed = false;
    return keys == KeyState();
}

// Turning input off also ends drift, nitro and turbo; turning it on again brings none of them
// back.
void CarDynamicSystem::SetAcceptInput(bool accept) {
    acceptInput = accept;
    if (!accept) StopDriftingAndNitro();
}

// Body and frame data hold separate velocities, so both are cleared. Releasing the stop only
// lowers the flag.
void CarDynamicSystem::SetForceStopOnRoad(bool stop) {
    forceStopOnRoad = stop;
    if (!stop) return;
    if (rigid) rigid->SetVelocity({});
    SetCarVelocity({});
    StopDriftingAndNitro();
}

// Sends events only on a real change. Leaving a drift keeps the turbo only if the volume is full
// and the threshold angle was reached: with a maximum of 100, leaving at 80 drops it to 0, while
// 100 with the angle goes on stand-by.
void CarDynamicSystem::SetDriftingActive(bool on) {
    CarCalcDataCommon& common = carDebug.CommonCalcData;
    bool& isDrifting = carDataCurrentFrame.isCarDrifting;
    if (on && !isDrifting) {
        evtCarRunning(CarRunningEventType::eEnterDrifting);
    } else if (!on && isDrifting) {
        evtCarRunning(CarRunningEventType::eLeaveDrifting);
        if (common.curTurboVolume < carTurbo.maxVolume || !common.hasUpToTurboCollectThresholdAngle) {
            common.curTurboVolume = 0;
            common.isTurboStartStandBy = common.hasUpToTurboCollectThresholdAngle = false;
        } else if (!common.isTurboStartStandBy) {
            // A stand-by already running keeps its elapsed time.
            common.isTurboStartStandBy = true;
            common.curTurboStandbyTime = 0;
        }
        AutoShiftGearOnCollision();
    }
    // Stored last, so the gear shift above also runs with the old value.
    isDrifting = on;
}

// Set the level before calling, since it picks the event. Only the move to a level above 0 keeps
// the burn time; starting at level 0 or switching off clears it. Repeated calls send the event
// again.
void CarDynamicSystem::SetNitroActive(bool on) {
    if (on && carDataCurrentFrame.carEjectingNitroLevel > 0) {
        evtCarRunning(CarRunningEventType::eEnterNitroEjectingLv2);
    } else {
        carDebug.CommonCalcData.nitroLV1EjectTimeLength = 0;
        evtCarRunning(on ? CarRunningEventType::eEnterNitroEjecting : CarRunningEventType::eLeaveNitroEjecting);
    }
    carDataCurrentFrame.isCarEjectingNitro = on;
}

void CarDynamicSystem::EjectNitro() {
    CarStateData& car = carDataCurrentFrame;
    // -1 means no level yet. With two levels set up, -1 asks for index 0, 0 asks for index 1, and
    // 1 returns because 2 is past the end.
    int levels = int(carNitro.nitroEjectLevels.size()), level = std::max(car.carEjectingNitroLevel, -1);
    if (level + 1 >= levels) return;
    const CarNitro::EjectLevel& next = carNitro.nitroEjectLevels[size_t(level + 1)];
    // The volume must be above the minimum, not equal to it. MayLeaveNitroLevel stands last
    // because it may send a combination event, which must not go out when the volume is too small.
    if (car.carNitroVolumeRemain <= next.minVulumeSizeOnTriggerEjection || !MayLeaveNitroLevel(level)) {
        // A refused request ends a running ejection only when the bottle is empty; otherwise it
        // burns on.
        if (car.carNitroVolumeRemain <= 0 && car.isCarEjectingNitro) SetNitroActive(false);
        return;
    }
    if (car.isCarDrifting && carNitro.stopDriftingOnNitroEject) EndDriftForEjection(true);
    if (car.isCarEjectingNitro) {
        car.carEjectingNitroLevel = std::min(level + 1, levels - 1);
        // Compared with last frame's level, so the event goes out only if the level differs from
        // that one.
        if (car.carEjectingNitroLevel != car.carEjectingNitroLevelLastFrame) SetNitroActive(true);
    } else {
        car.carEjectingNitroLevel = 0;
        SetNitroActive(true);
    }
    car.carNitroVolumeRemain = std::max(car.carNitroVolumeRemain - next.takeOffVulumeSizeOnTriggerEjection, 0.0f);
}

/// Level 2 wants level 1 to have burnt for a while, or a combination with turbo.
bool CarDynamicSystem::MayLeaveNitroLevel(int level) {
    // Only index 0 is held back; from -1 nothing is burning that would have to be waited for.
    if (level != 0) return true;
    // Skips the burn time, and sends the event as a side effect of asking.
    if (CanTriggerNitroLV2InComboOpera()) {
        TriggerComboOperaEvent(CarRunningEventType::eTriggerNitroLV1TurboNitroLV2);
        return true;
    }
    return carDebug.CommonCalcData.nitroLV1EjectTimeLength >= carNitro.nitroLV2TriggerTimeThreshold;
}

// The two blend types only raise a flag for later. The two immediate types clear it, centre the
// steering and align heading and velocity at once. Passing false for the handbrake leaves an
// earlier wait in force.
void CarDynamicSystem::EndDriftForEjection(bool needWaitForHandbrake) {
    using Reset = CarNitro::SteeringResetTypeOnStopDrifting;
    SetDriftingActive(false);
    if (needWaitForHandbrake) run.needWaitReleaseHandbrake = true;
    Reset reset = carNitro.steeringResetType;
    if (reset == Reset::eVeloBlendToCarForward || reset == Reset::eCarForwardBlendToVelo)
        run.needBlendOnNitroStopDrifting = true;
    if (reset != Reset::eVeloAllignToCarForwardImmediate && reset != Reset::eCarForwardAllignToVeloImmediate) return;
    run.needBlendOnNitroStopDrifting = false;
    SetCarSteeringAngle(0, true);
    if (!CarTransDummy()) return;
    if (reset == Reset::eCarForwardAllignToVeloImmediate) carPhysicCalculator->AllignCarForwardToCarVelo();
    else carPhysicCalculator->AllignCarVeloToCarForward();
}

void CarDynamicSystem::SetTurboActive(bool on) {
    CarCalcDataCommon& common = carDebug.CommonCalcData;
    if (!on) {
        evtCarRunning(CarRunningEventType::eLeaveTurbo);
    } else if (carTurbo.enable) {
        // Starting spends what was collected: the time is filled, while volume, stand-by and angle
        // mark are cleared, so the next turbo has to be earned anew.
        common.curTurboRemainTime = carTurbo.maxDurationTime;
        common.curTurboStandbyTime = common.curTurboVolume = 0;
        common.isTurboStartStandBy = common.hasUpToTurboCollectThresholdAngle = false;
        evtCarRunning(CarRunningEventType::eEnterTurbo);
    }
    carDataCurrentFrame.isCarTurboActive = on;
}

// Does not ask CanTurboUse; that is up to the caller. A running turbo is not started afresh, but a
// drift still ends.
void CarDynamicSystem::EjectTurbo() {
    if (carDataCurrentFrame.isCarDrifting) EndDriftForEjection(false);
    if (!carDataCurrentFrame.isCarTurboActive) SetTurboActive(true);
}

void CarDynamicSystem::TriggerTurboCanUse(bool canUse) {
    evtCarRunning(canUse ? CarRunningEventType::eCarTurboEnableUse : CarRunningEventType::eCarTurboDisableUse);
}

// Here the combination type is stored before the event, so listeners already see the new one. The
// nitro, turbo, nitro event changes no state, and an event not listed is dropped without being
// sent.
void CarDynamicSystem::TriggerComboOperaEvent(CarRunningEventType event) {
    CarCalcDataCommon& common = carDebug.CommonCalcData;
    switch (event) {
        case CarRunningEventType::eTriggerTurboNitroLV1:
            common.carComboOperaType = CarComboOperaType::eTurboNitroLV1;
            common.triggerTimeCountDown = carComboOperaSetting.triggerTimeOnTurboNitro1;
            break;
        case CarRunningEventType::eTriggerNitroLV1Turbo:
            common.carComboOperaType = CarComboOperaType::eNitroLV1Turbo;
            common.triggerTimeCountDown = carComboOperaSetting.triggerTimeOnNitro1Turbo;
            break;
        case CarRunningEventType::eStopTurboNitroLV1:
        case CarRunningEventType::eStopNitroLV1Turbo: common.carComboOperaType = CarComboOperaType::eNone; break;
        case CarRunningEventType::eTriggerNitroLV1TurboNitroLV2: break;
        default: return;
    }
    evtCarRunning(event);
}

void CarDynamicSystem::ForceStopDriftingAndNitro(bool needStopCar, bool stopDrifting, bool stopNitro, bool stopTurbo) {
    CarStateData& car = carDataCurrentFrame;
    if (car.isCarDrifting && stopDrifting) SetDriftingActive(false);
    if (car.isCarEjectingNitro && stopNitro) SetNitroActive(false);
    if (car.isCarTurboActive && stopTurbo) SetTurboActive(false);
    // Has to follow the end of the drift, which may just have put the turbo on stand-by. It runs
    // even when no turbo is active.
    if (stopTurbo) carDebug.CommonCalcData.ResetTurboParam();
    // Centres the steering even if the car was not drifting.
    if (stopDrifting) SetCarSteeringAngle(0, true);
    if (!needStopCar) return;
    for (const Ref<WheelCollision>& wheel : wheelCollisionArray)
        if (wheel) wheel->SetMotorTorque(0);
    SetCarVelocity({});
    car.carThrottle = car.carBrake = car.carHandBrake = 0;
    ResetToFirstGear();
}

// The checks matter for nitro and turbo, whose setters send a leave event even when already off.
void CarDynamicSystem::StopDriftingAndNitro() {
    if (carDataCurrentFrame.isCarDrifting) SetDriftingActive(false);
    if (carDataCurrentFrame.isCarEjectingNitro) SetNitroActive(false);
    if (carDataCurrentFrame.isCarTurboActive) SetTurboActive(false);
}

// On leaving, the jump data is reset before the event, so listeners cannot read the finished
// jump's figures from it. Calls are not filtered for repeats.
void CarDynamicSystem::SetCarJumping(bool jumping) {
    CarJumpCalcData& jump = carDebug.JumpCalcData;
    if (!jumping) jump.Reset();
    evtCarRunning(jumping ? CarRunningEventType::eEnterJumping : CarRunningEventType::eLeaveJumping);
    jump.isJumping = jumping;
}

// A board is listed once however often it reports the car.
void CarDynamicSystem::AddJumpBoard(JumpingBoard& board) {
    if (std::find(inJumpBoardList.begin(), inJumpBoardList.end(), Ref<JumpingBoard>(&board)) != inJumpBoardList.end())
        return;
    inJumpBoardList.push_back(&board);
    carDataCurrentFrame.isInJumpingBoardRange = true;
}

// Empty references go too, so a board that is gone cannot hold the flag up. With two boards in
// range, leaving one keeps the flag set.
void CarDynamicSystem::RemoveJumpBoard(JumpingBoard& board) {
    std::erase_if(inJumpBoardList,
                  [&](const Ref<JumpingBoard>& near) { return !near || near == Ref<JumpingBoard>(&board); });
    carDataCurrentFrame.isInJumpingBoardRange = !inJumpBoardList.empty();
}

void CarDynamicSystem::SetCarEnterReverseAlignment() {
    if (!CarSurroundings::IsWhiteBoxTest() && !run.isCarDeadAndFreeze)
        evtCarRunning(CarRunningEventType::eEnterReverseAlignment);
}

void CarDynamicSystem::SetCarLeaveReverseAlignment() {
    evtCarRunning(CarRunningEventType::eLeaveReverseAlignment);
    run.isCarDeadAndFreeze = false;
}

// The zone is noted even for a frozen car, but the event is not sent again. The freeze itself is
// not set here.
void CarDynamicSystem::SetCarDead(DeadZone* zone) {
    carCollisionCalcData.hitDeadZone = zone;
    if (!run.isCarDeadAndFreeze) evtCarRunning(CarRunningEventType::eCarDead);
}

void CarDynamicSystem::SetCarReborn() {
    evtCarRunning(CarRunningEventType::eCarReborn);
    run.isCarDeadAndFreeze = false;
}

void CarDynamicSystem::SetCarShiftSpeedLevel() { evtCarRunning(CarRunningEventType::eCarShiftSpeedLevel); }

// Needs more than 0.2 s in the air and some speed lost, so a hop of 0.1 s sends nothing.
void CarDynamicSystem::TriggerCarLanding() {
    if (carDataCurrentFrame.inAirTimeLengthLastFrame > 0.2f && carDebug.CommonCalcData.carSpeedKMHLostOnLanding > 0)
        evtCarRunning(CarRunningEventType::eCarLanding);
}

// The change may be negative. In a bottle of 100, 90 plus 20 stops at 100 and 10 minus 20 at 0.
// The inner max keeps the upper bound from falling under the lower, which clamp does not allow.
void CarDynamicSystem::ChangeCurrentNitroVolumeLeft(float change) {
    float& volume = carDataCurrentFrame.carNitroVolumeRemain;
    volume = std::clamp(volume + change, 0.0f, std::max(carNitro.nitroBottle.nitroVolumeSize, 0.0f));
}

void CarDynamicSystem::AutoShiftGearOnCollision() {
    if (carPhysicCalculator) carPhysicCalculator->AutoShiftGearOnCollision();
}

void CarDynamicSystem::ResetToFirstGear() {
    if (carPhysicCalculator) carPhysicCalculator->ResetToFirstGear();
}

// A share, not hundredths: 50 of 200 gives 0.25. Without a maximum it is 0.
float CarDynamicSystem::TurboCollectionPercent() const {
    return carTurbo.maxVolume > 0 ? carDebug.CommonCalcData.curTurboVolume / carTurbo.maxVolume : 0;
}

float CarDynamicSystem::TurboConsumePercent() const {
    return carTurbo.maxDurationTime > 0 ? carDebug.CommonCalcData.curTurboRemainTime / carTurbo.maxDurationTime : 0;
}

// Wants the same full volume and angle mark that SetDriftingActive asks for when a drift ends.
bool CarDynamicSystem::CanTurboUse() const {
    const CarCalcDataCommon& common = carDebug.CommonCalcData;
    return carTurbo.enable && !carDataCurrentFrame.isCarTurboActive && common.curTurboVolume >= carTurbo.maxVolume &&
           common.hasUpToTurboCollectThresholdAngle;
}

// Holds only in the nitro-then-turbo combination and within its window, end included: with 1.5 s
// allowed, 1.2 passes and 2 does not.
bool CarDynamicSystem::CanTriggerNitroLV2InComboOpera() const {
    const CarCalcDataCommon& common = carDebug.CommonCalcData;
    return common.carComboOperaType == CarComboOperaType::eNitroLV1Turbo &&
           carComboOperaSetting.triggerTimeOnNitro1TurboNitro2 >= common.nitro1TurboTimeLength;
}
