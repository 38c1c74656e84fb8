#include <ctime>

#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/login.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr uint32_t reasonMustLogIn = 181;  ///< a text of the client's message table

/// All properties at once: later changes never add one.
void TellPerson(PracticeServer& server) {
    const Player& player = server.player;
    MsgProp_CreatePerson_Res person;
    person.set_pdbid(player.pdbid);
    person.set_name(player.name);
    for (uint32_t id = EN_PERSON_PROP_AVATAR_ID; id < EN_PERSON_PROP_MAXID; ++id) {
        auto* property = person.add_proplist();
        property->set_propid(id);
        property->set_propvalue(id == EN_PERSON_PROP_LEVEL          ? 1
                                : id == EN_PERSON_PROP_MONEY        ? 10000
                                : id == EN_PERSON_PROP_DRIVERID     ? player.rider
                                : id == EN_PERSON_PROP_DRIVERSKINID ? player.skin
                                                                    : 0);
    }
    MsgStruct_PersonClientPart_Context guides;
    guides.set_mode(player.guideMode);
    guides.set_step(player.guideStep);
    guides.set_finishflag(player.guideFinished);
    guides.set_mainprocess(player.guideMain);
    auto* part = person.add_partlist();
    part->set_partid(EN_PERSON_PART_CLIENT);
    part->set_partcontext(guides.SerializeAsString());
    server.Send(Door::Gate, MSG_PROP_CREATEPERSON_RES, person);
}

void TellCars(PracticeServer& server) {
    MsgProp_CreateCarPart_Res cars;
    cars.set_usecarid(server.player.carInUse);
    for (const OwnedCar& car : server.player.cars) {
        auto* entry = cars.add_carlist();
        entry->set_idcar(car.id);
        entry->set_cartype(car.type);
        entry->set_bused(car.id == server.player.carInUse);
    }
    server.Send(Door::Gate, MSG_PROP_CREATECARPART_RES, cars);
}

void EnterGame(PracticeServer& server) {
    TellPerson(server);
    TellCars(server);
    TellCampaign(server);
}

}  // namespace

void AnswerGate(PracticeServer& server) {
    server.player.hasCharacter = server.Settings().hasCharacter;

    server.On<MsgGateWay_HandShake_Req>(MSG_C2G_HANDSHAKE_REQ, [&server](const auto& request) {
        const Player& player = server.player;
        if (uint64_t(request.hashkey().int64_value()) != player.key || request.token().str_value() != player.token) {
            MsgGateWay_SendKickOutReason_Res refusal;
            refusal.set_nreason(reasonMustLogIn);
            return server.Send(Door::Gate, MSG_C2G_SENDKICKOUT_RES, refusal);
        }
        MsgGateWay_HandShake_Res answer;
        answer.set_ucode(request.ucode().empty() ? "u" + player.token.substr(0, 8) : request.ucode());
        server.Send(Door::Gate, MSG_C2G_HANDSHAKE_RES, answer);
        server.Send(Door::Gate, MSG_C2G_SEND_CONNECTSUCESS_RES);
        if (!request.ucode().empty()) return;  // came back after a lost connection and is in the game
        MsgEnterMgr_SendActorList_Res characters;
        characters.set_actornum(player.hasCharacter ? 1 : 0);
        server.Send(Door::Gate, MSG_HALL_ENTER_SENDACTOR_LIST_RES, characters);
        if (player.hasCharacter) EnterGame(server);
    });
    server.On<MsgEnterMgr_CreateActorReq>(MSG_HALL_ENTER_MANAGER_CREATEACTOR_REQ, [&server](const auto& request) {
        server.player.hasCharacter = true;
        server.player.name = request.actorname();
        server.player.rider = request.ndriverid();
        server.player.skin = request.ndriverskinid();
        EnterGame(server);
    });
    server.On<MsgGateWay_Client_ping_Req>(MSG_C2G_PING_REQ, [&server](auto&) {
        server.Later(server.Settings().pingPause, [&server] {
            MsgGateWay_Client_ping_Res answer;
            answer.set_nlatency(20);
            answer.set_nservertick(uint64_t(std::time(nullptr)));
            server.Send(Door::Gate, MSG_C2G_PING_RES, answer);
        });
    });
}
