// One car's driving step. It never pushes the rigid body: it moves a hidden pose by rules of its own, once per rendered
// frame, and then puts the body there.
//
// The stages run in the order of UpdateCarPhysic; each subject has its source file:
//   CarPhysicCalculator.cpp            the step from top to bottom, the hidden pose
//   CarPhysicCalculator_Ground.cpp     keys, ground contact, throttle
//   CarPhysicCalculator_Steering.cpp   steering and brake
//   CarPhysicCalculator_Speed.cpp      speed levels and speed
//   CarPhysicCalculator_Motion.cpp     moving along the road and through the air
//   CarPhysicCalculator_Align.cpp      fitting the car to what is below it
//   CarPhysicCalculator_Flight.cpp     rolls and spins of a jump
//   CarPhysicCalculator_Walls.cpp      turning away from walls
//   CarPhysicCalculator_BodyPose.cpp   roll, lean and shake of the visible body
//   CarPhysicCalculator_Nitro.cpp      nitro, turbo and their combinations
#pragma once

#include <algorithm>
#include <memory>

#include "game/physics/CarDriftingController.h"
#include "game/physics/CarRayTester.h"
#include "game/physics/CarTuning.h"

namespace engine {
class RigidBody;
class Tween;
}  // namespace engine
class CarDynamicSystem;

/// What the driving model is in the middle of. It belongs to the present run: a reset assigns a fresh one.
struct CarRun {
    float limitDrag = 0;
    Vector3 carRight = Vector3::Right(), carUp = Vector3::Up(), carForward = Vector3::Forward();
    float carSpeedWithSign = 0;  ///< negative backwards
    bool isCarWillDrop = false;  ///< falls off an overhanging surface
    bool hasAccerSteeringLeft = false, hasAccerSteeringRight = false;
    bool isCarSteeringLeft = false, isCarSteeringRight = false;
    const CarSpeedCurve::SpeedLevel* speedLV = nullptr;  ///< at the start of this step
    int lastSpeedLevel = 0, currentSpeedLevel = 0;
    float throttleTimeLength = 0;
    float shiftSpeedLevelCountDown = -1;
    float shiftRate = 1;  ///< 1 while no level change is under way
    bool accelerateOnShiftUpSpeedLevel = false;
    bool hasTriggerLanding = false;
    Vector3 hitPoint, hitNormal;                ///< of the last blocked step
    float blockedFlightTimeLength = 0;          ///< s that something in the way has held it in the air
    std::shared_ptr<engine::Tween> cornerTurn;  ///< turns the hidden pose out of a corner
};

class CarPhysicCalculator : CarRun {
public:
    /// What a wall beside the road asks of a car that drives towards it.
    enum class AutoDriftingType : int { eNone = 0, eTriggerDrifting = 1, eTriggerDriftingFastRotation = 2 };

    explicit CarPhysicCalculator(CarDynamicSystem& carDynamic);
    ~CarPhysicCalculator();
    void Init();
    void BeginRun();

    // the three entry points of a frame; `dt` is the frame's time
    void UpdateCarPhysic(float dt);
    void UpdateNoneRaceCarPhysic(float dt);  ///< traffic: keeps throttle, steering and wheels alive, moves nothing
    void UpdateRenderFrame(float dt);

    AutoDriftingType RayCheckDrifting(const HorzHitRay& ray, float triggerDriftingDist, float triggerFastRotDist,
                                      float triggerDriftingAngle) const;

    // the hidden pose
    Transform* CarTransDummy() const;  ///< none once its scene is gone
    Vector3 CarTransDummyPosition() const;
    void SetCarTransDummyPosition(Vector3 position);
    Quaternion CarTransDummyRotation() const;
    void SetCarTransDummyRotation(Quaternion rotation);
    /// The body goes along.
    void SetCarTransform(Vector3 position, Quaternion rotation, bool needSetPos, bool needSetRot);
    void SetDummyAndRigidTransform(Vector3 position, Quaternion rotation, bool needSetPos, bool needSetRot);
    void UpdateCarRigidBody();       ///< the body follows
    bool IsManualRotateCar() const;  ///< a tween turns the hidden pose out of a corner

    // speed levels, seen from outside
    int CurrentSpeedLevel() const { return currentSpeedLevel; }
    void AutoShiftGearOnCollision();  ///< the level that fits the present speed, without a pause
    void ApplyCarDataAfterCollision();
    void ResetToFirstGear();
    int GetWantedSpeedLevel(bool byThrottleTime) const;
    int GetCandidateShiftUpLV() const { return GetWantedSpeedLevel(false); }
    int GetCandidateShiftDownLV() const { return std::min(GetWantedSpeedLevel(true), GetWantedSpeedLevel(false)); }
    float LookUpThrottleTime(int lv, float speed) const;

    // steering, seen from outside
    bool HasAccerSteeringLeft() const { return hasAccerSteeringLeft; }
    bool HasAccerSteeringRight() const { return hasAccerSteeringRight; }
    bool IsCarSteeringLeft() const { return isCarSteeringLeft; }
    bool IsCarSteeringRight() const { return isCarSteeringRight; }
    float CalcMaxSteeringAngleOnCommonRun() const;

    // heading, travel and ground, seen from outside
    bool IsCarOriginPointOnGround() const;
    void AllignCarVeloToCarForward();
    void AllignCarForwardToCarVelo();
    /// Turns travel and heading towards a ground plane; a plane more than 70 degrees off is none.
    void BlendCarAndVeloToGround(Vector3 groundNormal, bool allginVelo, bool allignCarRot, float ratio);

private:
    // the step's frame
    void BeforePhysicFrameStart();
    void PostPhysicFrameEnd();
    void PhysicCarToDummyCarOnHitRollOver();
    void DummyCarToPhysicCar();
    void DummyCarToGameCar();
    void MoveBodyToDummy();
    bool IsBodyMovedByRenderFrame() const;
    bool IsMovedByOthers() const;
    void InitCarSuspension();
    void KeepPoseSane();
    void RefreshAxes();

    // ground
    void UpdateKeyPressAccumTime();
    void UpdateCarRunningState(float dt);
    void UpdateCarAeroForce();
    void UpdateCarThrottle();
    void TriggerLanding(Vector3 velocity, Vector3 groundNormal);

    // steering and brake
    void UpdateCarSteering(float dt);
    void ProcessCalcMaxSteeringAngle(float dt);
    void ProcessAcceralaterSteeringOnRacing();
    void ProcessExtKeySteeringOnRacing();
    struct SteeringSpeeds {
        float turn, release;
    };  ///< degrees per s
    SteeringSpeeds SpeedsBetweenStandAndTop() const;
    void DrawFrontWheels();
    void UpdateCarDrifting(float dt);
    void ApplyBrakeForce();

    // speed
    struct Push;
    void UpdateCarSpeedCurve();
    void StandOnProbedGround();
    void CalcCarSpeedLevel();
    void ShiftDownWhenSlow(float shiftTime);
    void CalcCarSpeedModify();
    void CalcCarSpeedInAir();
    void CalcCarSpeedOnGround();
    void FallOffOverhang(Vector3 ground, float groundToGravity);
    float SpeedCap() const;
    Push ReckonPush(Vector3 ground, float groundToGravity);
    float GravityAlongPath(Vector3 ground, bool& isUphill) const;
    float BrakeForce() const;
    float SteeringDrag(float groundToGravity);
    void JoinHeadingAndTravel(Vector3 ground, float gain);
    void ChangeSpeed(const Push& push, float cap, float gain);

    // motion
    void CalcCarMotion();
    void CalcCarMotionOnGround();
    void RunOnWheels();
    void MoveBy(Vector3 step);
    void JoinAfterDrift();
    bool isMoveStepOK(Vector3& step, Vector3& blockedAt, Vector3& blockedNormal) const;
    bool isDirMutationToCarUp(Vector3 testNormal) const;
    void CalcCarMotionInAir();
    void EndFlightAt(const RayHit& ahead);
    void LandOn(const RayHit& ground);
    void LevelAboveBoard();

    // fitting to the ground
    void AllignCarForwardAndVeloToGround();
    void AllignCarForwardAndVeloToJumpBoard();
    void AllignToBoardUnderWheels();
    void AllignCarOnLanding();

    // flight
    void ProcessCarFlyingPoseAdjustment();
    void ProcessCarCommonFlyingPose();
    void ProcessCarFlyingPoseOnRollingNone();
    void ProcessCarJumpFlyingPose();
    void ProcessPlainJump();
    void ProcessDriftingJump();
    void ProcessBarrelRoll();
    Quaternion PitchTowardsGround(Vector3 ground) const;
    bool HasJustRolledUpright(float step) const;
    float ManulRotateCarWhenCarInAir(Vector3 groundNormal, bool isCarJumpInAir);
    float YawByKeysInAir() const;
    void TurnFlight(float yaw);
    void LevelToGround();
    void EndJumpForward();

    // walls
    void YawDummy(float degrees);
    bool ProcessAutoRotateCarAfterHitWallOnGround();
    void RotateAlongWall();
    bool TurnFromWall(const HitResult& wall);
    void BlendToTravelWhileLocked();
    void ProcessAutoRotateCarAfterHitWallInCommonFlyingState();
    void ProcessAutoRotateCarAfterHitWallInJumpingFlyingState();
    float WallTurnSpeed() const;
    void ProcessManulRotateCarOnBlockAtTheCorner();
    Vector3 GetHitTangent(const HorzHitRay& ray, bool isLeft) const;
    void GetHitTangent(const HorzHitRay& left, const HorzHitRay& right, Vector3& pushDir, Vector3& dstRotDir,
                       bool& hasProcCollisionBlock) const;

    // the visible body
    void UpdateCarPoseAdjustment();
    void ProcessCarOnGroundPoseAdjustment();
    void ProcessCarModelPoseAdjustment();
    void RollBody();
    void RollByPhysics();
    void LeanBody();
    void ShakeBody();
    void PlaceCollider();

    // nitro and turbo
    void UpdateCarNitro(float dt);
    void PushByNitro(float dt);
    void CollectNitro(float dt);
    void FillBottle(float volume);
    void UpdateCarTurbo(float dt);
    void CollectTurbo(float dt);
    void UpdateCarComboOpera(float dt);

    float Dt() const;
    bool IsCarInAir() const { return state.carRunningState == CarRunningState::eInAir; }

    CarDynamicSystem& carDync;
    const CarStructure& carStructure;
    const CarThrottle& carThrottle;
    const CarSteering& carSteering;
    const CarBrake& carBrake;
    const CarCollision& carCollision;
    const CarNitro& carNitro;
    const CarTurbo& carTurbo;
    const CarAero& carAero;
    const CarSuspension& carSuspension;
    const CarModelPoseAdjustment& carModelPoseAdjustment;
    const CarSpeedCurve& carSpeedCurve;
    CarStateData& state;
    CarDebug& carDebug;
    CarCalcDataCommon& common;
    CarJumpCalcData& jumpInfo;
    KeyState& keyState;
    CarGravitySetting& carGravitySetting;
    CarCollisionCalcData& hitData;
    CarRayTester& rays;

    Ref<RigidBody> carRigid;
    Ref<Collider> carCollider;
    Ref<SceneObject> dummy;  ///< its transform is the hidden pose
    CarDriftingController carDriftingController;

    /// How far a flying car levels out per step, far from and close to the ground.
    static constexpr float minDamping = 0.01f, maxDamping = 0.1f;
    static constexpr float epslonAngle = 0.001f, epslonSpeed = 0.001f;
    static constexpr float fastDropDist = 0.1f;  ///< a car this close above the road still stands on it

    // where the pose last made sense
    Vector3 lastGoodPosition;
    Quaternion lastGoodRotation;
};
