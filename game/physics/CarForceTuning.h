// Tuning and state of the force-based driving model. A car's template sets what differs from these defaults.
#pragma once

#include <vector>

#include "game/physics/CarTuning.h"

struct CarStructureCfg {
    static void Describe(ClassDescription<CarStructureCfg>& about);

    DrivenType drivenType = DrivenType::eBackWheel;
    Vector3 carCenterOfMass{0, -0.2f, 0};
    float carLenght = 3.5f;
    float distFromFrontWheelToCenter = 1.15f, distFromRearWheelToCenter = 1.15f, distFromSideWayToCenter = 0.7f;
    float wheelCenterY = 0, minDistOffset = 0.01f, wheelBottomYInCarSpace = 0, wheelAxisDist = 2.6f;
};

struct CarSuspendCfg {
    static void Describe(ClassDescription<CarSuspendCfg>& about);

    float wheelRadius = 0.33f, springLength = 0.1f;
    float damperForceFront = 5000, damperForceRear = 5000, springForceFront = 8500, springForceRear = 5500;
    float MinDistToGround = 0.05f;

    float RideHeight() const { return springLength + wheelRadius + MinDistToGround; }
};

struct CarMotorCfg {
    static void Describe(ClassDescription<CarMotorCfg>& about);

    /// One gear.
    struct ForceAtSpeed {
        static void Describe(ClassDescription<ForceAtSpeed>& about);

        float speedMinKMH = 0, speedMaxKMH = 0;
        float accelerateTime = 0;  ///< s from the lower to the upper speed
        float timeShiftGear = 1;   ///< s without push when this gear comes in
    };
    std::vector<ForceAtSpeed> forwardAddForce, backAddForce;
    float speedMaxKMHForward = 180, speedMaxKMHBack = 60;
};

struct CarGravityCfg {
    static void Describe(ClassDescription<CarGravityCfg>& about);

    float gravityCoeff = -9.8f;
    float downCoeff = 5;  ///< how much heavier than in the world the car is
    float gravityCoeffOnSlope = 0.01f;
};

struct CarOnHillCfg {
    static void Describe(ClassDescription<CarOnHillCfg>& about);

    float speedModifyOnHill = 30;  ///< km/h that a slope of the angle below takes or gives
    float speedModifyAngleMax = 45;
};

struct CarFrictionGroundCfg {
    static void Describe(ClassDescription<CarFrictionGroundCfg>& about);

    float frictionCoef = 1;
};

struct CarFrictionAirCfg {
    static void Describe(ClassDescription<CarFrictionAirCfg>& about);

    float aeroDensity = 1.29f, aeroFrictionCoefficient = 0.3f, aeroFrontalArea = 2.2f;
    bool enableDownForce = false;
    float frontDownForceRatio = 0.5f, projArea = 2.4f;
    float downForceScaleFactorOnCommonRun = 1, downForceScaleFactorOnJumping = 0.68f;
};

struct CarSteeringCfg {
    static void Describe(ClassDescription<CarSteeringCfg>& about);

    struct SteeringAngleLevel {
        static void Describe(ClassDescription<SteeringAngleLevel>& about);

        float steeringSpeed = 20, steeringAligningSpeed = 45;  ///< degrees per s
        float maxSteeringAngle = 35;
        float steeringCoef = 1;
        float speedKMH = 50;
    };
    float speedMaxModify = -40;                           ///< km/h that full steering takes off the top speed
    float dragOfSteeringMax = 2000;                       ///< N at full steering
    float wheelSteerCeof = 2;                             ///< drawn wheel angle per degree of steering
    std::vector<SteeringAngleLevel> steeringAngleLevels;  ///< by rising speed
};

struct CarDriftCfg {
    static void Describe(ClassDescription<CarDriftCfg>& about);

    float steeringSpeed = 10, aligningSpeedKey = 10, aligningSpeedAuto = 20;  ///< degrees per s
    float maxSteeringAngleKey = 20, maxSteeringAngle = 20;
    float steeringCoef = 1;
    float speedOnStartKMH = 40;
    float speedModify = -40, speedOnSteerMax = 120;  ///< km/h
    float dragOfDriftMax = 80000, dragOfDriftMin = 80000;
    float overTimeDown = 0.01f, alignigTimeDown = 0.01f;
};

struct CarNitrogenCfg {
    static void Describe(ClassDescription<CarNitrogenCfg>& about);

    float volumeSize = 1;
    float firstLvDrag = 10000, firstLvTriggerSize = 0.1f, firstLvConsume = 0.1f, firstLvSpeedModify = 50;
    float secondLvDrag = 20000, secondLvTriggerSize = 0.2f, secondLvConsume = 0.2f, secondLvSpeedModify = 100;
    float collectSpeedOnDrift = 0.1f, collectSpeedOnJumping = 0.1f;
};

struct CarRayCastCfg {
    static void Describe(ClassDescription<CarRayCastCfg>& about);

    float centerOffsetInY = 1, centerDistance = 50, centerDistToGround = 0.1f, wheelDistToGround = 0.1f;
};

/// How contacts turn into pushes and turns that last some frames.
struct CarCollisionCfg {
    static void Describe(ClassDescription<CarCollisionCfg>& about);

    float forceDampingCeof = 1;
    int forceTimeCeof = 4;
    float forceMax = 100000;
    float torqueDampingCeof = 0.1f, torqueMax = 2000;
    int torqueTimeCoef = 2, torqueTimeMax = 3;
    float motorStopTimes = 2;  ///< s without push after a contact
    float angleMin = 10, angleMax = 80, speedMin = 10, speedMax = 200;
    float slefSpeedCoefCarHitCar = 1, torqueCoefCarHitCar = 500, torqueMaxCarHitCar = 20000;
    int torqueTimeMaxCarHitCar = 4;
    CarBoundingBoxData carBoundingBox;

    CarBoundingBoxData& CarBoundingBox() { return carBoundingBox; }
};

/// The car in the force-based model.
struct CarBeHaviousData {
    float SpeedKMH = 0, Speed = 0;
    Vector3 Velocity;
    Quaternion CarRotation;
    float carSteeringAngle = 0;  ///< negative is left
    float grip = 0;
    float resistance = 0;  ///< of the ground, written by the car entity each frame
    float steeringRadius = 0;
    int lastRunState = eRunForward, curRunState = eRunForward;  ///< CarStateRun bits
    CarRunningState lastTouchEarthState = CarRunningState::eFullOnGround;
    CarRunningState curTouchEarthState = CarRunningState::eFullOnGround;
    float curSpeedMaxKMH = 0;
    float nitroVolumeRemain = 1;
    float steeringSpeed = 0, steeringAligningSpeed = 0, steeringAngleMax = 0, steeringCeof = 0;
    float angleOnHill = 0;  ///< negative uphill
    float driftAligninTime = 0.01f, driftOverTime = 0.01f;
    float deltaSteeringAngle = 0;
    int curGear = 1;  ///< place in the gear table, from 1

    void SetSteeringArgument(float speed, float aligningSpeed, float angleMax, float ceof) {
        steeringSpeed = speed, steeringAligningSpeed = aligningSpeed, steeringAngleMax = angleMax, steeringCeof = ceof;
    }
    /// As new, but with an empty bottle: every race begins so.
    void Reset() {
        *this = {};
        nitroVolumeRemain = driftAligninTime = driftOverTime = 0;
    }
};
