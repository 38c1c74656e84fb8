// The drift of this game: not a matter of tyre forces, but of two directions. The travel turns at a rate that builds up
// while a key is held; the body stands across it by the steering angle; the speed is drawn towards a figure that falls
// as the car swings out.
#pragma once

#include "engine/base/Math.h"

class CarDynamicSystem;
struct CarCalcDataCommon;
struct CarFakeDriftExt;
struct CarStateData;

class CarDriftingController {
public:
    void Init(CarDynamicSystem& carDynamic);
    void ProcMaxSteeringAngle(float dt);
    void ProcSteering(float dt);  ///< while drifting, in place of the ordinary steering
    void ProcDrifting(float dt);

private:
    enum class DriftingAidType { eNone, eSlow, eFast };

    // what the driver does in this step: -1 left, 1 right, 0 neither or both
    int KeyDirection() const;
    int TiltDirection() const;
    bool IsTiltMode() const;
    bool HasSteeringInput() const;

    bool MayEnterDrift() const;
    void EnterDrift(float dt);
    void WatchForEnd(float dt);
    void EndDriftStraight();

    void ProcessPosOnDrifting(float dt);
    /// Reads the road's direction from the way points; `angleFromVeloToTangent` is -1 when there is none.
    DriftingAidType ProcDriftingAid(float& angleFromVeloToTangent);
    float CalculateCarRotSpeed(bool bInputAccer, bool bLeft, float maxRotSpeed, float dt);
    float SteeringMove(int direction, float dt) const;
    float SpeedInDrift(float speed, float dt);
    float FullRotSpeed();
    float RotSpeed(float dt);
    void ReleaseRotation(float damping);
    void TurnTravel(engine::Vector3& travel, float yaw);
    engine::Vector3 OntoGround(engine::Vector3 travel) const;

    CarDynamicSystem* masterCarDync = nullptr;  ///< owns the step that owns this
    const CarFakeDriftExt* tuning = nullptr;
    CarStateData* state = nullptr;
    CarCalcDataCommon* common = nullptr;
    float detectDriftingCountDown = 0;  ///< s of running straight that are left before the drift ends
    float m_steerResetCountDown = 0;    ///< s after the last key press in which nothing is let go
};
