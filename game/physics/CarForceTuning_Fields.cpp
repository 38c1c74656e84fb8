// The fields of the force-based model that car templates can set.
#include "engine/classes/Describe.h"
#include "game/physics/CarForceTuning.h"

// The quoted name is the key a template uses, and the member pointer is where its value lands.
// Renaming a member therefore leaves templates working, while changing the string, odd spelling
// included, cuts them off from the field.
void CarStructureCfg::Describe(ClassDescription<CarStructureCfg>& about) {
    about.Field("drivenType", &CarStructureCfg::drivenType);
    about.Field("carCenterOfMass", &CarStructureCfg::carCenterOfMass);
    about.Field("carLenght", &CarStructureCfg::carLenght);
    // The distances are separate settings and are not derived from each other: the defaults give
    // 1.15 + 1.15 = 2.3 from axle to axle through the center, while wheelAxisDist holds 2.6. A
    // template that moves an axle has to set both.
    about.Field("distFromFrontWheelToCenter", &CarStructureCfg::distFromFrontWheelToCenter);
    about.Field("distFromRearWheelToCenter", &CarStructureCfg::distFromRearWheelToCenter);
    about.Field("distFromSideWayToCenter", &CarStructureCfg::distFromSideWayToCenter);
    about.Field("wheelCenterY", &CarStructureCfg::wheelCenterY);
    about.Field("minDistOffset", &CarStructureCfg::minDistOffset);
    about.Field("wheelBottomYInCarSpace", &CarStructureCfg::wheelBottomYInCarSpace);
    about.Field("wheelAxisDist", &CarStructureCfg::wheelAxisDist);
}

// RideHeight() adds springLength, wheelRadius and MinDistToGround, by default 0.1 + 0.33 + 0.05 =
// 0.48. Changing any of the three in a template thus changes the height as well.
void CarSuspendCfg::Describe(ClassDescription<CarSuspendCfg>& about) {
    about.Field("wheelRadius", &CarSuspendCfg::wheelRadius);
    about.Field("springLength", &CarSuspendCfg::springLength);
    // Front and rear are tuned apart: by default the dampers are equal, but the front spring is
    // stiffer, 8500 against 5500.
    about.Field("damperForceFront", &CarSuspendCfg::damperForceFront);
    about.Field("damperForceRear", &CarSuspendCfg::damperForceRear);
    about.Field("springForceFront", &CarSuspendCfg::springForceFront);
    about.Field("springForceRear", &CarSuspendCfg::springForceRear);
    about.Field("MinDistToGround", &CarSuspendCfg::MinDistToGround);
}

void CarMotorCfg::Describe(ClassDescription<CarMotorCfg>& about) {
    // Both gear lists start empty, so the gears have to come from the template. Their order
    // matters, because curGear is a place in the table counted from 1.
    about.Field("forwardAddForce", &CarMotorCfg::forwardAddForce);
    about.Field("backAddForce", &CarMotorCfg::backAddForce);
    // The top speeds are stored apart from the gears, so adding a faster gear does not raise them.
    about.Field("speedMaxKMHForward", &CarMotorCfg::speedMaxKMHForward);
    about.Field("speedMaxKMHBack", &CarMotorCfg::speedMaxKMHBack);
}

// A gear is given by the time it needs, not by a force: from 0 to 36 km/h in 2 s means 10 m/s
// gained in 2 s, or 5 m/s2.
void CarMotorCfg::ForceAtSpeed::Describe(ClassDescription<ForceAtSpeed>& about) {
    about.Field("speedMinKMH", &ForceAtSpeed::speedMinKMH);
    about.Field("speedMaxKMH", &ForceAtSpeed::speedMaxKMH);
    about.Field("accelerateTime", &ForceAtSpeed::accelerateTime);
    about.Field("timeShiftGear", &ForceAtSpeed::timeShiftGear);
}

// gravityCoeff carries its own sign and is negative for a downward pull. With the defaults the car
// is as heavy as under 9.8 * 5 = 49 m/s2.
void CarGravityCfg::Describe(ClassDescription<CarGravityCfg>& about) {
    about.Field("gravityCoeff", &CarGravityCfg::gravityCoeff);
    about.Field("downCoeff", &CarGravityCfg::downCoeff);
    about.Field("gravityCoeffOnSlope", &CarGravityCfg::gravityCoeffOnSlope);
}

// The two values belong together as one point: by default a slope of 45 degrees is worth 30 km/h.
// Halving the angle alone makes the same change of speed come on a gentler slope.
void CarOnHillCfg::Describe(ClassDescription<CarOnHillCfg>& about) {
    about.Field("speedModifyOnHill", &CarOnHillCfg::speedModifyOnHill);
    about.Field("speedModifyAngleMax", &CarOnHillCfg::speedModifyAngleMax);
}

// This is the fixed tuning; the ground's resistance that changes while driving is kept in
// CarBeHaviousData.
void CarFrictionGroundCfg::Describe(ClassDescription<CarFrictionGroundCfg>& about) {
    about.Field("frictionCoef", &CarFrictionGroundCfg::frictionCoef);
}

// CarPhysicBehaviour::AeroForce uses the density and the coefficient for both drag and down force,
// so tuning either one moves both. To change one force alone, set its area: aeroFrontalArea for
// drag, projArea for down force.
void CarFrictionAirCfg::Describe(ClassDescription<CarFrictionAirCfg>& about) {
    about.Field("aeroDensity", &CarFrictionAirCfg::aeroDensity);
    about.Field("aeroFrictionCoefficient", &CarFrictionAirCfg::aeroFrictionCoefficient);
    about.Field("aeroFrontalArea", &CarFrictionAirCfg::aeroFrontalArea);
    about.Field("enableDownForce", &CarFrictionAirCfg::enableDownForce);
    about.Field("frontDownForceRatio", &CarFrictionAirCfg::frontDownForceRatio);
    about.Field("projArea", &CarFrictionAirCfg::projArea);
    about.Field("downForceScaleFactorOnCommonRun", &CarFrictionAirCfg::downForceScaleFactorOnCommonRun);
    about.Field("downForceScaleFactorOnJumping", &CarFrictionAirCfg::downForceScaleFactorOnJumping);
}

// speedMaxModify is negative because it is a change to the top speed: -40 takes 40 km/h off. With
// wheelSteerCeof at 2, a steering angle of 10 degrees is drawn as 20.
void CarSteeringCfg::Describe(ClassDescription<CarSteeringCfg>& about) {
    about.Field("speedMaxModify", &CarSteeringCfg::speedMaxModify);
    about.Field("dragOfSteeringMax", &CarSteeringCfg::dragOfSteeringMax);
    about.Field("wheelSteerCeof", &CarSteeringCfg::wheelSteerCeof);
    // The list is empty by default, and a template must give its levels by rising speedKMH.
    about.Field("steeringAngleLevels", &CarSteeringCfg::steeringAngleLevels);
}

// At the default rates, full steering of 35 degrees takes 35 / 20 = 1.75 s to reach and 35 / 45 =
// 0.78 s to undo.
void CarSteeringCfg::SteeringAngleLevel::Describe(ClassDescription<SteeringAngleLevel>& about) {
    about.Field("steeringSpeed", &SteeringAngleLevel::steeringSpeed);
    about.Field("steeringAligningSpeed", &SteeringAngleLevel::steeringAligningSpeed);
    about.Field("maxSteeringAngle", &SteeringAngleLevel::maxSteeringAngle);
    about.Field("steeringCoef", &SteeringAngleLevel::steeringCoef);
    about.Field("speedKMH", &SteeringAngleLevel::speedKMH);
}

// Drifting has its own steering values, separate from the levels in CarSteeringCfg. By default 20
// degrees build up in 2 s at steeringSpeed and go back in 1 s at aligningSpeedAuto.
void CarDriftCfg::Describe(ClassDescription<CarDriftCfg>& about) {
    about.Field("steeringSpeed", &CarDriftCfg::steeringSpeed);
    about.Field("aligningSpeedKey", &CarDriftCfg::aligningSpeedKey);
    about.Field("aligningSpeedAuto", &CarDriftCfg::aligningSpeedAuto);
    about.Field("maxSteeringAngleKey", &CarDriftCfg::maxSteeringAngleKey);
    about.Field("maxSteeringAngle", &CarDriftCfg::maxSteeringAngle);
    about.Field("steeringCoef", &CarDriftCfg::steeringCoef);
    about.Field("speedOnStartKMH", &CarDriftCfg::speedOnStartKMH);
    about.Field("speedModify", &CarDriftCfg::speedModify);
    about.Field("speedOnSteerMax", &CarDriftCfg::speedOnSteerMax);
    // The two drags are equal by default, so a template has to set them apart to give a range.
    about.Field("dragOfDriftMax", &CarDriftCfg::dragOfDriftMax);
    about.Field("dragOfDriftMin", &CarDriftCfg::dragOfDriftMin);
    about.Field("overTimeDown", &CarDriftCfg::overTimeDown);
    about.Field("alignigTimeDown", &CarDriftCfg::alignigTimeDown);
}

// By default the second level has twice the drag, trigger size, consumption and speed gain of the
// first. Nothing here keeps that ratio, so a template that changes one level should look at the
// other.
void CarNitrogenCfg::Describe(ClassDescription<CarNitrogenCfg>& about) {
    about.Field("volumeSize", &CarNitrogenCfg::volumeSize);
    about.Field("firstLvDrag", &CarNitrogenCfg::firstLvDrag);
    about.Field("firstLvTriggerSize", &CarNitrogenCfg::firstLvTriggerSize);
    about.Field("firstLvConsume", &CarNitrogenCfg::firstLvConsume);
    about.Field("firstLvSpeedModify", &CarNitrogenCfg::firstLvSpeedModify);
    about.Field("secondLvDrag", &CarNitrogenCfg::secondLvDrag);
    about.Field("secondLvTriggerSize", &CarNitrogenCfg::secondLvTriggerSize);
    about.Field("secondLvConsume", &CarNitrogenCfg::secondLvConsume);
    about.Field("secondLvSpeedModify", &CarNitrogenCfg::secondLvSpeedModify);
    about.Field("collectSpeedOnDrift", &CarNitrogenCfg::collectSpeedOnDrift);
    about.Field("collectSpeedOnJumping", &CarNitrogenCfg::collectSpeedOnJumping);
}

// The center and the wheels have their own distance to the ground, both 0.1 by default, and can be
// tuned apart.
void CarRayCastCfg::Describe(ClassDescription<CarRayCastCfg>& about) {
    about.Field("centerOffsetInY", &CarRayCastCfg::centerOffsetInY);
    about.Field("centerDistance", &CarRayCastCfg::centerDistance);
    about.Field("centerDistToGround", &CarRayCastCfg::centerDistToGround);
    about.Field("wheelDistToGround", &CarRayCastCfg::wheelDistToGround);
}

// The time values are whole numbers because pushes and turns last a count of frames, while
// motorStopTimes is in seconds. Hits between cars have their own torque limits: 20000 against
// 2000, for 4 frames against 3.
void CarCollisionCfg::Describe(ClassDescription<CarCollisionCfg>& about) {
    about.Field("forceDampingCeof", &CarCollisionCfg::forceDampingCeof);
    about.Field("forceTimeCeof", &CarCollisionCfg::forceTimeCeof);
    about.Field("forceMax", &CarCollisionCfg::forceMax);
    about.Field("torqueDampingCeof", &CarCollisionCfg::torqueDampingCeof);
    about.Field("torqueMax", &CarCollisionCfg::torqueMax);
    about.Field("torqueTimeCoef", &CarCollisionCfg::torqueTimeCoef);
    about.Field("torqueTimeMax", &CarCollisionCfg::torqueTimeMax);
    about.Field("motorStopTimes", &CarCollisionCfg::motorStopTimes);
    about.Field("angleMin", &CarCollisionCfg::angleMin);
    about.Field("angleMax", &CarCollisionCfg::angleMax);
    about.Field("speedMin", &CarCollisionCfg::speedMin);
    about.Field("speedMax", &CarCollisionCfg::speedMax);
    about.Field("slefSpeedCoefCarHitCar", &CarCollisionCfg::slefSpeedCoefCarHitCar);
    about.Field("torqueCoefCarHitCar", &CarCollisionCfg::torqueCoefCarHitCar);
    about.Field("torqueMaxCarHitCar", &CarCollisionCfg::torqueMaxCarHitCar);
    about.Field("torqueTimeMaxCarHitCar", &CarCollisionCfg::torqueTimeMaxCarHitCar);
    // If the box's colBoxExtend stays zero, CarPhysicBehaviour::AutoSetCarCollisionBoundVolume
    // measures the box from the body collider; any other value from the template is kept.
    about.Field("carBoundingBox", &CarCollisionCfg::carBoundingBox);
}
