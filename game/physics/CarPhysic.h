// A small car for trying things out: one body, a box and four wheel models, driven by the keyboard through force
// curves. Races use the models beside it.
#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"
#include "game/core/Game.h"
#include "game/physics/CarChassis.h"

namespace engine {
class RigidBody;
}

class CarPhysic final : public Component {
public:
    enum class CarMoveStatus { Stop = 0, Forward = 1, Backward = 2 };
    struct AccelCurve {
        float fSpeed, fForce;
    };  ///< m/s, negative backwards; N
    struct Force {
        Vector3 force;      ///< N, in the world
        unsigned time = 0;  ///< ms that it still lasts; 0: one update
    };

    static void Describe(ClassDescription<CarPhysic>& about);
    void OnStart() override;
    void OnFrame() override;
    void OnContactEnter(const Contact& contact) override;

    void AddLocalForce(Vector3 force, unsigned time);
    void AddWorldForce(Vector3 force, unsigned time) { AddForce({force, time}); }
    void AddForce(Force force) { lstOtherForces.push_back(force); }
    Vector3 GetVelocityLocal() const { return Place().DirectionToLocal(carVelocity); }
    void SetVelocityLocal(Vector3 velocity) { carVelocity = mCarRotateWorld * velocity; }
    Vector3 GetCarCenterWorld() const { return Place().PointToWorld({0, wheelRadius, 0}); }
    float GetCarHeadAngle() const;
    CarMoveStatus GetCarMoveStatus() const { return curStatus; }
    float CurSpeed() const { return curSpeed; }

    Ref<SceneObject> wheelFL, wheelFR, wheelBL, wheelBR;
    float wheelRadius = 0.33f;
    float carQuality = 1000;  ///< kg
    float frictionForce = 0;  ///< N that the motor gives at least

private:
    void UpdateArm(float dt);
    void UpdateFriction();
    void UpdateForceList();
    void UpdateCarVelocity(float dt);
    void UpdateTurnMovement();
    void UpdateLineMovement(float dt);
    void UpdateWheelTransform(float dt);
    float BornWec(Vector3 localVelocity) const;
    float GetCurrentForce(float speed) const;
    float GetForwardDecclCurrentForce(float speed) const;
    float GetBackwardDecclCurrentForce(float speed) const;

    Vector3 carVelocity, carVelocityLast, totalForce;
    float curSpeed = 0, m_steerAngle = 0, m_turnAngleThisFrame = 0, m_clockTurnAngle = 0, wheelAngle = 0;
    float carLength = 0;
    bool steering = false;
    unsigned frameTime = 0;  ///< ms
    CarMoveStatus curStatus = CarMoveStatus::Stop;
    Quaternion mCarRotateWorld;
    CarChassis carChassis;
    Ref<RigidBody> carRigidbody;
    std::vector<Force> lstOtherForces;
};
