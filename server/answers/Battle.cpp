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
constexpr const char* neighbour = "1002";
constexpr float besides = 3;              ///< m
constexpr int behind = 500;               ///< ms
constexpr uint32_t countDown = 3000;      ///< ms
constexpr uint32_t timeAfterWinner = 10;  ///< s
constexpr int pauseBeforeResult = 1500;   ///< ms in which the client still reports those who did not arrive

/// For what happens later: nothing of it reaches another race.
void LaterInThisRace(PracticeServer& server, int milliseconds, std::function<void()> action) {
    server.Later(milliseconds, [&server, number = server.race.number, action = std::move(action)] {
        if (server.race.number == number) action();
    });
}

template <class Message>
void SendFieldNumber(PracticeServer& server, uint32_t id) {
    Message message;
    message.set_battlefieldsid(fieldNumber);
    server.Send(Door::BattleGate, id, message);
}

void TellRacers(PracticeServer& server) {
    MsgBattleField_SendBattleFieldInfo_Res field;
    field.set_battlefieldsid(fieldNumber);
    field.mutable_battleinfo()->set_battleplayid(1);
    field.mutable_battleinfo()->set_mapid(server.race.map);
    for (const Racer& racer : server.race.racers) {
        auto* person = field.add_personlist();
        person->set_pdbid(racer.pdbid);
        person->set_personsid(racer.number);
        person->set_systempersonflag(racer.isRobot);
        person->set_personname(racer.name);
        person->set_personlevel(1);
        bool isPlayer = racer.pdbid == server.player.pdbid;
        const OwnedCar* car = isPlayer ? server.player.FindCar(server.player.carInUse) : nullptr;
        DescribeCar(*person->mutable_carinfo(), car ? *car : server.player.cars.front(), racer.number);
    }
    server.Send(Door::BattleGate, MSG_BATTLEFIELD_SENDBATTLEFIELDINFO_RES, field);
}

void LetIn(PracticeServer& server, const MsgBattleGate_Client_HandShake_Req& request) {
    if (request.token() != server.race.token || request.pdbid() != server.player.pdbid ||
        request.battleserverid() != serverNumber || request.battlefieldid() != server.race.number) {
        return server.Send(Door::BattleGate, MSG_BATTLEGATE_CLIENT_SENDKICKOUTREASON_RES);
    }
    MsgBattleGate_Client_HandShake_Res answer;
    answer.set_clientid("b1");
    server.Send(Door::BattleGate, MSG_BATTLEGATE_CLIENT_HANDSHAKE_RES, answer);
    MsgBattlePerson_SendUDPAddress_Res place;
    place.set_udpip("127.0.0.1");
    place.set_udpport(uint32_t(server.Port(Door::Battle)));
    server.Send(Door::BattleGate, MSG_BATTLEPERSON_SENDUDPADDRESS_RES, place);
    TellRacers(server);
    SendFieldNumber<MsgBattlePerson_LoadingBattleField_Res>(server, MSG_BATTLEPERSON_LOADINGBATTLEFIELD_RES);
}

void CountDown(PracticeServer& server) {
    MsgBattleField_PreStartCountDown_Res message;
    message.set_tickcount(countDown);
    server.Send(Door::BattleGate, MSG_BATTLEFIELD_PRESTARTCOUNTDOWN_RES, message);
    LaterInThisRace(server, int(countDown), [&server] {
        server.race.isRunning = true;
        SendFieldNumber<MsgBattleField_PlayingStart_Res>(server, MSG_BATTLEFIELD_PLAYINGSTART_RES);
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

void DriveNeighbour(PracticeServer& server, const MsgBattlePerson_SendActionInfo_Req& request) {
    MsgBattlePerson_SendActionInfo_Res message;
    message.set_pdbid(neighbour);
    *message.mutable_curaction() = request.action();
    message.mutable_curaction()->set_pdbid(neighbour);
    MoveAside(*message.mutable_curaction());
    LaterInThisRace(server, behind,
                    [&server, message] { server.Send(Door::Battle, MSG_BATTLEPERSON_SENDACTIONINFO_RES, message); });
}

// --- the finish -----------------------------------------------------------------------------------------------------

void TellResult(PracticeServer& server) {
    Race& race = server.race;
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
    server.Send(Door::BattleGate, MSG_BATTLEFIELD_SENDBATTLERESULT_RES, result);
}

void End(PracticeServer& server) {
    if (!server.race.isRunning) return;
    server.race.isRunning = false;
    SendFieldNumber<MsgBattleField_PlayingOver_Res>(server, MSG_BATTLEFIELD_PLAYINGOVER_RES);
    LaterInThisRace(server, pauseBeforeResult, [&server] { TellResult(server); });
}

void Arrive(PracticeServer& server, Racer& racer, uint32_t time) {
    Race& race = server.race;
    racer.finishTime = time;
    race.arrived.push_back(racer.pdbid);
    MsgBattlePerson_BattleRunOver_Res message;
    message.set_pdbid(racer.pdbid);
    message.set_ranking(uint32_t(race.arrived.size()));
    server.Send(Door::BattleGate, MSG_BATTLEPERSON_BATTLERUNOVER_RES, message);
    if (race.arrived.size() == race.racers.size()) return End(server);
    if (race.arrived.size() > 1) return;
    MsgBattleField_PlayingOverCountDown_Res rest;
    rest.set_tickcount(timeAfterWinner);
    server.Send(Door::BattleGate, MSG_BATTLEFIELD_PLAYINGOVERCOUNTDOWN_RES, rest);
    LaterInThisRace(server, int(timeAfterWinner) * 1000, [&server] { End(server); });
}

Racer* Find(PracticeServer& server, const std::string& pdbid) {
    for (Racer& racer : server.race.racers)
        if (racer.pdbid == pdbid) return &racer;
    return nullptr;
}

void TakeRunData(PracticeServer& server, const MsgBattlePerson_UpdatePersonRunData_Req& request) {
    Racer* racer = Find(server, request.pdbid());
    if (!racer || racer->hasReported) return;
    racer->hasReported = true;
    uint32_t time = request.retdata().usetickcount();
    if (!server.race.isRunning || time == 0) return;
    Arrive(server, *racer, time);
    if (racer->pdbid != server.player.pdbid) return;
    LaterInThisRace(server, behind, [&server, time] {
        if (server.race.isRunning) Arrive(server, *Find(server, neighbour), time + behind);
    });
}

}  // namespace

void DescribeCar(SProto_BattleVehicleInfo& to, const OwnedCar& car, uint32_t number) {
    to.set_vehiclesid(number);
    to.set_cartype(car.type);
    // All of them: the client takes a missing one for a very bad one.
    for (uint32_t id = VEHICLEPROPERTY_SPEEDLEVELCOUNT; id <= VEHICLEPROPERTY_TURBODRIFTINGTHRESHOLDANGLE; ++id) {
        auto* property = to.add_proplist();
        property->set_propid(id);
        property->set_propvalue(car.properties.contains(id) ? car.properties.at(id) : 0);
    }
    for (uint32_t value : car.paint) to.mutable_paintinfo()->add_proplist(value);
}

void StartBattle(PracticeServer& server, uint32_t map) {
    server.race = {
        .number = server.race.number + 1,
        .map = map,
        .token = "ticket" + std::to_string(server.race.number + 1),
        .racers = {{server.player.pdbid, server.player.name, 1}, {neighbour, "邻居", 2}, {"1003", "陪练", 3, true}}};
    MsgBattleField_EnterBattleField_Res way;
    way.set_battlefieldid(server.race.number);
    way.set_battleserverid(serverNumber);
    way.set_token(server.race.token);
    way.set_battlegateip("127.0.0.1");
    way.set_battlegateport(uint32_t(server.Port(Door::BattleGate)));
    server.Send(Door::Gate, MSG_BATTLEFIELD_ENTERBATTLEFIELD_RES, way);
}

void AnswerBattle(PracticeServer& server) {
    server.On<MsgBattleGate_Client_HandShake_Req>(MSG_BATTLEGATE_CLIENT_HANDSHAKE_REQ,
                                                  [&server](const auto& request) { LetIn(server, request); });
    server.On<MsgBattlePerson_UpdateLoadingProgress_Req>(
        MSG_BATTLEPERSON_UPDATELOADINGPROGRESS_REQ, [&server](const auto& request) {
            if (request.progress() < 100) return;
            SendFieldNumber<MsgBattleField_PlayAnimation_Res>(server, MSG_BATTLEFIELD_PLAYANIMATION_RES);
        });
    server.On<MsgBattlePerson_AnimationPlayOver_Req>(MSG_BATTLEPERSON_ANIMATIONPLAYOVER_REQ,
                                                     [&server](auto&) { CountDown(server); });
    server.On<MsgBattlePerson_SendActionInfo_Req>(MSG_BATTLEPERSON_SENDACTIONINFO_REQ,
                                                  [&server](const auto& request) { DriveNeighbour(server, request); });
    server.On<MsgBattlePerson_UpdatePersonRunData_Req>(
        MSG_BATTLEPERSON_UPDATEPERSONRUNDATA_REQ, [&server](const auto& request) { TakeRunData(server, request); });
}
