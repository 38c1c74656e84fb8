/*
 * Answers questions about cars, paint and riders from the one player that the server holds, and
 * sends each answer through the gate door. Nothing here changes the player. The rider answers know
 * a single rider, the one in use, at a fixed level of 1.
 */
#include "messages/garage.pb.h"
#include "messages/ids.pb.h"
#include "messages/rider.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

void AddPaint(carPaintInfo& to, const OwnedCar& car) {
    for (uint32_t value : car.paint) to.add_proplist(value);
}

void TellCar(PracticeServer& server, const OwnedCar& car) {
    MsgCar_SendBuildCarData_Res data;
    for (auto& [id, value] : car.properties) {
        auto* property = data.mutable_propinfo()->add_proplist();
        property->set_propid(id);
        property->set_value(value);
    }
    // Each slot is listed by its position alone, with no item set.
    for (uint32_t slot = 0; slot < ECarEquip_Max; ++slot) data.mutable_equipinfo()->add_equiplist()->set_posid(slot);
    AddPaint(*data.mutable_paintinfo(), car);
    MsgCarHead envelope;
    envelope.set_carid(car.id);
    // The build data travels as bytes inside the envelope, so it must be complete by now; later
    // changes to it would not be sent.
    envelope.set_msgbody(data.SerializeAsString());
    server.Send(Door::Gate, MSG_CAR_SENDBUILDCARDATA_RES, envelope);
}

void AddRider(SProto_Rider_RiderPropertyInfo& to, const Player& player) {
    to.set_skinid(player.skin);
    to.set_level(1);
}

}  // namespace

void AnswerGarage(PracticeServer& server) {
    server.On<MsgCarHead>(MSG_CAR_REQUESTCARDATA_REQ, [&server](const auto& request) {
        // An id that matches none of the player's cars gets no answer at all.
        if (const OwnedCar* car = server.player.FindCar(request.carid())) TellCar(server, *car);
    });
    server.On<MsgAction_CarPaint_Data_Req>(MSG_ACTION_CARPAINT_DATA_REQ, [&server](const auto& request) {
        MsgAction_SyncCarPaint_Res answer;
        // Follows the order of the request, not of the garage. A type without a car adds nothing,
        // and a type asked for twice is listed twice.
        for (uint32_t type : request.listcartype())
            for (const OwnedCar& car : server.player.cars) {
                if (car.type != type) continue;
                auto* entry = answer.add_carpaintlist();
                entry->set_cartype(type);
                AddPaint(*entry->mutable_paintinfo(), car);
            }
        server.Send(Door::Gate, MSG_ACTION_SYNC_CARPAINT_RES, answer);
    });
    server.On<MsgRider_GetPersonRiderList_Req>(MSG_RIDER_GETPERSONRIDERLIST_REQ, [&server](auto&) {
        MsgRider_GetPersonRiderList_Res answer;
        answer.set_pdbid(server.player.pdbid);
        answer.set_useriderid(server.player.rider);
        auto* rider = answer.add_riderlist();
        rider->set_riderid(server.player.rider);
        rider->set_skinid(server.player.skin);
        rider->set_level(1);
        server.Send(Door::Gate, MSG_RIDER_GETPERSONRIDERLIST_RES, answer);
    });
    server.On<MsgRider_GetPersonRiderSinkList_Req>(MSG_RIDER_GETPERSONRIDERSKINLIST_REQ, [&server](auto&) {
        MsgRider_GetPersonRiderSkinList_Res answer;
        answer.set_pdbid(server.player.pdbid);
        answer.add_skinlist(server.player.skin);
        server.Send(Door::Gate, MSG_RIDER_GETPERSONRIDERSKINLIST_RES, answer);
    });
    server.On<MsgRider_GetPersonRiderInfo_Req>(MSG_RIDER_GETPERSONRIDERINFO_REQ, [&server](const auto& request) {
        MsgRider_GetPersonRiderInfo_Res answer;
        // The id is echoed from the request, while skin and level are the same whichever rider was
        // asked for.
        answer.set_riderid(request.riderid());
        AddRider(*answer.mutable_propinfo(), server.player);
        server.Send(Door::Gate, MSG_RIDER_GETPERSONRIDERINFO_RES, answer);
    });
}
