#include <algorithm>

#include "messages/ids.pb.h"
#include "messages/room.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr uint32_t capacity = 6;
constexpr const char* neighboursRoom = "R1";  ///< always open; its owner starts as soon as the player is ready
constexpr const char* neighbour = "1002";
constexpr int pauseBeforeStart = 1000;  ///< ms

void AddMember(MsgStruct_GridContext& to, const PracticeServer& server, uint32_t place, const std::string& pdbid,
               const std::string& name) {
    const OwnedCar& car = server.player.cars.front();
    to.set_gridindex(place);
    to.mutable_playerdata()->set_actorid(pdbid);
    to.mutable_playerdata()->set_name(name);
    // Later changes only overwrite what stands here.
    for (uint32_t id = EN_ROOM_PLAYER_CLIENT_PROP_LEVEL; id < EN_ROOM_PLAYER_CLIENT_PROP_MAXID; ++id) {
        auto* property = to.mutable_playerdata()->add_proplist();
        property->set_id(id);
        property->set_value(id == EN_ROOM_PLAYER_CLIENT_PROP_PREPARE ? 0 : 1);
    }
    to.mutable_cardata()->set_cartype(car.type);
    for (uint32_t value : car.paint) to.mutable_cardata()->mutable_paintinfo()->add_proplist(value);
}

void TellRoom(PracticeServer& server) {
    if (server.room.id.empty()) return;
    MsgStruct_IndividualRoom_Context context;
    context.set_owneractorid(server.room.owner);
    auto& settings = *context.mutable_baseprop();
    settings.set_roomid(server.room.id);
    settings.set_methodtype(server.room.method);
    settings.set_mapid(server.room.map);
    settings.set_maplv(server.room.level);
    settings.set_capacity(capacity);
    MsgRoom_Notify_Enter_Res answer;
    answer.set_roomtype(EN_ROOM_TYPE_INDIVIDUAL);
    answer.set_roomcontexts(context.SerializeAsString());
    AddMember(*answer.add_memberarry(), server, 0, server.player.pdbid, server.player.name);
    if (server.room.owner == neighbour) AddMember(*answer.add_memberarry(), server, 1, neighbour, "邻居");
    server.Send(Door::Gate, MSG_ROOM_NOTIFY_ENTER_RES, answer);
}

void Start(PracticeServer& server) {
    if (server.room.id.empty()) return;
    server.Send(Door::Gate, MSG_ROOM_START_RES);
    StartBattle(server, server.room.map);
}

void GetReady(PracticeServer& server, uint32_t prepare) {
    MsgRoom_SyncPlayerInfo_Res answer;
    answer.set_actorid(server.player.pdbid);
    auto* property = answer.add_proplist();
    property->set_id(EN_ROOM_PLAYER_CLIENT_PROP_PREPARE);
    property->set_value(prepare);
    server.Send(Door::Gate, MSG_ROOM_SYNC_PLAYER_PROP_RES, answer);
    if (prepare && server.room.owner == neighbour) server.Later(pauseBeforeStart, [&server] { Start(server); });
}

void ListRooms(PracticeServer& server) {
    MsgRoom_Search_Room_Res answer;
    auto* entry = answer.add_roomlist();
    entry->set_roomid(neighboursRoom);
    entry->set_methodtype(1);
    entry->set_curplayernum(1);
    entry->set_capacity(capacity);
    entry->set_mapid(1);
    entry->set_maplv(1);
    answer.set_endindex(1);
    server.Send(Door::Gate, MSG_ROOM_SEARCH_ROOM_RES, answer);
}

void ChangeMap(PracticeServer& server, const MsgRoom_ChangeMap_Req& request) {
    server.room.method = request.methodtype();
    server.room.map = request.mapid();
    server.room.level = request.maplv();
    MsgRoom_ChangeMap_Res answer;
    answer.set_methodtype(request.methodtype());
    answer.set_mapid(request.mapid());
    answer.set_maplv(request.maplv());
    server.Send(Door::Gate, MSG_ROOM_CHANGE_MAP_RES, answer);
}

}  // namespace

void AnswerRooms(PracticeServer& server) {
    server.On<MsgRoom_Search_Room_Req>(MSG_ROOM_SEARCH_ROOM_REQ, [&server](auto&) { ListRooms(server); });
    server.On<MsgRoom_EnterRoom_Req>(MSG_ROOM_ENTER_ROOM_REQ, [&server](const auto& request) {
        server.room = {.id = request.roomid(), .owner = neighbour};
        TellRoom(server);
    });
    server.On<MsgRoom_CreateRoom_Req>(MSG_ROOM_CREATE_ROOM_REQ, [&server](const auto& request) {
        server.room = {"R2", server.player.pdbid, request.method(), request.mapid(), request.maplv()};
        TellRoom(server);
    });
    server.On<MsgRoom_SwitchPrepare_Req>(MSG_ROOM_SWITCH_PREPARE_REQ,
                                         [&server](const auto& request) { GetReady(server, request.prepare()); });
    server.On<MsgRoom_Start_Req>(MSG_ROOM_START_REQ, [&server](auto&) { Start(server); });
    server.On<MsgRoom_ChangeMap_Req>(MSG_ROOM_CHANGE_MAP_REQ,
                                     [&server](const auto& request) { ChangeMap(server, request); });
    server.On<MsgRoom_UpdateRoomData_Req>(MSG_ROOM_UPDATE_ROOM_DATA_REQ, [&server](auto&) { TellRoom(server); });
    server.On<MsgRoom_ExitRoom_Req>(MSG_ROOM_EXIT_ROOM_REQ, [&server](auto&) { server.room = {}; });
}
