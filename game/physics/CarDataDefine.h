// What the driving model, collisions and the car entity tell each other: enumerations, the seven input flags, the car's
// state in this step and the working data around it. One car's component owns one of each.
//
// Distances are metres, speeds m/s, or km/h where a name ends in KMH; angles degrees, times seconds.
#pragma once

#include "game/core/Game.h"
#include "game/physics/AcceralaterInputCollector.h"

class DeadZone;

/// How a car stands on the world.
enum class CarRunningState : int {
    eFullOnGround = 0,  ///< all wheels touch, or the ground is close enough below
    eHalfOnGround = 1,
    eInAir = 2,
    eFullOnJumpBoard = 3,
    eHalfOnJumpBoard = 4,
};

/// What a car announces while it drives; see CarDynamicSystem::RegistCarRunningEvent.
enum class CarRunningEventType : int {
    eEnterDrifting = 0,
    eLeaveDrifting = 1,
    eEnterNitroEjecting = 2,
    eEnterNitroEjectingLv2 = 3,
    eLeaveNitroEjecting = 4,
    eEnterJumping = 5,
    eLeaveJumping = 6,
    eCarDead = 7,
    eCarReborn = 8,
    eCarShiftSpeedLevel = 9,
    eCarLanding = 10,
    eEnterTurbo = 11,
    eLeaveTurbo = 12,
    eEnterReverseAlignment = 13,
    eLeaveReverseAlignment = 14,
    eCarTurboEnableUse = 15,
    eCarTurboDisableUse = 16,
    eTriggerTurboNitroLV1 = 17,
    eTriggerNitroLV1Turbo = 18,
    eTriggerNitroLV1TurboNitroLV2 = 19,
    eStopTurboNitroLV1 = 20,
    eStopNitroLV1Turbo = 21,
    eMax = 22,
};
using CarRunningEvent = Delegate<CarRunningEventType>;

enum class WheelIndex : int { frontLeft = 0, frontRight = 1, backLeft = 2, backRight = 3, wheelMax = 4 };

/// Parts of the body that a contact touched; bits.
enum HitPartType : int {
    eHitPartNone = 0,
    eHitFront = 1,
    eHitLeft = 2,
    eHitRight = 4,
    eHitFloor = 8,
    eHitBack = 16,
    eHitTop = 32,
};
/// Kinds of things that a contact touched; bits.
enum HitObjectType : int {
    eHitObjectNone = 0,
    eHitCar = 1,
    eHitOtherRigid = 2,
    eHitWall = 4,
    eHitOtherCollider = 8,
    eHitDeadCollider = 16,
};

/// The twelve horizontal probe rays.
enum class HitRayType : int {
    eNone = 0,
    eLeftFrontForward = 1,
    eLeftFrontMid = 2,
    eLeftFrontSideway = 3,
    eRightFrontForward = 4,
    eRightFrontMid = 5,
    eRightFrontSideway = 6,
    eLeftRearBackward = 7,
    eLeftRearMid = 8,
    eLeftRearSideway = 9,
    eRightRearBackward = 10,
    eRightRearMid = 11,
    eRightRearSideway = 12,
};

enum class DrivenType : int { eFrontWheel = 0, eBackWheel = 1, eFourWheel = 2 };

/// Where a car falls; jump boards choose.
enum class GravityMode : int {
    eUseWorldGravity = 0,
    eCustomizeDirAndSize = 1,
    eSphereAttractive = 2,
    eSphereRepulsive = 3
};

/// How a car turns over itself in a jump.
enum class RollType : int { eRollNone = 0, eRollByYAxis = 1, eRollByZAxis = 2, eRollByXAxis = 3, eRollDrifting = 4 };

/// Nitro and turbo used in quick succession.
enum class CarComboOperaType : int { eNone = 0, eTurboNitroLV1 = 1, eNitroLV1Turbo = 2, eNitroLV1TurboNitroLV2 = 3 };

/// Run states of the force-based model; bits.
enum CarStateRun : int {
    eStop = 1,
    eRunForward = 2,
    eRunBack = 4,
    eSteering = 8,
    eDrifting = 16,
    eJumpBoard = 32,
    eNitrogen1 = 64,
    eNitrogen2 = 128,
    eTurbine = 256,
    eUpHill = 512,
    eDownHill = 1024,
    eCollision = 2048,
    eGearShift = 4096,
};

/// How the chase camera shakes.
enum class ShakeType : int { eFull = 0, eHorz = 1, eVert = 2 };

/// What the driver holds pressed.
struct KeyState {
    bool leftPressed = false, rightPressed = false;
    bool braked = false, handBraked = false, throttled = false;
    bool nitroed = false, turboPressed = false;

    bool Equal(const KeyState& other) const { return *this == other; }
    void CopyFrom(const KeyState& other) { *this = other; }
    void Reset() { *this = {}; }
    bool operator==(const KeyState&) const = default;
};

/// The car in this step. The fields "...LastFrame" hold what stood at the step's start.
struct CarStateData {
    bool isCarDrifting = false;
    bool isCarEjectingNitro = false;   ///< at any level
    bool isCarEjectingNitro2 = false;  ///< at level 2
    bool isCarOnCollision = false;     ///< the body touches something; written by car collision
    bool isCarReversing = false;
    bool isCarTurboActive = false;

    float carTopSpeedKMH = 0;  ///< what the speed is held at in this step
    float speedKMH = 0, speed = 0;
    Vector3 velocity, velocityLastFrame;
    int gearIndex = 0;  ///< always 0; speed levels do a gear's work
    int speedLevel = 0;

    float carSteering = 0;                 ///< -1 full left .. 1 full right
    float carThrottle = 0;                 ///< -1 .. 1; negative while braking
    float carBrake = 0, carHandBrake = 0;  ///< 0 .. 1
    float carNitroVolumeRemain = 0;
    int carEjectingNitroLevel = -1;  ///< -1 none, 0 level 1, 1 level 2
    int carEjectingNitroLevelLastFrame = -1;
    float carNitroForceSize = 0;
    float curRotSpeed = 0;          ///< degrees per s by which a drift turns the direction of travel
    float carSteeringAngle = 0;     ///< of the front wheels; in a drift, of the body against the travel
    float carMaxSteeringAngle = 0;  ///< at the present speed

    float distanceFromCarOriginToGround = 0;
    float grip = 0, resistance = 0, driftRotSpeedScale = 0;  ///< of the ground, written by the car entity each frame
    float inAirTimeLength = 0, inAirTimeLengthLastFrame = 0;
    float driftingTimeLength = 0;
    float collisionTimeLength = 0, noneCollisionTimeLength = 0;  ///< kept by car collision
    float ejectNitroTimeLength = 0;
    int vertHitLayer = -1;
    float carAeroFrictionForce = 0, carAeroDownForce = 0;
    bool isInJumpingBoardRange = false;
    Vector3 groundNormal, groundNormalLastFrame;
    CarRunningState carRunningState = CarRunningState::eInAir;
    CarRunningState runningStateLastFrame = CarRunningState::eInAir;
    /// Set after a hit with another car: heading and velocity find together before the speed changes again.
    bool combineCarForwardAndVeloOnHitOtherCar = false;
    bool hasProcCollision = false;
    bool canTurboUseLastFrame = false;

    void CopyCurrent2Last();
    /// True when a state that others show has changed; turbo does not count.
    bool HasCarStateModify(const CarStateData& other) const;
    void Reset();
};

/// Timers and stores of the step.
struct CarCalcDataCommon {
    float rotateRadius = 0;  ///< m of the present turn; 0 until the first one
    bool ignoreNitroForce = false;
    float autoDriftDetectDist = 0;
    bool lockNitroForceOnStopDrifting = false;
    float steerLeftPressTimeLength = 0, steerRightPressTimeLength = 0, noSteeringTimeLength = 0;
    float throttleTimeLength = 0, noneThrottleTimeLength = 0;
    bool ignoreBrakeForce = false;
    Vector3 carModelPosePositionL;  ///< where the visible body hangs in the car
    Quaternion carModelPoseRotationL;
    bool needLockCarTopSpeed = true;
    float carSpeedKMHLastRenderFrame = 0;
    float carSpeedKMHLostOnLanding = 0;  ///< the part of the speed that went into the ground
    Vector3 carAacceleration;
    float carWheelSteeringSpeed = 0;  ///< degrees per s
    Ref<Transform> driftingAidTragetTrans;
    float curTurboVolume = 1;
    float curTurboRemainTime = 0;
    float curTurboStandbyTime = 0;  ///< how long the full store has waited
    float curTurboForce = 0;
    bool isTurboStartStandBy = false;
    bool hasUpToTurboCollectThresholdAngle = false;
    float curTurboActiveTimeLength = 0;
    float nitroLV1EjectTimeLength = 0, nitroLV2EjectTimeLength = 0;
    CarComboOperaType carComboOperaType = CarComboOperaType::eNone;
    float checkTimeCountDown = 0;
    float triggerTimeCountDown = 0;
    float nitro1TurboTimeLength = 0;

    void Reset();
    void ResetTurboParam();
};

/// The jump that a jump board started.
struct CarJumpCalcData {
    bool isLastFrameJumping = false;
    bool isJumping = false;
    RollType rollType = RollType::eRollNone;
    float rollAngle = 0;  ///< of the whole roll, signed
    float rollTime = 1;   ///< of the whole roll; 0 or less: there is nothing left to roll
    float rollCountDown = 0;
    Vector3 jumpDir;
    float rollingSpeed = 0, rollingAttenuation = 0;  ///< of a jump out of a drift
    Vector3 lastEnterJumpBoardPos;
    Quaternion lastEnterJumpBoardRot;
    Vector3 lastLeaveJumpBoardPos;
    Quaternion lastLeaveJumpBoardRot;
    bool isRollOver = true;  ///< the roll is done

    void Reset();  ///< keeps the board poses
};

struct CarGravitySetting {
    CarGravitySetting() { Reset(); }

    GravityMode gravityMode = GravityMode::eUseWorldGravity;
    Vector3 gravity, gravityDir;
    float gravitySize = 0;

    void Set(GravityMode mode, Vector3 direction, float size);
    void Reset();  ///< the world's own gravity
};

struct CarModelPoseCalcData {
    Vector3 currentEulerL;
    float wantedDeflectionAngle = 0, rotSpeed = 0;

    void Reset() { *this = {}; }
};

/// The step's working data in one place.
struct CarDebug {
    AcceralaterInputCollector AccerInputCollector;
    CarModelPoseCalcData ModelPoseCalcData;
    CarGravitySetting GravitySetting;
    CarJumpCalcData JumpCalcData;
    KeyState KeyStateData;
    CarCalcDataCommon CommonCalcData;

    void Reset();
};

/// What a hit left behind. Car collision writes it, the step reads it.
struct CarCollisionCalcData {
    Vector3 hitPointNormal;
    float currentToDstAngle = 0;  ///< from the heading to where the wall sends the car; negative is left
    float dstToNormalAngle = 0;
    Vector3 dstCarDir;
    bool needDamping = false;         ///< the car still turns away from the wall
    float hitRolloverCountDown = -1;  ///< above 0 the car tumbles and physics alone moves it
    float slowMotionCountDown = -1;
    Vector3 firstHitPos;
    Quaternion firstHitRot;
    Delegate<float, ShakeType, Vector3> camShakeAction;  ///< strength, kind, direction
    int curHitLevel = -1;
    bool isDriftingBlend = false;
    float lockSteeringAndThrottleCountDown = 0;  ///< above 0 the car takes neither
    float syncCollisionCountDown = 0;
    float lockThrottleCountDownOnCarHitCar = 0;
    Ref<DeadZone> hitDeadZone;
    int hitPartType = eHitPartNone;      ///< HitPartType bits of this contact
    int hitObjectType = eHitObjectNone;  ///< HitObjectType bits of this contact
    Vector3 offsetSpeed;                 ///< rebound that fades out
    float heldTimeLength = 0;            ///< s of throttle against something that does not give way

    bool IsHeld() const { return heldTimeLength > 0.7f; }  ///< the driver gets nowhere by himself

    void Reset();
};
