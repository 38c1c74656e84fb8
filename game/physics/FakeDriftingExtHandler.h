// The drift of this game: not a matter of tyre forces, but of two directions. The travel turns at a rate that builds up
// while a key is held; the body stands across it by the steering angle; the speed is drawn towards a figure that falls
// as the car swings out.
#pragma once

#include "engine/base/Math.h"
#include "game/physics/DriftingBaseHandler.h"

class FakeDriftingExtHandler final : public DriftingBaseHandler {
public:
    enum class DriftingAidType { eNone = 0, eSlow = 1, eFast = 2 };

    void ProcMaxSteeringAngle(float dt) override;
    void ProcSteering(float dt) override;
    void ProcDrifting(float dt) override;

    void ProcessPosOnDrifting(float dt);
    /// Reads the road's direction from the way points; `angleFromVeloToTangent` is -1 when there is none.
    DriftingAidType ProcDriftingAid(float& angleFromVeloToTangent);
    float CalculateCarRotSpeed(bool bInputAccer, bool bLeft, float maxRotSpeed, float dt);

private:
    bool IsTiltMode() const;
    bool HasSteeringInput() const;

    bool MayEnterDrift() const;
    void EnterDrift(float dt);
    void WatchForEnd(float dt);
    void EndDriftStraight();

    void SteerByTilt(float dt);
    float SteeringMove(int direction, float dt) const;

    float SpeedInDrift(float speed, float dt);
    float BaseRotSpeed();
    float RotSpeed(float dt);
    void ReleaseRotation(float damping, float dt);
    engine::Vector3 OntoGround(engine::Vector3 direction) const;

    engine::Vector3 oriPos;  ///< the point about which the car turns, with a spin offset
    float detectDriftingCountDown = 0;
    float m_steerResetCountDown = 0;
};
