// Turns a car away from the wall that it has hit. Car collision says where to (CarCollisionCalcData) and starts the
// turn with `needDamping`; here it runs step by step until the nose points there.
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DrivingMath.h"

void CarPhysicCalculator::YawDummy(float degrees) { SetCarTransDummyRotation(CarTransDummyRotation() * Yaw(degrees)); }

bool CarPhysicCalculator::ProcessAutoRotateCarAfterHitWallOnGround() {
    // One step's push may show as a little speed, and a nose that leans on a wall loses touch for moments.
    bool isStanding = state.speedKMH < 10 && state.noneCollisionTimeLength < 0.2f;
    bool isTurnedOut = hitData.IsHeld() && hitData.needDamping;
    bool isHeld = keyState.throttled && (isStanding || isTurnedOut);
    // Throttled time against the wall adds up here and falls back to 0 in the first step that does
    // not count as held, so separate short pushes are not summed.
    hitData.heldTimeLength = isHeld ? hitData.heldTimeLength + Dt() : 0;
    if (hitData.needDamping && !jumpInfo.isJumping && !carDync.IsCarHitRollover()) RotateAlongWall();
    // Does not depend on `needDamping`, and comes second so that it blends from the rotation and
    // velocity RotateAlongWall has just left.
    if (hitData.lockSteeringAndThrottleCountDown > 0) BlendToTravelWhileLocked();
    return false;
}

void CarPhysicCalculator::RotateAlongWall() {
    const HitResult& wall = rays.nearestHitRes;
    bool isWall = wall.hasHit && wall.isHitWall;
    // TurnFromWall reads the wall's ray, so it is called only behind `isWall`. It turns the dummy
    // and may clear `needDamping`, so `forward` and the checks below must come after it.
    bool steersIntoWall = isWall && TurnFromWall(wall);
    Vector3 forward = CarTransDummyRotation() * Vector3::Forward();

    const HitResult& sharpest = rays.maxSteeringHitRes;
    if (hitData.needDamping && sharpest.hasHit && sharpest.isHitWall && !hitData.isDriftingBlend) {
        bool isWallAhead = rays.frontLeftHDD.forwardHitRay.isHitWall || rays.frontRightHDD.forwardHitRay.isHitWall;
        // At 90 degrees to the normal the nose is parallel to the wall; less points away from it.
        // A nose at 80 ends the turn when the way ahead is free, but while a front probe's forward
        // ray meets a wall it has to get below 70.
        if (Angle(forward, sharpest.hitRay->hitInfo.normal) < (isWallAhead ? 70 : 90)) hitData.needDamping = false;
    }
    if (!wall.hasHit) hitData.needDamping = false;

    bool travelIsFree = hitData.needDamping && (hitData.isDriftingBlend || IsCarInAir());
    // The travel keeps its own direction only while the turn still runs in a drift or in the air.
    // Otherwise, and in the very step that ends the turn, it snaps to the nose at `state.speed`.
    if (!travelIsFree) state.velocity = forward * state.speed;
    if (!isWall) return;

    bool isClose = wall.hitDist <= carDync.GetMinDistFromCarToWallOnStartDrifting();
    // Too far off to need a push: the turn ends here unless it is a drift or the rebound offset is
    // enabled.
    if (!hitData.isDriftingBlend && !isClose && !carCollision.enableReboundOffset) {
        hitData.needDamping = false;
        return;
    }
    Vector3 normal = wall.hitRay->hitInfo.normal;
    // Over 90 degrees to the normal means the travel goes into the wall. Taking off its part along
    // the normal shifts the car out by what it would sink in: 10 per second inwards and a step of
    // 0.02 give 0.2 outwards. The velocity itself stays.
    if (!steersIntoWall && Angle(state.velocity, normal) > 90)
        SetCarTransDummyPosition(CarTransDummyPosition() - Project(state.velocity, normal) * Dt());
}

/// One step of the turn; ends it when the nose is far enough round. True when the driver steers into the wall: then the
/// car runs along it at best.
bool CarPhysicCalculator::TurnFromWall(const HitResult& wall) {
    Quaternion rotation = CarTransDummyRotation();
    Vector3 forward = rotation * Vector3::Forward(), normal = wall.hitRay->hitInfo.normal;
    float slide = Angle(state.velocity, forward), toNormal = Angle(forward, normal);
    // While the hit counts as held the driver's steering is ignored, so the turn can still go to
    // the target by itself.
    bool isSteering = (isCarSteeringLeft || isCarSteeringRight) && !hitData.IsHeld();
    float fast = carCollision.correctRotSpeedFast, common = carCollision.correctRotSpeedCommon;
    // The nearer the wall, the quicker the turn: distance 0 gives the fast speed, 1 the middle, 2
    // the common one. Steering gets the fast speed at any distance.
    float speed = isSteering ? fast : Lerp(fast, common, wall.hitDist * 0.5f);
    float step = speed * Dt(), toTarget = hitData.currentToDstAngle < 0 ? -1 : 1;
    bool steersIntoWall = false;

    float yaw = 0;
    if (hitData.isDriftingBlend) {
        carDync.SetNeedWaitReleaseHandbrake(true);
        // In a drift the speed grows with the angle between nose and travel, from common at 0 to
        // fast at 90, and the keys have no say in the direction.
        yaw = Lerp(common, fast, slide / 90) * Dt() * toTarget;
    } else if (isSteering) {
        steersIntoWall = wall.hitRay->isLeft == isCarSteeringLeft;
        // How far the nose still points into the wall. A driver who steers into it gets no turn
        // until one step would reach parallel, then exactly the rest: at 93 degrees with a step of
        // 5, the nose goes 3 back from the wall and lies at 90.
        float pastParallel = toNormal - 90;
        if (!steersIntoWall) yaw = isCarSteeringLeft ? -step : step;
        else if (pastParallel > 0 && step > pastParallel) yaw = isCarSteeringLeft ? pastParallel : -pastParallel;
    } else if (carCollision.autoReboundOnHitWall) {
        yaw = step * toTarget;
    }
    if (yaw != 0) YawDummy(yaw);

    if (hitData.isDriftingBlend) {
        // `slide` was measured before this step's yaw, so the end of a drift is noticed one step
        // after the nose has met the travel.
        if (state.speed <= 1 || slide <= 2) hitData.needDamping = false;
        return steersIntoWall;
    }
    // With this option the nose is measured again after the yaw, and against the normal stored at
    // the hit instead of the one the ray sees now, which changes along a curved wall.
    if (carCollision.useHitPointNormalDamping)
        toNormal = Angle(CarTransDummyRotation() * Vector3::Forward(), hitData.hitPointNormal);
    if (toNormal < hitData.dstToNormalAngle && !steersIntoWall) hitData.needDamping = false;
    return steersIntoWall;
}

/// While a hit keeps the controls from the driver, the nose comes round to the travel just in time.
void CarPhysicCalculator::BlendToTravelWhileLocked() {
    Quaternion rotation = CarTransDummyRotation();
    Vector3 forward = rotation * Vector3::Forward(),
            up = rays.vertHit.hit ? rays.vertHit.hitInfo.normal : Vector3::Up();
    const HitResult& wall = rays.nearestHitRes;
    // Travel into the wall is bent halfway between the wall's direction and the nose, with its
    // length set back to `state.speed`; travel away from it is left alone.
    if (wall.hasHit && wall.isHitWall && Angle(state.velocity, wall.hitRay->hitInfo.normal) > 90) {
        Vector3 along = DirectionOn(state.velocity, wall.hitRay->hitInfo.normal);
        state.velocity = ((along + forward) * 0.5f).Normalized() * state.speed;
    }
    Vector3 travel = DirectionOn(state.velocity, up), heading = DirectionOn(forward, up);
    // A car without travel in the ground plane has no direction to turn to.
    if (travel.SquaredLength() == 0) return;
    if (carSpeedWithSign < 0) travel = -travel;  // its tail leads
    float share = ShareOfTime(Dt(), hitData.lockSteeringAndThrottleCountDown);
    SetCarTransDummyRotation(StandOn(rotation, Slerp(heading, travel, share), up));
}

void CarPhysicCalculator::ProcessAutoRotateCarAfterHitWallInCommonFlyingState() {
    ProfileSample sample("CarPhysicCalculator.ProcessAutoRotateCarAfterHitWallInCommonFlyingState");
    // A jump has its own method below; the two test `isJumping` the opposite way, so at most one
    // of them turns the car in a given state.
    if (!hitData.needDamping || jumpInfo.isJumping || carDync.IsCarHitRollover()) return;
    const HitResult& wall = rays.nearestHitRes;
    bool isWall = wall.hasHit && wall.isHitWall;
    bool isClose = isWall && wall.hitDist < carDync.GetMinDistFromCarToWallOnStartDrifting();
    // A close wall blocks steering to its own side. Such steering then falls through to the
    // automatic rebound, if that is enabled.
    bool leftIsBlocked = isClose && wall.hitRay->isLeft, rightIsBlocked = isClose && !wall.hitRay->isLeft;

    Vector3 ground = state.groundNormal;
    Vector3 forward = CarTransDummyRotation() * Vector3::Forward();
    // Both directions are laid into the ground plane first, or the speed of the fall would count
    // as slide.
    float slide = Angle(ProjectOnPlane(state.velocity, ground), ProjectOnPlane(forward, ground));
    float step = WallTurnSpeed() * Dt(), toTarget = hitData.currentToDstAngle < 0 ? -1 : 1;
    float yaw = 0;
    if (hitData.isDriftingBlend) {
        carDync.SetNeedWaitReleaseHandbrake(true);
        yaw = Lerp(carCollision.correctRotSpeedCommon, carCollision.correctRotSpeedFast, slide / 90) * Dt() * toTarget;
    } else if (isCarSteeringLeft && !leftIsBlocked) {
        yaw = -step;
    } else if (isCarSteeringRight && !rightIsBlocked) {
        yaw = step;
    } else if (carCollision.autoReboundOnHitWall) {
        yaw = step * toTarget;
    }
    if (yaw != 0) YawDummy(yaw);
    // Unlike on the ground, losing the wall does not end the turn here: it goes on in the air.
    if (!isWall) return;
    float toNormal = Angle(CarTransDummyRotation() * Vector3::Forward(), wall.hitRay->hitInfo.normal);
    bool isRound = hitData.isDriftingBlend ? state.speed <= 1 || slide <= 2 : toNormal < hitData.dstToNormalAngle;
    if (isRound) hitData.needDamping = false;
}

// The fast speed needs both a steering driver and a contact that still lasts.
float CarPhysicCalculator::WallTurnSpeed() const {
    bool isPushedOff = (isCarSteeringLeft || isCarSteeringRight) && state.isCarOnCollision;
    return isPushedOff ? carCollision.correctRotSpeedFast : carCollision.correctRotSpeedCommon;
}

void CarPhysicCalculator::ProcessAutoRotateCarAfterHitWallInJumpingFlyingState() {
    ProfileSample sample("CarPhysicCalculator.ProcessAutoRotateCarAfterHitWallInJumpingFlyingState");
    if (!hitData.needDamping || !jumpInfo.isJumping || carDync.IsCarHitRollover()) return;
    // `along` is the part of the velocity in the ground plane. What is left over, the rise or
    // fall, must pass through the turn below unchanged.
    Vector3 ground = state.groundNormal, along = ProjectOnPlane(state.velocity, ground), travel = along.Normalized();
    const HitResult& wall = rays.nearestHitRes;
    // Only the wall that was hit: a spinning car's probes soon see the other side of the road.
    bool isClose = wall.hasHit && wall.isHitWall && wall.hitDist < carDync.GetMinDistFromCarToWallOnStartDrifting();
    // First the flight path is bent off the wall while the car's own rotation waits. The rest of
    // the method runs once the path points far enough away or the wall is no longer close.
    if (isClose && Angle(travel, wall.hitRay->hitInfo.normal) >= hitData.dstToNormalAngle) {
        float yaw = WallTurnSpeed() * Dt() * (hitData.currentToDstAngle < 0 ? -1 : 1);
        carDync.SetCarVelocity(Quaternion::AngleAxis(yaw, ground) * along + (state.velocity - along));
        return;
    }

    Quaternion rotation = CarTransDummyRotation();
    // A tenth of the way per 1/60 s, whatever the step: a step of 1/30 gives 1 - 0.81 = 0.19, the
    // same as two steps of 1/60.
    float share = 1 - std::pow(0.9f, 60 * Dt());
    bool isDone = false;
    if (jumpInfo.rollType == RollType::eRollNone || jumpInfo.rollType == RollType::eRollByZAxis) {
        rotation = Slerp(rotation, StandOn(rotation, travel, ground), share);
        isDone = Angle(rotation * Vector3::Up(), ground) < 2 &&
                 Angle(travel, ProjectOnPlane(rotation * Vector3::Forward(), ground)) < 2;
    } else if (jumpInfo.rollType == RollType::eRollDrifting) {
        float spin = jumpInfo.rollingSpeed * Dt();
        Quaternion turned = rotation * Yaw(spin);
        Vector3 forward = ProjectOnPlane(turned * Vector3::Forward(), ground);
        // Only the tilt is eased out; the heading keeps this step's full spin.
        rotation = Slerp(turned, StandOn(turned, forward, ground), share);
        // The spin stops when the travel lies within one step of it. At 360 degrees per second and
        // 0.02 s that is 7.2 degrees; a fixed narrow limit could be jumped over.
        isDone = Angle(forward, travel) <= std::fabs(spin);
    }
    SetCarTransDummyRotation(rotation);
    if (!isDone) return;
    // The hit's turn and the jump end together; other roll types do not get here.
    hitData.needDamping = false;
    carDync.SetCarJumping(false);
}

/// A car stuck in a corner while its driver steers is turned along the wall and pushed out.
void CarPhysicCalculator::ProcessManulRotateCarOnBlockAtTheCorner() {
    ProfileSample sample("CarPhysicCalculator.ProcessManulRotateCarOnBlock");
    bool isSteering = isCarSteeringLeft || isCarSteeringRight;
    if (!isSteering || state.speed >= 10 || IsManualRotateCar() || jumpInfo.isJumping || carDync.IsCarHitRollover())
        return;
    if (!rays.nearestHitRes.hasHit || !rays.nearestHitRes.isHitWall) return;

    const HorzHitRay &leftAhead = rays.frontLeftHDD.forwardHitRay, &leftSide = rays.frontLeftHDD.sidewayHitRay;
    const HorzHitRay &rightAhead = rays.frontRightHDD.forwardHitRay, &rightSide = rays.frontRightHDD.sidewayHitRay;
    float closest = carDync.GetMinDistFromCarToWallOnStartDrifting();
    // Blocked means that the ray meets a wall within `closest`.
    auto isBlocked = [closest](const HorzHitRay& ray) { return !ray.isRayHitNotHitWallOrFarAwayFromWall(closest); };
    bool isLeftAhead = isBlocked(leftAhead), isRightAhead = isBlocked(rightAhead);
    bool isLeftSide = isBlocked(leftSide), isRightSide = isBlocked(rightSide);
    float contactTime = state.collisionTimeLength;
    bool isStuck = contactTime > 3 && state.speed < 1;

    Vector3 push, along;
    bool isCornered = false;
    // Walls on both sides count at once. The other cases need half a second of contact, so that a
    // brief touch does not take the steering over.
    if (isLeftSide && isRightSide) {
        GetHitTangent(leftSide, rightSide, push, along, isCornered);
        if (contactTime > 0 && isLeftAhead && isRightAhead)
            push = (push + (leftAhead.hitInfo.normal + rightAhead.hitInfo.normal) * 0.5f) * 0.5f;
    } else if (contactTime > 0.5f) {
        // For a car stuck head-on, the ray on the steered side is passed as both walls, which
        // makes the push that ray's own normal.
        const HorzHitRay& ahead = isCarSteeringLeft ? leftAhead : rightAhead;
        if (isLeftAhead && isLeftSide && isRightAhead) GetHitTangent(leftSide, leftAhead, push, along, isCornered);
        else if (isRightAhead && isRightSide && isLeftAhead)
            GetHitTangent(rightAhead, rightSide, push, along, isCornered);
        else if (isStuck && isLeftAhead && isRightAhead) GetHitTangent(ahead, ahead, push, along, isCornered);
    }
    if (!isCornered) return;

    // The angle has no sign; the steered side supplies it.
    float angle = Angle(CarTransDummyRotation() * Vector3::Forward(), along);
    Quaternion target = CarTransDummyRotation() * Yaw(isCarSteeringLeft ? -angle : angle);
    cornerTurn = Tweens::Rotate(dummy->Place(), target.EulerAngles(), 0.5f)->SetEase(Ease::Linear);
    // The push acts at once, beside the half-second turn: 80 per second, or 1.6 in a step of 0.02.
    SetCarTransDummyPosition(CarTransDummyPosition() + push.Normalized() * (80 * Dt()));
}

/// The wall's direction as seen by a car that turns to that side.
Vector3 CarPhysicCalculator::GetHitTangent(const HorzHitRay& ray, bool isLeft) const {
    // The cross product tells which way along the wall the ray's tangent runs, seen from the car's
    // up. It is flipped to suit, so left and right get opposite directions for the same ray.
    bool isUpright = Angle(Cross(ray.tangent, ray.hitInfo.normal), CarTransDummyRotation() * Vector3::Up()) < 90;
    return isUpright == isLeft ? -ray.tangent : ray.tangent;
}

void CarPhysicCalculator::GetHitTangent(const HorzHitRay& left, const HorzHitRay& right, Vector3& pushDir,
                                        Vector3& dstRotDir, bool& hasProcCollisionBlock) const {
    // Left wins when both keys are down.
    if (keyState.leftPressed) dstRotDir = GetHitTangent(left, true);
    else if (keyState.rightPressed) dstRotDir = GetHitTangent(right, false);
    pushDir = (left.hitInfo.normal + right.hitInfo.normal) * 0.5f;
    hasProcCollisionBlock = true;
}

CarPhysicCalculator::AutoDriftingType CarPhysicCalculator::RayCheckDrifting(const HorzHitRay& ray,
                                                                            float triggerDriftingDist,
                                                                            float triggerFastRotDist,
                                                                            float triggerDriftingAngle) const {
    // Travel along the wall or away from it, 90 degrees to the normal or less, does not start a
    // drift.
    if (!ray.isHitWall || Angle(state.velocity, ray.hitInfo.normal) <= 90) return AutoDriftingType::eNone;
    // The angle limit guards only the start; a drift already running may exceed it.
    if (!state.isCarDrifting && Angle(state.velocity, ray.tangent) > triggerDriftingAngle)
        return AutoDriftingType::eNone;
    // The nearer limit is tested first, since a distance below it can be below the drifting limit
    // too. With limits 1 and 3, 0.5 gives the fast rotation, 2 the plain drift and 3 none.
    if (ray.hitInfo.distance < triggerFastRotDist) return AutoDriftingType::eTriggerDriftingFastRotation;
    return ray.hitInfo.distance < triggerDriftingDist ? AutoDriftingType::eTriggerDrifting : AutoDriftingType::eNone;
}
