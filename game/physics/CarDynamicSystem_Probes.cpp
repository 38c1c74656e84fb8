// The rays by which a car feels the world, and setting it down on what they find.
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/CarSurroundings.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

namespace {

// What the downward probes and wheel rays accept as ground. Fences have a layer of their own and
// are left out, so these rays pass them by.
uint32_t RoadLayers() { return LayerBit(GameConfig::LayerTrack) | LayerBit(GameConfig::LayerJumpBoard); }

}  // namespace

// Finds the road at the car's origin and stores it in both the probe and the frame data. On the
// ground the ray follows the car's own down, so it still meets a banked road; in the air, or on
// demand, it follows gravity. The distance is negative when the origin has sunk under the road.
void CarDynamicSystem::ProcessVertRayHits(const Transform& carTrans, bool forceUseGravityDir) {
    Vector3 down = carDebug.GravitySetting.gravityDir, position = carTrans.Position(), up = carTrans.Up();
    float offset = carDriveAid.probeOriginYOffset;
    VertHitRay& probe = carRayTester.vertHit;
    probe.startPos = position;
    probe.direction = down;
    if (!forceUseGravityDir && !IsCarRealInAir()) {
        probe.startPos = position + up * offset;
        probe.direction = -up;
    } else if (forceUseGravityDir || Angle(up, down) > 90) {
        // Lifts the start against gravity for a car that is upright in the air, or on demand. An
        // overturned one in the air keeps the start at its origin.
        probe.startPos = position - down * offset;
    }
    // Set before the cast so that a miss leaves a normal against gravity, layer -1 and the miss
    // distance, not the last frame's ground.
    carDataCurrentFrame.groundNormal = -down;
    carDataCurrentFrame.vertHitLayer = -1;
    probe.distFromHitPointToCarOriPoint = probeMissDistance;
    if (probe.Cast(probe.startPos, RoadLayers())) {
        Vector3 toHit = probe.hitInfo.point - position;
        // The two vectors oppose each other only when the hit lies between start and origin.
        // Origin at height 0, start at 1: road at 0.4 gives 0.4 times -0.6, below zero, so the
        // distance is -0.4; road at -0.3 gives 0.3.
        bool isBelowRoad = Dot(toHit, probe.hitInfo.point - probe.startPos) < 0;
        probe.distFromHitPointToCarOriPoint = isBelowRoad ? -toHit.Length() : toHit.Length();
        carDataCurrentFrame.vertHitLayer = probe.hitInfo.collider->Owner().Layer();
        carDataCurrentFrame.groundNormal = probe.hitInfo.normal;
    }
    carDataCurrentFrame.distanceFromCarOriginToGround = probe.distFromHitPointToCarOriPoint;
}

// Measures like ProcessVertRayHits but along a given direction, and leaves the frame data alone.
// rayDir must have unit length for the offset and the hit distance to be comparable.
void CarDynamicSystem::ProcessCarDownRayHits(Vector3 carPos, Vector3 rayDir) {
    VertHitRay& probe = carRayTester.carDownHit;
    probe.startPos = carPos - rayDir * carDriveAid.probeOriginYOffset;
    probe.direction = rayDir;
    probe.distFromHitPointToCarOriPoint = probeMissDistance;
    if (!probe.Cast(probe.startPos, RoadLayers())) return;
    float distance = Distance(probe.hitInfo.point, carPos);
    // The ray starts one offset before carPos, so a shorter hit lies before it: offset 1 and a hit
    // at 0.7 give -0.3.
    bool isAbove = probe.hitInfo.distance < carDriveAid.probeOriginYOffset;
    probe.distFromHitPointToCarOriPoint = isAbove ? -distance : distance;
}

// Casts up to twelve rays, three per wheel, so it works only while something asks for walls. Each
// wheel gathers its own nearest and sharpest wall, and these are then merged for the whole car.
void CarDynamicSystem::ProcessHorzRayHits(const Transform& carTrans) {
    bool isWanted = carDriveAid.forceHorzRayTest || carCollisionCalcData.needDamping || StateHandbrake() ||
                    carCollisionCalcData.lockSteeringAndThrottleCountDown > 0 ||
                    carDataCurrentFrame.collisionTimeLength > 0.5f;  // may be stuck: the way out follows the walls
    if (!isWanted) return;                                           // what was found last stays

    CarRayTester& rays = carRayTester;
    // Cleared before the enableProbe test, so switching the probes off leaves no old walls behind,
    // and a pair of wheels not probed shows no hit in the merge.
    for (WheelHitInfo* wheel : {&rays.frontLeftHDD, &rays.frontRightHDD, &rays.rearLeftHDD, &rays.rearRightHDD})
        wheel->Reset();
    rays.nearestHitRes.Reset();
    rays.maxSteeringHitRes.Reset();
    if (!carDriveAid.enableProbe) return;

    if (carDriveAid.enableFrontWheelProbe) {
        rays.frontLeftHDD.middleHitRay.enable = rays.frontRightHDD.middleHitRay.enable = carDriveAid.enableMidProbe;
        AimAndTest(rays.frontLeftHDD, WheelIndex::frontLeft, carTrans);
        AimAndTest(rays.frontRightHDD, WheelIndex::frontRight, carTrans);
    }
    if (carDriveAid.enableRearWheelProbe) {
        rays.rearLeftHDD.middleHitRay.enable = rays.rearRightHDD.middleHitRay.enable = carDriveAid.enableMidProbe;
        AimAndTest(rays.rearLeftHDD, WheelIndex::backLeft, carTrans);
        AimAndTest(rays.rearRightHDD, WheelIndex::backRight, carTrans);
    }

    for (const WheelHitInfo* wheel : {&rays.frontLeftHDD, &rays.frontRightHDD, &rays.rearLeftHDD, &rays.rearRightHDD}) {
        const HitResult &found = wheel->nearestHitRes, &sharpest = wheel->maxSteeringHitRes;
        if (found.hasHit && (!rays.nearestHitRes.hasHit || found.hitDist < rays.nearestHitRes.hitDist))
            rays.nearestHitRes = found;
        // Rear wheels count for the nearest wall but not for the sharpest one.
        if (!wheel->forwardHitRay.isFront || !sharpest.hasHit) continue;
        if (!rays.maxSteeringHitRes.hasHit || sharpest.hitRay->angleFromHitNormalToCarForward >
                                                  rays.maxSteeringHitRes.hitRay->angleFromHitNormalToCarForward)
            rays.maxSteeringHitRes = sharpest;
    }
}

// Front wheels look ahead and rear ones back, each to its own side, with the middle ray halfway
// between: front left gets (0,0,1), (-1,0,0) and about (-0.71,0,0.71) in car space. A missing
// wheel keeps the cleared result.
void CarDynamicSystem::AimAndTest(WheelHitInfo& info, WheelIndex index, const Transform& carTrans) {
    const WheelCollision* wheel = GetWheelCollision(index);
    if (!wheel) return;
    bool isLeft = info.forwardHitRay.isLeft, isFront = info.forwardHitRay.isFront;
    Quaternion rotation = carTrans.Rotation();
    Vector3 forward = rotation * Vector3::Forward(), right = rotation * Vector3::Right();
    info.origin = wheel->GetWorldPosition() + rotation * Vector3::Up() * carDriveAid.probeOriginYOffset;
    info.forwardHitRay.direction = isFront ? forward : -forward;
    info.sidewayHitRay.direction = isLeft ? -right : right;
    info.middleHitRay.direction = (info.forwardHitRay.direction + info.sidewayHitRay.direction).Normalized();
    ProcessWheelHitTest(info, carTrans);
}

// The order settles ties: a later ray at the same distance does not replace an earlier one,
// because the comparison is strict.
void CarDynamicSystem::ProcessWheelHitTest(WheelHitInfo& info, const Transform& carTrans) {
    ProcessWheelHitTest(info, info.forwardHitRay, carTrans);
    ProcessWheelHitTest(info, info.middleHitRay, carTrans);
    ProcessWheelHitTest(info, info.sidewayHitRay, carTrans);
}

// Casts one ray, decides whether it met a wall and enters it in the wheel's results. It reads
// vertHit, so ProcessVertRayHits has to run first.
void CarDynamicSystem::ProcessWheelHitTest(WheelHitInfo& info, HorzHitRay& ray, const Transform& carTrans) {
    ray.hit = ray.isHitWall = false;
    if (!ray.enable || !ray.Cast(info.origin, carCollision.collideReboundLayerFilter)) return;
    Vector3 normal = ray.hitInfo.normal, up = carTrans.Up();
    float toForward = ray.angleFromHitNormalToCarForward = Angle(normal, carTrans.Forward());
    // When the wall is met square, forward has next to no part lying along it, so right gives the
    // tangent instead.
    bool isHeadOn = toForward < 5 || toForward > 175;
    ray.tangent = DirectionOn(isHeadOn ? carTrans.Right() : carTrans.Forward(), normal);

    const VertHitRay& below = carRayTester.vertHit;
    // No road below counts as 90 degrees, which fails the next test; in the air only the fence
    // layer can then be a wall.
    float toRoad = below.hit ? Angle(below.hitInfo.normal, up) : 90;
    bool standsOnRoad = toRoad < 5 || toRoad > 175;
    bool isUpright = std::fabs(90 - Angle(normal, up)) < 5;
    // A fence is a wall at any slope. Anything else must stand upright while the car sits flat on
    // the road: a ramp whose normal is 30 degrees off the car's up is 60 away from upright and is
    // no wall.
    ray.isHitWall = ray.HitsLayer(GameConfig::LayerTrackFence) || (standsOnRoad && isUpright);
    if (!ray.isHitWall) return;
    if (!info.nearestHitRes.hasHit || ray.hitInfo.distance < info.nearestHitRes.hitDist) info.nearestHitRes.Take(ray);
    // The larger angle is the more head-on wall, as its normal points back at the car: 170 degrees
    // beats 95, which is nearly alongside.
    const HitResult& sharpest = info.maxSteeringHitRes;
    if (!sharpest.hasHit || toForward > sharpest.hitRay->angleFromHitNormalToCarForward)
        info.maxSteeringHitRes.Take(ray);
}

// The order matters, because the wall test uses the road found by the vertical ray. While rolled
// over, the last results stay.
void CarDynamicSystem::UpdateDriveAidProbePhysicsRayCast(const Transform& carTrans) {
    if (IsCarHitRollover()) return;
    ProcessVertRayHits(carTrans, false);
    ProcessHorzRayHits(carTrans);
}

// Probes from the dummy, even when rolled over. The dummy must exist.
void CarDynamicSystem::ForceUpdateProbePhysicsRayCast() {
    ProcessVertRayHits(*CarDummyTransform(), false);
    ProcessHorzRayHits(*CarDummyTransform());
}

// Casts the wheel rays in one batch and leaves each hit in the wheel's below, where TouchGround
// picks it up; run it before UpdateWheelState for fresh ground. Spring 0.2, radius 0.35 and
// minimum distance 0.05 reach 0.6 from the wheel centre. Wheels past the fourth get no ray.
void CarDynamicSystem::CastWheelRays() {
    float reach = carSuspension.springLength + carSuspension.wheelRadius + MinDistFromCarOriToGround;
    std::array<Vector3, 4> centers;
    size_t count = std::min(wheelCollisionArray.size(), centers.size());
    for (size_t i = 0; i < count; ++i)
        if (wheelCollisionArray[i]) centers[i] = wheelCollisionArray[i]->GetWheelCenterPosW();
    auto hits = Physics::RayCast4(centers, -CarDummyTransform()->Up(), reach, RoadLayers());
    for (size_t i = 0; i < count; ++i)
        if (wheelCollisionArray[i]) wheelCollisionArray[i]->below = hits[i];
}

// Turns the wheel by distance over radius: speed 10 for 0.02 s on radius 0.4 is 0.5 radians, about
// 28.6 degrees, at 25 radians per second. A zero dt gives no turn and no angular velocity.
void CarDynamicSystem::UpdateWheelState(WheelCollision& wheel, float dt) {
    // Comes first because TouchGround writes nothing when there is no ground below.
    wheel.ResetStateData();
    float turn = carDataCurrentFrame.speed * dt / std::max(carSuspension.wheelRadius, 0.01f);
    if (carDataCurrentFrame.isCarReversing) turn = -turn;
    wheel.deltaRadian = turn;
    wheel.wheelRotAngle = Repeat(wheel.wheelRotAngle + turn * radiansToDegrees, 360);
    wheel.angularVelocity = dt > 0 ? turn / dt : 0;
    TouchGround(wheel);
    if (CarSurroundings::HasMovingWheels()) MoveWheelOnSpring(wheel);
}

void CarDynamicSystem::TouchGround(WheelCollision& wheel) {
    const RayHit& below = wheel.below;
    if (!below.collider) return;
    int layer = below.collider->Owner().Layer();
    wheel.SetStateData(below.point, below.normal, layer, below.collider);
    wheel.wheelState.isOnGround = true;
    wheel.wheelState.groundMat = CarSurroundings::GroundMaterialOf(*below.collider);
    using Status = WheelCollision::WheelHitStatus;
    wheel.wheelHitStatus = layer == GameConfig::LayerTrackFence  ? Status::eHitWall
                           : layer == GameConfig::LayerTrack     ? Status::eHitGround
                           : layer == GameConfig::LayerJumpBoard ? Status::eHitJumpBoard
                                                                 : Status::eHitOther;
    // Slip is drawn from the steering angle, not measured. Straight ahead gives 1 forward and 0
    // sideways; 30 degrees gives about 0.87 and 0.5, and a drift adds 0.5 to both.
    float steering = carDataCurrentFrame.carSteeringAngle * degreesToRadians;
    float slide = carDataCurrentFrame.isCarDrifting ? 0.5f : 0;
    wheel.forwardSlip = std::cos(steering) + slide;
    wheel.sidewaySlip = std::fabs(std::sin(steering)) + slide;
}

/// The wheel's next ray starts where this leaves it.
void CarDynamicSystem::MoveWheelOnSpring(WheelCollision& wheel) {
    // Starts from the model's rest place each time, so spring offsets do not add up over frames.
    wheel.affectWheelLocalPosition = wheel.oriWheelModelPosL;
    float& height = wheel.affectWheelLocalPosition.y;
    if (wheel.wheelState.isOnGround) {
        const Transform& car = *CarDummyTransform();
        float ground = Dot(wheel.wheelState.hitPoint - car.PointToWorld(wheel.oriWheelModelPosL), car.Up());
        float drop = wheel.oriWheelModelPosL.y - ground;
        bool isInReach =
            drop >= carSuspension.wheelRadius && drop <= carSuspension.wheelRadius + carSuspension.springLength;
        if (isInReach) height = ground + carSuspension.wheelRadius;
    } else {
        // Off the ground the wheel hangs a full spring length under its rest place.
        height -= carSuspension.springLength;
    }
    wheel.Place().SetLocalPosition(wheel.affectWheelLocalPosition);
}

void CarDynamicSystem::TurnWheelModels() {
    if (CarSurroundings::UsesForceModel()) return;  // that one turns them itself
    for (const Ref<WheelCollision>& wheel : wheelCollisionArray) {
        if (!wheel) continue;
        // The body's rotation stands on the left, so spin and steering are applied in the car's
        // own axes.
        wheel->SetWheelRotate(Place().Rotation() * Quaternion::Euler(wheel->wheelRotAngle, wheel->SteerAngle(), 0));
        wheel->UpdateWheelTransform();
    }
}

// Turns the car and its velocity to the track normal. The ray starts 10 above the dummy, so a car
// sunk in the track still finds it. A calculator must exist once there is a dummy with track
// below.
void CarDynamicSystem::SetGroundOnNormal() {
    Transform* dummy = CarTransDummy();
    RayHit below;
    if (!dummy) return;
    if (!Physics::RayCast(dummy->Position() + Vector3::Up() * 10, -Vector3::Up(), 1000,
                          LayerBit(GameConfig::LayerTrack), below))
        return;
    carPhysicCalculator->BlendCarAndVeloToGround(below.normal, true, true, 1);
    UpdateCarRigidBody();
}

// Takes the pose from the body if there is one. The ray starts 2 above it and uses the rebound
// filter, not the road layers; if it finds nothing, no part of the car changes.
void CarDynamicSystem::SetCarSnapGround(bool allignPos, bool allignRot, bool allignVelo) {
    Vector3 position = rigid ? rigid->Position() : CarPosition();
    Quaternion rotation = rigid ? rigid->Rotation() : CarRotation();
    RayHit below;
    uint32_t layers = carCollision.collideReboundLayerFilter;
    if (!Physics::RayCast(position + Vector3::Up() * 2, -Vector3::Up(), 100, layers, below)) return;
    if (allignPos)
        position = below.point + Vector3::Up() * (carStructure.wheelBottomYInCarSpace + carStructure.minDistOffset);
    if (allignRot) rotation = StandOn(rotation, Place().Forward(), below.normal);
    SetCarTransform(position, rotation, true, true);
    if (!allignVelo) return;
    // Lays the direction on the ground and keeps the pace. The absolute value matters because
    // velocity already holds the direction: a speed of -5 would otherwise flip it.
    carDataCurrentFrame.velocity =
        DirectionOn(carDataCurrentFrame.velocity, below.normal) * std::fabs(carDataCurrentFrame.speed);
    SetCarSteeringAngle(0, true);
}

// The farther axle sets the room needed: 1.2 in front and 1.5 behind give 1.5.
float CarDynamicSystem::GetMinDistFromCarToWallOnStartDrifting() const {
    return std::max(carStructure.distFromFrontWheelToCenter, carStructure.distFromRearWheelToCenter);
}
