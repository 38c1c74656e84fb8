// Where the ground is under a car that is driven by forces: one ray straight down from each of four points, and the
// plane through the three highest places that they find.
#pragma once

#include <array>
#include <vector>

#include "game/core/Game.h"

class CarPhysic;
class CarPhysicBehaviour;
class WheelCollision;

class CarChassis {
public:
    enum class WheelState { OnGround = 0, OnJumpingBoard = 1, OnAir = 2 };

    void Init(CarPhysicBehaviour& component);
    void Init(CarPhysic& car);  ///< with the car's own wheels as probe points
    void Update(bool isCarInAir);

    int GetNumWheelOnGround() const;
    bool IsAllWheelOnAir() const { return GetNumWheelOnGround() == 0; }
    Vector3 GroundNormal() const { return groundNormal; }
    float GetChassisDistanceToGround(Vector3 posWorld) const;  ///< the same above and below
    Vector3 GetHitPosHeightest() const { return hitPositions[0]; }
    Quaternion GetChassisRotation() const { return rotChassisWorld; }
    void SetChassisRotation(Quaternion rotation);

private:
    void Pick(bool isCarInAir);
    void UpdateRotationOnEarth();
    Vector3 GetWheelPlaneNormal() const;

    Ref<SceneObject> car;
    std::vector<Ref<WheelCollision>> wheels;  ///< told what lies below them
    float rideHeight = 0;
    float farBelow = 0;  ///< ground further down than this counts as just out of reach
    std::array<Vector3, 4> localWheelPos, hitPositions;
    std::array<int, 4> byHeight{0, 1, 2, 3};  ///< the highest ground first
    std::array<WheelState, 4> wheelStates{};
    Quaternion rotChassisWorld;
    Vector3 groundNormal;
};
