// The pose stage: sets the car upright on the ground or in the air, and moves the visible body on its springs.
#include "engine/base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"

// Adjusts the hidden pose first and then the visible body that hangs on it. A car in the air or in
// a jump gets the flight pose, any other the ground pose, and what is left of a wall rebound then
// shifts the position. The body's roll, lean and shake are kept as local values in the car's own
// space, so they do not change the path driven. Roll and lean ease from step to step in
// currentEulerL, which is turned into the body's rotation at the end.
void CarPhysicCalculator::UpdateCarPoseAdjustment() {
    if (state.isCarDrifting) {
        hitData.offsetSpeed = {};
        hitData.needDamping = false;
    }
    if (IsCarInAir() || jumpInfo.isJumping) ProcessCarFlyingPoseAdjustment();
    else ProcessCarOnGroundPoseAdjustment();

    if (carCollision.enableReboundOffset && hitData.offsetSpeed.Length() > 0.01f) {
        // The rebound shrinks by a share per step: with a resistance of 0.1, 2 m/s becomes 1.8 and
        // then 1.62. Shrinking by shares does not reach zero, so the limit of 0.01 above ends it.
        hitData.offsetSpeed *= Clamp01(1 - state.resistance);
        SetCarTransDummyPosition(CarTransDummyPosition() + hitData.offsetSpeed * Dt());
    }
    ProcessCarModelPoseAdjustment();
}

void CarPhysicCalculator::ProcessCarOnGroundPoseAdjustment() {
    ProfileSample sample("CarPhysicCalculator.ProcessCarOnGroundPoseAdjustment");
    // Turning by hand goes first, and the automatic turn after a wall hit runs only when the
    // player is not doing it.
    ProcessManulRotateCarOnBlockAtTheCorner();
    if (!IsManualRotateCar()) ProcessAutoRotateCarAfterHitWallOnGround();

    bool isOnBoard = state.carRunningState == CarRunningState::eFullOnJumpBoard ||
                     state.carRunningState == CarRunningState::eHalfOnJumpBoard;
    bool sitsOnSomething =
        carCollision.autoCorrectOnSittingWall && state.carRunningState != CarRunningState::eFullOnGround;
    bool wasJustHit = state.noneCollisionTimeLength < 0.2f;
    // The car is set upright here only within 0.2 s of a collision or while it sits on something
    // with less than full ground contact. Boards and rollovers are left out, and without a hit
    // below there is no normal to use.
    if (isOnBoard || !(wasJustHit || sitsOnSomething) || !rays.vertHit.hit || carDync.IsCarHitRollover()) return;
    Vector3 normal = rays.vertHit.hitInfo.normal;
    Quaternion rotation = CarTransDummyRotation();
    SetCarTransDummyRotation(Slerp(rotation, StandOn(rotation, rotation * Vector3::Forward(), normal), 0.5f));
    state.velocity = DirectionOn(state.velocity, normal) * state.speed;
}

// Rolling and leaning must come before the Euler angles are turned into a rotation, or the body
// would show the angles of the step before. An adjustment that is switched off leaves its angle
// where it was.
void CarPhysicCalculator::ProcessCarModelPoseAdjustment() {
    ProfileSample sample("CarPhysicCalculator.ProcessCarModelPoseAdjustment");
    if (carModelPoseAdjustment.enableRollPoseAdjustment) RollBody();
    if (carModelPoseAdjustment.enableLeaningBackForwardPoseAdjustment) LeanBody();
    ShakeBody();
    common.carModelPoseRotationL = Quaternion::Euler(carDebug.ModelPoseCalcData.currentEulerL);
    PlaceCollider();
}

// By key press, the roll runs straight to a fixed angle and the method returns. The other two ways
// first work out wantedDeflectionAngle, which the roll then follows.
void CarPhysicCalculator::RollBody() {
    const CarModelPoseAdjustment& tuning = carModelPoseAdjustment;
    CarModelPoseCalcData& pose = carDebug.ModelPoseCalcData;
    float& roll = pose.currentEulerL.z;
    bool isSteering = (isCarSteeringLeft || isCarSteeringRight) && !IsCarInAir();

    if (tuning.rollPoseCalcType == CarModelPoseAdjustment::RollPoseCalcType::eByKeyPress) {
        float target = 0;
        if (isSteering) target = state.isCarDrifting ? tuning.maxRollAngleOnDrifting : tuning.maxRollAngleOnCommonRace;
        if (isCarSteeringLeft) target = -target;
        roll = MoveTowards(roll, target, (isSteering ? tuning.keyPullRotSpeed : tuning.keyReleaseRotSpeed) * Dt());
        return;
    }
    if (tuning.rollPoseCalcType == CarModelPoseAdjustment::RollPoseCalcType::eBySteering) {
        bool rolls = state.isCarDrifting && !IsCarInAir() && !jumpInfo.isJumping;
        // A steering of 0.4 with a scale of 2 gives a share of 0.8, so a limit of 10 degrees asks
        // for 8. The clamp keeps a large scale from passing the limit.
        float share = std::clamp(state.carSteering * tuning.rollAngleScale, -1.0f, 1.0f);
        pose.wantedDeflectionAngle = rolls ? tuning.maxRollAngleOnDrifting * share : 0;
    } else {
        RollByPhysics();
    }
    // Without a constant speed, the gap itself is the speed per second: 10 degrees off moves 0.2
    // in a step of 0.02 s, and less as the gap closes.
    float speed =
        tuning.useConstAdjustSpeed ? tuning.rollAngleAdjustSpeed : std::fabs(roll - pose.wantedDeflectionAngle);
    roll = MoveTowards(roll, pose.wantedDeflectionAngle, speed * Dt());
}

/// The turn tips the body over its outer wheels, its weight brings it back.
void CarPhysicCalculator::RollByPhysics() {
    const CarModelPoseAdjustment& tuning = carModelPoseAdjustment;
    CarModelPoseCalcData& pose = carDebug.ModelPoseCalcData;
    float limit = state.isCarDrifting ? tuning.maxRollAngleOnDrifting
                  : IsCarInAir()      ? 0
                                      : tuning.maxRollAngleOnCommonRace;
    float height = tuning.carCenterOfMassPos.y, half = carStructure.distFromSideWayToCenter;
    float lever = std::hypot(height, half);
    // The lever runs from the outer wheel to the centre of mass. Upright, with a height of 0.5 and
    // a half width of 0.8, the weight works on 0.8 and the turn on 0.5. As the body rolls, the
    // turn gains leverage and the weight loses it.
    float lean = std::atan2(std::fabs(height), std::fabs(half)) + std::fabs(pose.currentEulerL.z) * degreesToRadians;
    // both per kilogram
    float weight = std::fabs(std::cos(lean) * lever * worldGravity);
    float turn = 0;
    if (!IsCarInAir() && !jumpInfo.isJumping && common.rotateRadius != 0)
        turn = std::fabs(std::sin(lean) * lever * state.speed * state.speed / common.rotateRadius);
    if (state.carSteeringAngle < 0) turn = -turn;

    // With no turn force left, the side the body still leans to decides, so that the weight can
    // bring it back.
    float side = turn != 0 ? turn : pose.wantedDeflectionAngle;
    if (side == 0) return;
    float push = side > 0 ? turn - weight : turn + weight;
    pose.rotSpeed += push * radiansToDegrees;
    // The range ends at upright, so the returning weight cannot swing the body over to the other
    // side. Reaching either end clears the rotation speed, otherwise it would go on building up
    // against the stop.
    float lowest = side > 0 ? 0 : -limit, highest = side > 0 ? limit : 0;
    pose.wantedDeflectionAngle = std::clamp(pose.wantedDeflectionAngle + pose.rotSpeed * Dt(), lowest, highest);
    if (pose.wantedDeflectionAngle == lowest || pose.wantedDeflectionAngle == highest) pose.rotSpeed = 0;
}

// Negative angles lean back, positive ones forward. The first matching case wins: air, drift and
// collision level the body, and braking outranks turbo and nitro. Nitro levels 0 and 1 have their
// own angles, and higher ones level it.
void CarPhysicCalculator::LeanBody() {
    const CarModelPoseAdjustment& tuning = carModelPoseAdjustment;
    float target = -tuning.maxLeanningBackAngleOnCommonRace;
    if (IsCarInAir() || state.isCarDrifting || state.isCarOnCollision) target = 0;
    else if (keyState.braked) target = carDync.IsCarReversing() ? 0 : tuning.maxLeanningForwardAngleOnCommonRace;
    else if (state.isCarTurboActive || (state.isCarEjectingNitro && state.carEjectingNitroLevel == 0))
        target = -tuning.maxLeanningBackAngleOnNitroLV1;
    else if (state.isCarEjectingNitro)
        target = state.carEjectingNitroLevel == 1 ? -tuning.maxLeanningBackAngleOnNitroLV2 : 0;
    float& lean = carDebug.ModelPoseCalcData.currentEulerL.x;
    lean = MoveTowards(lean, target, tuning.leanAngleAdjustSpeed * Dt());
}

void CarPhysicCalculator::ShakeBody() {
    const CarModelPoseAdjustment& tuning = carModelPoseAdjustment;
    // Cleared first, so that no offset from the last step stays when the shaking stops.
    common.carModelPosePositionL = {};
    if (!tuning.enableRacingVibration || IsCarInAir() || state.speedKMH < tuning.minVibrationKMH) return;
    float share = ShareOfWay(tuning.minVibrationKMH, tuning.maxVibrationKMH, state.speedKMH);
    float amount = Lerp(tuning.minVibrationAmount, tuning.maxVibrationAmount, share);
    // Moving from 0 towards the random height caps it: with a damping of 1 and a step of 0.02 s,
    // the body rises by 0.02 at most, whatever the draw.
    common.carModelPosePositionL.y =
        MoveTowards(0, Random::Shared().Range(0.0f, amount), tuning.vibrationDamping * Dt());
}

/// Jump boards lift the collider; outside of them it hangs where it belongs.
void CarPhysicCalculator::PlaceCollider() {
    if (state.isInJumpingBoardRange || !carCollider) return;
    Transform& place = carCollider->Place();
    Vector3 wanted = carDync.OriCarColliderPos();
    // With automatic height the collider keeps its present place and is only lifted to 0.2 while a
    // race runs. Otherwise it goes back to its original position.
    if (carCollision.autoAdjustCarColliderHeight) {
        wanted = place.LocalPosition();
        if (wanted.y < 0.2f && CarSurroundings::IsRaceRunning()) wanted.y = 0.2f;
    }
    if (!(place.LocalPosition() == wanted)) place.SetLocalPosition(wanted);
}
