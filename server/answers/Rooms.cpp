/*
 * Runs the rooms in which players gather before a race: finding, opening, entering and leaving
 * them, and what members and owners may do inside. There is no list of rooms; each member's
 * session shares ownership of its room, so searches walk over the players, and a room goes with
 * the last pointer to it. The places in turn point at sessions without owning them, so whoever
 * ends must pass through LeaveRoom. AnswerRooms wraps the requests of members and owners in
 * checks, and the functions behind them rely on who.room being set.
 */
#include <algorithm>

#include "messages/ids.pb.h"
#include "messages/room.pb.h"
#include "messages/shared.pb.h"
#include "server/PracticeServer.h"
#include "server/answers/Answers.h"

using namespace ClientMessage;

namespace {

constexpr uint32_t methodBehindPassword = 100;  ///< added to a room's race method: the lobby shows a lock
constexpr int patience = 5000;                  ///< ms for which a member who lost his line keeps his place
constexpr size_t longestPassword = 64;          ///< bytes
constexpr uint32_t mostListed = 100;

// Method 2 is told as 102 when the room has a password. The room itself keeps the plain number, by
// which ListRooms filters.
uint32_t MethodOf(const Room& room) { return room.method + (room.password.empty() ? 0 : methodBehindPassword); }

// 0 stands for a map that is unknown or not open to races between players; CreateRoom and
// ChangeMap refuse it.
uint32_t LevelOf(Session& who, uint32_t map) {
    const TableRow* row = who.server.tables.Find("AutodromeMapData", map);
    return row && row->Number("isPVP") ? uint32_t(row->Number("startdiff")) : 0;
}

// Given nullptr it finds the first free place, as a free one has no session. The result points
// into room.places.
Room::Place* PlaceOf(Room& room, const Session* who) {
    auto place = std::find_if(room.places.begin(), room.places.end(), [=](auto& place) { return place.who == who; });
    return place == room.places.end() ? nullptr : &*place;
}

// Null when nobody here has that id. Free places are passed over before their player is looked at.
Room::Place* PlaceOf(Room& room, const std::string& player) {
    for (Room::Place& place : room.places)
        if (place.who && place.who->player->Id() == player) return &place;
    return nullptr;
}

uint32_t CountMembers(const Room& room) {
    return uint32_t(std::count_if(room.places.begin(), room.places.end(), [](auto& place) { return place.who; }));
}

// Goes to the one who caused the news as well, if he still has his place.
void Send(const Room& room, uint32_t id, const google::protobuf::MessageLite& message) {
    for (auto& place : room.places)
        if (place.who) place.who->Send(id, message);
}

// --- what is told of a room -----------------------------------------------------------------------------------------

void DescribeCar(MsgStruct_RoomCar& to, const OwnedCar& car) {
    to.set_cartype(car.type);
    for (uint32_t value : car.paint) to.mutable_paintinfo()->add_proplist(value);
}

void DescribePlace(MsgStruct_GridContext& to, const Room& room, const Room::Place& place) {
    const Player& player = *place.who->player;
    // The index comes from the address, so the third place gives 2. The argument must therefore be
    // the element of room.places itself, not a copy, and somebody must be in it.
    to.set_gridindex(uint32_t(&place - room.places.data()));
    to.mutable_playerdata()->set_actorid(player.Id());
    to.mutable_playerdata()->set_name(player.name);
    // Later changes only overwrite what stands here.
    for (auto [id, value] :
         {std::pair(EN_ROOM_PLAYER_CLIENT_PROP_LEVEL, player.level), std::pair(EN_ROOM_PLAYER_CLIENT_PROP_WORLDID, 1u),
          std::pair(EN_ROOM_PLAYER_CLIENT_PROP_PREPARE, uint32_t(place.isReady))}) {
        auto* property = to.mutable_playerdata()->add_proplist();
        property->set_id(id);
        property->set_value(value);
    }
    DescribeCar(*to.mutable_cardata(), player.CarInUse());
}

// Goes to him alone, not to a room.
void TellThatHeLeft(Session& who) {
    MsgRoom_PersonExit_Res message;
    message.set_actorid(who.player->Id());
    who.Send(MSG_ROOM_PERSON_EXIT_RES, message);
}

// Needs who.room and an owner who is set. Unlike the news of single changes, this gives the whole
// state anew.
void TellRoom(Session& who) {
    const Room& room = *who.room;
    MsgStruct_IndividualRoom_Context context;
    context.set_owneractorid(room.owner->player->Id());
    auto& settings = *context.mutable_baseprop();
    settings.set_roomid(room.id);
    settings.set_methodtype(MethodOf(room));
    settings.set_mapid(room.map);
    settings.set_maplv(LevelOf(who, room.map));
    settings.set_capacity(uint32_t(room.places.size()));
    MsgRoom_Notify_Enter_Res answer;
    answer.set_roomtype(EN_ROOM_TYPE_INDIVIDUAL);
    // The settings travel as serialized bytes inside the answer, so they must be complete by now.
    answer.set_roomcontexts(context.SerializeAsString());
    for (auto& place : room.places)
        if (place.who) DescribePlace(*answer.add_memberarry(), room, place);
    who.Send(MSG_ROOM_NOTIFY_ENTER_RES, answer);
}

void ListRooms(Session& who, const MsgRoom_Search_Room_Req& request) {
    // Every member leads to the same room, and the map by id keeps it once. It also gives the
    // rooms an order, that of their ids as text, by which pages can be counted.
    std::map<std::string, const Room*> rooms;
    for (auto& session : who.server.Players())
        if (session->room) rooms[session->room->id] = session->room.get();
    // Filtered before the pages are cut, so that the indices count matching rooms alone.
    std::erase_if(rooms, [&](auto& entry) {
        const Room& room = *entry.second;
        uint32_t level = LevelOf(who, room.map);
        return room.method != request.method() || level < request.minmaplv() || level > request.maxmaplv() ||
               (request.onlyfree() && CountMembers(room) == room.places.size());
    });
    MsgRoom_Search_Room_Res answer;
    answer.set_startindex(request.startindex());
    // Counts the rooms passed so far. From 10 to 20, the first ten are skipped, those at 10 to 19
    // are listed and the count ends at 20.
    uint32_t at = 0;
    for (auto& [id, room] : rooms) {
        if (at >= request.endindex() || answer.roomlist_size() == mostListed) break;
        if (at++ < request.startindex()) continue;
        auto* entry = answer.add_roomlist();
        entry->set_roomid(id);
        entry->set_methodtype(MethodOf(*room));
        entry->set_curplayernum(CountMembers(*room));
        entry->set_capacity(uint32_t(room->places.size()));
        entry->set_mapid(room->map);
        entry->set_maplv(LevelOf(who, room->map));
    }
    // Where the list really stopped: less than was asked for when the rooms run out or mostListed
    // is reached.
    answer.set_endindex(at);
    who.Send(MSG_ROOM_SEARCH_ROOM_RES, answer);
}

// --- coming and going -----------------------------------------------------------------------------------------------

void TakePlace(Session& who, const std::shared_ptr<Room>& room) {
    // He gives up his old room and any match first. The caller must hold the new room in a pointer
    // of its own, since this clears who.room, and must have made sure of a free place, which is
    // used below without a test.
    LeaveRoom(who);
    LeaveMatch(who);
    Room::Place& place = *PlaceOf(*room, nullptr);
    MsgRoom_PersonEnter_Res news;
    // Writes the whole place, so he does not inherit the readiness of whoever stood there before.
    place = {&who};
    DescribePlace(*news.mutable_context(), *room, place);
    for (auto& other : room->places)
        if (other.who && other.who != &who) other.who->Send(MSG_ROOM_PERSON_ENTER_RES, news);
    // TellRoom reads this, so it is set first. The others got the news of one member; he gets the
    // whole room.
    who.room = room;
    TellRoom(who);
}

void CreateRoom(Session& who, const MsgRoom_CreateRoom_Req& request, uint32_t number) {
    if (LevelOf(who, request.mapid()) == 0) return who.Refuse("这条赛道不能联机比赛");
    if (request.password().size() > longestPassword) return who.Refuse("密码太长");
    auto room = std::make_shared<Room>();
    room->id = std::to_string(number);
    room->password = request.password();
    room->map = request.mapid();
    // Set before he takes his place, because TellRoom names the owner.
    room->owner = &who;
    TakePlace(who, room);
}

void EnterRoom(Session& who, const MsgRoom_EnterRoom_Req& request) {
    std::shared_ptr<Room> room;
    // Any member will do, since all of them share the same room.
    for (auto& session : who.server.Players())
        if (session->room && session->room->id == request.roomid()) room = session->room;
    if (!room) return who.Refuse("房间不存在或已经关闭");
    // He is inside already, so he just sees it again, without a password. Going on would make him
    // leave the room that he asks for.
    if (room == who.room) return TellRoom(who);
    if (request.password() != room->password) return who.Refuse("房间密码不对");
    // TakePlace counts on this test.
    if (!PlaceOf(*room, nullptr)) return who.Refuse("房间已经满了");
    TakePlace(who, room);
}

void ChangeOwner(Room& room, Session& next, EN_ROOM_CHANGE_OWNER_REASON reason) {
    MsgRoom_ChangeOwner_Res message;
    message.set_reason(reason);
    // Read before the owner is replaced. When he is leaving, his place is empty by now, but his
    // session still lives.
    message.set_oldowner(room.owner->player->Id());
    message.set_newowner(next.player->Id());
    room.owner = &next;
    Send(room, MSG_ROOM_CHANGE_OWNER_RES, message);
}

// --- what members ask -----------------------------------------------------------------------------------------------

void GetReady(Session& who, bool isReady) {
    // He has a place, since this is reached through fromMembers.
    PlaceOf(*who.room, &who)->isReady = isReady;
    MsgRoom_SyncPlayerInfo_Res message;
    message.set_actorid(who.player->Id());
    auto* property = message.add_proplist();
    property->set_id(EN_ROOM_PLAYER_CLIENT_PROP_PREPARE);
    property->set_value(isReady);
    Send(*who.room, MSG_ROOM_SYNC_PLAYER_PROP_RES, message);
}

void Start(Session& who) {
    if (IsInBattle(who)) return;  // pressed twice; clients would take it for another race
    Room& room = *who.room;
    // Shared pointers, so that the sessions can outlive their places in the room.
    std::vector<std::shared_ptr<Session>> racers;
    for (auto& place : room.places) {
        if (!place.who) continue;
        // The owner need not be ready, as it is he who starts. A refusal here leaves everybody's
        // readiness as it was.
        if (place.who != &who && !place.isReady) return who.Refuse("还有车手没有准备好");
        racers.push_back(place.who->shared_from_this());
    }
    for (auto& place : room.places) place.isReady = false;  // until he is back, and ready for the next race
    Send(room, MSG_ROOM_START_RES, MsgRoom_Start_Res());
    StartBattle(racers, room.map);
}

void ChangeMap(Session& who, const MsgRoom_ChangeMap_Req& request) {
    if (LevelOf(who, request.mapid()) == 0) return who.Refuse("这条赛道不能联机比赛");
    // Changed before the news is put together. Members who were ready stay so.
    who.room->map = request.mapid();
    MsgRoom_ChangeMap_Res message;
    message.set_methodtype(MethodOf(*who.room));
    message.set_mapid(request.mapid());
    message.set_maplv(LevelOf(who, request.mapid()));
    Send(*who.room, MSG_ROOM_CHANGE_MAP_RES, message);
}

}  // namespace

void LeaveRoom(Session& who) {
    // A copy, so that the room outlives the clearing of who.room below, even when he is the last
    // one in it.
    auto room = who.room;
    if (!room) return;
    MsgRoom_PersonExit_Res message;
    message.set_actorid(who.player->Id());
    // Sent while he still has his place, so that he hears it too.
    Send(*room, MSG_ROOM_PERSON_EXIT_RES, message);
    *PlaceOf(*room, &who) = {};
    who.room = nullptr;
    if (room->owner != &who) return;
    // The first taken place provides the next owner. If there is none, nobody is told, and the
    // room goes with its last pointer.
    for (auto& place : room->places)
        if (place.who) return ChangeOwner(*room, *place.who, EN_ROOM_CHANGE_OWNER_REASON_EXIT);
}

void TellRoomOfCar(Session& who) {
    if (!who.room) return;
    MsgRoom_SyncMemberCarInfo_Res message;
    message.set_actorid(who.player->Id());
    DescribeCar(*message.mutable_cardata(), who.player->CarInUse());
    Send(*who.room, MSG_ROOM_SYNC_PLAYER_CAR_INFO_RES, message);
}

void AnswerRooms(PracticeServer& server) {
    server.On<MsgRoom_Search_Room_Req>(MSG_ROOM_SEARCH_ROOM_REQ, ListRooms);
    // The counter is shared by all copies of the handler. It is raised before use, so the first
    // room is 1001.
    server.On<MsgRoom_CreateRoom_Req>(MSG_ROOM_CREATE_ROOM_REQ,
                                      [last = std::make_shared<uint32_t>(1000)](Session& who, const auto& request) {
                                          CreateRoom(who, request, ++*last);
                                      });
    server.On<MsgRoom_EnterRoom_Req>(MSG_ROOM_ENTER_ROOM_REQ, EnterRoom);
    // Needs no wrapper: outside of any room LeaveRoom does nothing.
    server.On<MsgRoom_ExitRoom_Req>(MSG_ROOM_EXIT_ROOM_REQ, [](Session& who, auto&) { LeaveRoom(who); });

    // Who asks from outside of any room thinks that he is in one.
    auto fromMembers = [](auto answer) {
        // The answer is captured by value, since the handler is used long after AnswerRooms has
        // returned.
        return [answer](Session& who, const auto& request) {
            if (who.room) answer(who, request);
            else TellThatHeLeft(who);
        };
    };
    // Who asks for what is the owner's sees the room as it is now.
    auto fromOwners = [fromMembers](auto answer) {
        // Built upon fromMembers, so who.room is known to be set when the owner is compared.
        return fromMembers([answer](Session& who, const auto& request) {
            if (who.room->owner == &who) answer(who, request);
            else TellRoom(who);
        });
    };
    server.On<MsgRoom_UpdateRoomData_Req>(MSG_ROOM_UPDATE_ROOM_DATA_REQ,
                                          fromMembers([](Session& who, auto&) { TellRoom(who); }));
    server.On<MsgRoom_SwitchPrepare_Req>(MSG_ROOM_SWITCH_PREPARE_REQ, fromMembers([](Session& who, auto& request) {
                                             GetReady(who, request.prepare() != 0);
                                         }));
    server.On<MsgRoom_Start_Req>(MSG_ROOM_START_REQ, fromOwners([](Session& who, auto&) { Start(who); }));
    server.On<MsgRoom_ChangeMap_Req>(MSG_ROOM_CHANGE_MAP_REQ, fromOwners(ChangeMap));
    server.On<MsgRoom_Kickout_Req>(MSG_ROOM_KICKOUT_REQ, fromOwners([](Session& who, auto& request) {
                                       Room::Place* place = PlaceOf(*who.room, request.actorid());
                                       // The owner cannot put himself out this way; he gets the
                                       // room again, as he does for an id that is not here.
                                       if (place && place->who != &who) LeaveRoom(*place->who);
                                       else TellRoom(who);
                                   }));
    server.On<MsgRoom_ChangeOwner_Req>(MSG_ROOM_CHANGE_OWNER_REQ, fromOwners([](Session& who, auto& request) {
                                           Room::Place* place = PlaceOf(*who.room, request.actorid());
                                           if (place)
                                               ChangeOwner(*who.room, *place->who, EN_ROOM_CHANGE_OWNER_REASON_GIVE);
                                           else TellRoom(who);
                                       }));

    server.OnLost(Door::Gate, [](Session& who) {
        // The place is kept for the time being. If he is back at the gate after 5000 ms, nothing
        // happens and the others notice nothing.
        who.Later(patience, [](Session& who) {
            if (!who.server.IsConnected(who, Door::Gate)) LeaveRoom(who);
        });
    });
    // Without this a place would go on pointing at a session that is gone.
    server.OnEnd(LeaveRoom);
}
