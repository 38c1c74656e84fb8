// The physics of one car, as the rest of the game sees it: its tuning, its state, its switches and what it announces.
// The car entity drives it once per rendered frame: SetKeyState, UpdateCarPhysic, ProcessRenderFrameUpdate.
//
// A car has two poses: the hidden one that the driving step computes, and the rigid body's, which follows it.
// Operations that place a car say which they set.
#pragma once

#include <memory>
#include <vector>

#include "game/physics/CarRayTester.h"
#include "game/physics/CarTuning.h"

namespace engine {
class Collider;
class RigidBody;
struct ContactPoint;
}  // namespace engine
class BaseCar;
class CarPhysicCalculator;
class DeadZone;
class JumpingBoard;
class WheelCollision;

class CarDynamicSystem final : public Component {
public:
    CarDynamicSystem();
    ~CarDynamicSystem() override;
    static void Describe(ClassDescription<CarDynamicSystem>& about);
    void OnCreate() override;
    void OnDestroyed() override;

    // set-up: Init once, then the derived figures again after each change of the tuning
    void Init();
    void PrepareData();
    void InitRayProbe();
    void InitCarSpeedCurve();
    void InitNitro();
    void AutoSetCarCollisionBoundVolume();

    // a frame; `dt` is the frame's time at the race's speed
    void SetKeyState(bool left, bool right, bool brake, bool handBrake, bool throttle, bool nitro, bool turbo);
    void UpdateCarPhysic(float dt);
    void UpdateNoneRaceCarPhysic(float dt);
    void ProcessRenderFrameUpdate(float dt);
    void ForceCarRigidStop();  ///< in every frame in which no race plays

    // tuning
    CarSpinHandler& SpinHandlerData() { return carSpinHandler; }
    CarStructure& StructureData() { return carStructure; }
    CarThrottle& ThrottleData() { return carThrottle; }
    CarSteering& SteeringData() { return carSteering; }
    CarBrake& BrakeData() { return carBrake; }
    CarCollision& CollisionData() { return carCollision; }
    CarFakeDriftExt& FakeDriftExtData() { return carFakeDriftExt; }
    CarNitro& NitroData() { return carNitro; }
    CarTurbo& TurboData() { return carTurbo; }
    CarAero& AeroData() { return carAero; }
    CarSuspension& SuspensionData() { return carSuspension; }
    CarDriveAid& DriveAidData() { return carDriveAid; }
    CarModelPoseAdjustment& ModelPoseAdjustmentData() { return carModelPoseAdjustment; }
    CarSpeedCurve& SpeedCurveData() { return carSpeedCurve; }
    CarComboOperaSetting& CarComboOpera() { return carComboOperaSetting; }

    // state and working data
    CarStateData& CarDataCurrentFrame() { return carDataCurrentFrame; }
    const CarStateData& CarDataCurrentFrame() const { return carDataCurrentFrame; }
    CarCollisionCalcData& CollisionCalcData() { return carCollisionCalcData; }
    CarRayTester& RayTesterData() { return carRayTester; }
    CarDebug& DebugData() { return carDebug; }
    CarPhysicCalculator* CarPhyCalculator() const { return carPhysicCalculator.get(); }  ///< none before Init

    // the car's parts
    static Ref<engine::Collider> FindBodyCollider(const SceneObject& car);  ///< a mesh before any other solid one
    int Id() const { return id; }
    /// The car entity on the same object; asked for by those who know its class.
    template <class Car = BaseCar>
    Car* CarScript() const {
        return GetComponent<Car>().Get();
    }
    RigidBody* CarRigid() const;
    void SetCarRigid(RigidBody* body);
    Collider* CarCollider() const;
    Transform* CarColliderTransform() const;  ///< of the body's collider
    Vector3 OriCarColliderPos() const { return oriCarColliderPos; }
    const std::vector<Ref<WheelCollision>>& WheelCollisionArray() const { return wheelCollisionArray; }
    void SetWheelCollisionArray(std::vector<Ref<WheelCollision>> wheels) { wheelCollisionArray = std::move(wheels); }
    const std::vector<Ref<SceneObject>>& LodTransList() const { return lodTransList; }
    void SetLodTransList(std::vector<Ref<SceneObject>> models) { lodTransList = std::move(models); }
    WheelCollision* GetWheelCollision(WheelIndex index) const;  ///< none when the car lacks it
    WheelCollision* FrontLeftWheelCollider() const { return GetWheelCollision(WheelIndex::frontLeft); }
    WheelCollision* FrontRightWheelCollider() const { return GetWheelCollision(WheelIndex::frontRight); }
    WheelCollision* BackLeftWheelCollider() const { return GetWheelCollision(WheelIndex::backLeft); }
    WheelCollision* BackRightWheelCollider() const { return GetWheelCollision(WheelIndex::backRight); }

    // where the car is and how it moves
    Transform* CarTransDummy() const;      ///< the hidden pose; none before Init
    Transform* CarDummyTransform() const;  ///< the same; the car's own before Init
    Vector3 CarPosition() const;           ///< of the car object
    Quaternion CarRotation() const;
    float CarMass() const;
    Vector3 CarVelocity() const { return carDataCurrentFrame.velocity; }
    float CarSpeed() const { return carDataCurrentFrame.speed; }          ///< m/s
    void SetCarSpeed(float speed) { carDataCurrentFrame.speed = speed; }  ///< that figure alone
    float CarSpeedKMH() const { return carDataCurrentFrame.speedKMH; }
    void SetCarSpeedKMH(float speed) { carDataCurrentFrame.speedKMH = speed; }  ///< that figure alone
    float CarTopSpeedKMH() const { return carDataCurrentFrame.carTopSpeedKMH; }
    int CurrentSpeedLevel() const;
    float CurrentAccerTimeLength() const;  ///< s of full throttle that lead to the present speed
    float GetSpeedKMHAtTime(float throttleTime) const;
    bool HasReachTopSpeed() const;
    bool IsCarReversing() const;
    float CalcAeroFrictionForce() const;
    float CalcAeroDownForce() const;

    // what the car is doing
    bool IsCarDrifting() const { return carDataCurrentFrame.isCarDrifting; }
    bool IsCarEjectingNitro() const { return carDataCurrentFrame.isCarEjectingNitro; }
    bool IsCarEjectingNitro2() const { return carDataCurrentFrame.isCarEjectingNitro2; }
    bool IsCarOnCollision() const { return carDataCurrentFrame.isCarOnCollision; }
    bool IsTurboActive() const { return carDataCurrentFrame.isCarTurboActive; }
    bool IsCarHitRollover() const { return carCollisionCalcData.hitRolloverCountDown > 0; }
    bool IsCarRealInAir() const { return carDataCurrentFrame.carRunningState == CarRunningState::eInAir; }
    bool IsCarOriginPointOnGround() const;
    bool IsCarSteeringLeft() const;
    bool IsCarSteeringRight() const;
    float CurrentCarSteering() const { return carDataCurrentFrame.carSteering; }
    float CurrentCarThrottle() const { return carDataCurrentFrame.carThrottle; }
    float CurrentCarBrake() const { return carDataCurrentFrame.carBrake; }
    float CurrentCarHandBrake() const { return carDataCurrentFrame.carHandBrake; }
    float CarInAirTimeLength() const { return carDataCurrentFrame.inAirTimeLength; }
    float CarCollisionTimeLength() const { return carDataCurrentFrame.collisionTimeLength; }
    float CarNoneCollisionTimeLength() const { return carDataCurrentFrame.noneCollisionTimeLength; }
    float CarDriftingTimeLength() const { return carDataCurrentFrame.driftingTimeLength; }
    float CarNitroVolumeRemain() const { return carDataCurrentFrame.carNitroVolumeRemain; }
    float CarNitroVolumeMax() const { return carNitro.nitroBottle.nitroVolumeSize; }
    int CarNitroEjectingLevel() const { return carDataCurrentFrame.carEjectingNitroLevel; }  ///< -1 none
    float TurboCollectionPercent() const;
    float TurboConsumePercent() const;
    bool CanTurboUse() const;
    bool CanTriggerNitroLV2InComboOpera() const;
    Vector3 CarBodyAffectPos() const { return carDebug.CommonCalcData.carModelPosePositionL; }
    Quaternion CarBodyAffectRot() const { return carDebug.CommonCalcData.carModelPoseRotationL; }
    uint32_t CurRenderFrameCount() const { return currentRenderFrame; }

    // input flags
    bool StateSteerLeft() const { return carDebug.KeyStateData.leftPressed; }
    void SetStateSteerLeft(bool on) { carDebug.KeyStateData.leftPressed = on; }
    bool StateSteerRight() const { return carDebug.KeyStateData.rightPressed; }
    void SetStateSteerRight(bool on) { carDebug.KeyStateData.rightPressed = on; }
    bool StateBrake() const { return carDebug.KeyStateData.braked; }
    void SetStateBrake(bool on) { carDebug.KeyStateData.braked = on; }
    bool StateHandbrake() const { return carDebug.KeyStateData.handBraked; }
    void SetStateHandbrake(bool on) { carDebug.KeyStateData.handBraked = on; }
    bool StateThrottle() const { return carDebug.KeyStateData.throttled; }
    void SetStateThrottle(bool on) { carDebug.KeyStateData.throttled = on; }
    bool StateNitro() const { return carDebug.KeyStateData.nitroed; }
    void SetStateNitro(bool on) { carDebug.KeyStateData.nitroed = on; }
    bool StateTurbo() const { return carDebug.KeyStateData.turboPressed; }
    void SetStateTurbo(bool on) { carDebug.KeyStateData.turboPressed = on; }
    bool IsNullOperation() const;  ///< nothing held; turbo does not count
    const KeyState& GetLastKeyState() const { return run.lastKeyState; }

    // flags that others set
    bool AcceptInput() const { return acceptInput; }
    void SetAcceptInput(bool accept);  ///< refusing ends drift, nitro and turbo
    bool ForceStopOnRoad() const { return forceStopOnRoad; }
    void SetForceStopOnRoad(bool stop);  ///< stopping also takes the speed, drift, nitro and turbo
    bool IsCarDeadAndFreeze() const { return run.isCarDeadAndFreeze; }
    void SetIsCarDeadAndFreeze(bool dead) { run.isCarDeadAndFreeze = dead; }
    bool NeedLockCarTopSpeed() const { return carDebug.CommonCalcData.needLockCarTopSpeed; }
    void SetNeedLockCarTopSpeed(bool lock) { carDebug.CommonCalcData.needLockCarTopSpeed = lock; }
    bool NeedWaitReleaseHandbrake() const { return run.needWaitReleaseHandbrake; }
    void SetNeedWaitReleaseHandbrake(bool wait) { run.needWaitReleaseHandbrake = wait; }
    bool NeedUpdateSpeedCurve() const { return needUpdateSpeedCurve; }
    void SetNeedUpdateSpeedCurve(bool update) { needUpdateSpeedCurve = update; }
    bool NeedBlendOnNitroStopDrifting() const { return run.needBlendOnNitroStopDrifting; }
    void SetNeedBlendOnNitroStopDrifting(bool blend) { run.needBlendOnNitroStopDrifting = blend; }
    bool ForceSyncInPhyFrame() const { return forceSyncInPhyFrame; }
    void SetForceSyncInPhyFrame(bool sync) { forceSyncInPhyFrame = sync; }

    // running events: listeners are told at once, before the state that they hear of is stored
    void RegistCarRunningEvent(const CarRunningEvent& listener) { evtCarRunning.Add(listener); }
    void UnRegistCarRunningEvent(const CarRunningEvent& listener) { evtCarRunning.Remove(listener); }

    // switches
    void SetDriftingActive(bool on);
    void SetNitroActive(bool on);
    void EjectNitro();  ///< starts nitro or its next level, if the bottle and the time allow
    void SetTurboActive(bool on);
    void EjectTurbo();
    void TriggerTurboCanUse(bool canUse);
    void TriggerComboOperaEvent(CarRunningEventType event);
    void ForceStopDriftingAndNitro(bool needStopCar, bool stopDrifting, bool stopNitro, bool stopTurbo);
    void StopDriftingAndNitro();
    void SetCarJumping(bool jumping);
    void AddJumpBoard(JumpingBoard& board);
    void RemoveJumpBoard(JumpingBoard& board);
    void SetCarEnterReverseAlignment();
    void SetCarLeaveReverseAlignment();
    void SetCarDead(DeadZone* zone);  ///< the zone may be none
    void SetCarReborn();
    void SetCarShiftSpeedLevel();
    void TriggerCarLanding();
    void ChangeCurrentNitroVolumeLeft(float change);
    void AutoShiftGearOnCollision();
    void ResetToFirstGear();
    void StopCarTween();

    // velocity, steering and place from outside
    /// Speed follows the velocity. The body keeps its own velocity, whatever `toRigid` says.
    void SetCarVelocity(Vector3 velocity, bool toRigid = false);
    void SetCarVelocity(float x, float y, float z) { SetCarVelocity(Vector3{x, y, z}); }
    void SetCarVelocitySplit(Vector3 direction, float speed);  ///< a negative speed stays negative
    void SetCarSteeringAngle(float value, bool bAngle);        ///< degrees, or -1 .. 1
    /// Body and hidden pose.
    void SetCarTransform(Vector3 position, Quaternion rotation, bool needSetPos, bool needSetRot);
    /// The hidden pose; the body follows with the next step.
    void SetDummyAndRigidTransform(Vector3 position, Quaternion rotation, bool needSetPos, bool needSetRot);
    void ResetCarInPlace();                                        ///< a car in the air, back on its wheels below
    void ResetPhysicState(Vector3 position, Quaternion rotation);  ///< as if new, on the track below
    void ResetData();
    void BeginRun();  ///< forgets all that the car was in the middle of
    void ApplyCarDataAfterCollision();
    void UpdateCarRigidBody();

    // probes
    void ProcessVertRayHits(const Transform& carTrans, bool forceUseGravityDir);
    void ProcessCarDownRayHits(Vector3 carPos, Vector3 rayDir);
    void ProcessHorzRayHits(const Transform& carTrans);
    void ProcessWheelHitTest(WheelHitInfo& info, HorzHitRay& ray, const Transform& carTrans);
    void ProcessWheelHitTest(WheelHitInfo& info, const Transform& carTrans);
    void UpdateDriveAidProbePhysicsRayCast(const Transform& carTrans);
    void ForceUpdateProbePhysicsRayCast();
    void CastWheelRays();  ///< what lies below the wheels, before each wheel's own step
    void UpdateWheelState(WheelCollision& wheel, float dt);
    void TurnWheelModels();  ///< as far as they have rolled and steer; for those who see them
    void SetGroundOnNormal();
    void SetCarSnapGround(bool allignPos, bool allignRot, bool allignVelo);
    float GetMinDistFromCarToWallOnStartDrifting() const;

    // contacts
    static int GetHitPartType(const CarDynamicSystem& car, const ContactPoint& contact, bool singleType);
    static int GetHitPartType(const CarDynamicSystem& car, Vector3 point, bool singleType);  ///< HitPartType bits
    static int GetCarCarHitPartType(const CarDynamicSystem& car, Vector3 point);
    static bool IsHitOnCarBottom(const CarDynamicSystem& car, const ContactPoint& contact);
    static bool IsHitOnCarFront(const CarDynamicSystem& car, const ContactPoint& contact);
    static bool IsHitOnCarFront(const CarDynamicSystem& car, Vector3 point);
    int CalcCarHitLevel(float speedKMHDiff) const;  ///< -1 without levels
    void ResetHitInfo();
    void AddHitPartInfo(int part) { carCollisionCalcData.hitPartType |= part; }
    void AddHitObjectInfo(int object) { carCollisionCalcData.hitObjectType |= object; }
    bool OnlyHitSpecCarPart(int parts) const { return carCollisionCalcData.hitPartType == parts; }
    bool OnlyHitSpecObject(int objects) const { return carCollisionCalcData.hitObjectType == objects; }

    // tuning written as text; a piece that is no number throws
    static std::vector<float> stringArrayToFloatArray(const std::string& text, char separator);
    /// One level with default figures for each group.
    static std::vector<CarNitro::EjectLevel> stringArrayToEjectLevelArray(const std::string& text, char separator,
                                                                          char itemSeparator);

    int frameID = 0;              ///< steps counted by the car entity
    bool IsNoneRacerCar = false;  ///< traffic
    float timeDeltaPerFrame = 0;
    float MinDistFromCarOriToGround = 0.05f;  ///< of a standing car

private:
    void CheckSteeringLevels() const;
    float AeroForce(float area) const;
    bool MayLeaveNitroLevel(int level);
    void EndDriftForEjection(bool needWaitForHandbrake);
    void AimAndTest(WheelHitInfo& info, WheelIndex index, const Transform& carTrans);
    void TouchGround(WheelCollision& wheel);
    void MoveWheelOnSpring(WheelCollision& wheel);

    int id = -1;
    CarSpinHandler carSpinHandler;
    CarStructure carStructure;
    CarThrottle carThrottle;
    CarSteering carSteering;
    CarBrake carBrake;
    CarCollision carCollision;
    CarFakeDriftExt carFakeDriftExt;
    CarNitro carNitro;
    CarTurbo carTurbo;
    CarAero carAero;
    CarSuspension carSuspension;
    CarDriveAid carDriveAid;
    CarModelPoseAdjustment carModelPoseAdjustment;
    CarSpeedCurve carSpeedCurve;
    CarComboOperaSetting carComboOperaSetting;
    std::vector<Ref<WheelCollision>> wheelCollisionArray;  ///< in the order of WheelIndex
    std::vector<Ref<WheelCollision>> drivenWheelCollisionList;
    std::vector<Ref<SceneObject>> lodTransList;

    CarDebug carDebug;
    CarStateData carDataCurrentFrame;
    CarCollisionCalcData carCollisionCalcData;
    CarRayTester carRayTester;
    CarRunningEvent evtCarRunning;

    Ref<RigidBody> rigid;
    Ref<engine::Collider> carCollider;
    Vector3 oriCarColliderPos;
    std::unique_ptr<CarPhysicCalculator> carPhysicCalculator;

    bool hasInit = false;
    bool acceptInput = true, forceStopOnRoad = false;
    /// What belongs to the present run, from one reset to the next.
    struct Run {
        bool isCarDeadAndFreeze = false;
        bool needWaitReleaseHandbrake = false;  ///< after nitro ended a drift, the hand brake must come off once
        bool needBlendOnNitroStopDrifting = false;
        KeyState lastKeyState;
    };
    Run run;
    bool needUpdateSpeedCurve = true;
    bool forceSyncInPhyFrame = false;
    std::vector<Ref<JumpingBoard>> inJumpBoardList;
    uint32_t currentRenderFrame = 0;
};
