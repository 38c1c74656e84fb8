// An online race: the player, a neighbour who drives as the player did half a second ago and 3 m to the side, and a
// robot that the player's client drives.
#include <algorithm>

#include "messages/battle.pb.h"
#include "messages/ids.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr uint32_t fieldNumber = 77, serverNumber = 1;
constexpr const char *neighbour = "2", *robot = "3";
constexpr float besides = 3;              ///< m
constexpr int behind = 500;               ///< ms
constexpr uint32_t countDown = 3000;      ///< ms
constexpr uint32_t timeAfterWinner = 10;  ///< s
constexpr int pauseBeforeResult = 1500;   ///< ms in which the client still reports those who did not arrive

/// For what happens later: nothing of it reaches another race.
void LaterInThisRace(Session& who, int milliseconds, std::function<void(Session&)> action) {
    who.Later(milliseconds, [number = who.race.number, action = std::move(action)](Session& who) {
        if (who.race.number == number) action(who);
    });
}

template <class Message>
void SendFieldNumber(Session& who, uint32_t id) {
    Message message;
    message.set_battlefieldsid(fieldNumber);
    who.Send(id, message);
}

void TellRacers(Session& who) {
    MsgBattleField_SendBattleFieldInfo_Res field;
    field.set_battlefieldsid(fieldNumber);
    field.mutable_battleinfo()->set_battleplayid(1);
    field.mutable_battleinfo()->set_mapid(who.race.map);
    for (const Racer& racer : who.race.racers) {
        auto* person = field.add_personlist();
        person->set_pdbid(racer.pdbid);
        person->set_personsid(racer.number);
        person->set_systempersonflag(racer.isRobot);
        person->set_personname(racer.name);
        person->set_personlevel(1);
        DescribeCar(who.server, *person->mutable_carinfo(), *who.player, racer.number);
    }
    who.Send(MSG_BATTLEFIELD_SENDBATTLEFIELDINFO_RES, field);
}

/// The connection belongs to the session that was sent here.
void LetIn(Session& stranger, const MsgBattleGate_Client_HandShake_Req& request) {
    std::shared_ptr<Session> known;
    for (auto& session : stranger.server.Players())
        if (!session->race.token.empty() && request.token() == session->race.token &&
            request.pdbid() == session->player->Id() && request.battleserverid() == serverNumber &&
            request.battlefieldid() == session->race.number)
            known = session;
    if (!known) return stranger.Send(MSG_BATTLEGATE_CLIENT_SENDKICKOUTREASON_RES);
    Session& who = *known;
    who.server.Admit(stranger, who, Door::BattleGate);
    MsgBattleGate_Client_HandShake_Res answer;
    answer.set_clientid("b1");
    who.Send(MSG_BATTLEGATE_CLIENT_HANDSHAKE_RES, answer);
    MsgBattlePerson_SendUDPAddress_Res place;
    place.set_udpip("127.0.0.1");
    place.set_udpport(uint32_t(who.server.Port(Door::Battle)));
    who.Send(MSG_BATTLEPERSON_SENDUDPADDRESS_RES, place);
    TellRacers(who);
    SendFieldNumber<MsgBattlePerson_LoadingBattleField_Res>(who, MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES);
}

void CountDown(Session& who) {
    MsgBattleField_PreStartCountDown_Res message;
    message.set_tickcount(countDown);
    who.Send(MSG_BATTLEFIELD_PRESTARTCOUNTDOWN_RES, message);
    LaterInThisRace(who, int(countDown), [](Session& who) {
        who.race.isRunning = true;
        SendFieldNumber<MsgBattleField_PlayingStart_Res>(who, MSG_BATTLEFIELD_PLAYINGSTART_RES);
    });
}

/// The point `besides` to the right of the car.
void MoveAside(SProto_BattlePersonAction& action) {
    const auto& turn = action.carquaternion();
    auto& place = *action.mutable_carpostion();
    place.set_x(place.x() + besides * (1 - 2 * (turn.y() * turn.y() + turn.z() * turn.z())));
    place.set_y(place.y() + besides * 2 * (turn.x() * turn.y() + turn.w() * turn.z()));
    place.set_z(place.z() + besides * 2 * (turn.x() * turn.z() - turn.w() * turn.y()));
}

void DriveNeighbour(Session& who, const MsgBattlePerson_SendActionInfo_Req& request) {
    MsgBattlePerson_SendActionInfo_Res message;
    message.set_pdbid(neighbour);
    *message.mutable_curaction() = request.action();
    message.mutable_curaction()->set_pdbid(neighbour);
    MoveAside(*message.mutable_curaction());
    LaterInThisRace(who, behind, [message](Session& who) { who.Send(MSG_BATTLEPERSON_SENDACTIONINFO_RES, message); });
}

// --- the finish -----------------------------------------------------------------------------------------------------

void TellResult(Session& who) {
    Race& race = who.race;
    for (const Racer& racer : race.racers)
        if (std::find(race.arrived.begin(), race.arrived.end(), racer.pdbid) == race.arrived.end())
            race.arrived.push_back(racer.pdbid);
    MsgBattleField_SendBattleResult_Res result;
    result.set_battlefieldsid(fieldNumber);
    for (size_t place = 0; place < race.arrived.size(); ++place)
        for (const Racer& racer : race.racers) {
            if (racer.pdbid != race.arrived[place]) continue;
            auto* entry = result.add_resultlist();
            entry->set_pdbid(racer.pdbid);
            entry->set_ranking(uint32_t(place + 1));
            entry->set_usetickcount(racer.finishTime);
        }
    who.Send(MSG_BATTLEFIELD_SENDBATTLERESULT_RES, result);
}

void End(Session& who) {
    if (!who.race.isRunning) return;
    who.race.isRunning = false;
    SendFieldNumber<MsgBattleField_PlayingOver_Res>(who, MSG_BATTLEFIELD_PLAYINGOVER_RES);
    LaterInThisRace(who, pauseBeforeResult, [](Session& who) { TellResult(who); });
}

void Arrive(Session& who, Racer& racer, uint32_t time) {
    Race& race = who.race;
    racer.finishTime = time;
    race.arrived.push_back(racer.pdbid);
    MsgBattlePerson_BattleRunOver_Res message;
    message.set_pdbid(racer.pdbid);
    message.set_ranking(uint32_t(race.arrived.size()));
    who.Send(MSG_BATTLEPERSON_BATTLERUNOVER_RES, message);
    if (race.arrived.size() == race.racers.size()) return End(who);
    if (race.arrived.size() > 1) return;
    MsgBattleField_PlayingOverCountDown_Res rest;
    rest.set_tickcount(timeAfterWinner);
    who.Send(MSG_BATTLEFIELD_PLAYINGOVERCOUNTDOWN_RES, rest);
    LaterInThisRace(who, int(timeAfterWinner) * 1000, [](Session& who) { End(who); });
}

Racer* Find(Session& who, const std::string& pdbid) {
    for (Racer& racer : who.race.racers)
        if (racer.pdbid == pdbid) return &racer;
    return nullptr;
}

void TakeRunData(Session& who, const MsgBattlePerson_UpdatePersonRunData_Req& request) {
    Racer* racer = Find(who, request.pdbid());
    if (!racer || racer->hasReported) return;
    racer->hasReported = true;
    uint32_t time = request.retdata().usetickcount();
    if (!who.race.isRunning || time == 0) return;
    Arrive(who, *racer, time);
    if (racer->pdbid != who.player->Id()) return;
    LaterInThisRace(who, behind, [time](Session& who) {
        if (who.race.isRunning) Arrive(who, *Find(who, neighbour), time + behind);
    });
}

}  // namespace

void DescribeCar(PracticeServer& server, SProto_BattleVehicleInfo& to, const Player& who, uint32_t number) {
    const OwnedCar& car = who.CarInUse();
    to.set_vehiclesid(number);
    to.set_cartype(car.type);
    // All of them: the client takes a missing one for a very bad one.
    for (auto& [id, value] : CarProperties(server, who, car)) {
        if (id > VEHICLEPROPERTY_TURBODRIFTINGTHRESHOLDANGLE) continue;
        auto* property = to.add_proplist();
        property->set_propid(id);
        property->set_propvalue(value);
    }
    for (uint32_t value : car.paint) to.mutable_paintinfo()->add_proplist(value);
}

static void StartBattle(Session& who, uint32_t map) {
    who.race = {.number = who.race.number + 1,
                .map = map,
                .token = "ticket" + std::to_string(who.race.number + 1),
                .racers = {{who.player->Id(), who.player->name, who.server.NewNumber(who)},
                           {neighbour, "邻居", 1002},
                           {robot, "陪练", 1003, true}}};
    MsgBattleField_EnterBattleField_Res way;
    way.set_battlefieldid(who.race.number);
    way.set_battleserverid(serverNumber);
    way.set_token(who.race.token);
    way.set_battlegateip("127.0.0.1");
    way.set_battlegateport(uint32_t(who.server.Port(Door::BattleGate)));
    who.Send(MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES, way);
}

void StartBattle(const std::vector<std::shared_ptr<Session>>& racers, uint32_t map) {
    for (auto& racer : racers) StartBattle(*racer, map);
}

void AnswerBattle(PracticeServer& server) {
    server.OnStranger<MsgBattleGate_Client_HandShake_Req>(
        MSG_BATTLEGATE_CLIENT_HANDSHAKE_REQ, [](Session& who, const auto& request) { LetIn(who, request); });
    server.On<MsgBattlePerson_UpdateLoadingProgress_Req>(
        MSG_BATTLEPERSON_UPDATELOADINGPROGRESS_REQ, [](Session& who, const auto& request) {
            if (request.progress() < 100) return;
            SendFieldNumber<MsgBattleField_PlayAnimation_Res>(who, MSG_BATTLEFIELD_PLAYANIMATION_RES);
        });
    server.On<MsgBattlePerson_AnimationPlayOver_Req>(MSG_BATTLEPERSON_ANIMATIONPLAYOVER_REQ,
                                                     [](Session& who, auto&) { CountDown(who); });
    server.On<MsgBattlePerson_SendActionInfo_Req>(
        MSG_BATTLEPERSON_SENDACTIONINFO_REQ, [](Session& who, const auto& request) { DriveNeighbour(who, request); });
    server.On<MsgBattlePerson_UpdatePersonRunData_Req>(
        MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, [](Session& who, const auto& request) { TakeRunData(who, request); });
}
