/*
 * Takes the player from the server's invitation to the results of a race. OnEnterBattleField
 * stores the server's address and starts the routine behind the handle connection, which connects,
 * shakes hands and then watches the line. OnBattleFieldInfo fills the list of players,
 * OnLoadingBattleField loads the track, and the later handlers move the race controller from
 * status to status. What they share lies in RacePlayerManager: the server's data and the players.
 * Some handlers compare the battlefield's id with the stored one, so the battlefield's data must
 * arrive before them.
 */
#include "game/race/ModuleSingleRace.h"

#include "engine/base/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Time.h"
#include "game/cars/BaseCar.h"
#include "game/core/GameConfig.h"
#include "game/core/GameMode.h"
#include "game/core/GlobalStrings.h"
#include "game/core/MessageIds.h"
#include "game/core/SceneChange.h"
#include "game/core/SceneHost.h"
#include "game/core/StringDecode.h"
#include "game/net/NetReconnect.h"
#include "game/net/NetReconnectHandler.h"
#include "game/net/Requests.h"
#include "game/net/UDPNetManager.h"
#include "game/player/PlayerInfo.h"
#include "game/player/RacePlayerManager.h"
#include "game/race/PVEDialogModule.h"
#include "game/race/RaceBase.h"
#include "game/race/RaceMode.h"
#include "game/render/FrameManager.h"
#include "game/services/ProfileCollector.h"
#include "game/shop/ChapterManager.h"
#include "game/shop/PVPCreatMapManager.h"
#include "game/shop/PVPHallRoomMate.h"
#include "game/tables/TableRows.h"
#include "game/track/LapCollector.h"
#include "game/ui/MessageBox.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "messages/battle.pb.h"
#include "messages/chapter.pb.h"
#include "messages/ids.pb.h"

using namespace ClientMessage;

namespace {

constexpr int patience = 10;           ///< s for connecting
constexpr int longestWait = 25;        ///< s on the grid; the server waits less for the others
constexpr int mostRacers = 6;          ///< start slots of a track
constexpr float timeAfterWinner = 10;  ///< s, until the server says otherwise
uint32_t loadedField = 0;              ///< the battlefield whose track was loaded last
RoutineHandle connection;              ///< makes it, then watches it

RacePlayerManager& Players() { return *RacePlayerManager::instance(); }
BattleServerInfo& Server() { return Players().GetBattleServerInfo(); }
std::shared_ptr<RaceBase> Race() { return RaceMode::instance()->RaceController(); }

// Compares positions in the enum, so it depends on the order of RaceType: each value between the
// two bounds counts as online.
bool IsOnlineRace() {
    RaceType type = RaceMode::instance()->CurRaceType;
    return type >= RaceType::eMultiRace && type <= RaceType::eItemMulti;
}

/// The player races others at this moment: no server may take him elsewhere.
bool IsRacingOnline() {
    auto race = Race();
    return race && IsOnlineRace() && race->CurrentRaceStatus() > RaceStatus::eNone && !race->isMatchOver &&
           NetManager::netState[TCPType::BATTLE] == NetState::CONNECTED;
}

void TellThatServerIsGone() { MessageBox::ShowMsgBox(idNoBattleServer, {}, {}, 3); }

/// Without its server nobody would ever end the race. When the gate has gone as well, that one's watch tells the player.
Routine WatchBattleServer() {
    float waited = 0;  // s; of frames, so that a client doesn't take its own sleep for the server's silence
    while (NetManager::IsLineAlive(TCPType::BATTLE) && waited < longestWait) {
        // Only an unbroken wait on the grid counts. In any other status the sum falls back to 0,
        // so 20 s of waiting, a moment of racing and 10 s more don't reach the limit of 25.
        bool isWaiting = Race() && IsOnlineRace() && Race()->CurrentRaceStatus() == RaceStatus::eRaceStartAnimation;
        waited = isWaiting ? waited + Time::FrameTime() : 0;
        co_await NextFrame();
    }
    // The gate is looked at a second later, so that a failure which takes both lines shortly after
    // each other is seen as one. A scene change that is still running is also waited for, because
    // another one may be started below.
    co_await Seconds(1);
    while (SceneChange::isRunning) co_await NextFrame();
    if (!NetManager::IsLineAlive(TCPType::GATE)) co_return;
    // DisconnectToBattleGateServer would be wrong here: it stops the handle connection, and this
    // routine runs under that handle, so the steps below would be lost.
    NetManager::DisConnect(TCPType::BATTLE);
    if (GameMode::Current() == RaceMode::instance()) SceneChange::LoadScene(DravikSceneConfig::GARAGE_02);
    ModuleSingleRace::DisconnectToBattleServerUDP();
    TellThatServerIsGone();
}

// Serves both the racers of a battlefield and the player of a campaign stage. A skin's slot is its
// position in the server's list, so the order of that list matters.
void FillCar(NetPlayerInfo& player, const SProto_BattleVehicleInfo& car) {
    player.modelId = int(car.cartype());
    player.VehicleSID = car.vehiclesid();
    for (auto& property : car.proplist()) player.SetCarProperty(int(property.propid()), property.propvalue());
    for (int slot = 0; slot < car.paintinfo().proplist_size(); ++slot)
        player.SetCarSkin(slot, car.paintinfo().proplist(slot));
}

}  // namespace

void ModuleSingleRace::RegisterNetmsgFunc(bool bRegist) {
    // The same table serves for adding and for removing the handlers, as bRegist says. A new
    // message needs its line only here.
    SetHandlers(bRegist, {{MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES, OnEnterBattleField},
                          {MSG_BATTLEGATE_CLIENT_HANDSHAKE_RES, OnHandShake},
                          {MSG_BATTLEPERSON_SENDUDPADDRESS_RES, OnUDPAddress},
                          {MSG_BATTLEFIELD_SENDBATTLEFIELDINFO_RES, OnBattleFieldInfo},
                          {MSG_BATTLEFIELD_PERSONJOIN_RES, OnPersonJoin},
                          {MSG_BATTLEFIELD_PERSONLEAVE_RES, OnPersonLeave},
                          {MSG_BATTLEFIELD_PLAYINGOVER_RES, OnPlayingOver},
                          {MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES, OnLoadingBattleField},
                          {MSG_BATTLEFIELD_PLAYANIMATION_RES, OnPlayAnimation},
                          {MSG_BATTLEFIELD_PRESTARTCOUNTDOWN_RES, OnPreStartCountDown},
                          {MSG_BATTLEFIELD_PLAYINGSTART_RES, OnPlayingStart},
                          {MSG_BATTLEGATE_CLIENT_SENDKICKOUTREASON_RES, OnKickOutReason},
                          {MSG_BATTLEFIELD_SENDBATTLERESULT_RES, OnBattleResult},
                          {MSG_BATTLEFIELD_PLAYINGOVERCOUNTDOWN_RES, OnPlayingOverCountDown},
                          {MSG_BATTLEPERSON_BATTLERUNOVER_RES, OnBattleRunOver},
                          {MSG_BATTLEPERSON_SENDACTIONINFO_RES, OnActionInfo},
                          {MSG_CHAPTER_ENTERSTAGE_RES, OnEnterStage}});
}

void ModuleSingleRace::Trace(const char* what, uint32_t id, const google::protobuf::Message& message) {
    Ref<GameConfig> config = GameConfig::Instance();
    if (!config || !config->debug_network) return;
    // Works on a copy of the same message type, because the token is removed before printing and
    // the message itself must keep it for its reader or for the server. The field is looked up by
    // name, which gives null for types without a token, so one function serves them all.
    std::unique_ptr<google::protobuf::Message> shown(message.New());
    shown->CopyFrom(message);
    if (auto* secret = shown->GetDescriptor()->FindFieldByName("token"))
        shown->GetReflection()->ClearField(shown.get(), secret);
    Log::Warning(what + (" " + ToText(id) + " " + NetMsg::NameOf(id) + " ") + shown->ShortDebugString());
}

// For requests that need no further handling. Those whose message object is needed again after
// sending, or which go by UDP, call Trace themselves.
void ModuleSingleRace::Send(uint32_t id, const google::protobuf::Message& request) {
    Trace("发送", id, request);
    SendRequest(id, request);
}

// --- the way to the race --------------------------------------------------------------------------------------------

void ModuleSingleRace::OnEnterBattleField(const NetMsgPtr& msg) {
    auto way = Read<MsgBattleField_EnterBattleField_Res>(msg);
    // Checked before anything is changed, so the running race keeps its server data, its
    // connection and its watch.
    if (IsRacingOnline()) return Log::Warning("another battle begins while this one runs: it does without us");
    ServerTimeoutHandler::HandleResponse();
    BattleServerInfo& server = Server();
    // Clears what the last battle left, such as its BattleFieldSID and MapID. This message brings
    // only the way to the server; those two follow in OnBattleFieldInfo.
    server.Reset();
    server.battleserverid = way.battleserverid();
    server.battlefieldid = way.battlefieldid();
    server.token = way.token();
    server.battlegateip = way.battlegateip();
    server.battlegateport = way.battlegateport();
    // Forgets the last track, so that a battlefield whose id equals the earlier one is loaded all
    // the same.
    loadedField = 0;
    // Ends the earlier attempt or watch first. Otherwise the old watch could see the line drop
    // while the new connection is made, and send the player back to the garage.
    connection.Stop();
    connection = SceneHost::Instance()->StartRoutine(ConnectToBattleGateServer());
}

Routine ModuleSingleRace::ConnectToBattleGateServer() {
    // A line left from an earlier battle is closed before the new one is opened; the channel for
    // battles is a single one.
    if (NetManager::netState[TCPType::BATTLE] != NetState::DISCONNECT) NetManager::DisConnect(TCPType::BATTLE);
    NetManager::lastReceivePingPacketTime = Time::RealTime();
    // A copy, since the shared data can be changed by messages while this routine waits between
    // frames.
    const BattleServerInfo server = Server();
    auto connect = NetManager::Connect(TCPType::BATTLE, server.battlegateip, int(server.battlegateport));
    // Measured on the real clock, so slow frames don't lengthen the wait: it ends after 10 s
    // whatever the frame rate.
    double end = Time::RealTime() + patience;
    while (connect && !connect->IsDone() && Time::RealTime() < end) co_await NextFrame();
    // Covers both a connection that could not be begun and one that took too long. The half-open
    // line is closed before the player is told, and no watch starts.
    if (!connect || !connect->IsDone()) {
        NetManager::DisConnect(TCPType::BATTLE);
        TellThatServerIsGone();
        co_return;
    }
    Log::Info("连接战斗服成功, ip = " + server.battlegateip + ", port = " + ToText(server.battlegateport));
    // Set a second time because connecting may have taken up to 10 s, which would otherwise look
    // like silence of the server.
    NetManager::lastReceivePingPacketTime = Time::RealTime();
    MsgBattleGate_Client_HandShake_Req();
    // The watch runs inside this routine, so stopping the one handle ends the connecting or the
    // watching, whichever is under way.
    co_await WatchBattleServer();
}

void ModuleSingleRace::MsgBattleGate_Client_HandShake_Req() {
    ClientMessage::MsgBattleGate_Client_HandShake_Req request;
    request.set_battleserverid(Server().battleserverid);
    request.set_battlefieldid(Server().battlefieldid);
    request.set_token(Server().token);
    request.set_pdbid(PlayerInfo::PDBID());
    Send(MSG_BATTLEGATE_CLIENT_HANDSHAKE_REQ, request);
}

void ModuleSingleRace::DisconnectToBattleGateServer() {
    // Comes before the line is closed, or the watch would take this wanted farewell for a lost
    // server and show its message. It is also done when there is no connection yet, which cancels
    // one that is still being made.
    connection.Stop();
    if (NetManager::netState[TCPType::BATTLE] != NetState::CONNECTED) return;
    NetManager::lastReceivePingPacketTime =
        Time::RealTime();  // the gate's watch must not take this for its own silence
    NetManager::DisConnect(TCPType::BATTLE);
    NetManager::lastReceivePingPacketTime = Time::RealTime();
}

void ModuleSingleRace::DisconnectToBattleServerUDP() {
    if (UDPNetManager::netState != NetState::DISCONNECT) UDPNetManager::DisConnect();
}

void ModuleSingleRace::OnHandShake(const NetMsgPtr& msg) {
    Server().clientid = Read<MsgBattleGate_Client_HandShake_Res>(msg).clientid();
    // The client's id is stored first, so it is already there for whatever goes on once the
    // handshake counts as finished.
    NetReconnect::instance()->FinishHandShake(TCPType::BATTLE);
}

void ModuleSingleRace::OnKickOutReason(const NetMsgPtr& msg) { Read<MsgBattleGate_Client_SendKickOutReason_Res>(msg); }

void ModuleSingleRace::OnUDPAddress(const NetMsgPtr& msg) {
    auto address = Read<MsgBattlePerson_SendUDPAddress_Res>(msg);
    // A new address replaces the old one: an open UDP line is closed before the next is opened.
    DisconnectToBattleServerUDP();
    // Stays false when Connect is left early inside Guarded, so that case ends in the same message
    // to the player as a refused connection.
    bool isOpen = false;
    Guarded("the battle server's address",
            [&] { isOpen = UDPNetManager::Connect(address.udpip(), int(address.udpport())); });
    if (isOpen) return;
    ProfileCollector::instance()->WriteLogOnStepLoading(" - 设置战斗服UDP连接失败!");
    MessageBox::ShowMsgBox(idNoBattleServer, {}, {}, 1.5f);
}

void ModuleSingleRace::OnBattleFieldInfo(const NetMsgPtr& msg) {
    auto field = Read<MsgBattleField_SendBattleFieldInfo_Res>(msg);
    Server().BattleFieldSID = field.battlefieldsid();
    Server().BattlePlayID = field.battleinfo().battleplayid();
    Server().MapID = field.battleinfo().mapid();
    auto& players = Players().GetNetPlayerInfos();
    // The message carries the whole field, so the list is built anew. Were it not emptied, a
    // second message would add everybody again and soon reach the limit of racers.
    players.Clear();
    for (auto& person : field.personlist()) {
        // Checked before each entry: with eight persons the first six get in and the last two are
        // left out. If the player is among those, the error below reports it.
        if (players.Count() == mostRacers) break;
        auto player = std::make_shared<NetPlayerInfo>();
        player->pdbid = person.pdbid();
        player->playerName = StringDecode::PlayerName(person.personname());
        player->m_sex = person.sex();
        player->m_level = person.personlevel();
        player->PersonSID = person.personsid();
        player->SystemPersonFlag = person.systempersonflag();
        // The id decides which entry is the player's own.
        player->isLocalCar = person.pdbid() == PlayerInfo::PDBID();
        FillCar(*player, person.carinfo());
        Players().AddNetPlayerInfo(player);
    }
    if (!Players().GetPlayerByPDBID(PlayerInfo::PDBID())) Log::Error("没有收到服务器下发的本地玩家车信息。。。");
}

void ModuleSingleRace::OnPersonJoin(const NetMsgPtr& msg) {
    auto person = Read<MsgBattleField_PersonJoin_Res>(msg);
    auto player = Players().GetPlayerByPDBID(person.pdbid());
    // Somebody who isn't in the battlefield's list is ignored; this message alone brings no car
    // data to build a racer from.
    if (!player) return;
    // The id must be renewed even while there is no car yet: OnPersonLeave finds the car by it,
    // and the player's own one goes out with each state sent by UDP.
    player->PersonSID = person.personsid();
    if (player->car) player->car->OnJoin();
}

void ModuleSingleRace::OnPersonLeave(const NetMsgPtr& msg) {
    auto person = Read<MsgBattleField_PersonLeave_Res>(msg);
    if (auto car = Players().GetPlayerCarByPersonSID(person.personsid())) car->OnLeave();
}

void ModuleSingleRace::OnLoadingBattleField(const NetMsgPtr& msg) {
    uint32_t field = Read<MsgBattlePerson_LoadingBattleField_Res>(msg).battlefieldsid();
    // Passes over another battlefield's message and a repeated one, which would load the running
    // track again. It relies on OnBattleFieldInfo having stored the id before.
    if (field != Server().BattleFieldSID || field == loadedField) return;
    ServerTimeoutHandler::HandleResponse();
    const AutodromeMapData* map = PVPCreatMapManager::instance()->GetAutodromeInfo(int(Server().MapID));
    if (map) {
        // Noted only once the track is known, so after an unknown MapID a later message for the
        // same battlefield may try again.
        loadedField = field;
        SceneChange::LoadScene(map->m_scenename);
    } else {
        Log::Error("the battle server names an unknown track: " + ToText(Server().MapID));
    }
    FrameManager::instance()->PrepareForRecord();
}

// --- the race -------------------------------------------------------------------------------------------------------

void ModuleSingleRace::MsgBattlePerson_UpdateLoadingProgress_Req() {
    ClientMessage::MsgBattlePerson_UpdateLoadingProgress_Req request;
    request.set_progress(100);
    Send(MSG_BATTLEPERSON_UPDATELOADINGPROGRESS_REQ, request);
}

void ModuleSingleRace::MsgBattlePerson_AnimationPlayOver_Req() {
    ClientMessage::MsgBattlePerson_AnimationPlayOver_Req request;
    request.set_battlefieldsid(Server().BattleFieldSID);
    Send(MSG_BATTLEPERSON_ANIMATIONPLAYOVER_REQ, request);
}

void ModuleSingleRace::OnPlayAnimation(const NetMsgPtr& msg) {
    auto message = Read<MsgBattleField_PlayAnimation_Res>(msg);
    // An answer needs a race controller and the id of the present battlefield; a message for
    // another one gets none.
    if (Race() && message.battlefieldsid() == Server().BattleFieldSID) MsgBattlePerson_AnimationPlayOver_Req();
}

void ModuleSingleRace::OnPreStartCountDown(const NetMsgPtr& msg) {
    // Comes in ms and is cut to whole seconds: 3500 gives 3.
    int seconds = int(Read<MsgBattleField_PreStartCountDown_Res>(msg).tickcount() / 1000);
    auto race = Race();
    // A message that comes late must not throw a race that already runs back to its countdown. In
    // the countdown itself it is still accepted and corrects the seconds.
    if (!race || race->CurrentRaceStatus() > RaceStatus::eStartCountDown) return;
    PVEDialogModule& dialog = *PVEDialogModule::instance();
    // A campaign race that opens with a dialogue keeps its status for now. The seconds are stored
    // all the same, and the flag at the end tells the dialogue that the server is ready.
    bool isTalking = RaceMode::instance()->CurRaceType == RaceType::ePVERace && dialog.HasStartDialog();
    if (!isTalking) race->SetCurrentRaceStatus(RaceStatus::eStartCountDown);
    // Written after the status has changed, so the server's value stands even if the change sets
    // one of its own.
    race->CountDown = float(seconds);
    race->CountDownInt = seconds;
    if (race->carObject) race->carObject->GetComponent<BaseCar>()->OpenExhaust(true);
    if (isTalking) dialog.m_isReady2Countdown = true;  // the dialogue's end starts the countdown
}

void ModuleSingleRace::OnPlayingStart(const NetMsgPtr& msg) {
    auto message = Read<MsgBattleField_PlayingStart_Res>(msg);
    auto race = Race();
    // A repeated start, or one that comes after the end, changes nothing: only a status before
    // eRacingContinue may move on.
    if (!race || race->CurrentRaceStatus() >= RaceStatus::eRacingContinue) return;
    // With an opening dialogue the server's signal doesn't start the race, as the countdown waits
    // for the player to finish talking.
    if (RaceMode::instance()->CurRaceType == RaceType::ePVERace && PVEDialogModule::instance()->HasStartDialog())
        return;
    if (message.battlefieldsid() == Server().BattleFieldSID) race->SetCurrentRaceStatus(RaceStatus::eRacingContinue);
}

void ModuleSingleRace::OnActionInfo(const NetMsgPtr& msg) {
    // Held by a shared pointer because the car receives a pointer into the message; the message
    // goes along with it, so the action doesn't vanish when this handler returns.
    auto message = std::make_shared<MsgBattlePerson_SendActionInfo_Res>(Read<MsgBattlePerson_SendActionInfo_Res>(msg));
    Ref<BaseCar> car = Players().GetPlayerCarByPDBID(message->pdbid());
    // The player's own car is left out: it is driven here, and an echo from the server would pull
    // it back to an older place. Messages without an action are dropped, too.
    if (car && car->carType != CAR_TYPE::Local && message->has_curaction())
        car->OnRecvPlayerSync({message, message->mutable_curaction()}, false);
}

// --- the finish -----------------------------------------------------------------------------------------------------

void ModuleSingleRace::OnBattleRunOver(const NetMsgPtr& msg) {
    auto message = Read<MsgBattlePerson_BattleRunOver_Res>(msg);
    auto race = Race();
    if (!race || !IsOnlineRace()) return;
    Ref<BaseCar> car = Players().GetPlayerCarByPDBID(message.pdbid());
    bool isOwn = message.pdbid() == PlayerInfo::PDBID();
    bool isLocalIn = race->localCarScript && race->localCarScript->IsCarMatchOver();
    // Another car's finish is marked only after the player's own car is through. Until then the
    // mark is withheld and the car goes on by its own laps.
    if (car && !isOwn && isLocalIn && car->GetLapCollector()) car->GetLapCollector()->isMatchOver = true;
    // Starts when somebody else wins, at 10 s. OnPlayingOverCountDown raises the same event, so
    // the server's value can replace it.
    if (message.ranking() == 1 && !isOwn) race->evtFinishCountDown(timeAfterWinner);
}

void ModuleSingleRace::OnPlayingOverCountDown(const NetMsgPtr& msg) {
    auto message = Read<MsgBattleField_PlayingOverCountDown_Res>(msg);
    if (Race() && IsOnlineRace()) Race()->evtFinishCountDown(float(message.tickcount()));
}

void ModuleSingleRace::OnPlayingOver(const NetMsgPtr& msg) {
    Read<MsgBattleField_PlayingOver_Res>(msg);
    // Kept before the race is looked up, so the message remains available even when there is no
    // controller any more.
    Players().RaceResultMsg = msg;
    auto race = Race();
    if (!race) return;
    race->SetCurrentRaceStatus(RaceStatus::eRaceOver);
    // The status above ends any kind of race; the steps below concern only races against others.
    if (!IsOnlineRace()) return;
    race->SyncAICars();
    if (race->localCarScript && !race->localCarScript->IsCarMatchOver()) {
        Log::Info("【本地车没有跑完！ 将本地车数据发送给服务器】");
        // Null stands for the player's own car. A car that has finished is skipped here, so its
        // data aren't sent from this place a second time.
        MsgBattlePerson_UpdatePersonRunData_Req(0, true, nullptr);
    }
    PVPHallRoomMate::instance()->RequestUpdateRoom();
}

void ModuleSingleRace::OnBattleResult(const NetMsgPtr& msg) {
    auto message = Read<MsgBattleField_SendBattleResult_Res>(msg);
    std::vector<BattleResult> results;
    // The rows become plain structs, so listeners need no message types. The values are matched by
    // position: their order must follow the fields of BattleResult.
    for (auto& line : message.resultlist())
        results.push_back({line.pdbid(), line.ranking(), line.usetickcount(), line.driftnum(), line.jettionnum(),
                           line.collisionnum(), line.nitrogennum(), line.turbonum(), line.twicenitrogennum(),
                           line.averagespeed()});
    // Counterpart of the DoPreWait that follows the sending of the player's run data: the results
    // are the answer, so nothing has to be waited for any longer.
    NetReconnectHandler::instance()->StopPreWait(true);
    connection.Stop();  // nothing more is expected from the server
    // Listeners receive the results before the cars are put into their final state, and they do so
    // even without a race controller.
    Players().evtBattleResult(results);
    if (auto race = Race()) race->SetCarOnRaceOver(true);
}

// --- stages of the campaign -----------------------------------------------------------------------------------------

void ModuleSingleRace::OnEnterStage(const NetMsgPtr& msg) {
    auto message = Read<MsgChapter_EnterStage_Res>(msg);
    ServerTimeoutHandler::HandleResponse();
    int number = int(message.stageid());
    auto stage = ChapterManager::GetStageInfo(number);
    // A stage without map data is given up here, before the list of players is touched, so the
    // earlier list stays as it was.
    if (!stage || !stage->autodromeMapData) return Log::Error("not find stage : " + ToText(number));
    // A mismatch is only logged; the stage that the server names is the one that gets loaded.
    if (number != ChapterManager::CurrentStage)
        Log::Error("not match stage id : CurrentStageID = " + ToText(ChapterManager::CurrentStage) +
                   ", pkg.stageID = " + ToText(number));
    auto player = std::make_shared<NetPlayerInfo>();
    player->pdbid = PlayerInfo::PDBID();
    player->playerName = PlayerInfo::PlayerName();
    player->isLocalCar = true;
    FillCar(*player, message.carinfo());
    // On a stage the server sends only the player's car, so he is the sole entry. The list is
    // complete before the scene change begins, and the new race can rely on it.
    Players().GetNetPlayerInfos().Clear();
    Players().AddNetPlayerInfo(player);
    SceneChange::LoadScene(stage->autodromeMapData->m_scenename);
}
