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
constexpr const char* neighbour = "2";
constexpr int pauseBeforeStart = 1000;  ///< ms

void AddMember(MsgStruct_GridContext& to, const Session& who, uint32_t place, const std::string& pdbid,
               const std::string& name) {
    const OwnedCar& car = who.player->CarInUse();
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

void TellRoom(Session& who) {
    if (who.room.id.empty()) return;
    MsgStruct_IndividualRoom_Context context;
    context.set_owneractorid(who.room.owner);
    auto& settings = *context.mutable_baseprop();
    settings.set_roomid(who.room.id);
    settings.set_methodtype(who.room.method);
    settings.set_mapid(who.room.map);
    settings.set_maplv(who.room.level);
    settings.set_capacity(capacity);
    MsgRoom_Notify_Enter_Res answer;
    answer.set_roomtype(EN_ROOM_TYPE_INDIVIDUAL);
    answer.set_roomcontexts(context.SerializeAsString());
    AddMember(*answer.add_memberarry(), who, 0, who.player->Id(), who.player->name);
    if (who.room.owner == neighbour) AddMember(*answer.add_memberarry(), who, 1, neighbour, "邻居");
    who.Send(MSG_ROOM_NOTIFY_ENTER_RES, answer);
}

void Start(Session& who) {
    if (who.room.id.empty()) return;
    who.Send(MSG_ROOM_START_RES);
    StartBattle({who.shared_from_this()}, who.room.map);
}

void GetReady(Session& who, uint32_t prepare) {
    MsgRoom_SyncPlayerInfo_Res answer;
    answer.set_actorid(who.player->Id());
    auto* property = answer.add_proplist();
    property->set_id(EN_ROOM_PLAYER_CLIENT_PROP_PREPARE);
    property->set_value(prepare);
    who.Send(MSG_ROOM_SYNC_PLAYER_PROP_RES, answer);
    if (prepare && who.room.owner == neighbour) who.Later(pauseBeforeStart, Start);
}

void ListRooms(Session& who) {
    MsgRoom_Search_Room_Res answer;
    auto* entry = answer.add_roomlist();
    entry->set_roomid(neighboursRoom);
    entry->set_methodtype(1);
    entry->set_curplayernum(1);
    entry->set_capacity(capacity);
    entry->set_mapid(1);
    entry->set_maplv(1);
    answer.set_endindex(1);
    who.Send(MSG_ROOM_SEARCH_ROOM_RES, answer);
}

void ChangeMap(Session& who, const MsgRoom_ChangeMap_Req& request) {
    who.room.method = request.methodtype();
    who.room.map = request.mapid();
    who.room.level = request.maplv();
    MsgRoom_ChangeMap_Res answer;
    answer.set_methodtype(request.methodtype());
    answer.set_mapid(request.mapid());
    answer.set_maplv(request.maplv());
    who.Send(MSG_ROOM_CHANGE_MAP_RES, answer);
}

}  // namespace

void AnswerRooms(PracticeServer& server) {
    server.On<MsgRoom_Search_Room_Req>(MSG_ROOM_SEARCH_ROOM_REQ, [](Session& who, auto&) { ListRooms(who); });
    server.On<MsgRoom_EnterRoom_Req>(MSG_ROOM_ENTER_ROOM_REQ, [](Session& who, const auto& request) {
        who.room = {.id = request.roomid(), .owner = neighbour};
        TellRoom(who);
    });
    server.On<MsgRoom_CreateRoom_Req>(MSG_ROOM_CREATE_ROOM_REQ, [](Session& who, const auto& request) {
        who.room = {"R2", who.player->Id(), request.method(), request.mapid(), request.maplv()};
        TellRoom(who);
    });
    server.On<MsgRoom_SwitchPrepare_Req>(MSG_ROOM_SWITCH_PREPARE_REQ,
                                         [](Session& who, const auto& request) { GetReady(who, request.prepare()); });
    server.On<MsgRoom_Start_Req>(MSG_ROOM_START_REQ, [](Session& who, auto&) { Start(who); });
    server.On<MsgRoom_ChangeMap_Req>(MSG_ROOM_CHANGE_MAP_REQ,
                                     [](Session& who, const auto& request) { ChangeMap(who, request); });
    server.On<MsgRoom_UpdateRoomData_Req>(MSG_ROOM_UPDATE_ROOM_DATA_REQ, [](Session& who, auto&) { TellRoom(who); });
    server.On<MsgRoom_ExitRoom_Req>(MSG_ROOM_EXIT_ROOM_REQ, [](Session& who, auto&) { who.room = {}; });
}
