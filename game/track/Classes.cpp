/*
 * Registers the enums and classes of the track under the names by which they are known as text.
 * RegisterTrackClasses is the entry point: it runs the enums first, then the classes that describe
 * the road, then those for cars, items, triggers and guides. The names are written out by hand and
 * are independent of the C++ ones, so renaming a type or an enumerator in C++ leaves its
 * registered name as it was. The two helpers are local to this file and are called just from
 * there.
 */
#include "engine/classes/Describe.h"
#include "game/core/GameClasses.h"
#include "game/track/ItemBase.h"
#include "game/track/ItemManager.h"
#include "game/track/LapCollector.h"
#include "game/track/LevelAreaTrigger.h"
#include "game/track/LevelEditComponent.h"
#include "game/track/LevelManager.h"
#include "game/track/NpcLogic.h"
#include "game/track/OperateManager.h"
#include "game/track/RoadPath.h"
#include "game/track/WayPointManager.h"

namespace {

// Each enum gets a list of pairs, a text and its enumerator. C++ can't list the enumerators by
// itself, and the compiler doesn't notice a pair that is missing, so a new enumerator has to be
// added here by hand. The order of the pairs doesn't change the values, which come from the enum's
// declaration.
void RegisterTrackEnums() {
    // The registered name carries the prefix of a class, although in C++ the enum stands outside
    // of it. The same holds for RoadType and DriftStage below.
    RegisterEnum<Curve_Type>("WaypointGizmos.Curve_Type", {
                                                              {"no_curve", Curve_Type::no_curve},
                                                              {"tiny_left", Curve_Type::tiny_left},
                                                              {"slight_left", Curve_Type::slight_left},
                                                              {"medium_left", Curve_Type::medium_left},
                                                              {"large_left", Curve_Type::large_left},
                                                              {"branch_left", Curve_Type::branch_left},
                                                              {"tiny_right", Curve_Type::tiny_right},
                                                              {"slight_right", Curve_Type::slight_right},
                                                              {"medium_right", Curve_Type::medium_right},
                                                              {"large_right", Curve_Type::large_right},
                                                              {"branch_right", Curve_Type::branch_right},
                                                              {"circuitous", Curve_Type::circuitous},
                                                          });
    RegisterEnum<RoadType>("WaypointGizmos.RoadType", {
                                                          {"Unknown", RoadType::Unknown},
                                                          {"Straight", RoadType::Straight},
                                                          {"LeftCurved", RoadType::LeftCurved},
                                                          {"RightCurved", RoadType::RightCurved},
                                                      });
    // "Enter" is also a text of TriggerEvent.Cond_Type. A text is thus unique within its enum but
    // not across them, and has to be looked up together with the enum's name.
    RegisterEnum<DriftStage>("WaypointGizmos.DriftStage", {
                                                              {"None", DriftStage::None},
                                                              {"Enter", DriftStage::Enter},
                                                              {"Leave", DriftStage::Leave},
                                                          });
    // A C++ name can't begin with a digit, hence the underscore. The texts carry it too, so "2v2"
    // without it is not among them.
    RegisterEnum<TeamMode>("TeamMode", {
                                           {"Null", TeamMode::Null},
                                           {"_2v2", TeamMode::_2v2},
                                           {"_3v3", TeamMode::_3v3},
                                           {"_2v2v2", TeamMode::_2v2v2},
                                       });
    // Road_Guide is 0 and Road_Drift is 1 by their order in GuideMarks.h. This is the type of
    // LineObjectPrefab::flagType and of the entries in its lineTextureInfo.
    RegisterEnum<LineType>("LineType", {{"Road_Guide", LineType::Road_Guide}, {"Road_Drift", LineType::Road_Drift}});
    using Host = TriggerEvent::Host_Type;
    // This enum is nested in TriggerEvent in C++ as well; the dot in the text stands for the two
    // colons. The alias merely shortens the list.
    RegisterEnum<Host>("TriggerEvent.Host_Type", {
                                                     {"All", Host::All},
                                                     {"LocalPlayer", Host::LocalPlayer},
                                                     {"AIPlayer", Host::AIPlayer},
                                                     {"AINPC", Host::AINPC},
                                                 });
    using Cond = TriggerEvent::Cond_Type;
    RegisterEnum<Cond>("TriggerEvent.Cond_Type", {{"Enter", Cond::Enter}, {"Exit", Cond::Exit}, {"Stay", Cond::Stay}});
    using Type = TriggerEvent::Event_TYPE;
    // The texts repeat the enumerators letter by letter. Correcting the spelling of a text alone
    // would make it a different name, and a lookup by the old one would no longer find it.
    RegisterEnum<Type>("TriggerEvent.Event_TYPE", {
                                                      {"EnterActive", Type::EnterActive},
                                                      {"EnterReady", Type::EnterReady},
                                                      {"EnterDone", Type::EnterDone},
                                                      {"ReadyOrDone", Type::ReadyOrDone},
                                                      {"OpenLight", Type::OpenLight},
                                                      {"CloseLight", Type::CloseLight},
                                                      {"ActiveCtrlList", Type::ActiveCtrlList},
                                                      {"UnActiveCtrlList", Type::UnActiveCtrlList},
                                                      {"ActiveOperateIndicate", Type::ActiveOperateIndicate},
                                                      {"UnActiveOperateIndicate", Type::UnActiveOperateIndicate},
                                                      {"StartNPCCar", Type::StartNPCCar},
                                                      {"StopNPCCar", Type::StopNPCCar},
                                                      {"HitStartOperate", Type::HitStartOperate},
                                                      {"HitStopOperate", Type::HitStopOperate},
                                                      {"StartDuidePost", Type::StartDuidePost},
                                                      {"StopDuidePost", Type::StopDuidePost},
                                                  });
    // "Null" is an ordinary text with an enumerator of its own, not the absence of a value.
    RegisterEnum<OperateBtnType>("SingleRaceView.OperateBtnType", {
                                                                      {"Null", OperateBtnType::Null},
                                                                      {"LeftSteer", OperateBtnType::LeftSteer},
                                                                      {"RightSteer", OperateBtnType::RightSteer},
                                                                      {"Brake", OperateBtnType::Brake},
                                                                      {"Nitro", OperateBtnType::Nitro},
                                                                  });
    RegisterEnum<OperateType>("SingleRaceView.OperateType", {{"Dot", OperateType::Dot}, {"Dash", OperateType::Dash}});
    // The sides are called "Left" and "Right" here but "LeftSteer" and "RightSteer" in
    // OperateBtnType, so the texts of one enum can't be used for the other, though "Null" and
    // "Nitro" occur in both.
    RegisterEnum<VoiceType>("SingleRaceView.VoiceType", {
                                                            {"Null", VoiceType::Null},
                                                            {"Left", VoiceType::Left},
                                                            {"Right", VoiceType::Right},
                                                            {"LeftBrake", VoiceType::LeftBrake},
                                                            {"RightBrake", VoiceType::RightBrake},
                                                            {"Nitro", VoiceType::Nitro},
                                                        });
}

// The classes here are registered under exactly their C++ names.
void RegisterGraph() {
    RegisterClass<ToneMappingSetting>("ToneMappingSetting");
    RegisterClass<RoadAssetPoint>("RoadAssetPoint");
    RegisterClass<RoadAssetList>("RoadAssetList");
    RegisterClass<RoadCurve>("RoadCurve");
    RegisterClass<RoadJumpboard>("RoadJumpboard");
    RegisterClass<WaypointJumpboard>("WaypointJumpboard");
    RegisterClass<RoadSectionInfo>("RoadSectionInfo");
    RegisterClass<RoadSectionPerformInfo>("RoadSectionPerformInfo");
    RegisterClass<BranchInfo>("BranchInfo");
    // The class whose name is the prefix of three enums registered by RegisterTrackEnums.
    RegisterClass<WaypointGizmos>("WaypointGizmos");
    RegisterClass<WayPointManager>("WayPointManager");
    RegisterClass<LapCollector>("LapCollector");
}

}  // namespace

// A new track class needs its line here or in RegisterGraph, and its header among the includes
// above, since the template has to know the type.
void RegisterTrackClasses() {
    RegisterTrackEnums();
    RegisterGraph();
    RegisterClass<LevelAICar>("LevelAICar");
    RegisterClass<LevelNPCCar>("LevelNPCCar");
    RegisterClass<LevelObj>("LevelObj");
    // A nested class is written with a dot, as the nested enums are.
    RegisterClass<LevelManager::MeshInfo>("LevelManager.MeshInfo");
    RegisterClass<LevelManager>("LevelManager");
    RegisterClass<PathPoint>("PathPoint");
    RegisterClass<RoadPath>("RoadPath");
    RegisterClass<NpcLogic>("NpcLogic");
    RegisterClass<ItemBase>("ItemBase");
    RegisterClass<ItemManager>("ItemManager");
    RegisterClass<TriggerEvent>("TriggerEvent");
    RegisterClass<LevelAreaTrigger>("LevelAreaTrigger");
    // Registered with a prefix, like the operate enums above, while the C++ struct stands on its
    // own.
    RegisterClass<OperateData>("SingleRaceView.OperateData");
    RegisterClass<LineData>("LineData");
    // Its fields are named in its Describe in GuideMarks.cpp, as are those of GuideInitHelp. A new
    // field is added there and needs no change here. GuideMarks itself has no Describe and is not
    // registered.
    RegisterClass<LineObjectPrefab>("LineObjectPrefab");
    RegisterClass<GuideInitHelp>("GuideInitHelp");
    RegisterClass<OperateManager>("OperateManager");
    RegisterClass<BornPoint>("BornPoint");
    RegisterClass<LevelEditComponent>("LevelEditComponent");
}
