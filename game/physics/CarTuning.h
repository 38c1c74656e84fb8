// Everything that gives one car its character. A car's template sets what differs from these defaults; its table row or
// the server's figures then replace the parts that players can improve.
#pragma once

#include <vector>

#include "game/physics/CarDataDefine.h"

struct CarStructure {
    static void Describe(ClassDescription<CarStructure>& about);

    DrivenType drivenType = DrivenType::eBackWheel;
    float minDrag = 0.1f, maxDrag = 0.3f;  ///< of the rigid body, outside jumps
    Vector3 carCenterOfMass{0, -0.2f, 0};
    float maxReverseSpeed = 40;              ///< km/h
    bool lockMaxSpeedOnNitroActive = false;  ///< nitro stops pushing at its own top speed
    float speedDamping = 20;                 ///< km/h lost per s above every level's top speed, after nitro for one
    float speedDampingOnSteering = 5;        ///< km/h lost per s above the cap that steering lowers
    float distFromFrontWheelToCenter = 1.15f, distFromRearWheelToCenter = 1.15f;
    float distFromSideWayToCenter = 0.7f;  ///< half the track width
    float wheelCenterY = 0;
    float minDistOffset = 0.01f;  ///< clearance above the road
    float wheelBottomYInCarSpace = 0;
    float wheelAxisDist = -1;  ///< wheelbase that turns are reckoned with; 0 or less: from the two axles
};

struct CarThrottle {
    static void Describe(ClassDescription<CarThrottle>& about);

    bool handBrakeStopThrottle = false;  ///< the hand brake takes the throttle away and brakes
    float throttleTime = 1;              ///< s to full throttle; short feels eager
    float throttleReleaseTime = 0.5f;
};

struct CarSteering {
    static void Describe(ClassDescription<CarSteering>& about);

    /// Steering by tilting the device.
    struct AcceralaterControlSteering {
        static void Describe(ClassDescription<AcceralaterControlSteering>& about);

        float steeringSensitivity = 2;
        float acceralaterJudgeAngle = 1;  ///< less tilt is no steering
        float autoDriftingAngle = 45;     ///< this much pulls the hand brake
    };
    /// Steering by keys or screen buttons, in degrees per s of wheel angle.
    struct ExtKeyCtrlSteering {
        static void Describe(ClassDescription<ExtKeyCtrlSteering>& about);

        bool enable = false;
        float steeringSpeed = 10, steeringSpeedAtTopSpeed = 10;
        float steeringReleaseSpeed = 45, steeringReleaseSpeedAtTopSpeed = 45;
        bool overlieTurnSpeedOnCounterSteer = true;  ///< turning back across the middle is faster
        bool useLinearSteeringSpeed = false;         ///< slower towards full lock
    };
    /// Steering at one speed; between two levels everything blends.
    struct SteeringAngleLevel {
        static void Describe(ClassDescription<SteeringAngleLevel>& about);

        float steeringSpeed = 10, steeringReleaseSpeed = 45;  ///< degrees per s
        float maxSteeringAngle = 35;
        float speedKMH = 50;
    };
    struct OneKeyDrifting {
        static void Describe(ClassDescription<OneKeyDrifting>& about);

        bool enableOneKeyDrifting = false;
        float activeDriftingKeyPressTime = 0.5f;  ///< s of steering that pull the hand brake
    };

    bool enableAcceralaterInput = false;
    AcceralaterControlSteering acceralaterControlSteering;
    ExtKeyCtrlSteering extKeyCtrlSteering;
    float maxSteeringAngleOnLowSpeed = 35, maxSteeringAngleOnHighSpeed = 10;
    float lowSpeedKMH = 50, highSpeedKMH = 150;
    /// What full lock holds the car at. Keep it above the tops of all levels but the last.
    float maxSpeedKMHOnSteeringMax = 150;
    std::vector<SteeringAngleLevel> steeringAngleLevels;  ///< by rising speed; empty: the four figures above
    OneKeyDrifting oneKeyDriftingSetting;

    /// The two levels around a speed; the same one below the first and above the last. False without levels.
    bool FindSpeedAngleLevel(const SteeringAngleLevel*& start, const SteeringAngleLevel*& end, float speedKMH) const;
};

struct CarBrake {
    static void Describe(ClassDescription<CarBrake>& about);

    float maxBrakeTorque = 800, brakeTime = 1, frontBrakeRatio = 0, rearBrakeRatio = 1;
    float maxHandBrakeTorque = 800, handbrakeTime = 1, frontHandBrakeRatio = 1, rearHandBrakeRatio = 0;
    float brakeDeceleration = 5;  ///< m/s² at full brake
};

/// The box that car-to-car tests use.
struct CarBoundingBoxData {
    static void Describe(ClassDescription<CarBoundingBoxData>& about);

    Vector3 colBoxCenterOff;  ///< in car space
    Vector3 colBoxExtend;     ///< half sizes; zero: taken from the body's collider
    Vector3 colMargin{0.1f, 0.1f, 0.1f};
    Vector3 colBoxCenterW;  ///< in the world, refreshed each rendered frame
};

struct CarCollision {
    static void Describe(ClassDescription<CarCollision>& about);

    /// Where a car that rolled over is put back.
    enum class AIResetType : int {
        eResetToLastWayPoint = 0,
        eResetToFirstHitPoint = 1,
        eResetToCurPlace = 2,
        eNoReset = 3
    };
    enum class CollisionStopDriftingType : int {
        eForceStopOnCollision = 0,
        eStopOnSpeedLowerThenMinDriftingSpeed = 1,
        eDontStop = 2,
    };
    enum class CarForwardCarVeloAllignType : int {
        eNone = 0,
        eCarForwardAllignToCarVelocity = 1,
        eCarVelocityAllignToCarForward = 2,
    };
    enum class ProcTypeOnCarRearHitWall : int {
        eCarHeadBlendToWallTangentStatic = 0,
        eCarVeloBlendToWallTangentDynamic = 1
    };
    /// What a hit of this speed difference does; ascending, the last one large.
    struct HitLevel {
        static void Describe(ClassDescription<HitLevel>& about);

        float speedKMHDifference = 0;
        float maxSpeedAttenuation = 0.5f;
        float hitCarRolloverForce = 1000;  ///< N s
        AIResetType aiResetType = AIResetType::eNoReset;
    };

    bool enableReboundOffset = false;
    bool ignoreCollisionWithTrack = true;
    bool autoAdjustCarColliderHeight = false;
    uint32_t collideReboundLayerFilter = 0;  ///< layers that the wall probes and snapping to the ground see
    CollisionStopDriftingType stopDriftingTypeOnCollide = CollisionStopDriftingType::eForceStopOnCollision;
    bool setCarDirImmediateOnCollide = false;
    float minReboundAngle = 30;
    float reboundAngleRatio = 0.3f;
    bool autoReboundOnHitWall = false;  ///< the car turns away from walls by itself
    bool autoCorrectOnSittingWall = true;
    float stopNitroOnCollisionTime = 0, stopTurboOnCollisionTime = 0;  ///< s of contact; 0: contacts never stop them
    float correctRotSpeedCommon = 60, correctRotSpeedFast = 120;       ///< degrees per s
    float speedAttenuation = 0.3f, startAttenuationKMH = 50;
    float wallRestitution = 0.5f;
    bool useHitPointNormalDamping = false;
    bool canBeHitRollover = true;
    float chassisRestitution = 0.5f;
    bool enableCarHitCarDbg = false;
    float rollOverResetTimeLength = 5;
    bool enableSlowMotion = true;
    float slowMotionTimeScale = 0.2f, slowMotionTimeLength = 2, slowMotionBlendTime = 0.9f;
    std::vector<HitLevel> hitLevels;
    float hitCarRolloverForceOnNitroActive = 1000;
    CarForwardCarVeloAllignType carForwardCarVeloAllignType = CarForwardCarVeloAllignType::eNone;
    float throttleLockTimeOnCarHitCar = 0;
    ProcTypeOnCarRearHitWall procTypeOnCarRearHitWall = ProcTypeOnCarRearHitWall::eCarHeadBlendToWallTangentStatic;
    float lockSteeringAndThrottleTime = 0.5f;
    CarBoundingBoxData carBoundingBox;

    CarBoundingBoxData& CarBoundingBox() { return carBoundingBox; }
    const CarBoundingBoxData& CarBoundingBox() const { return carBoundingBox; }
};

/// A drift turns the direction of travel at a rate of its own and sets the body across it by the steering angle.
struct CarFakeDriftExt {
    static void Describe(ClassDescription<CarFakeDriftExt>& about);

    float maxSteeringAngleOnPressHandbrake = 35, maxSteeringAngleOnReleaseHandbrake = 20;
    // how fast the travel turns, degrees per s; the fast ones with the hand brake held
    float carForwardRotSpeedKeyCtrlCommon = 50, carForwardRotSpeedKeyCtrlFast = 80;
    float carForwardRotSpeedAccerCtrlCommon = 50, carForwardRotSpeedAccerCtrlFast = 80;
    // how fast that rate builds up and dies, degrees per s²
    float carForwardRotSpeedDampingPullOutOnPress = 50, carForwardRotSpeedDampingPullInOnPress = 50;
    bool useDifferentRotSpeedDampingOnPress = false;  ///< the two above instead of the one below
    float carForwardRotSpeedDampingOnPress = 50, carForwardRotSpeedDampingOnRelease = 50;
    float acceralaterJudgeAngle = 5;
    bool useSteeringControlRotSpeedInAcceralater = true;
    float carForwardRotSpeedDampingScaleInAcceralater = 1;
    bool rotateCarHeadAsPriority = true;
    bool enableDriftingAssistant = false;  ///< helps back onto the road's direction
    float minCarForwardRotSpeed = 10, maxCarForwardRotSpeed = 70;
    // how fast the body swings out and back, degrees per s
    float steeringPullOutSpeed = 80, steeringPullInSpeed = 80;
    bool useDifferentSteeringSpeed = false;
    float steeringSpeed = 80, steeringReleaseSpeed = 80;
    bool lockRotateOnLeftRightPress = true;
    float minEnterDriftingSpeedKMH = 60;
    float finalDriftingSpeedKMHOnSteeringMax = 60, finalDriftingSpeedKMHOnSteeringMin = 150;
    float speedUpDampingDuringDrifting = 20, speedDownDampingDuringDrifting = 20;  ///< km/h per s towards those
    bool useDefaultDriftingMinDist = true;
    float enterDriftingMinDist = 1;  ///< m to the nearest wall
    bool enableFastSpeedDown = false;
    float fastSpeedDownDamping = 100;
    float steerResetTimeOnRelease = 0.01f;
    float completeDriftingDetectTime = 0.1f;  ///< s of running straight that end a drift
    bool stopNitroOnDriftActive = false;
};

struct CarNitro {
    static void Describe(ClassDescription<CarNitro>& about);

    /// How heading and travel find together when nitro or turbo ends a drift.
    enum class SteeringResetTypeOnStopDrifting : int {
        eNone = 0,
        eVeloAllignToCarForwardImmediate = 1,
        eCarForwardAllignToVeloImmediate = 2,
        eVeloBlendToCarForward = 3,
        eCarForwardBlendToVelo = 4,
    };
    struct NitroBottle {
        static void Describe(ClassDescription<NitroBottle>& about);

        enum class NitroForceDirection : int { eAllignToCarForward = 0, eAllignToCarVelocity = 1 };
        /// How the push fades when the car does not point where it goes.
        enum class NitroForceCalc : int { eConstant = 0, eTriangulation = 1, eLinear = 2 };

        float nitroVolumeSize = 1;
        float nitroConsumePerSecond = 0.1f;
        float nitroEjectForce = 5000;
        float nitroCollectPerSecond = 0.1f, nitroCollectPerSecondOnJumping = 0.1f;
        bool enableAutoEjectNitroAfterDrifting = true;
        float maxEjectAngle = 10;  ///< between heading and travel; beyond it nitro does not push
        NitroForceDirection nitroForceType = NitroForceDirection::eAllignToCarForward;
        NitroForceCalc nitroForceCalc = NitroForceCalc::eConstant;
    };
    struct EjectLevel {
        static void Describe(ClassDescription<EjectLevel>& about);

        float nitroConsumePerSecond = 0.1f;
        float minVulumeSizeOnTriggerEjection = 0.1f;   ///< the bottle must hold more than this
        float takeOffVulumeSizeOnTriggerEjection = 0;  ///< gone at once when the level starts
        float topSpeedKMH = 100;
        float timeToTopSpeed = 1;  ///< s from standstill; 2 kicks, 8 is hardly felt
        float topSpeedKMHIncrement = 0, accerTimeTo100KMH = 1;
        float topSpeed = 0, nitroForce = 0;  ///< derived
    };
    struct NitroCollectionOnDrifting {
        static void Describe(ClassDescription<NitroCollectionOnDrifting>& about);

        float maxSpeedKMHDiff = 10, maxNitroCollectPerSecond = 0.5f, minNitroCollectPerSecond = 0.1f;
    };

    bool useNewCalculation = false;
    NitroBottle nitroBottle;
    std::vector<EjectLevel> nitroEjectLevels;
    NitroCollectionOnDrifting nitrlCollectionOnDrifting;
    bool stopDriftingOnNitroEject = true;
    SteeringResetTypeOnStopDrifting steeringResetType =
        SteeringResetTypeOnStopDrifting::eVeloAllignToCarForwardImmediate;
    float resetDampingSpeed = 80;  ///< degrees per s of the two blending kinds
    bool useNitroForceReplaceDrivenForce = false;
    bool ignoreRollingResistance = true;
    float nitroLV2TriggerTimeThreshold = 0.8f;  ///< s of level 1 before level 2
};

struct CarTurbo {
    static void Describe(ClassDescription<CarTurbo>& about);

    bool enable = true;
    float topSpeedKMHIncrement = 10, accerKMH = 40;  ///< km/h, km/h per s
    float maxDurationTime = 5;
    float maxStandbyTime = 10;  ///< s that a full store waits to be used
    float maxVolume = 1, maxCollectSpeed = 0.1f, minCollectSpeed = 0.1f;
    float driftingThresholdAngle = 30;  ///< a drift must swing out this far once
};

struct CarAero {
    static void Describe(ClassDescription<CarAero>& about);

    bool enableFrictionForce = false;
    float aeroDensity = 1.29f, aeroFrictionCoefficient = 0.3f, aeroFrontalArea = 2.2f;
    bool enableDownForce = false;
    float frontDownForceRatio = 0.5f, projArea = 2.4f;
    float downForceScaleFactorOnCommonRun = 1, downForceScaleFactorOnJumping = 1;
};

struct CarSuspension {
    static void Describe(ClassDescription<CarSuspension>& about);

    bool applyToAllWheels = true;
    float wheelRadius = 0.33f, springLength = 0.1f;
    float damperForceFront = 5000, damperForceRear = 5000, springForceFront = 8500, springForceRear = 5500;
};

/// The rays by which a car feels road and walls.
struct CarDriveAid {
    static void Describe(ClassDescription<CarDriveAid>& about);

    bool enableProbe = true;
    float probeOriginYOffset = 1;
    float forwardProbeLength = 30, middleProbeLength = 30, sidewayProbeLength = 30, verticalProbeLength = 50;
    bool enableMidProbe = false, enableFrontWheelProbe = true, enableRearWheelProbe = false;
    bool forceHorzRayTest = false;  ///< in every frame, not only when a wall matters
    bool enableAutoDrift = false;
    float driftDetectAngle = 45;
    float steeringAidDetectDistance = 6;
};

/// How the visible body rolls, leans and shakes.
struct CarModelPoseAdjustment {
    static void Describe(ClassDescription<CarModelPoseAdjustment>& about);

    enum class RollPoseCalcType : int { eByPhysics = 0, eBySteering = 1, eByKeyPress = 2 };

    Vector3 carCenterOfMassPos{0, 0.5f, 0};
    bool enableRollPoseAdjustment = false;
    float maxRollAngleOnCommonRace = 3, maxRollAngleOnDrifting = 5;
    float rollAngleAdjustSpeed = 6;
    bool useConstAdjustSpeed = true;
    float rollAngleScale = 1;
    float keyPullRotSpeed = 30, keyReleaseRotSpeed = 60;
    RollPoseCalcType rollPoseCalcType = RollPoseCalcType::eByKeyPress;
    bool enableLeaningBackForwardPoseAdjustment = false;
    float maxLeanningBackAngleOnCommonRace = 1, maxLeanningBackAngleOnNitroLV1 = 2, maxLeanningBackAngleOnNitroLV2 = 3;
    float maxLeanningForwardAngleOnCommonRace = 1;
    float leanAngleAdjustSpeed = 10;
    bool enableInAirKeyPressRoateVeloDir = true;
    float horzRotateSpeed = 30;  ///< degrees per s by which keys turn the flight
    bool enableRacingVibration = true;
    float minVibrationKMH = 50, minVibrationAmount = 0, maxVibrationKMH = 200, maxVibrationAmount = 0.1f;
    float vibrationDamping = 1;
};

struct CarSpeedCurve {
    static void Describe(ClassDescription<CarSpeedCurve>& about);

    enum class DragFoceScaleModeOnSteering : int { eConst = 0, eLinear = 1, eTriangulation = 2 };
    /// One gear. A time of 0 or less gives no push.
    struct SpeedLevel {
        static void Describe(ClassDescription<SpeedLevel>& about);

        float startSpeedKMH = 0, topSpeedKMH = 0;
        float accerTimeLength = 0;  ///< s from start to top speed
        float startSpeed = 0, topSpeed = 0, acceleration = 0, dragForce = 0, startTime = 0, topTime = 0;  ///< derived
    };

    std::vector<SpeedLevel> speedLevels;
    float resistance = 0.1f, grip = 1, driftRotSpeedScale = 1;  ///< where the ground has no material of its own
    float dragForceScaleOnSteering = 1;                         ///< share of the driving force that steering leaves
    DragFoceScaleModeOnSteering dragFoceScaleModeOnSteering = DragFoceScaleModeOnSteering::eConst;
    float gearShiftTime = 1;  ///< s without push at a change of level
    float maxSlopeAngle = 45, topSpeedKMHIncrementOnMaxSlpoe = 0;
    float maxAccerTimeLength = 0;  ///< derived
};

/// How soon nitro must follow turbo, or turbo nitro, and what that gives; 0 switches the move off.
struct CarComboOperaSetting {
    static void Describe(ClassDescription<CarComboOperaSetting>& about);

    float checkTimeOnTurboNitro1 = 0, triggerTimeOnTurboNitro1 = 0;
    float checkTimeOnNitro1Turbo = 0, triggerTimeOnNitro1Turbo = 0;
    float triggerTimeOnNitro1TurboNitro2 = 0;
};

/// Turns a drifting car about a point ahead of its middle.
struct CarSpinHandler {
    static void Describe(ClassDescription<CarSpinHandler>& about);

    bool enable = false;
    Vector3 offset{0, 0, 1};
};
