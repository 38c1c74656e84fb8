// The step of the force-based model: keys, gravity, friction, motor, nitro and contacts push; the sum becomes a
// velocity and a heading, and the body is placed accordingly. Always advances by one step of the target frame rate.
#pragma once

#include <vector>

#include "game/physics/CarChassis.h"
#include "game/physics/CarForceTuning.h"

class CarPhysicBehaviour;

class CarPhysicSystem {
public:
    explicit CarPhysicSystem(CarPhysicBehaviour& component);

    void Init();
    void Reset();
    void Update();

    // pushes that last for some seconds; shorter than one newton they are none
    void AddAForceGlobal(Vector3 force, float seconds);
    void AddForceLocal(Vector3 force, float seconds);
    void AddTorqueLocal(Vector3 torque, float seconds);
    void AddTorqueGlobal(Vector3 torque, float seconds);
    void ClearAllForceTorque();

    // what the car is doing, as CarStateRun bits
    int CurRunState() const { return data.curRunState; }
    void AddOneStateRun(int state);
    void SubOneStateRun(int state);
    void AddMuchStateRun(int states);  ///< as received from elsewhere: adds, and ends only a drift
    void ClearAllStateRun();           ///< standing, running and steering; what shows as effects stays
    bool Is(int state) const { return data.curRunState & state; }
    bool IsStop() const { return Is(eStop); }
    bool IsRunForward() const { return Is(eRunForward); }
    bool IsRunBack() const { return Is(eRunBack); }
    bool IsSteering() const { return Is(eSteering); }
    bool IsOnDrifting() const { return Is(eDrifting); }
    bool IsJumpingBoard() const { return Is(eJumpBoard); }
    bool IsNitrogen1() const { return Is(eNitrogen1); }
    bool IsNitrogen2() const { return Is(eNitrogen2); }
    bool IsOnCollision() const { return Is(eCollision); }
    bool IsGearShift() const { return Is(eGearShift); }
    bool IsInAir() const { return data.curTouchEarthState == CarRunningState::eInAir; }

    // pose
    Vector3 GroundNormal() const { return carChassis.GroundNormal(); }
    Quaternion GetChassisRotation() const { return carChassis.GetChassisRotation(); }
    void SetChassisRotation(Quaternion rotation) { carChassis.SetChassisRotation(rotation); }
    Vector3 CarPosePosition() const { return {}; }  ///< of the drawn body in the car
    Quaternion CarPoseRot() const { return carPoseRot; }

    Vector3 RemotePos;        ///< where the network wants the car; zero: nowhere
    Quaternion RemoteRot;     ///< identity: no wish
    float MotorStopTime = 0;  ///< s without push

private:
    struct CarForce {
        Vector3 force;
        float remainTime;
    };
    static Vector3 SumOfLive(std::vector<CarForce>& forces, float dt);

    Transform& Car() const;
    Vector3 VelocityLocal() const;
    void SetVelocityLocal(Vector3 velocity);
    float PlanarSpeed() const;
    void AdjustVelocityTo(Vector3 planeNormal);
    void InitCarPosition();

    // the step
    void SimulateForceAndTorque(float dt);
    void UpdateGravity(float dt);
    void UpdateFrictionGround(float dt);
    void UpdateFirctionAir(float dt);
    void UpdateMotor(float dt);
    void CalculateGear();
    float GetAccelerateFromMotor() const;
    void UpdateTouchEarthState();
    void UpdateRunState(float dt);
    void UpdateHill();
    void UpdateNitrogen(float dt);
    void CalculateMaxSpeed();
    void UpdateTurnMovement(float dt);
    void UpdateLineMovement(float dt);
    void OnRunStateModify(int state, bool isAdded);
    void Announce(CarRunningEventType event);

    // steering and drifting
    void UpdateCarSteering(float dt);
    void CalculateSteeringArgument();
    void SetWheelRotation(float dt);
    void UpdateDrift(float dt);
    float SimulateDriftSteering(float dt);
    void SimulateDriftState(float dt);
    float GetAngleOfVelocityToCar() const;
    void SimulateDriftVelocityAngle(float degrees);
    float DriftLimit() const;
    float GetTurnAngleByVelocity(float dt) const;
    float GetTurnAngleOnDrift(float dt);

    CarPhysicBehaviour& behaviour;
    CarBeHaviousData& data;
    CarChassis carChassis;
    std::vector<CarForce> forces;   ///< in world axes
    std::vector<CarForce> torques;  ///< in car axes
    Vector3 totalForce, totalTorque;
    float stepLength = 1.0f / 60;
    float bodyRoll = 0;
    Quaternion carPoseRot;
};
