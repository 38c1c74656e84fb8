// One wheel of a car: what it touches, how it slips and where its model is drawn. Sits on the wheel's own object, whose
// name says which wheel it is: a "B" makes it a rear one, an "L" a left one.
#pragma once

#include "engine/physics/Physics.h"
#include "game/core/Game.h"
#include "game/physics/CarDataDefine.h"

class Skidmarks;
class TireParticleEmitter;
struct GroundMaterial;

class WheelCollision final : public Component {
public:
    enum class WheelHitStatus : int { eHitGround = 0, eHitWall = 1, eHitJumpBoard = 2, eHitOther = 3, eInAir = 4 };

    struct WheelState {
        float steerAngle = 0;  ///< drawn, degrees
        bool isOnGround = false;
        float drivenTorque = 0, brakeTorque = 0;
        Vector3 hitPointNormal, hitPoint;
        int hitColliderLayer = -1;
        Ref<Collider> hitCollider;
        Vector3 wheelCenterPosW;
        float radius = 0;
        const GroundMaterial* groundMat = nullptr;  ///< of the scene's registry; null for none
    };
    /// Kept here for the tyre effects; the wheel itself never looks at it.
    struct TireFxData {
        Ref<Skidmarks> lastRenderer;
        int lastMarksIndex = -1;
        float marksDelta = 0;
        Ref<TireParticleEmitter> lastEmitter;
        float lastParticleTime = -1, slipTime = 0;
    };
    struct JointSpring {
        float spring = 0, damper = 0, targetPosition = 0;
    };
    struct FrictionCurve {
        float extremumSlip = 0, extremumValue = 0, asymptoteSlip = 0, asymptoteValue = 0, stiffness = 0;
    };

    WheelCollision();
    static void Describe(ClassDescription<WheelCollision>& about);

    void Init();
    void InitWheelFriction();
    int INST_ID() const { return instID; }
    float MaxSlipValue() const { return std::max(std::fabs(forwardSlip), std::fabs(sidewaySlip)); }

    Vector3 GetWheelCenterPosW();                                            ///< looks and keeps it
    Vector3 GetWorldPosition() const { return wheelState.wheelCenterPosW; }  ///< as last looked up

    void SetStateData(Vector3 hitPoint, Vector3 hitNormal, int hitLayer, Collider* hitCollider);
    void ResetStateData();

    void SetWheelRotate(Quaternion rotation) { affectWheelRotation = rotation; }
    void UpdateWheelTransform();  ///< puts the model where the two values below say

    float MotorTorque() const { return wheelState.drivenTorque; }
    void SetMotorTorque(float torque) { wheelState.drivenTorque = torque; }
    float BrakeTorque() const { return wheelState.brakeTorque; }
    void SetBrakeTorque(float torque) { wheelState.brakeTorque = torque; }
    float SteerAngle() const { return wheelState.steerAngle; }
    void SetSteerAngle(float degrees) { wheelState.steerAngle = degrees; }
    float Radius() const { return wheelState.radius; }
    void SetRadius(float radius);
    Vector3 Center() const { return oriWheelModelPosL; }
    void SetCenter(Vector3 center);
    JointSpring SuspensionSpring() const { return jointSpring; }
    void SetSuspensionSpring(JointSpring spring) { jointSpring = spring; }
    void SetSuspensionDistance(float) {}

    int instID;  ///< never used twice while the program runs
    float tireWidth = 0.2f;
    Vector3 oriWheelModelPosL;  ///< the wheel's centre in the car when it was set up
    TireFxData m_fxData;
    WheelHitStatus wheelHitStatus = WheelHitStatus::eInAir;
    bool isSlipping = false;
    float forwardSlip = 0, sidewaySlip = 0;
    Vector3 affectWheelLocalPosition;
    Quaternion affectWheelRotation;  ///< in the world
    bool isFrontWheel = false, isLeftWheel = false;
    JointSpring jointSpring;
    float deltaRadian = 0, angularVelocity = 0;  ///< rolling in the last step; per s
    WheelState wheelState;
    RayHit below;  ///< what lies under it in this step; without a collider nothing near enough
    FrictionCurve forwardC, sidewayC;
    WheelIndex wheelIndex = WheelIndex::frontLeft;
    float wheelRotAngle = 0;  ///< how far it has rolled, degrees
    Vector3 wheelBottomPosL;
};
