/*
 * Probes the road under a force-driven car and derives a ground normal and a chassis rotation from
 * it. One of the two Init methods has to run first, as an update without a car returns at once. An
 * update casts the rays, ranks the points by height and then fits the plane, so the normal rests
 * on the points of the same step.
 */
#include "game/physics/CarChassis.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include "game/core/GameConfig.h"
#include "game/core/ProfileTool.h"
#include "game/physics/CarPhysic.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/DrivingMath.h"
#include "game/physics/WheelCollision.h"

void CarChassis::Init(CarPhysicBehaviour& component) {
    car = &component.Owner();
    rotChassisWorld = component.Place().Rotation();
    wheels = component.WheelCollisionArray();
    rideHeight = component.SuspendCfg().RideHeight();
    farBelow = component.StructureCfg().distFromFrontWheelToCenter;
    localWheelPos = {
        {{-0.825f, 0.333f, -1.2f}, {0.825f, 0.333f, -1.2f}, {-0.825f, 0.333f, 1.484f}, {0.825f, 0.333f, 1.484f}}};
}

// Takes both heights from default configurations and does not fill `wheels`. A wheel without a
// model keeps its earlier probe point.
void CarChassis::Init(CarPhysic& single) {
    car = &single.Owner();
    rotChassisWorld = single.Place().Rotation();
    rideHeight = CarSuspendCfg().RideHeight();
    farBelow = CarStructureCfg().distFromFrontWheelToCenter;
    const Ref<SceneObject> models[] = {single.wheelFL, single.wheelFR, single.wheelBL, single.wheelBR};
    for (int i = 0; i < 4; ++i)
        if (models[i]) localWheelPos[i] = single.Place().PointToLocal(models[i]->Place().Position());
}

void CarChassis::Update(bool isCarInAir) {
    ProfileSample sample("CarChassis::Update");
    if (!car) return;
    Pick(isCarInAir);
    UpdateRotationOnEarth();
}

void CarChassis::Pick(bool isCarInAir) {
    uint32_t road = LayerBit(GameConfig::LayerTrack) | LayerBit(GameConfig::LayerJumpBoard);
    for (int i = 0; i < 4; ++i) {
        Vector3 from = car->Place().PointToWorld(localWheelPos[i]);
        RayHit below;
        // Stands until the ray proves ground within ride height, because both early exits below
        // rely on it.
        wheelStates[i] = WheelState::OnAir;
        if (!Physics::RayCast(from, -Vector3::Up(), 1000, road, below)) continue;  // the last ground point stays
        hitPositions[i] = below.point;
        if (below.distance >= rideHeight) {
            // Ground out of reach must not tilt the plane, so the point moves to ride height under
            // the probe: from.y 3 and rideHeight 0.5 give y 2.5. Ground between the two heights
            // keeps its place while the car is not in the air, yet the wheel counts as OnAir.
            if (below.distance > farBelow || isCarInAir) hitPositions[i].y = from.y - rideHeight;
            continue;
        }
        wheelStates[i] = WheelState::OnGround;
        // The list may be empty or have gaps; the point and state set above count all the same.
        if (size_t(i) >= wheels.size() || !wheels[i]) continue;
        wheels[i]->wheelState.isOnGround = true;
        wheels[i]->SetStateData(below.point, below.normal, below.collider->Owner().Layer(), below.collider);
    }
    // Heights 1.0, 1.2, 1.1, 1.2 end as 1, 3, 2, 0.
    byHeight = {0, 1, 2, 3};
    // insertion keeps the order of equal heights and needs no memory
    for (int i = 1; i < 4; ++i)
        for (int k = i; k > 0 && hitPositions[byHeight[k - 1]].y < hitPositions[byHeight[k]].y; --k)
            std::swap(byHeight[k - 1], byHeight[k]);
}

void CarChassis::UpdateRotationOnEarth() {
    groundNormal = GetWheelPlaneNormal();
    rotChassisWorld = StandOn(rotChassisWorld, car->Place().Forward(), groundNormal);
}

Vector3 CarChassis::GetWheelPlaneNormal() const {
    Vector3 a = hitPositions[byHeight[0]], b = hitPositions[byHeight[1]], c = hitPositions[byHeight[2]];
    Vector3 normal = Cross(b - a, c - a).Normalized();
    // Three points on one line span no plane.
    if (normal.SquaredLength() == 0) return Vector3::Up();
    // The ranking may list the points either way round, so the product can face down.
    return normal.y < 0 ? -normal : normal;
}

int CarChassis::GetNumWheelOnGround() const {
    return int(std::count_if(wheelStates.begin(), wheelStates.end(),
                             [](WheelState state) { return state != WheelState::OnAir; }));
}

float CarChassis::GetChassisDistanceToGround(Vector3 posWorld) const {
    return std::fabs(Dot(posWorld - hitPositions[0], groundNormal));
}

void CarChassis::SetChassisRotation(Quaternion rotation) {
    // A rotation that fails the check is dropped and the last one stays.
    if (IsUsable(rotation)) rotChassisWorld = rotation.Normalized();
    else Log::Error("SetChassisRotation float is nan");
}
