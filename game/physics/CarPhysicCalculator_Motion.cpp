// Moves the hidden pose by one step, along the road or through the air.
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DeadZone.h"
#include "game/physics/DrivingMath.h"

// Moves the car along the road or through the air and then fits it to what it meets. On the
// ground, the motion step chooses between sliding along the velocity, joining heading and travel
// after a drift, and steering on the wheels; the alignment to road or board follows on the moved
// position. In the air, a ray along the flight path decides between flying on and ending the
// flight at the hit. Speed and velocity are kept apart in the state, so changes of direction
// rescale the velocity to the speed.
void CarPhysicCalculator::CalcCarMotion() {
    ProfileSample sample("CarPhysicsCalculator.CalcCarMotion");
    if (IsCarInAir() || isCarWillDrop) {
        CalcCarMotionInAir();
        return;
    }
    CalcCarMotionOnGround();
    bool isInRange = state.isInJumpingBoardRange;
    if (!isInRange && state.carRunningState == CarRunningState::eFullOnGround) AllignCarForwardAndVeloToGround();
    if (isInRange) AllignCarForwardAndVeloToJumpBoard();

    bool isFullOn = state.carRunningState == CarRunningState::eFullOnGround ||
                    state.carRunningState == CarRunningState::eFullOnJumpBoard;
    // The full snap to the surface belongs to the first step with full contact after a flight.
    // Later steps leave it to the gradual alignment above.
    if (state.runningStateLastFrame != CarRunningState::eInAir || !isFullOn) return;
    AllignCarOnLanding();
    if (!hasTriggerLanding) TriggerLanding(state.velocityLastFrame, state.groundNormalLastFrame);
}

// The first matching case wins. Steering on the wheels writes the velocity from the heading, which
// would wipe out a slide, so drifts, jumps and hits are sorted out before it.
void CarPhysicCalculator::CalcCarMotionOnGround() {
    ProfileSample sample("CalcOnGroundMotion");
    bool isSlidingOffWall = hitData.needDamping && hitData.isDriftingBlend;
    if (state.combineCarForwardAndVeloOnHitOtherCar || state.isCarDrifting || jumpInfo.isJumping || isSlidingOffWall) {
        MoveBy(state.velocity * Dt());  // heading and travel are somebody else's business
    } else if (carDync.NeedBlendOnNitroStopDrifting()) {
        MoveBy(state.velocity * Dt());
        JoinAfterDrift();
    } else {
        RunOnWheels();
    }
}

/// The front wheels lead and the rear ones follow.
void CarPhysicCalculator::RunOnWheels() {
    float wheelbase = carStructure.wheelAxisDist;
    if (wheelbase <= 0) wheelbase = carStructure.distFromFrontWheelToCenter + carStructure.distFromRearWheelToCenter;
    float steering = state.carSteeringAngle, angle = std::fabs(steering) * degreesToRadians;
    // With a wheelbase of 2.5 and 10 degrees of steering, the rear axle runs on a radius of about
    // 14.2 m. RollByPhysics takes its turning force from this value.
    common.rotateRadius = wheelbase / std::tan(angle);  // infinite straight ahead

    Vector3 step = carForward * (carSpeedWithSign * Dt());
    if (steering != 0) {
        step = state.velocity * Dt();
        // The front axle runs on a slightly larger circle, 14.4 m in the same example. At 10 m/s
        // and 0.02 s, the car turns by about 0.8 degrees.
        float radius = wheelbase / std::sin(angle);
        float yaw = state.speed / radius * Dt() * radiansToDegrees;
        // Backwards, the same steering turns the car the other way.
        bool isToRight = (steering > 0) == (carSpeedWithSign >= 0);
        YawDummy(isToRight ? yaw : -yaw);
    }
    MoveBy(step);
    // Set after the turn, so that the velocity for the next step points along the front wheels at
    // the new heading. The signed speed makes it point back in reverse.
    carDync.SetCarVelocity(CarTransDummyRotation() * Yaw(steering) * Vector3::Forward() * carSpeedWithSign);
}

void CarPhysicCalculator::MoveBy(Vector3 step) {
    // A short step cannot pass anything; the body's own contacts see to it.
    bool isFree = state.speed * Dt() < carStructure.distFromSideWayToCenter || isMoveStepOK(step, hitPoint, hitNormal);
    // A blocked step has already been shortened by isMoveStepOK, so the check must come before the
    // move. With a half width of 0.9 m and steps of 0.02 s, the ray is cast from 45 m/s upwards.
    SetCarTransDummyPosition(CarTransDummyPosition() + step);
    // hitNormal belongs to this step only when the way was blocked.
    if (!isFree) BlendCarAndVeloToGround(hitNormal, true, true, 1);
}

/// Nitro or turbo ended a drift: heading and travel turn together over some steps.
void CarPhysicCalculator::JoinAfterDrift() {
    using Reset = CarNitro::SteeringResetTypeOnStopDrifting;
    Reset type = carNitro.steeringResetType;
    // A wall leads the travel along itself again and again: there it is the nose that turns.
    if (type == Reset::eVeloBlendToCarForward && state.isCarOnCollision) type = Reset::eCarForwardBlendToVelo;
    Quaternion rotation = CarTransDummyRotation();
    Vector3 up = rotation * Vector3::Up(), forward = rotation * Vector3::Forward();
    // Only the part of the velocity in the car's plane is turned; the part along its up is added
    // back unchanged.
    Vector3 along = ProjectOnPlane(state.velocity, up);
    float angle = Angle(along, forward);
    float turn = Dt() * carNitro.resetDampingSpeed;
    // Dividing by the angle makes the turn even: 30 degrees apart at a speed of 100 and 0.02 s
    // gives 2 degrees per step, so about 15 steps. Once the rest fits into one step, the share is
    // 1 and the blend ends. An angle of zero counts as done and is not divided by.
    float share = angle > 0 ? Clamp01(turn / angle) : 1;
    if (type == Reset::eVeloBlendToCarForward) {
        Vector3 direction = Slerp(along.Normalized(), forward, share).Normalized();
        carDync.SetCarVelocity(Project(state.velocity, up) + direction * along.Length());
    } else if (type == Reset::eCarForwardBlendToVelo) {
        SetCarTransDummyRotation(StandOn(rotation, Slerp(forward, along.Normalized(), share), up));
    } else {
        return;
    }
    if (share < 1) return;
    // Clearing the flag hands the car back to RunOnWheels, with the steering at zero so that it
    // starts out straight.
    carDync.SetNeedBlendOnNitroStopDrifting(false);
    carDync.SetCarSteeringAngle(0, true);
}

/// False when something stands in the way; the step then ends there.
bool CarPhysicCalculator::isMoveStepOK(Vector3& step, Vector3& blockedAt, Vector3& blockedNormal) const {
    Vector3 position = CarTransDummyPosition(), direction = step.Normalized();
    // The ray starts at the height of the collider's lower edge, so that it also meets low
    // obstacles.
    float bottom = carCollider ? carCollider->LocalBounds().min.y + carDync.OriCarColliderPos().y : 0;
    Vector3 from = position + CarTransDummyRotation() * Vector3::Up() * bottom;
    uint32_t layers =
        LayerBit(GameConfig::LayerJumpBoard) | LayerBit(GameConfig::LayerTrack) | LayerBit(GameConfig::LayerTrackFence);
    RayHit ahead;
    // The extra 0.1 finds an obstacle that lies just behind the end of the step.
    if (!Physics::RayCast(from, direction, step.Length() + 0.1f, layers, ahead)) return true;
    bool isFence = ahead.collider->Owner().Layer() == GameConfig::LayerTrackFence;
    // At a fence the car stops half its width short, which can move it back: at a distance of 0.5
    // and a half width of 0.9 the step is -0.4. Road and boards are driven onto, so there it goes
    // to the hit point itself.
    step = isFence ? direction * (ahead.distance - carStructure.distFromSideWayToCenter) : ahead.point - position;
    blockedAt = ahead.point;
    blockedNormal = ahead.normal;
    return false;
}

/// Too steep to stick to.
bool CarPhysicCalculator::isDirMutationToCarUp(Vector3 testNormal) const {
    // Exactly 30 degrees already counts as too steep.
    return Angle(CarTransDummyRotation() * Vector3::Up(), testNormal) >= 30;
}

// Turns velocity and rotation towards the surface by the given share, where 1 is the whole way.
// The velocity is scaled back to the speed, so blending costs none. A surface more than 70 degrees
// off the car's up is ignored.
void CarPhysicCalculator::BlendCarAndVeloToGround(Vector3 groundNormal, bool allginVelo, bool allignCarRot,
                                                  float ratio) {
    Quaternion rotation = CarTransDummyRotation();
    if (Angle(rotation * Vector3::Up(), groundNormal) > 70) return;
    if (allginVelo) {
        Vector3 direction = Slerp(state.velocity.Normalized(), DirectionOn(state.velocity, groundNormal), ratio);
        state.velocity = direction.Normalized() * state.speed;
    }
    if (allignCarRot)
        SetCarTransDummyRotation(
            Slerp(rotation, StandOn(rotation, rotation * Vector3::Forward(), groundNormal), ratio));
}

// The ray is as long as this step's flight, so a fast car cannot pass through a surface between
// two positions. The blocked time adds up only over steps in a row; one free step clears it.
void CarPhysicCalculator::CalcCarMotionInAir() {
    ProfileSample sample("CalcInAirMotion");
    uint32_t layers = LayerBit(GameConfig::LayerTrack) | LayerBit(GameConfig::LayerTrackFence) |
                      LayerBit(GameConfig::LayerJumpBoard) | LayerBit(GameConfig::LayerDeadZone);
    RayHit ahead;
    bool isBlocked =
        Physics::RayCast(CarTransDummyPosition(), state.velocity.Normalized(), state.speed * Dt(), layers, ahead);
    blockedFlightTimeLength = isBlocked ? blockedFlightTimeLength + Dt() : 0;
    if (isBlocked) {
        EndFlightAt(ahead);
    } else {
        SetCarTransDummyPosition(CarTransDummyPosition() + state.velocity * Dt());
        if (state.isInJumpingBoardRange && rays.vertHit.HitsLayer(GameConfig::LayerJumpBoard)) LevelAboveBoard();
    }
    state.speedKMH = state.speed * kmhPerMs;
}

// A dead zone kills the car, a fence only stops it, and road or board let it land. The position
// goes to the hit point first, and LandOn then lifts it to its proper height.
void CarPhysicCalculator::EndFlightAt(const RayHit& ahead) {
    isCarWillDrop = false;
    SetCarTransDummyPosition(ahead.point);
    int layer = ahead.collider->Owner().Layer();
    if (layer == GameConfig::LayerDeadZone) carDync.SetCarDead(ahead.collider->GetComponent<DeadZone>().Get());
    else if (layer != GameConfig::LayerTrackFence) LandOn(ahead);
    if (jumpInfo.isJumping && jumpInfo.isRollOver && jumpInfo.rollType == RollType::eRollByZAxis)
        carDync.SetCarJumping(false);

    // Its body may touch nothing that would turn it away, at the top of a fence for one: then it slides down there.
    constexpr float longestStop = 0.1f, clearance = 0.02f;  // s and m
    // A single blocked step is ordinary contact. Only after 0.1 s, about five steps of 0.02 s, is
    // the car freed, and not while a wall hit is still being damped.
    if (blockedFlightTimeLength < longestStop || hitData.needDamping) return;
    // Moved off the surface a little, so that the next ray does not start right on it. Taking out
    // the part along the normal lets the car slide: (10, -3, 0) against a wall facing (-1, 0, 0)
    // becomes (0, -3, 0).
    SetCarTransDummyPosition(ahead.point + ahead.normal * clearance);
    carDync.SetCarVelocity(ProjectOnPlane(state.velocity, ahead.normal));
}

void CarPhysicCalculator::LandOn(const RayHit& ground) {
    // Announced before the velocity changes below, because the loss is measured from the fall that
    // they remove. A slope that is too steep is still announced, but the car is not placed on it.
    if (!hasTriggerLanding) {
        TriggerLanding(state.velocity, ground.normal);
        hasTriggerLanding = true;
    }
    if (isDirMutationToCarUp(ground.normal)) return;
    SetCarTransDummyPosition(ground.point + ground.normal * carDync.MinDistFromCarOriToGround);
    // The fall is taken out before the velocity is laid on the slope, or it would turn into speed
    // downhill. With 20 forward and 10 down on a slope falling by 20 degrees, this leaves about
    // 18.8 instead of 22.2.
    Vector3 level = ProjectOnPlane(state.velocity, carGravitySetting.gravityDir);
    carDync.SetCarVelocity(ProjectOnPlane(level, ground.normal));
    Quaternion rotation = CarTransDummyRotation();
    SetCarTransDummyRotation(StandOn(rotation, rotation * Vector3::Forward(), ground.normal));
    // The rotation has changed, so the cached axes must follow before later steps use them.
    RefreshAxes();
}

/// Slowly upright, faster the closer the board is.
void CarPhysicCalculator::LevelAboveBoard() {
    // A share near 0 means that the board is close, and the turn then goes at maxDamping. The car
    // levels against gravity and not to the board's slope, and it keeps its heading.
    float share = rays.vertHit.distFromHitPointToCarOriPoint / rays.vertHit.rayLength;
    Quaternion rotation = CarTransDummyRotation();
    Quaternion level = StandOn(rotation, rotation * Vector3::Forward(), -carGravitySetting.gravityDir);
    SetCarTransDummyRotation(Slerp(rotation, level, Lerp(maxDamping, minDamping, share)));
    RefreshAxes();
}
