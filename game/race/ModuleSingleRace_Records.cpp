// The records that the race's messages carry: a car's state, and what a driver did.
#include <cmath>

#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/cars/CarDriveBase.h"
#include "game/cars/CarStatisticInfo.h"
#include "game/core/GameConfig.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/Requests.h"
#include "game/net/UDPNetManager.h"
#include "game/physics/CarDynamicSystem.h"
#include "game/physics/CarPhysicBehaviour.h"
#include "game/physics/CarPhysicSystem.h"
#include "game/player/PlayerInfo.h"
#include "game/player/RacePlayerManager.h"
#include "game/race/ModuleSingleRace.h"
#include "game/race/PVERace.h"
#include "game/race/RaceMode.h"
#include "game/race/ShadowRaceModle.h"
#include "game/race/TaskModule.h"
#include "game/shop/ChapterManager.h"
#include "game/track/LapCollector.h"
#include "messages/battle.pb.h"
#include "messages/chapter.pb.h"
#include "messages/ids.pb.h"

using namespace ClientMessage;
using Action = SProto_BattlePersonAction;

namespace {

// Turns s into ms or m into mm: 1.5 gives 1500. Negative values become 0, since converting a
// negative float to an unsigned integer is undefined in C++.
uint32_t Thousandths(float value) { return uint32_t(std::max(value * 1000, 0.0f)); }

void Write(Action::Vector3& to, Vector3 from) { to.set_x(from.x), to.set_y(from.y), to.set_z(from.z); }
void Write(Action::Quaternion& to, Quaternion from) {
    to.set_w(from.w), to.set_x(from.x), to.set_y(from.y), to.set_z(from.z);
}

// WriteForceModel may replace the roll's time and angle afterwards, so with that model these two
// fields mean something else.
void WriteJump(Action::JumpData& to, const CarJumpCalcData& jump) {
    to.set_rolltype(uint32_t(jump.rollType));
    to.set_rollangle(jump.rollAngle);
    to.set_rolltime(jump.rollTime);
    to.set_rollcountdown(jump.rollCountDown);
    to.set_rollspeed(jump.rollingSpeed);
    to.set_rollattenuation(jump.rollingAttenuation);
}

void WritePhysics(Action::PhyData& to, const CarDynamicSystem& physics) {
    const CarStateData& state = physics.CarDataCurrentFrame();
    to.set_carejectingnitrolevel(state.carEjectingNitroLevel);
    to.set_carnitrovolumeremain(state.carNitroVolumeRemain);
    to.set_carrunningstate(uint32_t(state.carRunningState));
    to.set_needblendonnitrostopdrifting(physics.NeedBlendOnNitroStopDrifting());
    to.set_needwaitreleasehandbrake(physics.NeedWaitReleaseHandbrake());
}

/// What the force-based model knows better; its chassis' fourth figure travels as the roll's time.
void WriteForceModel(Action& action, CarPhysicBehaviour& behaviour) {
    // Must run after the common fields are written, because it replaces the velocity, the
    // steering, two jump fields and the car's state with the model's own figures.
    CarPhysicSystem& model = behaviour.CarPhysicSys();
    Quaternion chassis = model.GetChassisRotation();
    Write(*action.mutable_currentcarvelocity(), behaviour.CarDataState().Velocity);
    // A quaternion has four figures and this field three, so x, y and z go here and w goes into
    // the roll's time below. Whoever reads the message has to put them together again.
    Write(*action.mutable_carsteering(), Vector3{chassis.x, chassis.y, chassis.z});
    action.mutable_jumpdata()->set_rolltime(chassis.w);
    action.mutable_jumpdata()->set_rollangle(behaviour.CarDataState().carSteeringAngle);
    // Replaces the flags with the model's single state value. A reader must know which model the
    // sender uses before taking this number apart.
    action.set_carstate(uint32_t(model.CurRunState()));
}

}  // namespace

// --- where the player's car is --------------------------------------------------------------------------------------

MsgBattlePerson_SendActionInfo_Req& ModuleSingleRace::GetSyncReq() {
    // Made at the first call and kept until the program ends. It is reused, so a field that isn't
    // written again still holds the value of the previous car or frame; a field that is set only
    // sometimes needs clearing.
    static ClientMessage::MsgBattlePerson_SendActionInfo_Req msgObj;
    return msgObj;
}

void ModuleSingleRace::MsgBattlePerson_SendActionInfo_Req(BaseCar& carScript) {
    CarDriveBase* keys = carScript.GetCarDrive();
    CarDynamicSystem* physics = carScript.GetCarDynamicSystem();
    auto sender = RacePlayerManager::instance()->GetPlayerByPDBID(PlayerInfo::PDBID());
    // Nothing is sent unless the network is on, the car has its net data, its controls and its
    // physics, and the player is in the list of racers. The last is needed even for a robot,
    // because the player's PersonSID goes out as the sender.
    if (!GameConfig::Instance()->UseNetWork || !carScript.CarNetInfo || !keys || !physics || !sender) return;
    const CarStateData& state = carScript.GetCarStageData();
    const CarJumpCalcData& jump = carScript.GetJumpData();
    Action& action = *GetSyncReq().mutable_action();
    // The id of the car that is described, which for a robot differs from the player who sends it.
    action.set_pdbid(carScript.CarNetInfo->pdbid);
    // One bit for each key, the throttle lowest. Throttle, left and nitro together give 1 + 8 + 32
    // = 41. The shift binds tighter than the bar, so no brackets are needed.
    action.set_inputstate(uint32_t(keys->hasThrottle | keys->hasBrake << 1 | keys->hasHandBrake << 2 |
                                   keys->hasLeft << 3 | keys->hasRight << 4 | keys->hasNitro << 5 |
                                   keys->hasTurbo << 6));
    // Packed in the same way: a car that drifts while jumping gives 2 + 4 = 6. The order of the
    // bits is part of the message, so new flags belong at the upper end.
    action.set_carstate(uint32_t(state.isCarOnCollision | state.isCarDrifting << 1 | jump.isJumping << 2 |
                                 physics->IsCarDeadAndFreeze() << 3 | physics->IsCarRealInAir() << 4 |
                                 state.isInJumpingBoardRange << 5));
    Write(*action.mutable_currentcarvelocity(), state.velocity);
    Write(*action.mutable_carpostion(), carScript.Place().Position());
    Write(*action.mutable_carquaternion(), carScript.Place().Rotation());
    LapCollector* laps = carScript.GetLapCollector();
    // A car without a lap collector, or with a negative index, reports point 0; a cast of -1 would
    // give a huge unsigned number.
    action.set_waypointid(uint32_t(laps ? std::max(0, laps->PointIndex()) : 0));
    // Not a direction in space: three separate steering figures share the fields of one vector.
    Write(*action.mutable_carsteering(), Vector3{state.carSteering, state.carMaxSteeringAngle, state.curRotSpeed});
    WriteJump(*action.mutable_jumpdata(), jump);
    // Placed after the writes above, whose values it replaces in part. Moved further up, it would
    // be overwritten by them.
    if (GameConfig::Instance()->useForceForCalculate && carScript.CarPhxBehaviour)
        WriteForceModel(action, *carScript.CarPhxBehaviour);
    WritePhysics(*action.mutable_phydata(), *physics);

    RaceState* race = RaceState::Current();
    // The race clock in ms: 90.25 s gives 90250, and 0 without a race.
    action.set_totaltickcount(race ? Thousandths(race->RaceTime()) : 0);
    // Not the frame's number but the distance to the last state sent for this car: frame 126 after
    // 120 gives 6. The next line must follow, not precede, or the result would be 0 each time.
    action.set_frameid(race ? uint32_t(race->raceFrame - keys->lastSendFrame) : 0);
    if (race) keys->lastSendFrame = race->raceFrame;
    Trace("发送", MSG_BATTLEPERSON_SENDACTIONINFO_REQ, GetSyncReq());
    // Goes by UDP, unlike the other requests of a race. The bytes are encoded at once, so the
    // shared object is free for the next car.
    UDPNetManager::SendMessageToServer(MSG_BATTLEPERSON_SENDACTIONINFO_REQ, sender->PersonSID,
                                       EncodeMessage(GetSyncReq()));
}

// --- what a driver did ----------------------------------------------------------------------------------------------

void ModuleSingleRace::FillPlayerInfo(PropdataList& propLst, const CarStatisticInfo& done, int rank) {
    // Drops the fraction: 12.9 gives 12. Lengths and speeds use this, times go out in ms.
    auto whole = [](float value) { return int(std::floor(value)); };
    auto milliseconds = [](float seconds) { return int(Thousandths(seconds)); };
    // All figures are brought to int here, because one loop writes them as int_value below. To
    // send another figure, add a line with its id.
    const std::pair<EN_BATTLE_RESULT, int> figures[] = {
        {EN_BATTLE_RESULT_DRIFT_NUM, done.DriftingCount},
        {EN_BATTLE_RESULT_NITROGEN_NUM, done.NitroLV1EjectingCount},
        {EN_BATTLE_RESULT_TWICENITROGEN_NUM, done.NitroLV2EjectingCount},
        {EN_BATTLE_RESULT_LEAP_NUM, done.JumpingCount},
        {EN_BATTLE_RESULT_DRIFT_ONCE_LENGTH, whole(done.MaxDistanceOneDrifting)},
        {EN_BATTLE_RESULT_NITROGEN_ONCE_TIME, milliseconds(done.MaxTimeOneNitroLV1Ejecting)},
        {EN_BATTLE_RESULT_TWICENITROGEN_ONCE_TIME, milliseconds(done.MaxTimeOneNitroLV2Ejecting)},
        {EN_BATTLE_RESULT_LEAP_ONCE_LENGTH, whole(done.MaxDistanceOneJumping)},
        {EN_BATTLE_RESULT_DRIFT_TOTAL_LENGTH, whole(done.AccumulateDistanceOnDrifting)},
        {EN_BATTLE_RESULT_NITROGEN_TOTAL_TIME, milliseconds(done.AccumulateTimeOnNitroLV1Ejecting)},
        {EN_BATTLE_RESULT_TWICENITROGEN_TOTAL_TIME, milliseconds(done.AccumulateTimeOnNitroLV2Ejecting)},
        {EN_BATTLE_RESULT_LEAP_TOTAL_LENGTH, int(Thousandths(done.AccumulateDistanceOnJumping))},  // mm, unlike above
        {EN_BATTLE_RESULT_CASH_OUT_OTHER, done.HitOtherCarRollOverCount},
        {EN_BATTLE_RESULT_CAR_DESTORY, done.CarDeadCount},
        {EN_BATTLE_RESULT_CASH_NUM, done.HitCount},
        {EN_BATTLE_RESULT_COUNTDOWN, milliseconds(done.CountDown)},
        {EN_BATTLE_RESULT_TURBOEJECTIONG, done.TurboEjectiongCount},
        {EN_BATTLE_RESULT_TRIGGERBOOST, done.TriggerBoostCount},
        {EN_BATTLE_RESULT_TEAM_RANKING, rank},
        {EN_BATTLE_RESULT_AVERAGE_SPEED, whole(done.FinishSpeedAverage)},
        {EN_BATTLE_RESULT_NITRO_TURBO, done.NitroLV1TurboEjectingCount},
        {EN_BATTLE_RESULT_TURBO_NITRO, done.TurboNitroLV1EjectingCount},
        {EN_BATTLE_RESULT_NITRO_TURBO_NITRO, done.NitroLV1TurboNitroLV2EjectingCount},
    };
    // The list may come from a message that is used again; without this, a second call would leave
    // each id in it twice.
    propLst.Clear();
    for (auto& [id, value] : figures) {
        Propdata& entry = *propLst.Add();
        entry.set_propid(uint32_t(id));
        entry.mutable_propvalue()->set_int_value(value);
    }
}

namespace {

/// Of the player's car, in ms; 0 for a run that doesn't count. The task view shows the time all the same.
uint32_t TakeOwnTime(bool isFinished) {
    // The controller can be used unchecked: this runs only when no robot was passed, and then the
    // caller has found the car through this same controller.
    uint32_t time = Thousandths(RaceMode::instance()->RaceController()->RaceTime());
    ShadowRaceModle& ghost = *ShadowRaceModle::instance();
    // With a ghost in use, the run counts only if the player came in first. A lost one is treated
    // like an unfinished run and yields 0, and the same assignment ends the use of the ghost.
    if (ghost.IsUseGhostCar && !ghost.isLocalPlayerFirst) isFinished = ghost.IsUseGhostCar = false;
    TaskModule::FailTimeShowFlag = isFinished;
    // The real time is kept for a run that doesn't count, because the return value no longer holds
    // it: after 75.5 s the server gets 0, while 75500 stays here.
    if (!isFinished) TaskModule::FailTime = time;
    return isFinished ? time : 0;
}

}  // namespace

void ModuleSingleRace::MsgBattlePerson_UpdatePersonRunData_Req(int teamRank, bool isLocalPlayerFinishRacing,
                                                               BaseCar* aiCar) {
    // Set before the checks below, so the state changes even when no data can be sent.
    ChapterManager::instance()->PVECompleteState = PVECompleteState::ePVEFinish;
    auto race = RaceMode::instance()->RaceController();
    Ref<BaseCar> car = aiCar;
    // With a robot its own car is reported; with null the player's car is taken from the race, if
    // there is one.
    if (!car && race && race->carObject) car = race->carObject->GetComponent<BaseCar>();
    // The id, the progress and the time are all read from these objects, so without one of them
    // nothing is sent.
    if (!car || !car->GetLapCollector() || !car->CarNetInfo) return;
    const LapCollector& laps = *car->GetLapCollector();

    ClientMessage::MsgBattlePerson_UpdatePersonRunData_Req request;
    request.set_pdbid(car->CarNetInfo->pdbid);
    SProto_BattlePersonRetData& figures = *request.mutable_retdata();
    float length = laps.TotalLength();
    // In ten-thousandths of the whole way: 750 of 1000 gives 7500. A track of length 0 gives 0
    // instead of a division by zero, and a negative distance is raised to 0.
    figures.set_runprogress(length > 0 ? uint32_t(std::max(laps.matchStatus.curDrivingDist / length * 10000, 0.0f))
                                       : 0);
    Log::Info("【" + car->PlayerName + "比赛结束时的进度为" + ToText(figures.runprogress()) + "】");
    FillPlayerInfo(*figures.mutable_operdatalist(), *car->CarRacingStatisticInfo(), teamRank);
    // A robot's time comes from its own laps. The player's comes from the race clock and may be
    // turned into 0 by TakeOwnTime.
    figures.set_usetickcount(aiCar ? Thousandths(laps.matchStatus.raceTime) : TakeOwnTime(isLocalPlayerFinishRacing));

    Trace("发送", MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, request);
    // Built by hand instead of through Send, because the same message object is handed to
    // DoPreWait after it has gone out.
    auto msg = std::make_shared<NetMsg>(MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, EncodeMessage(request));
    NetManager::SendMessageToServer(msg);
    // Only the player's own data are waited on; OnBattleResult ends that wait. Robots are reported
    // without it, so several can be sent in a row.
    if (!aiCar) NetReconnectHandler::instance()->DoPreWait(msg->TcpType, msg, false);
}

void ModuleSingleRace::MsgChapter_OnStageFinish_Req(int teamRank) {
    // The cast gives null for any other kind of race, so outside the campaign nothing is sent and
    // FinishTime stays untouched.
    auto race = std::dynamic_pointer_cast<PVERace>(RaceMode::instance()->RaceController());
    if (!race || !race->localCarScript || !race->localCarScript->GetLapCollector()) return;
    float seconds = race->localCarScript->GetLapCollector()->matchStatus.raceTime;
    const CarStatisticInfo& done = *race->localCarScript->CarRacingStatisticInfo();
    // Kept in ms and also for a run that wasn't finished, while the request below carries 0 in
    // that case.
    ChapterManager::FinishTime = seconds * 1000;

    ClientMessage::MsgChapter_OnStageFinish_Req request;
    request.set_stageid(uint32_t(ChapterManager::CurrentStage));
    auto& result = *request.mutable_result();
    // 0 stands for a stage that wasn't finished; a finished one of 62.5 s gives 62500.
    result.set_tickcount(race->IsLocalPlayerFinishRacing ? Thousandths(seconds) : 0);
    result.set_ranking(uint32_t(done.Ranking));
    // The figures go along only with a time above 0. Otherwise the list stays empty, and the
    // server gets just the stage and the ranking.
    if (result.tickcount() != 0) FillPlayerInfo(*result.mutable_resultlist(), done, teamRank);
    Trace("发送", MSG_CHAPTER_ONSTAGEFINISH_REQ, request);
    auto msg = std::make_shared<NetMsg>(MSG_CHAPTER_ONSTAGEFINISH_REQ, EncodeMessage(request));
    NetManager::SendMessageToServer(msg);
    // Called only after the message was sent, and with the same object, so both refer to one
    // request.
    NetReconnectHandler::instance()->DoPreWait(msg->TcpType, msg, true);
}
