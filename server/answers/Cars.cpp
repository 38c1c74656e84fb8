/*
 * Keeps the player's cars and tells the client about them, from the whole list down to the build
 * data of one car. CarProperties works out the figures by laying those of the parts over the
 * tuning row of the car's type, and TellCar sends them with equipment and paint. OwnCar only
 * changes the record; AddCar also tells the client.
 */
#include <algorithm>

#include "engine/base/Text.h"
#include "messages/garage.pb.h"
#include "messages/goods.pb.h"
#include "messages/ids.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

void ChangeCar(Session& who, const ScriptCall& call) {
    if (!who.player->FindCar(call.Text(1))) return who.Refuse("你还没有这辆车");
    who.player->cars.inUse = call.Text(1);
    MsgAction_ChangeUseCar_Res answer;
    answer.set_idcar(call.Text(1));
    who.Send(MSG_ACTION_CHANGEUSECAR_RES, answer);
    TellRoomOfCar(who);
}

}  // namespace

void TellCar(Session& who, const OwnedCar& car) {
    MsgCar_SendBuildCarData_Res data;
    for (auto& [id, value] : CarProperties(who.server, *who.player, car)) {
        auto* property = data.mutable_propinfo()->add_proplist();
        property->set_propid(id);
        property->set_value(value);
    }
    // Empty slots are sent too, with 0 as the item.
    for (uint32_t slot = 0; slot < ECarEquip_Max; ++slot) {
        auto fitted = car.equipment.find(slot);
        auto* place = data.mutable_equipinfo()->add_equiplist();
        place->set_posid(slot);
        place->set_eid(fitted == car.equipment.end() ? 0 : fitted->second);
    }
    for (uint32_t value : car.paint) data.mutable_paintinfo()->add_proplist(value);
    MsgCarHead envelope;
    envelope.set_carid(car.id);
    envelope.set_msgbody(data.SerializeAsString());
    who.Send(MSG_CAR_SENDBUILDCARDATA_RES, envelope);
}

std::map<uint32_t, uint32_t> CarProperties(PracticeServer& server, const Player& owner, const OwnedCar& car) {
    std::map<std::string, int64_t> columns;  // named like the properties, in other letters
    if (const TableRow* tuning = server.tables.Find("carDynamicData", car.type))
        for (auto& [column, value] : tuning->AllNumbers()) columns[engine::ToLower(column)] = value;
    for (auto& [column, value] : PartFigures(server, owner, car)) {
        int64_t& sum = columns[engine::ToLower(column)];
        // Stopped at zero after each figure, since the result ends up unsigned. The order
        // therefore counts: 5, then -8, then +4 gives 4, not 1.
        sum = std::max<int64_t>(0, sum + value);
    }
    // The property names spell these two differently from the columns. They are copied after the
    // parts are added, or the parts' share would be missing.
    columns["steeringanglelevelsize"] = columns["steeringanglelevelssize"];
    columns["gearshifetime"] = columns["gearshifttime"];
    constexpr std::string_view prefix = "CARPROPERTY_";
    std::map<uint32_t, uint32_t> properties;
    for (uint32_t id = 1; id <= CARPROPERTY_TURBODRIFTINGTHRESHOLDANGLE; ++id)
        properties[id] =
            uint32_t(columns[engine::ToLower(Enum_CarProperty_Name(Enum_CarProperty(id)).substr(prefix.size()))]);
    // Must follow the loop, which fills this id from the columns like the rest.
    properties[CARPROPERTY_TYPE] = car.type;
    return properties;
}

void TellCars(Session& who) {
    MsgProp_CreateCarPart_Res cars;
    cars.set_usecarid(who.player->cars.inUse);
    for (const OwnedCar& car : who.player->cars.owned) {
        auto* entry = cars.add_carlist();
        entry->set_idcar(car.id);
        entry->set_cartype(car.type);
        entry->set_bused(car.id == who.player->cars.inUse);
    }
    who.Send(MSG_PROP_CREATECARPART_RES, cars);
}

bool OwnCar(Player& player, uint32_t type) {
    if (player.CarOfType(type)) return false;
    CarsRecord& cars = player.cars;
    // The number comes from the size of the list, so ids stay unique only as long as no car is
    // removed.
    cars.owned.push_back({.id = "c" + std::to_string(cars.owned.size() + 1), .type = type});
    if (cars.inUse.empty()) cars.inUse = cars.owned.back().id;
    return true;
}

void AddCar(Session& who, uint32_t type) {
    if (!OwnCar(*who.player, type)) return;
    MsgAction_AddCar_Res message;
    message.set_idcar(who.player->cars.owned.back().id);
    message.set_cartype(type);
    who.Send(MSG_ACTION_ADDCAR_RES, message);
}

void AnswerCars(PracticeServer& server) {
    server.On<MsgCarHead>(MSG_CAR_REQUESTCARDATA_REQ, [](Session& who, const MsgCarHead& request) {
        // EnterGame sends the cars last, so this request shows that the rest has arrived; LetIn
        // then won't send it all again to a returning client.
        who.hasEntered = true;
        if (const OwnedCar* car = who.player->FindCar(request.carid())) TellCar(who, *car);
    });
    server.OnCall("Request_Car_ChangeUseCar", ChangeCar);
}
