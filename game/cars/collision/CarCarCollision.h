// Finds hits between race cars by sweeping their boxes through the frame, instead of waiting for the physics engine's
// contacts. Only on when the configuration says so; of several hits in a frame the earliest is answered.
#pragma once

#include <vector>

#include "game/core/Game.h"

class BaseCar;

struct CollisionData {
    Ref<BaseCar> carScript;  ///< the other car
    bool bCollided = false;
    float fCollisionTime = 0;     ///< s from the frame's start
    Vector3 hitPoint, hitNormal;  ///< the normal points from the own car to the other
};

class CarCarCollision {
public:
    explicit CarCarCollision(BaseCar& carScript);
    static void Describe(ClassDescription<CarCarCollision>& about);

    /// Switches the physics engine's collisions between this car and others.
    static void SetCarCarCollisionEnable(BaseCar& carScript, bool bEnableCarCarCollision);

    void Init();  ///< at each race start: who else is there
    void Update(float fTime);
    const CollisionData* GetCollisionData(const BaseCar& car) const;
    const CollisionData* GetCollisionData() const;  ///< the hit that lasts, or none

private:
    void CollsionDetect(float fTime);
    void Car2Car(float fTime, CollisionData& record);
    void SortCollisionData();
    void ProcessCollision();
    void ProcessCarHitCar(const CollisionData& data);
    void ProcessCarHitCarExit(const CollisionData& data);
    void ProcessCarHitCarWithNoneForceCalc(const CollisionData& data);
    void EnterCarHitCar(Vector3& currentCarSpeed, const CollisionData& data);
    Vector3 EnterAutoCarHitCar(Vector3 currentCarSpeed, const CollisionData& data);
    Vector3 EnterPlayerCarHitCar(Vector3 currentCarSpeed, const CollisionData& data);
    int HitLevel(Vector3 currentCarSpeed, Vector3 otherVelocity) const;

    Ref<BaseCar> carScript;
    std::vector<CollisionData> m_vCollisions;
    bool isInContact = false;  ///< since the last frame
};
