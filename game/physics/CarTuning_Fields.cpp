// The fields that car templates can set.
#include "engine/classes/Describe.h"
#include "engine/scene/SceneObject.h"
#include "game/physics/CarTuning.h"

namespace {

/// Files list the layers by name.
std::vector<std::string> ReboundLayers(const CarCollision& collision) {
    // Stays empty when no bit of the filter is set, so a car without rebound layers is written as
    // an empty list, not as a missing value.
    std::vector<std::string> names;
    // The filter is a 32-bit mask with one bit per layer, hence the fixed bound. Counting up from
    // bit 0 means the names come out in ascending layer order, whatever order they had when they
    // were set. In the test below, the shift binds tighter than the &, so it reads as filter & (1u
    // << layer). The unsigned 1u matters for layer 31, where shifting a signed 1 would reach the
    // sign bit.
    for (int layer = 0; layer < 32; ++layer)
        if (collision.collideReboundLayerFilter & 1u << layer) names.push_back(SceneObject::LayerName(layer));
    // A filter of 0x105, for example, has bits 0, 2 and 8 set, so the result holds three names:
    // those of layer 0, layer 2 and layer 8. Reading such a list back with SetReboundLayers gives
    // 0x105 again as long as LayerByName maps each of these names to the layer it came from.
    return names;
}

// The inverse of ReboundLayers: turns a list of layer names back into the bit mask. The list
// describes the whole filter and is not merged into what the car had before.
void SetReboundLayers(CarCollision& collision, const std::vector<std::string>& names) {
    // Clearing comes first because the loop can only add bits. Without it, layers from an earlier
    // value would survive. It also gives the empty list its meaning: no layers at all, a filter of
    // 0.
    collision.collideReboundLayerFilter = 0;
    for (const std::string& name : names) {
        // Names are resolved through the scene's layer table and not through a list kept here, so
        // a renamed layer also has to be renamed in the files that mention it.
        int layer = SceneObject::LayerByName(name);
        // An unknown name stops the load with its text in the message instead of being skipped,
        // since a dropped layer would only show up later as a missing rebound. The check must
        // stand before the shift, because shifting by a negative count is undefined. At the throw
        // the old filter is already gone and the names ahead of the bad one are set, so code that
        // catches the error should not go on using this filter.
        if (layer < 0) throw Error("there is no layer " + name);
        // Setting bits with OR makes order and duplicates irrelevant. Names for layers 3, 5 and 3
        // again give 8 | 32 | 8 = 40. The shift needs a layer from 0 to 31, the same range that
        // ReboundLayers walks.
        collision.collideReboundLayerFilter |= 1u << layer;
    }
}

}  // namespace

// Builds a field table and reads no car. Each call pairs a text key with a pointer to member,
// which carries the field's type and its place in the class but no value, so one description fits
// every CarStructure object. The other Describe functions here work in the same way. As a member
// function, Describe can also name fields that are private to its class.
void CarStructure::Describe(ClassDescription<CarStructure>& about) {
    // The compiler checks the pointer but not the string. Renaming the member alone leaves
    // existing files valid, while changing the string changes the name that files have to use.
    // Keys and members are spelled alike here, which makes a mismatch easy to spot.
    about.Field("drivenType", &CarStructure::drivenType);
    // A Field call sees one member only, so a relation between two of them, such as minDrag
    // staying at or below maxDrag, cannot be expressed here. It has to hold in the data or be
    // handled where the values are used.
    about.Field("minDrag", &CarStructure::minDrag);
    about.Field("maxDrag", &CarStructure::maxDrag);
    // CarModelPoseAdjustment has a separate carCenterOfMassPos. The two are different members of
    // different classes, and setting one here does not change the other.
    about.Field("carCenterOfMass", &CarStructure::carCenterOfMass);
    about.Field("maxReverseSpeed", &CarStructure::maxReverseSpeed);
    about.Field("lockMaxSpeedOnNitroActive", &CarStructure::lockMaxSpeedOnNitroActive);
    about.Field("speedDamping", &CarStructure::speedDamping);
    about.Field("speedDampingOnSteering", &CarStructure::speedDampingOnSteering);
    about.Field("distFromFrontWheelToCenter", &CarStructure::distFromFrontWheelToCenter);
    about.Field("distFromRearWheelToCenter", &CarStructure::distFromRearWheelToCenter);
    about.Field("distFromSideWayToCenter", &CarStructure::distFromSideWayToCenter);
    about.Field("wheelCenterY", &CarStructure::wheelCenterY);
    about.Field("minDistOffset", &CarStructure::minDistOffset);
    about.Field("wheelBottomYInCarSpace", &CarStructure::wheelBottomYInCarSpace);
    about.Field("wheelAxisDist", &CarStructure::wheelAxisDist);
}

// When the class changes, this list has to follow. Removing or renaming a member breaks the build
// at its line, but a newly added member compiles without one and simply stays out of the
// description, so it can't be set from a template.
void CarThrottle::Describe(ClassDescription<CarThrottle>& about) {
    about.Field("handBrakeStopThrottle", &CarThrottle::handBrakeStopThrottle);
    about.Field("throttleTime", &CarThrottle::throttleTime);
    about.Field("throttleReleaseTime", &CarThrottle::throttleReleaseTime);
}

// Covers the direct members only. The nested classes of CarSteering each have their own Describe
// below and are registered under their own dotted names, so a new setting for one of them belongs
// in that function and not here.
void CarSteering::Describe(ClassDescription<CarSteering>& about) {
    // The spelling Acceralater is part of the key and runs through several classes. Altering it in
    // one string would cut off the files that already use that key, even though the code would
    // still build.
    about.Field("enableAcceralaterInput", &CarSteering::enableAcceralaterInput);
    about.Field("acceralaterControlSteering", &CarSteering::acceralaterControlSteering);
    about.Field("extKeyCtrlSteering", &CarSteering::extKeyCtrlSteering);
    about.Field("maxSteeringAngleOnLowSpeed", &CarSteering::maxSteeringAngleOnLowSpeed);
    about.Field("maxSteeringAngleOnHighSpeed", &CarSteering::maxSteeringAngleOnHighSpeed);
    about.Field("lowSpeedKMH", &CarSteering::lowSpeedKMH);
    about.Field("highSpeedKMH", &CarSteering::highSpeedKMH);
    about.Field("maxSpeedKMHOnSteeringMax", &CarSteering::maxSpeedKMHOnSteeringMax);
    about.Field("steeringAngleLevels", &CarSteering::steeringAngleLevels);
    // The key names the member, oneKeyDriftingSetting, while the nested class is registered as
    // CarSteering.OneKeyDrifting. Field keys and class names are separate sets of names and need
    // not agree.
    about.Field("oneKeyDriftingSetting", &CarSteering::oneKeyDriftingSetting);
}

// The parameter can say just AcceralaterControlSteering because names after the qualified function
// name are looked up inside the class. Outside such a definition, as in RegisterTuning, the full
// CarSteering:: prefix is needed.
void CarSteering::AcceralaterControlSteering::Describe(ClassDescription<AcceralaterControlSteering>& about) {
    about.Field("steeringSensitivity", &AcceralaterControlSteering::steeringSensitivity);
    // CarFakeDriftExt has a key of the same name. They are two independent values, so tuning the
    // angle for steering leaves the one for drifting as it was.
    about.Field("acceralaterJudgeAngle", &AcceralaterControlSteering::acceralaterJudgeAngle);
    about.Field("autoDriftingAngle", &AcceralaterControlSteering::autoDriftingAngle);
}

// A short key such as enable is unambiguous because each description is typed by its class.
// CarTurbo and CarSpinHandler use the same key for switches of their own.
void CarSteering::ExtKeyCtrlSteering::Describe(ClassDescription<ExtKeyCtrlSteering>& about) {
    about.Field("enable", &ExtKeyCtrlSteering::enable);
    about.Field("steeringSpeed", &ExtKeyCtrlSteering::steeringSpeed);
    about.Field("steeringSpeedAtTopSpeed", &ExtKeyCtrlSteering::steeringSpeedAtTopSpeed);
    about.Field("steeringReleaseSpeed", &ExtKeyCtrlSteering::steeringReleaseSpeed);
    about.Field("steeringReleaseSpeedAtTopSpeed", &ExtKeyCtrlSteering::steeringReleaseSpeedAtTopSpeed);
    about.Field("overlieTurnSpeedOnCounterSteer", &ExtKeyCtrlSteering::overlieTurnSpeedOnCounterSteer);
    about.Field("useLinearSteeringSpeed", &ExtKeyCtrlSteering::useLinearSteeringSpeed);
}

// Belongs to CarSteering alone. CarSteeringCfg also has a nested SteeringAngleLevel, which is a
// different C++ type with its own registration, so a field added here does not appear there.
void CarSteering::SteeringAngleLevel::Describe(ClassDescription<SteeringAngleLevel>& about) {
    about.Field("steeringSpeed", &SteeringAngleLevel::steeringSpeed);
    about.Field("steeringReleaseSpeed", &SteeringAngleLevel::steeringReleaseSpeed);
    about.Field("maxSteeringAngle", &SteeringAngleLevel::maxSteeringAngle);
    about.Field("speedKMH", &SteeringAngleLevel::speedKMH);
}

void CarSteering::OneKeyDrifting::Describe(ClassDescription<OneKeyDrifting>& about) {
    about.Field("enableOneKeyDrifting", &OneKeyDrifting::enableOneKeyDrifting);
    about.Field("activeDriftingKeyPressTime", &OneKeyDrifting::activeDriftingKeyPressTime);
}

// The keys fall into two parallel sets, one for the brake and one for the hand brake, each with a
// torque, a time and a front and rear ratio. brakeDeceleration at the end has no hand brake
// counterpart.
void CarBrake::Describe(ClassDescription<CarBrake>& about) {
    about.Field("maxBrakeTorque", &CarBrake::maxBrakeTorque);
    about.Field("brakeTime", &CarBrake::brakeTime);
    // Front and rear are separate numbers, and nothing in this description makes them add up to a
    // fixed total. Changing the front share does not adjust the rear one.
    about.Field("frontBrakeRatio", &CarBrake::frontBrakeRatio);
    about.Field("rearBrakeRatio", &CarBrake::rearBrakeRatio);
    about.Field("maxHandBrakeTorque", &CarBrake::maxHandBrakeTorque);
    // Written with a small b, unlike maxHandBrakeTorque and the two hand brake ratios around it.
    // The key follows the member exactly, so the difference in case matters when a file is written
    // by hand.
    about.Field("handbrakeTime", &CarBrake::handbrakeTime);
    about.Field("frontHandBrakeRatio", &CarBrake::frontHandBrakeRatio);
    about.Field("rearHandBrakeRatio", &CarBrake::rearHandBrakeRatio);
    about.Field("brakeDeceleration", &CarBrake::brakeDeceleration);
}

// A class of its own and not nested in CarCollision, so it is registered without an outer prefix
// although CarCollision has a carBoundingBox field.
void CarBoundingBoxData::Describe(ClassDescription<CarBoundingBoxData>& about) {
    about.Field("colBoxCenterOff", &CarBoundingBoxData::colBoxCenterOff);
    about.Field("colBoxExtend", &CarBoundingBoxData::colBoxExtend);
    about.Field("colMargin", &CarBoundingBoxData::colMargin);
}

// Mixes two ways of exposing a value: plain members through Field and one computed value through
// Property. The nested HitLevel is described separately below, and the nested enums of
// CarCollision get their text names in RegisterDrivingEnums.
void CarCollision::Describe(ClassDescription<CarCollision>& about) {
    about.Field("enableReboundOffset", &CarCollision::enableReboundOffset);
    about.Field("ignoreCollisionWithTrack", &CarCollision::ignoreCollisionWithTrack);
    about.Field("autoAdjustCarColliderHeight", &CarCollision::autoAdjustCarColliderHeight);
    // Goes through the two functions at the top instead of a member pointer, so files hold a list
    // of layer names where the object holds a bit mask. A filter of 6 appears as the names of
    // layers 1 and 2. With a plain Field the file would carry the bare number, which is hard to
    // read and changes meaning if layers are renumbered. The getter's result and the setter's
    // argument must stay the same type, a vector of strings.
    about.Property("collideReboundLayerFilter", &ReboundLayers, &SetReboundLayers);
    about.Field("stopDriftingTypeOnCollide", &CarCollision::stopDriftingTypeOnCollide);
    about.Field("setCarDirImmediateOnCollide", &CarCollision::setCarDirImmediateOnCollide);
    about.Field("minReboundAngle", &CarCollision::minReboundAngle);
    about.Field("reboundAngleRatio", &CarCollision::reboundAngleRatio);
    about.Field("autoReboundOnHitWall", &CarCollision::autoReboundOnHitWall);
    about.Field("autoCorrectOnSittingWall", &CarCollision::autoCorrectOnSittingWall);
    about.Field("stopNitroOnCollisionTime", &CarCollision::stopNitroOnCollisionTime);
    about.Field("stopTurboOnCollisionTime", &CarCollision::stopTurboOnCollisionTime);
    about.Field("correctRotSpeedCommon", &CarCollision::correctRotSpeedCommon);
    about.Field("correctRotSpeedFast", &CarCollision::correctRotSpeedFast);
    about.Field("speedAttenuation", &CarCollision::speedAttenuation);
    about.Field("startAttenuationKMH", &CarCollision::startAttenuationKMH);
    about.Field("wallRestitution", &CarCollision::wallRestitution);
    about.Field("useHitPointNormalDamping", &CarCollision::useHitPointNormalDamping);
    about.Field("canBeHitRollover", &CarCollision::canBeHitRollover);
    about.Field("chassisRestitution", &CarCollision::chassisRestitution);
    about.Field("enableCarHitCarDbg", &CarCollision::enableCarHitCarDbg);
    about.Field("rollOverResetTimeLength", &CarCollision::rollOverResetTimeLength);
    about.Field("enableSlowMotion", &CarCollision::enableSlowMotion);
    about.Field("slowMotionTimeScale", &CarCollision::slowMotionTimeScale);
    about.Field("slowMotionTimeLength", &CarCollision::slowMotionTimeLength);
    about.Field("slowMotionBlendTime", &CarCollision::slowMotionBlendTime);
    about.Field("hitLevels", &CarCollision::hitLevels);
    // Sits on CarCollision itself, so there is one value for the whole car. The similarly named
    // hitCarRolloverForce belongs to HitLevel and can differ from one level to another.
    about.Field("hitCarRolloverForceOnNitroActive", &CarCollision::hitCarRolloverForceOnNitroActive);
    about.Field("carForwardCarVeloAllignType", &CarCollision::carForwardCarVeloAllignType);
    about.Field("throttleLockTimeOnCarHitCar", &CarCollision::throttleLockTimeOnCarHitCar);
    about.Field("procTypeOnCarRearHitWall", &CarCollision::procTypeOnCarRearHitWall);
    about.Field("lockSteeringAndThrottleTime", &CarCollision::lockSteeringAndThrottleTime);
    about.Field("carBoundingBox", &CarCollision::carBoundingBox);
}

// Describes a single level. How levels are ordered or chosen by speedKMHDifference is not stated
// here, so a change to that logic does not need a change in this function.
void CarCollision::HitLevel::Describe(ClassDescription<HitLevel>& about) {
    about.Field("speedKMHDifference", &HitLevel::speedKMHDifference);
    about.Field("maxSpeedAttenuation", &HitLevel::maxSpeedAttenuation);
    about.Field("hitCarRolloverForce", &HitLevel::hitCarRolloverForce);
    about.Field("aiResetType", &HitLevel::aiResetType);
}

// The list is unconditional: values that look like alternatives are all described, whatever the
// switches beside them say. A template may therefore fill in both sides of a choice, and only the
// code that reads the switch decides which one counts.
void CarFakeDriftExt::Describe(ClassDescription<CarFakeDriftExt>& about) {
    about.Field("maxSteeringAngleOnPressHandbrake", &CarFakeDriftExt::maxSteeringAngleOnPressHandbrake);
    about.Field("maxSteeringAngleOnReleaseHandbrake", &CarFakeDriftExt::maxSteeringAngleOnReleaseHandbrake);
    about.Field("carForwardRotSpeedKeyCtrlCommon", &CarFakeDriftExt::carForwardRotSpeedKeyCtrlCommon);
    about.Field("carForwardRotSpeedKeyCtrlFast", &CarFakeDriftExt::carForwardRotSpeedKeyCtrlFast);
    about.Field("carForwardRotSpeedAccerCtrlCommon", &CarFakeDriftExt::carForwardRotSpeedAccerCtrlCommon);
    about.Field("carForwardRotSpeedAccerCtrlFast", &CarFakeDriftExt::carForwardRotSpeedAccerCtrlFast);
    about.Field("carForwardRotSpeedDampingPullOutOnPress", &CarFakeDriftExt::carForwardRotSpeedDampingPullOutOnPress);
    about.Field("carForwardRotSpeedDampingPullInOnPress", &CarFakeDriftExt::carForwardRotSpeedDampingPullInOnPress);
    // Stands between the PullOut and PullIn pair above and the single
    // carForwardRotSpeedDampingOnPress below. All four are stored independently, so turning the
    // switch over does not copy or clear the other values.
    about.Field("useDifferentRotSpeedDampingOnPress", &CarFakeDriftExt::useDifferentRotSpeedDampingOnPress);
    about.Field("carForwardRotSpeedDampingOnPress", &CarFakeDriftExt::carForwardRotSpeedDampingOnPress);
    about.Field("carForwardRotSpeedDampingOnRelease", &CarFakeDriftExt::carForwardRotSpeedDampingOnRelease);
    about.Field("acceralaterJudgeAngle", &CarFakeDriftExt::acceralaterJudgeAngle);
    about.Field("useSteeringControlRotSpeedInAcceralater", &CarFakeDriftExt::useSteeringControlRotSpeedInAcceralater);
    about.Field("carForwardRotSpeedDampingScaleInAcceralater",
                &CarFakeDriftExt::carForwardRotSpeedDampingScaleInAcceralater);
    about.Field("rotateCarHeadAsPriority", &CarFakeDriftExt::rotateCarHeadAsPriority);
    about.Field("enableDriftingAssistant", &CarFakeDriftExt::enableDriftingAssistant);
    about.Field("minCarForwardRotSpeed", &CarFakeDriftExt::minCarForwardRotSpeed);
    about.Field("maxCarForwardRotSpeed", &CarFakeDriftExt::maxCarForwardRotSpeed);
    about.Field("steeringPullOutSpeed", &CarFakeDriftExt::steeringPullOutSpeed);
    about.Field("steeringPullInSpeed", &CarFakeDriftExt::steeringPullInSpeed);
    // The same arrangement as for the damping: a PullOut and PullIn pair, a switch, then a single
    // steeringSpeed, each kept whatever the others hold.
    about.Field("useDifferentSteeringSpeed", &CarFakeDriftExt::useDifferentSteeringSpeed);
    about.Field("steeringSpeed", &CarFakeDriftExt::steeringSpeed);
    about.Field("steeringReleaseSpeed", &CarFakeDriftExt::steeringReleaseSpeed);
    about.Field("lockRotateOnLeftRightPress", &CarFakeDriftExt::lockRotateOnLeftRightPress);
    about.Field("minEnterDriftingSpeedKMH", &CarFakeDriftExt::minEnterDriftingSpeedKMH);
    // This key and the next differ only in their last letters. If the two members share a type,
    // crossing a key with the other's pointer would still compile and silently swap the values, so
    // check both halves of the line when editing.
    about.Field("finalDriftingSpeedKMHOnSteeringMax", &CarFakeDriftExt::finalDriftingSpeedKMHOnSteeringMax);
    about.Field("finalDriftingSpeedKMHOnSteeringMin", &CarFakeDriftExt::finalDriftingSpeedKMHOnSteeringMin);
    about.Field("speedUpDampingDuringDrifting", &CarFakeDriftExt::speedUpDampingDuringDrifting);
    about.Field("speedDownDampingDuringDrifting", &CarFakeDriftExt::speedDownDampingDuringDrifting);
    about.Field("useDefaultDriftingMinDist", &CarFakeDriftExt::useDefaultDriftingMinDist);
    about.Field("enterDriftingMinDist", &CarFakeDriftExt::enterDriftingMinDist);
    about.Field("enableFastSpeedDown", &CarFakeDriftExt::enableFastSpeedDown);
    about.Field("fastSpeedDownDamping", &CarFakeDriftExt::fastSpeedDownDamping);
    about.Field("steerResetTimeOnRelease", &CarFakeDriftExt::steerResetTimeOnRelease);
    about.Field("completeDriftingDetectTime", &CarFakeDriftExt::completeDriftingDetectTime);
    about.Field("stopNitroOnDriftActive", &CarFakeDriftExt::stopNitroOnDriftActive);
}

// Describes the settings shared by the whole nitro system. The bottle, the eject levels and the
// collection while drifting are nested classes, and each brings its own description below.
void CarNitro::Describe(ClassDescription<CarNitro>& about) {
    about.Field("useNewCalculation", &CarNitro::useNewCalculation);
    about.Field("nitroBottle", &CarNitro::nitroBottle);
    about.Field("nitroEjectLevels", &CarNitro::nitroEjectLevels);
    // Key and member are both spelled nitrlCollectionOnDrifting, while the nested class is
    // NitroCollectionOnDrifting. Templates have to use the first form for the field.
    about.Field("nitrlCollectionOnDrifting", &CarNitro::nitrlCollectionOnDrifting);
    about.Field("stopDriftingOnNitroEject", &CarNitro::stopDriftingOnNitroEject);
    about.Field("steeringResetType", &CarNitro::steeringResetType);
    about.Field("resetDampingSpeed", &CarNitro::resetDampingSpeed);
    about.Field("useNitroForceReplaceDrivenForce", &CarNitro::useNitroForceReplaceDrivenForce);
    about.Field("ignoreRollingResistance", &CarNitro::ignoreRollingResistance);
    about.Field("nitroLV2TriggerTimeThreshold", &CarNitro::nitroLV2TriggerTimeThreshold);
}

// nitroConsumePerSecond occurs here and again in EjectLevel. The two are unrelated members, so a
// new rate in the bottle does not reach the levels.
void CarNitro::NitroBottle::Describe(ClassDescription<NitroBottle>& about) {
    about.Field("nitroVolumeSize", &NitroBottle::nitroVolumeSize);
    about.Field("nitroConsumePerSecond", &NitroBottle::nitroConsumePerSecond);
    about.Field("nitroEjectForce", &NitroBottle::nitroEjectForce);
    about.Field("nitroCollectPerSecond", &NitroBottle::nitroCollectPerSecond);
    about.Field("nitroCollectPerSecondOnJumping", &NitroBottle::nitroCollectPerSecondOnJumping);
    about.Field("enableAutoEjectNitroAfterDrifting", &NitroBottle::enableAutoEjectNitroAfterDrifting);
    about.Field("maxEjectAngle", &NitroBottle::maxEjectAngle);
    about.Field("nitroForceType", &NitroBottle::nitroForceType);
    // The member nitroForceCalc and the nested enum NitroForceCalc differ only in the case of the
    // first letter. The pointer here refers to the member, while RegisterDrivingEnums names the
    // enum.
    about.Field("nitroForceCalc", &NitroBottle::nitroForceCalc);
}

// Files know this class as CarNitro.EjectLevel, whereas the field in CarNitro is nitroEjectLevels.
// Vulume is the spelling in both keys and members and has to be kept in files too.
void CarNitro::EjectLevel::Describe(ClassDescription<EjectLevel>& about) {
    about.Field("nitroConsumePerSecond", &EjectLevel::nitroConsumePerSecond);
    about.Field("minVulumeSizeOnTriggerEjection", &EjectLevel::minVulumeSizeOnTriggerEjection);
    about.Field("takeOffVulumeSizeOnTriggerEjection", &EjectLevel::takeOffVulumeSizeOnTriggerEjection);
    about.Field("topSpeedKMH", &EjectLevel::topSpeedKMH);
    about.Field("timeToTopSpeed", &EjectLevel::timeToTopSpeed);
    about.Field("topSpeedKMHIncrement", &EjectLevel::topSpeedKMHIncrement);
    about.Field("accerTimeTo100KMH", &EjectLevel::accerTimeTo100KMH);
}

// Lists the maximum before the minimum. Each key carries its own pointer, so the order of the
// lines does not decide which member receives a value.
void CarNitro::NitroCollectionOnDrifting::Describe(ClassDescription<NitroCollectionOnDrifting>& about) {
    about.Field("maxSpeedKMHDiff", &NitroCollectionOnDrifting::maxSpeedKMHDiff);
    about.Field("maxNitroCollectPerSecond", &NitroCollectionOnDrifting::maxNitroCollectPerSecond);
    about.Field("minNitroCollectPerSecond", &NitroCollectionOnDrifting::minNitroCollectPerSecond);
}

// Shares topSpeedKMHIncrement with CarNitro::EjectLevel by name only. Turbo and nitro each keep
// their own increment.
void CarTurbo::Describe(ClassDescription<CarTurbo>& about) {
    about.Field("enable", &CarTurbo::enable);
    about.Field("topSpeedKMHIncrement", &CarTurbo::topSpeedKMHIncrement);
    about.Field("accerKMH", &CarTurbo::accerKMH);
    about.Field("maxDurationTime", &CarTurbo::maxDurationTime);
    about.Field("maxStandbyTime", &CarTurbo::maxStandbyTime);
    about.Field("maxVolume", &CarTurbo::maxVolume);
    about.Field("maxCollectSpeed", &CarTurbo::maxCollectSpeed);
    about.Field("minCollectSpeed", &CarTurbo::minCollectSpeed);
    about.Field("driftingThresholdAngle", &CarTurbo::driftingThresholdAngle);
}

// Two switches, each followed by its own values. aeroFrontalArea and projArea are separate
// numbers, so correcting the area on one side leaves the other unchanged.
void CarAero::Describe(ClassDescription<CarAero>& about) {
    about.Field("enableFrictionForce", &CarAero::enableFrictionForce);
    about.Field("aeroDensity", &CarAero::aeroDensity);
    about.Field("aeroFrictionCoefficient", &CarAero::aeroFrictionCoefficient);
    about.Field("aeroFrontalArea", &CarAero::aeroFrontalArea);
    about.Field("enableDownForce", &CarAero::enableDownForce);
    about.Field("frontDownForceRatio", &CarAero::frontDownForceRatio);
    about.Field("projArea", &CarAero::projArea);
    about.Field("downForceScaleFactorOnCommonRun", &CarAero::downForceScaleFactorOnCommonRun);
    about.Field("downForceScaleFactorOnJumping", &CarAero::downForceScaleFactorOnJumping);
}

// Damper and spring have separate front and rear values, making four keys in all. A template that
// changes only the front leaves the rear with whatever it already held.
void CarSuspension::Describe(ClassDescription<CarSuspension>& about) {
    about.Field("applyToAllWheels", &CarSuspension::applyToAllWheels);
    about.Field("wheelRadius", &CarSuspension::wheelRadius);
    about.Field("springLength", &CarSuspension::springLength);
    about.Field("damperForceFront", &CarSuspension::damperForceFront);
    about.Field("damperForceRear", &CarSuspension::damperForceRear);
    about.Field("springForceFront", &CarSuspension::springForceFront);
    about.Field("springForceRear", &CarSuspension::springForceRear);
}

// Probe switches and probe lengths are independent fields. A length stays stored while its switch
// is off, so a probe can be turned back on without setting its length again.
void CarDriveAid::Describe(ClassDescription<CarDriveAid>& about) {
    about.Field("enableProbe", &CarDriveAid::enableProbe);
    about.Field("probeOriginYOffset", &CarDriveAid::probeOriginYOffset);
    about.Field("forwardProbeLength", &CarDriveAid::forwardProbeLength);
    about.Field("middleProbeLength", &CarDriveAid::middleProbeLength);
    about.Field("sidewayProbeLength", &CarDriveAid::sidewayProbeLength);
    about.Field("verticalProbeLength", &CarDriveAid::verticalProbeLength);
    about.Field("enableMidProbe", &CarDriveAid::enableMidProbe);
    about.Field("enableFrontWheelProbe", &CarDriveAid::enableFrontWheelProbe);
    about.Field("enableRearWheelProbe", &CarDriveAid::enableRearWheelProbe);
    about.Field("forceHorzRayTest", &CarDriveAid::forceHorzRayTest);
    about.Field("enableAutoDrift", &CarDriveAid::enableAutoDrift);
    about.Field("driftDetectAngle", &CarDriveAid::driftDetectAngle);
    about.Field("steeringAidDetectDistance", &CarDriveAid::steeringAidDetectDistance);
}

// Groups the roll, lean, in-air and vibration settings in one flat class. The prefixes in the keys
// are the only grouping, so a new field should name the group it belongs to.
void CarModelPoseAdjustment::Describe(ClassDescription<CarModelPoseAdjustment>& about) {
    about.Field("carCenterOfMassPos", &CarModelPoseAdjustment::carCenterOfMassPos);
    about.Field("enableRollPoseAdjustment", &CarModelPoseAdjustment::enableRollPoseAdjustment);
    about.Field("maxRollAngleOnCommonRace", &CarModelPoseAdjustment::maxRollAngleOnCommonRace);
    about.Field("maxRollAngleOnDrifting", &CarModelPoseAdjustment::maxRollAngleOnDrifting);
    about.Field("rollAngleAdjustSpeed", &CarModelPoseAdjustment::rollAngleAdjustSpeed);
    about.Field("useConstAdjustSpeed", &CarModelPoseAdjustment::useConstAdjustSpeed);
    about.Field("rollAngleScale", &CarModelPoseAdjustment::rollAngleScale);
    about.Field("keyPullRotSpeed", &CarModelPoseAdjustment::keyPullRotSpeed);
    about.Field("keyReleaseRotSpeed", &CarModelPoseAdjustment::keyReleaseRotSpeed);
    about.Field("rollPoseCalcType", &CarModelPoseAdjustment::rollPoseCalcType);
    about.Field("enableLeaningBackForwardPoseAdjustment",
                &CarModelPoseAdjustment::enableLeaningBackForwardPoseAdjustment);
    // The four angle limits are spelled Leanning, but the switch before them is
    // enableLeaningBackForwardPoseAdjustment with a single n. A search for one spelling misses the
    // other.
    about.Field("maxLeanningBackAngleOnCommonRace", &CarModelPoseAdjustment::maxLeanningBackAngleOnCommonRace);
    about.Field("maxLeanningBackAngleOnNitroLV1", &CarModelPoseAdjustment::maxLeanningBackAngleOnNitroLV1);
    about.Field("maxLeanningBackAngleOnNitroLV2", &CarModelPoseAdjustment::maxLeanningBackAngleOnNitroLV2);
    about.Field("maxLeanningForwardAngleOnCommonRace", &CarModelPoseAdjustment::maxLeanningForwardAngleOnCommonRace);
    about.Field("leanAngleAdjustSpeed", &CarModelPoseAdjustment::leanAngleAdjustSpeed);
    about.Field("enableInAirKeyPressRoateVeloDir", &CarModelPoseAdjustment::enableInAirKeyPressRoateVeloDir);
    about.Field("horzRotateSpeed", &CarModelPoseAdjustment::horzRotateSpeed);
    about.Field("enableRacingVibration", &CarModelPoseAdjustment::enableRacingVibration);
    about.Field("minVibrationKMH", &CarModelPoseAdjustment::minVibrationKMH);
    about.Field("minVibrationAmount", &CarModelPoseAdjustment::minVibrationAmount);
    about.Field("maxVibrationKMH", &CarModelPoseAdjustment::maxVibrationKMH);
    about.Field("maxVibrationAmount", &CarModelPoseAdjustment::maxVibrationAmount);
    about.Field("vibrationDamping", &CarModelPoseAdjustment::vibrationDamping);
}

// Holds the settings that apply across all levels, while the nested SpeedLevel below describes a
// single level.
void CarSpeedCurve::Describe(ClassDescription<CarSpeedCurve>& about) {
    about.Field("speedLevels", &CarSpeedCurve::speedLevels);
    about.Field("resistance", &CarSpeedCurve::resistance);
    about.Field("grip", &CarSpeedCurve::grip);
    about.Field("driftRotSpeedScale", &CarSpeedCurve::driftRotSpeedScale);
    about.Field("dragForceScaleOnSteering", &CarSpeedCurve::dragForceScaleOnSteering);
    // Spelled Foce, as is the nested enum, while dragForceScaleOnSteering just above is spelled
    // Force. The two keys are easily confused, though one names a mode and the other a scale.
    about.Field("dragFoceScaleModeOnSteering", &CarSpeedCurve::dragFoceScaleModeOnSteering);
    about.Field("gearShiftTime", &CarSpeedCurve::gearShiftTime);
    about.Field("maxSlopeAngle", &CarSpeedCurve::maxSlopeAngle);
    about.Field("topSpeedKMHIncrementOnMaxSlpoe", &CarSpeedCurve::topSpeedKMHIncrementOnMaxSlpoe);
}

// A level keeps both its start and its top speed, so neighbouring levels are not linked here. If
// one level ends at 80 and the next starts at 90, both values are stored as given.
void CarSpeedCurve::SpeedLevel::Describe(ClassDescription<SpeedLevel>& about) {
    about.Field("startSpeedKMH", &SpeedLevel::startSpeedKMH);
    about.Field("topSpeedKMH", &SpeedLevel::topSpeedKMH);
    about.Field("accerTimeLength", &SpeedLevel::accerTimeLength);
}

// TurboNitro1 and Nitro1Turbo each have a check time and a trigger time. The three-step
// Nitro1TurboNitro2 has only a trigger time, so there is no checkTime key to set for it.
void CarComboOperaSetting::Describe(ClassDescription<CarComboOperaSetting>& about) {
    about.Field("checkTimeOnTurboNitro1", &CarComboOperaSetting::checkTimeOnTurboNitro1);
    about.Field("triggerTimeOnTurboNitro1", &CarComboOperaSetting::triggerTimeOnTurboNitro1);
    about.Field("checkTimeOnNitro1Turbo", &CarComboOperaSetting::checkTimeOnNitro1Turbo);
    about.Field("triggerTimeOnNitro1Turbo", &CarComboOperaSetting::triggerTimeOnNitro1Turbo);
    about.Field("triggerTimeOnNitro1TurboNitro2", &CarComboOperaSetting::triggerTimeOnNitro1TurboNitro2);
}

void CarSpinHandler::Describe(ClassDescription<CarSpinHandler>& about) {
    about.Field("enable", &CarSpinHandler::enable);
    about.Field("offset", &CarSpinHandler::offset);
}
