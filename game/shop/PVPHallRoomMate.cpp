/*
 * Sends the room requests of views to the server and turns the server's messages into the state
 * kept here: the player's room, its members by place, and the rooms found by the last search. The
 * request methods change none of that state. It changes in the handlers that RegisterNetmsgFunc
 * ties to message ids, and most of them store first and tell the scripts last. EnterRoomNotify has
 * to come before news of a changed track or owner, which is dropped while there is no room. The
 * lobby functions at the end work on separate records that the handlers don't touch.
 */
#include "game/shop/PVPHallRoomMate.h"

#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/cars/BaseCar.h"
#include "game/core/StringDecode.h"
#include "game/net/Requests.h"
#include "game/player/RacePlayerManager.h"
#include "game/race/RaceMode.h"
#include "game/ui/LuaManager.h"
#include "game/ui/ServerTimeoutHandler.h"
#include "messages/ids.pb.h"
#include "messages/room.pb.h"
#include "messages/shared.pb.h"

using namespace ClientMessage;

namespace {

// Scripts get the message's type and not its content, so they have to read the news from this
// object. A handler that stores something therefore calls this after storing it.
void TellScripts(const NetMsgPtr& msg) { LuaManager::instance()->OnReceiveMsg(msg->Type); }

// Takes what both kinds of room have in common. The owner and the remaining time stay at their
// defaults until EnterRoomNotify fills in the one that fits the kind.
std::shared_ptr<Room> MakeRoom(const MsgStruct_RoomBaseProp& settings) {
    auto room = std::make_shared<Room>();
    room->m_id = settings.roomid();
    room->m_method = settings.methodtype();
    room->m_mapId = settings.mapid();
    room->m_mapLv = settings.maplv();
    room->m_capacity = settings.capacity();
    return room;
}

// Player and car are written through at once, so a new RoomMember must already hold both.
std::shared_ptr<RoomMember> MakeMember(const MsgStruct_GridContext& place) {
    auto member = std::make_shared<RoomMember>();
    member->m_index = place.gridindex();
    member->m_player->m_actorId = place.playerdata().actorid();
    member->m_player->m_name = StringDecode::PlayerName(place.playerdata().name());
    // The ids set here are the ones Update can change later; an id the server leaves out now stays
    // unknown for as long as this member is kept.
    for (auto& property : place.playerdata().proplist()) member->m_player->m_props.Set(property.id(), property.value());
    member->m_car->m_type = place.cardata().cartype();
    for (uint32_t value : place.cardata().paintinfo().proplist()) member->m_car->m_paints.push_back(value);
    for (auto& property : place.cardata().proplist()) member->m_car->m_props.Set(property.id(), property.value());
    return member;
}

/// Only what is known already.
template <class List>
void Update(OrderedMap<uint32_t, uint32_t>& properties, const List& changes) {
    // Find gives a pointer to the stored value, so the assignment changes the map itself. With ids
    // 3 and 5 known, changes for 5 and 9 overwrite 5 and drop 9.
    for (auto& change : changes)
        if (uint32_t* value = properties.Find(change.id())) *value = change.value();
}

// The text says that the room has no player with the given id.
void LogStranger(const std::string& id) { Log::Info("【房间找不到指定id的玩家：" + id + "】"); }

// The index is checked while it is still signed, before the cast to size_t. A list of six answers
// 0 to 5, while -1 and 6 give null. An empty entry within the list gives null as well, so callers
// can't tell the two cases apart.
template <class T>
std::shared_ptr<T> At(const std::vector<std::shared_ptr<T>>& list, int index) {
    return index >= 0 && index < int(list.size()) ? list[size_t(index)] : nullptr;
}

}  // namespace

void PVPHallRoomMate::RegisterNetmsgFunc() {
    // Wraps a member function so that the service can call it with the message alone. The wrapper
    // holds this object's address, so the object must live as long as the service keeps the
    // handler.
    auto hear = [this](uint32_t id, void (PVPHallRoomMate::*handler)(const NetMsgPtr&)) {
        NetMsgService::instance()->RegisterHandler(
            id, NetMsgService::Handler([this, handler](const NetMsgPtr& msg) { (this->*handler)(msg); }));
    };
    hear(MSG_ROOM_SEARCH_ROOM_RES, &PVPHallRoomMate::SearchRoomRes);
    hear(MSG_ROOM_NOTIFY_ENTER_RES, &PVPHallRoomMate::EnterRoomNotify);
    hear(MSG_ROOM_PERSON_ENTER_RES, &PVPHallRoomMate::PlayerEnterRoom);
    hear(MSG_ROOM_PERSON_EXIT_RES, &PVPHallRoomMate::PlayerExitRoom);
    hear(MSG_ROOM_START_RES, &PVPHallRoomMate::RoomStartGame);
    hear(MSG_ROOM_CHANGE_MAP_RES, &PVPHallRoomMate::RoomChangeMapRes);
    hear(MSG_ROOM_CHANGE_OWNER_RES, &PVPHallRoomMate::RoomChangeOwnerRes);
    hear(MSG_ROOM_SYNC_PLAYER_PROP_RES, &PVPHallRoomMate::SyncPlayerRes);
    hear(MSG_ROOM_SYNC_PLAYER_CAR_INFO_RES, &PVPHallRoomMate::SyncCarRes);
}

// --- requests -------------------------------------------------------------------------------------------------------

void PVPHallRoomMate::RequestCreateRoom(uint32_t mapId, uint32_t mapLv, uint32_t method, const std::string& password) {
    MsgRoom_CreateRoom_Req request;
    request.set_mapid(mapId);
    request.set_maplv(mapLv);
    request.set_method(method);
    request.set_password(password);
    SendRequest(MSG_ROOM_CREATE_ROOM_REQ, request);
}

// m_room stays as it is here; EnterRoomNotify replaces it when the server's message comes.
void PVPHallRoomMate::RequestEnterRoom(const std::string& roomId, const std::string& password) {
    MsgRoom_EnterRoom_Req request;
    request.set_roomid(roomId);
    request.set_password(password);
    SendRequest(MSG_ROOM_ENTER_ROOM_REQ, request);
}

// GetRoom still gives the old room after this, so a room that isn't null is no proof that the
// player is in one.
void PVPHallRoomMate::RequestExitRoom() { SendRequest(MSG_ROOM_EXIT_ROOM_REQ, MsgRoom_ExitRoom_Req()); }

void PVPHallRoomMate::RequestSwitchPrepare(uint32_t _memberPrepare) {
    MsgRoom_SwitchPrepare_Req request;
    request.set_prepare(_memberPrepare);
    SendRequest(MSG_ROOM_SWITCH_PREPARE_REQ, request);
}

void PVPHallRoomMate::RequestStartPVPGame() { SendRequest(MSG_ROOM_START_REQ, MsgRoom_Start_Req()); }

// The message carries the id as text: 1024 goes out as "1024".
void PVPHallRoomMate::RequestKickingPlayer(uint32_t memberPdbid) {
    MsgRoom_Kickout_Req request;
    request.set_actorid(std::to_string(memberPdbid));
    SendRequest(MSG_ROOM_KICKOUT_REQ, request);
}

void PVPHallRoomMate::RequestUpdateRoom() { SendRequest(MSG_ROOM_UPDATE_ROOM_DATA_REQ, MsgRoom_UpdateRoomData_Req()); }

void PVPHallRoomMate::RequestChangeRoomOwner(uint32_t ownerPdbid) {
    MsgRoom_ChangeOwner_Req request;
    request.set_actorid(std::to_string(ownerPdbid));
    SendRequest(MSG_ROOM_CHANGE_OWNER_REQ, request);
}

// All three values are sent each time, so a caller that changes only the track passes the current
// level and method along.
void PVPHallRoomMate::RequestChangeMap(uint32_t _mapID, uint32_t _mapLv, uint32_t _methodType) {
    MsgRoom_ChangeMap_Req request;
    request.set_methodtype(_methodType);
    request.set_mapid(_mapID);
    request.set_maplv(_mapLv);
    SendRequest(MSG_ROOM_CHANGE_MAP_REQ, request);
}

// Asking for a further stretch of rooms doesn't add to the earlier one: SearchRoomRes replaces the
// whole list.
void PVPHallRoomMate::RequestSearchRoom(EN_MATCH_TYPE method, uint32_t mapLvMin, uint32_t mapLvMax, bool onlyFree,
                                        uint32_t b, uint32_t e) {
    MsgRoom_Search_Room_Req request;
    request.set_method(uint32_t(method));
    request.set_minmaplv(mapLvMin);
    request.set_maxmaplv(mapLvMax);
    request.set_onlyfree(onlyFree);
    request.set_startindex(b);
    request.set_endindex(e);
    SendRequest(MSG_ROOM_SEARCH_ROOM_REQ, request);
}

// --- what the server tells ------------------------------------------------------------------------------------------

void PVPHallRoomMate::SearchRoomRes(const NetMsgPtr& msg) {
    auto found = msg->ToProtocalObject<MsgRoom_Search_Room_Res>();
    // A place in the list is good only until the next answer. A view that holds a RaceRoom itself
    // can keep it, as the pointer is shared.
    m_rooms.clear();
    // RaceRoom is filled by position, so the values here must keep the order of its fields.
    for (auto& entry : found.roomlist())
        m_rooms.push_back(std::make_shared<RaceRoom>(RaceRoom{entry.roomid(), entry.methodtype(), entry.curplayernum(),
                                                              entry.capacity(), entry.mapid(), entry.maplv()}));
    TellScripts(msg);
}

void PVPHallRoomMate::EnterRoomNotify(const NetMsgPtr& msg) {
    // A false here ends the work before the old members are dropped.
    if (!ServerTimeoutHandler::HandleResponse()) return;
    auto news = msg->ToProtocalObject<MsgRoom_Notify_Enter_Res>();
    // Places are numbered alike in each room, so members of the room before must be gone before
    // the new ones are set.
    m_members.Clear();
    if (news.roomtype() == EN_ROOM_TYPE_UNKNOW) return Log::Error("【进入房间类型未知！】");
    // The context is a different message for each type of room, so the type has to be known before
    // it is parsed. An individual room brings its owner, a system room a time instead.
    if (news.roomtype() == EN_ROOM_TYPE_INDIVIDUAL) {
        auto context = ToProtocalObject<MsgStruct_IndividualRoom_Context>(news.roomcontexts());
        m_room = MakeRoom(context.baseprop());
        m_room->m_owner = context.owneractorid();
    } else if (news.roomtype() == EN_ROOM_TYPE_SYSTEM) {
        auto context = ToProtocalObject<MsgStruct_SystemRoom_Context>(news.roomcontexts());
        m_room = MakeRoom(context.baseprop());
        m_room->m_remainTime = context.laststarttime();
    } else {
        return Log::Error("【进入房间出错！】");
    }
    // The key equals the member's own m_index, which PlayerExitRoom relies on to remove the right
    // entry.
    for (auto& place : news.memberarry()) m_members.Set(place.gridindex(), MakeMember(place));
    bool isPlayersOwn = news.roomtype() == EN_ROOM_TYPE_INDIVIDUAL;
    RoomTypeIn = isPlayersOwn ? RoomType::typeIndividual : RoomType::typeSystem;
    RoomGo = isPlayersOwn ? RoomGoBack::enterTheRoom : RoomGoBack::initial;
    TellScripts(msg);
}

void PVPHallRoomMate::PlayerEnterRoom(const NetMsgPtr& msg) {
    auto news = msg->ToProtocalObject<MsgRoom_PersonEnter_Res>();
    // Kept so that scripts, which hear only the message's type, can find the newcomer with
    // GetMember_Index.
    m_enterPlayerIndex = news.context().gridindex();
    m_members.Set(m_enterPlayerIndex, MakeMember(news.context()));
    TellScripts(msg);
}

void PVPHallRoomMate::PlayerExitRoom(const NetMsgPtr& msg) {
    // Looked up before the removal. The shared pointer keeps the member alive afterwards, so views
    // can still read the name and place of the one who left.
    m_exitMember = GetMember_DBID(msg->ToProtocalObject<MsgRoom_PersonExit_Res>().actorid());
    if (m_exitMember) m_members.Remove(m_exitMember->m_index);
    TellScripts(msg);
}

// The scripts are told first here: one that acts at once still sees the race type from before and
// the cars not yet cleared.
void PVPHallRoomMate::RoomStartGame(const NetMsgPtr& msg) {
    TellScripts(msg);
    RacePlayerManager::instance()->ClearRaceCars();
    RaceMode::instance()->CurRaceType = RaceType::eSpeedMulti;
}

void PVPHallRoomMate::RoomChangeMapRes(const NetMsgPtr& msg) {
    // Without a room the news is dropped and the scripts aren't told.
    if (!m_room) return;
    auto news = msg->ToProtocalObject<MsgRoom_ChangeMap_Res>();
    m_room->m_method = news.methodtype();
    m_room->m_mapId = news.mapid();
    m_room->m_mapLv = news.maplv();
    TellScripts(msg);
}

void PVPHallRoomMate::RoomChangeOwnerRes(const NetMsgPtr& msg) {
    if (!m_room) return;
    auto news = msg->ToProtocalObject<MsgRoom_ChangeOwner_Res>();
    // The message names both owners, so the old one needn't be saved from m_owner before it is
    // overwritten.
    m_room->m_owner = news.newowner();
    m_room->m_oldOwner = news.oldowner();
    TellScripts(msg);
}

void PVPHallRoomMate::SyncPlayerRes(const NetMsgPtr& msg) {
    auto news = msg->ToProtocalObject<MsgRoom_SyncPlayerInfo_Res>();
    auto member = GetMember_DBID(news.actorid());
    // An unknown player leads to a log entry only; the scripts hear nothing.
    if (!member) return LogStranger(news.actorid());
    Update(member->m_player->m_props, news.proplist());
    TellScripts(msg);
}

void PVPHallRoomMate::SyncCarRes(const NetMsgPtr& msg) {
    auto news = msg->ToProtocalObject<MsgRoom_SyncMemberCarInfo_Res>();
    auto member = GetMember_DBID(news.actorid());
    if (!member) return LogStranger(news.actorid());
    RoomMember_Car& car = *member->m_car;
    car.m_type = news.cardata().cartype();
    auto& paints = news.cardata().paintinfo().proplist();
    // The paints are replaced as a whole: after seven earlier ones, a message with three leaves
    // three. The properties below are changed one by one, and only those already known.
    car.m_paints.assign(paints.begin(), paints.end());
    Update(car.m_props, news.cardata().proplist());
    TellScripts(msg);
}

// --- the room -------------------------------------------------------------------------------------------------------

uint32_t RoomMember_Player::GetProp(EN_ROOM_PLAYER_PROP id) const {
    // A result of 0 can mean an unknown property as well as a stored 0.
    const uint32_t* value = m_props.Find(uint32_t(id));
    return value ? *value : 0;
}

std::shared_ptr<RoomMember> PVPHallRoomMate::GetMember_Index(uint32_t index) const {
    auto* member = m_members.Find(index);
    return member ? *member : nullptr;
}

// Members are keyed by place, so this goes through them all. Ids are compared as text, so "7" and
// "07" are different players.
std::shared_ptr<RoomMember> PVPHallRoomMate::GetMember_DBID(const std::string& dbid) const {
    for (auto& [index, member] : m_members)
        if (member->m_player->m_actorId == dbid) return member;
    return nullptr;
}

std::shared_ptr<RaceRoom> PVPHallRoomMate::GetRaceRoom_Index(int index) const { return At(m_rooms, index); }

// --- for the lobby's scripts ----------------------------------------------------------------------------------------

std::shared_ptr<RoomMemberData> PVPHallRoomMate::GetMemberForPdbId(int nPdbid) const {
    // Free places are null and have to be skipped. Comparing in 64 bits keeps the sign: an id of
    // 4294967295 doesn't match -1, as it would in 32 bits.
    for (auto& member : roomMembers)
        if (member && int64_t(member->_memberPdbid) == nPdbid) return member;
    return nullptr;
}

std::shared_ptr<QueryRoomData> PVPHallRoomMate::GetQueryMembersInfo(int nIndex) const {
    return At(roomQueryMembers, nIndex);
}

std::optional<PVPHallRoomMate::QueryList> PVPHallRoomMate::GetQueryRoomInfo(uint32_t serail) const {
    // An unknown number gives nullopt, a known one without rooms an empty list. The list is a
    // copy, but its records are shared with the cache.
    const QueryList* found = roomCache.Find(serail);
    return found ? std::optional(*found) : std::nullopt;
}

// Hands out a used record before making a new one. A used one still has the values it was given
// back with, so the caller has to fill it anew.
std::shared_ptr<QueryRoomData> PVPHallRoomMate::GetLobbyInfoData() {
    if (storeRoomQueryMembers.empty()) return std::make_shared<QueryRoomData>();
    auto spare = storeRoomQueryMembers.back();
    storeRoomQueryMembers.pop_back();
    return spare;
}

// Null is turned away because GetLobbyInfoData would hand it out as a record. After giving a
// record back the caller must let go of it, as the next taker gets the same object.
void PVPHallRoomMate::PushLobbyInfoData(std::shared_ptr<QueryRoomData> lobbyInfo) {
    if (lobbyInfo) storeRoomQueryMembers.push_back(std::move(lobbyInfo));
}

void PVPHallRoomMate::GetCarLoadLastPanel(SceneObject* carObject, int roomIndex) {
    Ref<BaseCar> car = carObject ? carObject->GetComponent<BaseCar>() : nullptr;
    auto member = At(roomMembers, roomIndex);
    if (!car || !member) return;
    std::array<int, CARPAINT_PROP_MAX_ID> look;
    // It is all or nothing: with fewer entries than slots, each slot gets the car's default and
    // the entries are ignored. With enough entries, a slot that has none becomes 0.
    bool isPainted = member->_paintInfo.Count() >= look.size();
    for (int slot = 0; slot < int(look.size()); ++slot) {
        const uint32_t* value = member->_paintInfo.Find(slot);
        look[size_t(slot)] = isPainted ? int(value ? *value : 0) : car->GetCarDefault(slot);
    }
    car->SetCarOutlook(look[0], look[1], look[2], look[3], look[4], look[5], look[6]);
}

void PVPHallRoomMate::InitCarTextures(int nWidth, int nHeight) {
    // Works once: with textures in the list, a later call does nothing, even for another size. A
    // size of zero or less leaves the list empty, so a later call can still fill it.
    if (!lstCarTextures.empty() || nWidth <= 0 || nHeight <= 0) return;
    for (int i = 0; i < playerIndexCount; ++i) {
        lstCarTextures.push_back(std::make_shared<Texture>(nWidth, nHeight));
        lstCarTextures.back()->hasMipMaps = false;
    }
}
