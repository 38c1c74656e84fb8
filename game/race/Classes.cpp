/*
 * Makes the enums and classes of races known to the class system under fixed names, and connects
 * the driving code with the sending of race messages. The names are plain strings, separate from
 * the C++ identifiers: renaming a type or enumerator in C++ does not rename it here, and whoever
 * uses the old string depends on it staying as it is, odd spellings such as "ShadowRaceModle"
 * included.
 */
#include "engine/classes/Describe.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveBase.h"
#include "game/core/GameClasses.h"
#include "game/race/AutoTestManager.h"
#include "game/race/CheckRenderByCamera.h"
#include "game/race/CompleteRaceAnim.h"
#include "game/race/GhostSpawnInfoManager.h"
#include "game/race/ModuleSingleRace.h"
#include "game/race/OpeningCinematicAnimator.h"
#include "game/race/OperateFeedbackAni.h"
#include "game/race/PVEDialogView.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/race/RecordBrowseCamera.h"
#include "game/race/RecordManager.h"
#include "game/race/ShadowRaceModle.h"
#include "game/race/TaskModule.h"
#include "game/race/TestStart.h"

void RegisterRaceClasses() {
    // The member is static, so this one assignment serves all objects of CarDriveBase. It has to
    // be done before a car wants to send its actions through it.
    CarDriveBase::sendToOthers = &ModuleSingleRace::MsgBattlePerson_SendActionInfo_Req;

    // Each name is paired with its value explicitly, so the order of the lines carries no meaning.
    // A new enumerator needs a line of its own here, or it stays unknown by name.
    RegisterEnum<RaceType>("RaceType", {
                                           {"eNone", RaceType::eNone},
                                           {"eTestRace", RaceType::eTestRace},
                                           {"eRecordRace", RaceType::eRecordRace},
                                           {"eSingleRace", RaceType::eSingleRace},
                                           {"eRacing", RaceType::eRacing},
                                           {"eTimeTrial", RaceType::eTimeTrial},
                                           {"eDrift", RaceType::eDrift},
                                           {"eNitrogen", RaceType::eNitrogen},
                                           {"eProps", RaceType::eProps},
                                           {"ePVERace", RaceType::ePVERace},
                                           {"eNoobGuideRace", RaceType::eNoobGuideRace},
                                           {"eMultiRace", RaceType::eMultiRace},
                                           {"eSpeedMulti", RaceType::eSpeedMulti},
                                           {"eItemMulti", RaceType::eItemMulti},
                                           {"eGhostTrainRace", RaceType::eGhostTrainRace},
                                           {"eAutoTestGhostRace", RaceType::eAutoTestGhostRace},
                                           {"eFake", RaceType::eFake},
                                       });
    RegisterEnum<RaceStatus>("RaceStatus", {
                                               {"eNone", RaceStatus::eNone},
                                               {"eAwake", RaceStatus::eAwake},
                                               {"ePrepareForStart", RaceStatus::ePrepareForStart},
                                               {"eRaceStartAnimation", RaceStatus::eRaceStartAnimation},
                                               {"eStartCountDown", RaceStatus::eStartCountDown},
                                               {"eRacingContinue", RaceStatus::eRacingContinue},
                                               {"eRaceOver", RaceStatus::eRaceOver},
                                           });
    // The test's scripts reach FindNode, ParentPanel and TriggerNode through this name.
    RegisterClass<AutoTestManager>("AutoTestManager");
    RegisterClass<SceneStatus>("SceneStatus");
    RegisterClass<RaceMode>("RaceMode");
    RegisterClass<RaceBase>("RaceBase");
    RegisterClass<RecordFileData>("RecordFileData");
    RegisterClass<RecordManager>("RecordManager");
    using LookType = RecordBrowseCamera::LookType;
    // The enum is nested in RecordBrowseCamera, and its registered name carries the class in
    // front, which keeps it apart from another LookType.
    RegisterEnum<LookType>("RecordBrowseCamera.LookType",
                           {
                               {"eLookCarAtFixPoint", LookType::eLookCarAtFixPoint},
                               {"eLookForwardAtCarSide", LookType::eLookForwardAtCarSide},
                               {"eLookBackAtCarFront", LookType::eLookBackAtCarFront},
                               {"eLookDownAtCarTop", LookType::eLookDownAtCarTop},
                           });
    RegisterClass<RecordBrowseCamera>("RecordBrowseCamera");
    RegisterClass<ShadowRaceModle>("ShadowRaceModle");
    RegisterClass<TaskModule>("TaskModule");
    RegisterClass<CompleteRaceAnim>("CompleteRaceAnim");
    // Needed beside CompleteRaceAnim: the animation events name their operations as text, "Finish"
    // or "ShowStat" for instance, and this is the class that describes operations with those
    // names.
    RegisterClass<CompleteRaceAnimCall>("CompleteRaceAnimCall");
    RegisterClass<OperateFeedbackAni>("OperateFeedbackAni");
    RegisterClass<PVEDialogView>("PVEDialogView");
    RegisterClass<OpeningCinematicAnimator>("OpeningCinematicAnimator");
    // AutoTestRace empties the manager, calls a script and then reads the list that the script has
    // filled, so scripts need both the entry and its manager.
    RegisterClass<GhostSpawnInfo>("GhostSpawnInfo");
    RegisterClass<GhostSpawnInfoManager>("GhostSpawnInfoManager");
    RegisterClass<TestStart>("TestStart");
    RegisterClass<CheckRenderByCamera>("CheckRenderByCamera");
    RegisterClass<TimerTrigger>("TimerTrigger");
}
