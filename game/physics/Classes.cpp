/*
 * Ties text names to the C++ enums and classes of the driving code, so that they can be referred
 * to by name. RegisterDrivingClasses is the only function visible outside and runs the two helpers
 * before adding the remaining classes itself. Enums come first, then the tuning classes, then the
 * rest, so the enum names are in place before any class is registered. Nothing is returned and no
 * state is kept here; each call hands its name straight to RegisterEnum or RegisterClass. Nested
 * types are named by their outer class and a dot, as in CarNitro.NitroBottle.
 */
#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/physics/CarCenterOfMassGizmo.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarForceTuning.h"
#include "game/physics/CarPhysic.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/DeadZone.h"
#include "game/physics/JumpingBoard.h"
#include "game/physics/WheelCollision.h"

namespace {

// Each table pairs an enumerator with its own name as text. The tables are written by hand, so an
// enumerator added in a header needs a row here too. The build does not complain if the row is
// missing; the value just has no name.
void RegisterDrivingEnums() {
    RegisterEnum<DrivenType>("DrivenType", {
                                               {"eFrontWheel", DrivenType::eFrontWheel},
                                               {"eBackWheel", DrivenType::eBackWheel},
                                               {"eFourWheel", DrivenType::eFourWheel},
                                           });
    RegisterEnum<GravityMode>("GravityMode", {
                                                 {"eUseWorldGravity", GravityMode::eUseWorldGravity},
                                                 {"eCustomizeDirAndSize", GravityMode::eCustomizeDirAndSize},
                                                 {"eSphereAttractive", GravityMode::eSphereAttractive},
                                                 {"eSphereRepulsive", GravityMode::eSphereRepulsive},
                                             });
    // The rows run Y, Z, X, which does no harm: every row carries its value explicitly, so its
    // position in the table never decides the number behind a name.
    RegisterEnum<RollType>("RollType", {
                                           {"eRollNone", RollType::eRollNone},
                                           {"eRollByYAxis", RollType::eRollByYAxis},
                                           {"eRollByZAxis", RollType::eRollByZAxis},
                                           {"eRollByXAxis", RollType::eRollByXAxis},
                                           {"eRollDrifting", RollType::eRollDrifting},
                                       });
    // Ground and jump board each have a full and a half state, while eInAir stands alone. Code
    // that asks whether a car touches anything has to consider four of these five values.
    RegisterEnum<CarRunningState>("CarRunningState", {
                                                         {"eFullOnGround", CarRunningState::eFullOnGround},
                                                         {"eHalfOnGround", CarRunningState::eHalfOnGround},
                                                         {"eInAir", CarRunningState::eInAir},
                                                         {"eFullOnJumpBoard", CarRunningState::eFullOnJumpBoard},
                                                         {"eHalfOnJumpBoard", CarRunningState::eHalfOnJumpBoard},
                                                     });
    // Enter and Leave rows mostly come in pairs, but not everywhere. eEnterNitroEjectingLv2 has no
    // Leave row of its own, and eTriggerNitroLV1TurboNitroLV2 has no matching Stop row, so code
    // that pairs events by name can't count on a partner. Note also Lv2 with a small v in the
    // first and LV2 in the second. eMax is registered like the others and can therefore be reached
    // by name.
    RegisterEnum<CarRunningEventType>(
        "CarRunningEventType",
        {
            {"eEnterDrifting", CarRunningEventType::eEnterDrifting},
            {"eLeaveDrifting", CarRunningEventType::eLeaveDrifting},
            {"eEnterNitroEjecting", CarRunningEventType::eEnterNitroEjecting},
            {"eEnterNitroEjectingLv2", CarRunningEventType::eEnterNitroEjectingLv2},
            {"eLeaveNitroEjecting", CarRunningEventType::eLeaveNitroEjecting},
            {"eEnterJumping", CarRunningEventType::eEnterJumping},
            {"eLeaveJumping", CarRunningEventType::eLeaveJumping},
            {"eCarDead", CarRunningEventType::eCarDead},
            {"eCarReborn", CarRunningEventType::eCarReborn},
            {"eCarShiftSpeedLevel", CarRunningEventType::eCarShiftSpeedLevel},
            {"eCarLanding", CarRunningEventType::eCarLanding},
            {"eEnterTurbo", CarRunningEventType::eEnterTurbo},
            {"eLeaveTurbo", CarRunningEventType::eLeaveTurbo},
            {"eEnterReverseAlignment", CarRunningEventType::eEnterReverseAlignment},
            {"eLeaveReverseAlignment", CarRunningEventType::eLeaveReverseAlignment},
            {"eCarTurboEnableUse", CarRunningEventType::eCarTurboEnableUse},
            {"eCarTurboDisableUse", CarRunningEventType::eCarTurboDisableUse},
            {"eTriggerTurboNitroLV1", CarRunningEventType::eTriggerTurboNitroLV1},
            {"eTriggerNitroLV1Turbo", CarRunningEventType::eTriggerNitroLV1Turbo},
            {"eTriggerNitroLV1TurboNitroLV2", CarRunningEventType::eTriggerNitroLV1TurboNitroLV2},
            {"eStopTurboNitroLV1", CarRunningEventType::eStopTurboNitroLV1},
            {"eStopNitroLV1Turbo", CarRunningEventType::eStopNitroLV1Turbo},
            {"eMax", CarRunningEventType::eMax},
        });
    // These names have no leading e, unlike the other enums here, and files must write them that
    // way. wheelMax is in the table beside the four wheels, so a name lookup can return it; check
    // for it before using the result to pick a wheel.
    RegisterEnum<WheelIndex>("WheelIndex", {
                                               {"frontLeft", WheelIndex::frontLeft},
                                               {"frontRight", WheelIndex::frontRight},
                                               {"backLeft", WheelIndex::backLeft},
                                               {"backRight", WheelIndex::backRight},
                                               {"wheelMax", WheelIndex::wheelMax},
                                           });
    RegisterEnum<ShakeType>("ShakeType", {
                                             {"eFull", ShakeType::eFull},
                                             {"eHorz", ShakeType::eHorz},
                                             {"eVert", ShakeType::eVert},
                                         });
    // From here on the enums are nested in classes. The C++ :: becomes a dot in the text, and the
    // compiler does not check that both agree, so moving an enum to another class means updating
    // its string by hand.
    RegisterEnum<CarCollision::AIResetType>(
        "CarCollision.AIResetType", {
                                        {"eResetToLastWayPoint", CarCollision::AIResetType::eResetToLastWayPoint},
                                        {"eResetToFirstHitPoint", CarCollision::AIResetType::eResetToFirstHitPoint},
                                        {"eResetToCurPlace", CarCollision::AIResetType::eResetToCurPlace},
                                        {"eNoReset", CarCollision::AIResetType::eNoReset},
                                    });
    RegisterEnum<CarCollision::CollisionStopDriftingType>(
        "CarCollision.CollisionStopDriftingType",
        {
            {"eForceStopOnCollision", CarCollision::CollisionStopDriftingType::eForceStopOnCollision},
            {"eStopOnSpeedLowerThenMinDriftingSpeed",
             CarCollision::CollisionStopDriftingType::eStopOnSpeedLowerThenMinDriftingSpeed},
            {"eDontStop", CarCollision::CollisionStopDriftingType::eDontStop},
        });
    // eNone is also a name in CarNitro.SteeringResetTypeOnStopDrifting. The two don't clash,
    // because each table belongs to its own enum type.
    RegisterEnum<CarCollision::CarForwardCarVeloAllignType>(
        "CarCollision.CarForwardCarVeloAllignType",
        {
            {"eNone", CarCollision::CarForwardCarVeloAllignType::eNone},
            {"eCarForwardAllignToCarVelocity",
             CarCollision::CarForwardCarVeloAllignType::eCarForwardAllignToCarVelocity},
            {"eCarVelocityAllignToCarForward",
             CarCollision::CarForwardCarVeloAllignType::eCarVelocityAllignToCarForward},
        });
    // Offers two ways and no eNone row, unlike the alignment enum above, so a file has no name
    // here for doing neither.
    RegisterEnum<CarCollision::ProcTypeOnCarRearHitWall>(
        "CarCollision.ProcTypeOnCarRearHitWall",
        {
            {"eCarHeadBlendToWallTangentStatic",
             CarCollision::ProcTypeOnCarRearHitWall::eCarHeadBlendToWallTangentStatic},
            {"eCarVeloBlendToWallTangentDynamic",
             CarCollision::ProcTypeOnCarRearHitWall::eCarVeloBlendToWallTangentDynamic},
        });
    // Apart from eNone, the rows cover every mix of two choices: whether the velocity or the car's
    // forward direction gives way, and whether that happens at once or by blending. Immediate in a
    // name marks the first kind, Blend the second.
    RegisterEnum<CarNitro::SteeringResetTypeOnStopDrifting>(
        "CarNitro.SteeringResetTypeOnStopDrifting",
        {
            {"eNone", CarNitro::SteeringResetTypeOnStopDrifting::eNone},
            {"eVeloAllignToCarForwardImmediate",
             CarNitro::SteeringResetTypeOnStopDrifting::eVeloAllignToCarForwardImmediate},
            {"eCarForwardAllignToVeloImmediate",
             CarNitro::SteeringResetTypeOnStopDrifting::eCarForwardAllignToVeloImmediate},
            {"eVeloBlendToCarForward", CarNitro::SteeringResetTypeOnStopDrifting::eVeloBlendToCarForward},
            {"eCarForwardBlendToVelo", CarNitro::SteeringResetTypeOnStopDrifting::eCarForwardBlendToVelo},
        });
    // The enum sits two classes deep, so its name has three parts. NitroBottle is itself
    // registered as CarNitro.NitroBottle, and this string has to keep the same prefix.
    RegisterEnum<CarNitro::NitroBottle::NitroForceDirection>(
        "CarNitro.NitroBottle.NitroForceDirection",
        {
            {"eAllignToCarForward", CarNitro::NitroBottle::NitroForceDirection::eAllignToCarForward},
            {"eAllignToCarVelocity", CarNitro::NitroBottle::NitroForceDirection::eAllignToCarVelocity},
        });
    // The constant case is called eConstant here but eConst in
    // CarSpeedCurve.DragFoceScaleModeOnSteering, although the other two names, eLinear and
    // eTriangulation, are shared. A name copied from one to the other works for two of the three.
    RegisterEnum<CarNitro::NitroBottle::NitroForceCalc>(
        "CarNitro.NitroBottle.NitroForceCalc",
        {
            {"eConstant", CarNitro::NitroBottle::NitroForceCalc::eConstant},
            {"eTriangulation", CarNitro::NitroBottle::NitroForceCalc::eTriangulation},
            {"eLinear", CarNitro::NitroBottle::NitroForceCalc::eLinear},
        });
    RegisterEnum<CarModelPoseAdjustment::RollPoseCalcType>(
        "CarModelPoseAdjustment.RollPoseCalcType",
        {
            {"eByPhysics", CarModelPoseAdjustment::RollPoseCalcType::eByPhysics},
            {"eBySteering", CarModelPoseAdjustment::RollPoseCalcType::eBySteering},
            {"eByKeyPress", CarModelPoseAdjustment::RollPoseCalcType::eByKeyPress},
        });
    // DragFoce is the spelling of the type and therefore of the registered name as well. Changing
    // only the string would build, but the text name would no longer match the C++ one.
    RegisterEnum<CarSpeedCurve::DragFoceScaleModeOnSteering>(
        "CarSpeedCurve.DragFoceScaleModeOnSteering",
        {
            {"eConst", CarSpeedCurve::DragFoceScaleModeOnSteering::eConst},
            {"eLinear", CarSpeedCurve::DragFoceScaleModeOnSteering::eLinear},
            {"eTriangulation", CarSpeedCurve::DragFoceScaleModeOnSteering::eTriangulation},
        });
}

// Two families are registered one after the other. The first 25 classes, up to CarSpinHandler,
// have their fields listed in CarTuning_Fields.cpp, in the same order as here. The second family
// starts at CarStructureCfg. A new tuning class needs both a Describe function and a line here.
void RegisterTuning() {
    RegisterClass<CarStructure>("CarStructure");
    RegisterClass<CarThrottle>("CarThrottle");
    RegisterClass<CarSteering>("CarSteering");
    // Outer classes go before their nested ones, so registering CarSteering can't depend on this
    // class being known already. Each nested class needs its own line; registering the outer one
    // does not bring it along in this list.
    RegisterClass<CarSteering::AcceralaterControlSteering>("CarSteering.AcceralaterControlSteering");
    RegisterClass<CarSteering::ExtKeyCtrlSteering>("CarSteering.ExtKeyCtrlSteering");
    RegisterClass<CarSteering::SteeringAngleLevel>("CarSteering.SteeringAngleLevel");
    RegisterClass<CarSteering::OneKeyDrifting>("CarSteering.OneKeyDrifting");
    RegisterClass<CarBrake>("CarBrake");
    RegisterClass<CarBoundingBoxData>("CarBoundingBoxData");
    RegisterClass<CarCollision>("CarCollision");
    RegisterClass<CarCollision::HitLevel>("CarCollision.HitLevel");
    RegisterClass<CarFakeDriftExt>("CarFakeDriftExt");
    RegisterClass<CarNitro>("CarNitro");
    RegisterClass<CarNitro::NitroBottle>("CarNitro.NitroBottle");
    RegisterClass<CarNitro::EjectLevel>("CarNitro.EjectLevel");
    RegisterClass<CarNitro::NitroCollectionOnDrifting>("CarNitro.NitroCollectionOnDrifting");
    RegisterClass<CarTurbo>("CarTurbo");
    RegisterClass<CarAero>("CarAero");
    RegisterClass<CarSuspension>("CarSuspension");
    RegisterClass<CarDriveAid>("CarDriveAid");
    RegisterClass<CarModelPoseAdjustment>("CarModelPoseAdjustment");
    RegisterClass<CarSpeedCurve>("CarSpeedCurve");
    RegisterClass<CarSpeedCurve::SpeedLevel>("CarSpeedCurve.SpeedLevel");
    RegisterClass<CarComboOperaSetting>("CarComboOperaSetting");
    RegisterClass<CarSpinHandler>("CarSpinHandler");
    // Despite similar names, the Cfg classes are types of their own. CarStructureCfg and
    // CarStructure, for example, are registered separately, and a field added to one does not
    // appear in the other.
    RegisterClass<CarStructureCfg>("CarStructureCfg");
    RegisterClass<CarSuspendCfg>("CarSuspendCfg");
    RegisterClass<CarMotorCfg>("CarMotorCfg");
    RegisterClass<CarMotorCfg::ForceAtSpeed>("CarMotorCfg.ForceAtSpeed");
    RegisterClass<CarGravityCfg>("CarGravityCfg");
    RegisterClass<CarOnHillCfg>("CarOnHillCfg");
    RegisterClass<CarFrictionGroundCfg>("CarFrictionGroundCfg");
    RegisterClass<CarFrictionAirCfg>("CarFrictionAirCfg");
    RegisterClass<CarSteeringCfg>("CarSteeringCfg");
    // The second SteeringAngleLevel in this function. The outer prefix is what keeps it apart from
    // CarSteering.SteeringAngleLevel; with the bare name, two different types would ask for the
    // same text.
    RegisterClass<CarSteeringCfg::SteeringAngleLevel>("CarSteeringCfg.SteeringAngleLevel");
    RegisterClass<CarDriftCfg>("CarDriftCfg");
    RegisterClass<CarNitrogenCfg>("CarNitrogenCfg");
    RegisterClass<CarRayCastCfg>("CarRayCastCfg");
    RegisterClass<CarCollisionCfg>("CarCollisionCfg");
}

}  // namespace

// Stands outside the unnamed namespace so that other code can call it, while the two helpers stay
// private to this translation unit. It does not remember having run, so how often it is called is
// up to the caller.
void RegisterDrivingClasses() {
    RegisterDrivingEnums();
    RegisterTuning();
    // The last seven classes are top-level types, so their names carry no prefix. They come after
    // the tuning classes, which means that all enum and tuning names are already registered when
    // these are added. A new driving class outside the tuning families belongs in this list.
    RegisterClass<DeadZone>("DeadZone");
    RegisterClass<WheelCollision>("WheelCollision");
    RegisterClass<JumpingBoard>("JumpingBoard");
    RegisterClass<CarDynamicSystem>("CarDynamicSystem");
    RegisterClass<CarPhysicBehaviour>("CarPhysicBehaviour");
    RegisterClass<CarPhysic>("CarPhysic");
    RegisterClass<CarCenterOfMassGizmo>("CarCenterOfMassGizmo");
}
