// What a car feels of the world around it: a probe down to the road and twelve rays from the wheels that look for
// walls.
#pragma once

#include "engine/physics/Physics.h"
#include "game/physics/CarDataDefine.h"

/// The distance of a probe that found nothing.
constexpr float probeMissDistance = 16777215;

struct HitRayBase {
    float rayLength = 10;
    Vector3 direction;  ///< of the last cast
    RayHit hitInfo;     ///< of the last cast; means something only with `hit`
    bool hit = false;

    bool Cast(Vector3 from, uint32_t layers);  ///< along `direction` over `rayLength`
    bool HitsLayer(int layer) const;
};

/// Straight down from the car.
struct VertHitRay : HitRayBase {
    Vector3 startPos;
    float distFromHitPointToCarOriPoint = probeMissDistance;  ///< negative when the road lies above the car's origin
};

/// One horizontal ray of a wheel.
struct HorzHitRay : HitRayBase {
    HorzHitRay() = default;
    HorzHitRay(HitRayType type, bool isLeft, bool isFront) : hitRayType(type), isLeft(isLeft), isFront(isFront) {}

    HitRayType hitRayType = HitRayType::eNone;
    bool isLeft = false, isFront = false;
    bool enable = true;
    bool isHitWall = false;  ///< what it hit is steep enough, or a fence
    Vector3 tangent;         ///< along what it hit, roughly the way the car looks
    float angleFromHitNormalToCarForward = 0;

    bool isRayHitNotHitWallOrFarAwayFromWall(float judgeDist) const {
        return !isHitWall || hitInfo.distance >= judgeDist;
    }
};

/// The best hit among several rays.
struct HitResult {
    bool isHitWall = false;
    bool hasHit = false;
    const HorzHitRay* hitRay = nullptr;  ///< one of the same car's; set while `hasHit`
    float hitDist = 0;
    HitRayType hitType = HitRayType::eNone;

    void Take(const HorzHitRay& ray);
    void Copy(const HitResult& other) { *this = other; }
    void Reset() { *this = {.hitDist = probeMissDistance}; }
};

/// The three rays of one wheel.
struct WheelHitInfo {
    WheelHitInfo(bool left, bool front);

    HorzHitRay forwardHitRay, sidewayHitRay, middleHitRay;
    Vector3 origin;
    HitResult nearestHitRes, maxSteeringHitRes;

    void SetRayLength(float forward, float middle, float sideways);
    void SetRayEnable(bool on);
    void Reset();
};

struct CarRayTester {
    WheelHitInfo frontLeftHDD{true, true}, frontRightHDD{false, true}, rearLeftHDD{true, false},
        rearRightHDD{false, false};
    HitResult nearestHitRes;      ///< of all wheels
    HitResult maxSteeringHitRes;  ///< of the front wheels
    VertHitRay vertHit;           ///< below the car's origin, cast once at the start of each step
    VertHitRay carDownHit;        ///< from wherever a step last looked down

    void Reset();
};
