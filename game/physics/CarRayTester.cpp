#include "game/physics/CarRayTester.h"

#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"

bool HitRayBase::Cast(Vector3 from, uint32_t layers) {
    return hit = Physics::RayCast(from, direction, rayLength, layers, hitInfo);
}

bool HitRayBase::HitsLayer(int layer) const {
    return hit && hitInfo.collider && hitInfo.collider->Owner().Layer() == layer;
}

void HitResult::Take(const HorzHitRay& ray) {
    hasHit = isHitWall = true;
    hitRay = &ray;
    hitDist = ray.hitInfo.distance;
    hitType = ray.hitRayType;
}

namespace {
HitRayType TypeOf(bool left, bool front, int ray) { return HitRayType((left ? 0 : 3) + (front ? 0 : 6) + ray); }
}  // namespace

WheelHitInfo::WheelHitInfo(bool left, bool front)
    : forwardHitRay(TypeOf(left, front, 1), left, front),
      sidewayHitRay(TypeOf(left, front, 3), left, front),
      middleHitRay(TypeOf(left, front, 2), left, front) {}

void WheelHitInfo::SetRayLength(float forward, float middle, float sideways) {
    forwardHitRay.rayLength = forward;
    middleHitRay.rayLength = middle;
    sidewayHitRay.rayLength = sideways;
}

void WheelHitInfo::SetRayEnable(bool on) { forwardHitRay.enable = middleHitRay.enable = sidewayHitRay.enable = on; }

void WheelHitInfo::Reset() {
    for (HorzHitRay* ray : {&forwardHitRay, &middleHitRay, &sidewayHitRay}) ray->hit = ray->isHitWall = false;
    nearestHitRes.Reset();
    maxSteeringHitRes.Reset();
}

void CarRayTester::Reset() {
    nearestHitRes.Reset();
    maxSteeringHitRes.Reset();
    vertHit.hit = carDownHit.hit = false;
}
