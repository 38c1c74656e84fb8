// The second driving model, by forces, that a scene can ask for with GameConfig::useForceForCalculate. This component
// holds its tuning and state and turns contacts into pushes; CarPhysicSystem makes the step.
#pragma once

#include <memory>
#include <vector>

#include "game/physics/CarForceTuning.h"

namespace engine {
class RigidBody;
struct ContactPoint;
}  // namespace engine
class BaseCar;
class CarPhysicSystem;
class WheelCollision;

// Contacts reach the car by two ways. The engine's contact callbacks deal with scenery and skip
// other cars, while ProcessCarHitCar deals with cars and is told the point and normal by its
// caller. Both change carData.Velocity and hand turning torque to the CarPhysicSystem owned here.
class CarPhysicBehaviour final : public Component {
public:
    CarPhysicBehaviour();
    // Defined out of line, because the unique_ptr below can destroy a CarPhysicSystem only where
    // its full type is known, and this header merely names it.
    ~CarPhysicBehaviour() override;
    static void Describe(ClassDescription<CarPhysicBehaviour>& about);

    // set-up
    void Init();
    // The car is not used; both overloads do the same set-up.
    void Init(BaseCar&) { Init(); }
    void InitWheels();
    void AutoSetCarCollisionBoundVolume();

    // a frame
    void SetInputState(bool left, bool right, bool braked, bool handBraked, bool throttled, bool nitro, bool turbo);
    void UpdatePyx(int dtMs);  ///< always advances by one step of the target frame rate

    // placing
    void SetCarVelocity(Vector3 v, bool toRigid);
    void SetCarTransform(Vector3 pos, Quaternion rot, bool bPos, bool bRot);
    void ResetPhysicState(Vector3 pos, Quaternion rot);
    void ResetPhysicState(BaseCar&, Vector3 pos, Quaternion rot) { ResetPhysicState(pos, rot); }
    void ResetData();
    void OnEnterJumpBoard();
    void OnExitJumpBoard();

    // tuning
    CarStructureCfg& StructureCfg() { return carStructureCfg; }
    // These accessors hand out the live tuning by reference, so a write takes effect at the next
    // contact or step that reads it, without a range check here.
    CarMotorCfg& MotorCfg() { return carMotorCfg; }
    CarSuspendCfg& SuspendCfg() { return carSuspendCfg; }
    CarGravityCfg& GravityCfg() { return carGravityCfg; }
    CarFrictionGroundCfg& FrictionGroundCfg() { return carFrictionGroundCfg; }
    CarOnHillCfg& CarHillCfg() { return carOnHillCfg; }
    CarFrictionAirCfg& FrictionAirCfg() { return carFrictionAirCfg; }
    CarSteeringCfg& SteeringCfg() { return carSteeringCfg; }
    CarDriftCfg& DriftCfg() { return carDriftCfg; }
    CarNitrogenCfg& NitrogenCfg() { return carNitrogenCfg; }
    CarRayCastCfg& RayCastCfg() { return carRayCastCfg; }
    CarCollisionCfg& CollisionCfg() { return carCollisionCfg; }

    // state
    CarPhysicSystem& CarPhysicSys() const { return *carPhysicSystem; }
    // Writable: a change goes straight into the state from which the contact code takes the
    // velocity, without passing through SetCarVelocity.
    CarBeHaviousData& CarDataState() { return carData; }
    RigidBody* CarRigid() const;
    Vector3 Velocity() const { return carData.Velocity; }
    float CarSpeed() const { return carData.Speed; }
    const KeyState& KeyInput() const { return keyState; }
    const KeyState& LastKeyInput() const { return lastKeyState; }
    bool InputLeft() const { return keyState.leftPressed; }
    bool InputRight() const { return keyState.rightPressed; }
    bool InputBraked() const { return keyState.braked; }
    bool InputHandBraked() const { return keyState.handBraked; }
    bool InputNitroed() const { return keyState.nitroed; }
    bool InputThrottle() const { return keyState.throttled; }
    bool IsNullOperation() const;
    const std::vector<Ref<WheelCollision>>& WheelCollisionArray() const { return wheelCollisionArray; }
    WheelCollision* GetWheelCollision(int index) const;
    float CalcAeroFrictionForce() const;
    float CalcAeroDownForce() const;

    // running events
    CarRunningEvent& GetEventDispacher() { return eventDispatcher; }
    void RegistEventDispacher(const CarRunningEvent& listener) { eventDispatcher.Add(listener); }
    void UnRegistEventDispacher(const CarRunningEvent& listener) { eventDispatcher.Remove(listener); }

    // contacts; all go on to the car entity
    void OnTriggerEnter(Collider& other) override;
    void OnContactEnter(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;
    void OnContactExit(const Contact& contact) override;
    /// Two cars' boxes met; the normal is the contact's.
    void ProcessCarHitCar(const CarPhysicBehaviour& other, Vector3 hitPoint, Vector3 hitNormal);
    // Counterpart of ProcessCarHitCar, for the moment the two boxes part: it takes back the
    // eCollision run added there.
    void ProcessCarHitCarExit();
    // Left or right and front or back are both set in any result; floor and top come on top of
    // them near the collider's lower and upper faces.
    static int GetHitPartType(const Transform& car, const ContactPoint& contact);  ///< HitPartType bits
    // Measured from the centre of the tuned bounding box. A coordinate exactly on the centre sets
    // no bit for its axis, so the result can be 0.
    static int GetCarCarHitPartType(const CarPhysicBehaviour& car, Vector3 point);

private:
    float AeroForce(float area) const;
    void ProcessCollision(const Contact& contact);
    // Null when the contact has no points. The result points into contact.points, so it must not
    // outlive the contact.
    const ContactPoint* FindContactPoint(const Contact& contact, float& angle) const;
    void CollisionTurnVelocity(const CarPhysicBehaviour& other, Vector3 hitPoint);
    void CollisionLineVelocity(Vector3 hitPoint, Vector3 hitNormal);
    // In degrees: near 0 when the hit lies where the car is heading, near 180 when it comes from
    // behind.
    float AngleOfHit(Vector3 hitPoint) const;

    CarStructureCfg carStructureCfg;
    CarMotorCfg carMotorCfg;
    CarSuspendCfg carSuspendCfg;
    CarGravityCfg carGravityCfg;
    CarFrictionGroundCfg carFrictionGroundCfg;
    CarOnHillCfg carOnHillCfg;
    CarFrictionAirCfg carFrictionAirCfg;
    CarSteeringCfg carSteeringCfg;
    CarDriftCfg carDriftCfg;
    CarNitrogenCfg carNitrogenCfg;
    CarRayCastCfg carRayCastCfg;
    CarCollisionCfg carCollisionCfg;
    std::unique_ptr<CarPhysicSystem> carPhysicSystem;
    // May be empty; the contact callbacks and ProcessCarHitCar then return at once.
    Ref<RigidBody> carRigid;
    KeyState lastKeyState, keyState;
    CarBeHaviousData carData;
    std::vector<Ref<WheelCollision>> wheelCollisionArray;
    CarRunningEvent eventDispatcher;
};
