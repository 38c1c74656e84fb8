// Fits the car to the road or jump board below it, and heading and travel to each other.
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicCalculator.h"
#include "game/physics/DrivingMath.h"

// Fits the car's pose and velocity to the surface that a ray finds below it. The alignment steps
// take the normal of the hit, turn the velocity into that plane while its speed stays the same,
// and set the car at a height above the hit point. The steps run after motion read
// rays.carDownHit, which a new cast overwrites, so the axes are refreshed first and a result is
// read before the next cast. The last two methods need no ray and match velocity to heading or
// heading to velocity.
bool CarPhysicCalculator::IsCarOriginPointOnGround() const {
    return rays.vertHit.hit && rays.vertHit.distFromHitPointToCarOriPoint <= fastDropDist;
}

void CarPhysicCalculator::AllignCarForwardAndVeloToGround() {
    ProfileSample sample("AllignToGroundAfterMotion");
    RefreshAxes();
    carDync.ProcessCarDownRayHits(CarTransDummyPosition(), -carUp);
    const VertHitRay& below = rays.carDownHit;
    if (!below.hit || below.distFromHitPointToCarOriPoint > fastDropDist) return;  // left to fall
    Vector3 normal = below.hitInfo.normal;
    if (isDirMutationToCarUp(normal)) return;
    state.velocity = DirectionOn(state.velocity, normal) * state.speed;
    Quaternion rotation = CarTransDummyRotation();
    // The position snaps in one step, but the rotation goes half of the way: a car 20 degrees off
    // the road is 10 off after this step and 5 after the next.
    dummy->Place().SetPose(below.hitInfo.point + carUp * carDync.MinDistFromCarOriToGround,
                           Slerp(rotation, StandOn(rotation, carForward, normal), 0.5f));
}

// Three cases: no board under the origin leaves the work to the wheel probes, a near board takes
// the car at once, and a farther one draws it in. A normal 30 degrees or more from the car's up
// changes nothing.
void CarPhysicCalculator::AllignCarForwardAndVeloToJumpBoard() {
    ProfileSample sample("AllignToJumpBoardAfterMotion");
    RefreshAxes();
    carDync.ProcessCarDownRayHits(CarTransDummyPosition(), -carUp);
    const VertHitRay& below = rays.carDownHit;
    if (!below.HitsLayer(GameConfig::LayerJumpBoard)) {
        AllignToBoardUnderWheels();
        return;
    }
    Vector3 normal = below.hitInfo.normal;
    if (isDirMutationToCarUp(normal)) return;
    float distance = below.distFromHitPointToCarOriPoint;
    if (distance <= fastDropDist) {
        SetCarTransDummyPosition(below.hitInfo.point + normal * carDync.MinDistFromCarOriToGround);
        BlendCarAndVeloToGround(normal, true, true, 1);
    } else {
        // The pull is no longer than the way travelled in this step: at 30 m/s and 0.02 s that is
        // 0.6 m, so the car closes in without a jump.
        float pull = std::min(distance, state.speed * Dt());
        SetCarTransDummyPosition(CarTransDummyPosition() - normal * pull);
    }
}

void CarPhysicCalculator::AllignToBoardUnderWheels() {
    float side = carStructure.distFromSideWayToCenter;
    float front = carStructure.distFromFrontWheelToCenter, rear = carStructure.distFromRearWheelToCenter;
    const Vector3 wheels[] = {{-side, 0, front}, {side, 0, front}, {-side, 0, -rear}, {side, 0, -rear}};
    bool isInBarrelRoll = jumpInfo.isJumping && jumpInfo.rollType == RollType::eRollByZAxis;
    // During a barrel roll the car's own down swings round with it, so the probes follow gravity
    // instead.
    Vector3 down = isInBarrelRoll ? carGravitySetting.gravityDir : -carUp, position = CarTransDummyPosition(), normals;
    float nearest = probeMissDistance;
    for (Vector3 wheel : wheels) {
        carDync.ProcessCarDownRayHits(position + carForward * wheel.z + carRight * wheel.x, down);
        if (!rays.carDownHit.HitsLayer(GameConfig::LayerJumpBoard)) continue;
        normals += rays.carDownHit.hitInfo.normal;
        nearest = std::min(nearest, rays.carDownHit.distFromHitPointToCarOriPoint);
    }
    Vector3 normal = normals.Normalized();
    // A zero sum means that no wheel found a board, and the car stays as it is.
    if (normal.SquaredLength() == 0 || isDirMutationToCarUp(normal)) return;
    bool isClose = nearest <= fastDropDist;
    if (isClose) SetCarTransDummyPosition(position - carUp * nearest);
    BlendCarAndVeloToGround(normal, true, true, isClose ? 1 : 0.5f);
}

// Unlike the steps above, this one goes the whole way at once and checks no angle, because a
// landing has to end with the car on the surface.
void CarPhysicCalculator::AllignCarOnLanding() {
    if (!rays.vertHit.hit) return;
    Vector3 normal = rays.vertHit.hitInfo.normal;
    state.velocity = DirectionOn(state.velocity, normal) * state.speed;
    dummy->Place().SetPose(rays.vertHit.hitInfo.point + normal * carDync.MinDistFromCarOriToGround,
                           StandOn(CarTransDummyRotation(), carForward, normal));
}

void CarPhysicCalculator::AllignCarVeloToCarForward() {
    state.speed = std::fabs(state.speed);
    state.velocity = CarTransDummyRotation() * Vector3::Forward() * state.speed;
}

// Only the heading turns, about the car's present up; the velocity stays as it is.
void CarPhysicCalculator::AllignCarForwardToCarVelo() {
    Quaternion rotation = CarTransDummyRotation();
    SetCarTransDummyRotation(StandOn(rotation, state.velocity, rotation * Vector3::Up()));
}
