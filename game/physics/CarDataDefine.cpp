/*
 * Holds the rules by which a car's working data is copied and reset. The larger resets build a
 * fresh value, set what must differ from the declared defaults, carry over what outlasts the reset
 * and assign the result back. A field added to such a type is therefore cleared unless it is
 * carried over here.
 */
#include "game/physics/CarDataDefine.h"

#include "game/physics/DeadZone.h"
#include "game/physics/DrivingMath.h"

// Has to run before the step writes new values; afterwards both halves of a pair would be equal
// and no change could be seen.
void CarStateData::CopyCurrent2Last() {
    velocityLastFrame = velocity;
    groundNormalLastFrame = groundNormal;
    carEjectingNitroLevelLastFrame = carEjectingNitroLevel;
    runningStateLastFrame = carRunningState;
    inAirTimeLengthLastFrame = inAirTimeLength;
}

bool CarStateData::HasCarStateModify(const CarStateData& other) const {
    return isCarDrifting != other.isCarDrifting || isCarEjectingNitro != other.isCarEjectingNitro ||
           isCarEjectingNitro2 != other.isCarEjectingNitro2 || isCarOnCollision != other.isCarOnCollision ||
           isCarReversing != other.isCarReversing;
}

void CarStateData::Reset() {
    CarStateData fresh;
    // Differs from the declared -1 and eInAir: after a reset the car counts as standing on level
    // ground.
    fresh.vertHitLayer = 0;
    fresh.groundNormal = fresh.groundNormalLastFrame = Vector3::Up();
    fresh.carRunningState = fresh.runningStateLastFrame = CarRunningState::eFullOnGround;
    // what outlasts a reset
    fresh.isCarTurboActive = isCarTurboActive;
    fresh.carTopSpeedKMH = carTopSpeedKMH;
    fresh.carNitroVolumeRemain = carNitroVolumeRemain;
    fresh.carNitroForceSize = carNitroForceSize;
    fresh.inAirTimeLengthLastFrame = inAirTimeLengthLastFrame;
    *this = fresh;
}

void CarCalcDataCommon::Reset() {
    CarCalcDataCommon fresh;
    // The declared default is 1; a reset leaves the store empty.
    fresh.curTurboVolume = 0;
    // what outlasts a reset
    fresh.rotateRadius = rotateRadius;
    fresh.ignoreNitroForce = ignoreNitroForce;
    fresh.lockNitroForceOnStopDrifting = lockNitroForceOnStopDrifting;
    fresh.carWheelSteeringSpeed = carWheelSteeringSpeed;
    fresh.curTurboRemainTime = curTurboRemainTime;
    *this = fresh;
}

// Leaves curTurboRemainTime and the combo timers as they are.
void CarCalcDataCommon::ResetTurboParam() {
    curTurboVolume = curTurboActiveTimeLength = curTurboForce = curTurboStandbyTime = 0;
    isTurboStartStandBy = hasUpToTurboCollectThresholdAngle = false;
}

void CarJumpCalcData::Reset() {
    CarJumpCalcData fresh;
    // With 0 instead of the declared 1 there is nothing left to roll.
    fresh.rollTime = 0;
    fresh.lastEnterJumpBoardPos = lastEnterJumpBoardPos;
    fresh.lastEnterJumpBoardRot = lastEnterJumpBoardRot;
    fresh.lastLeaveJumpBoardPos = lastLeaveJumpBoardPos;
    fresh.lastLeaveJumpBoardRot = lastLeaveJumpBoardRot;
    *this = fresh;
}

void CarGravitySetting::Set(GravityMode mode, Vector3 direction, float size) {
    gravityMode = mode;
    // The direction may come in any length but zero: (0, -2, 0) with size 10 gives gravity (0,
    // -10, 0).
    gravityDir = direction.Normalized();
    gravitySize = size;
    gravity = gravityDir * size;
}

void CarGravitySetting::Reset() { Set(GravityMode::eUseWorldGravity, -Vector3::Up(), worldGravity); }

// Held keys are forgotten too, while the board poses and the last tilt mean survive, because their
// own resets keep them.
void CarDebug::Reset() {
    CommonCalcData.Reset();
    GravitySetting.Reset();
    JumpCalcData.Reset();
    KeyStateData.Reset();
    AccerInputCollector.Reset();
    ModelPoseCalcData.Reset();
}

void CarCollisionCalcData::Reset() {
    CarCollisionCalcData fresh;
    fresh.hitRolloverCountDown = fresh.slowMotionCountDown = 0;
    // what outlasts a reset
    fresh.hitPointNormal = hitPointNormal;
    fresh.dstCarDir = dstCarDir;
    fresh.firstHitPos = firstHitPos;
    fresh.firstHitRot = firstHitRot;
    // A fresh delegate would lose its listeners.
    fresh.camShakeAction = camShakeAction;
    *this = fresh;
}
