/*
 * Makes the room types and PVPHallRoomMate known to scripts, tying each script name to a C++
 * field, method or small function. The strings are the names scripts use, so a field renamed in
 * C++ needs a new member pointer here while its string stays. The records come first and the
 * manager that holds them last. Room, its members and RaceRoom are filled by the network handlers;
 * the lobby records can also be made through the constructor described for them.
 */
#include "engine/classes/Describe.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "game/shop/PVPHallRoomMate.h"
#include "messages/room.pb.h"

// Which fields mean something depends on the room: EnterRoomNotify sets m_owner for an individual
// room and m_remainTime for a system room. m_oldOwner is filled by RoomChangeOwnerRes, so it is at
// its default until an owner has changed.
void Room::Describe(ClassDescription<Room>& about) {
    about.ForScripts();
    about.State("m_id", &Room::m_id);
    about.State("m_method", &Room::m_method);
    about.State("m_mapId", &Room::m_mapId);
    about.State("m_mapLv", &Room::m_mapLv);
    about.State("m_capacity", &Room::m_capacity);
    about.State("m_oldOwner", &Room::m_oldOwner);
    about.State("m_owner", &Room::m_owner);
    about.State("m_remainTime", &Room::m_remainTime);
}

void RoomMember_Player::Describe(ClassDescription<RoomMember_Player>& about) {
    about.ForScripts();
    about.State("m_actorId", &RoomMember_Player::m_actorId);
    about.State("m_name", &RoomMember_Player::m_name);
    // Through the map a script can tell a missing property from one that is 0; GetProp gives 0 for
    // both.
    about.State("m_props", &RoomMember_Player::m_props);
    about.Operation("GetProp", &RoomMember_Player::GetProp);
}

void RoomMember_Car::Describe(ClassDescription<RoomMember_Car>& about) {
    about.ForScripts();
    about.State("m_type", &RoomMember_Car::m_type);
    // Paints are known by their position in the list, properties by their id.
    about.State("m_paints", &RoomMember_Car::m_paints);
    about.State("m_props", &RoomMember_Car::m_props);
}

void RoomMember::Describe(ClassDescription<RoomMember>& about) {
    about.ForScripts();
    about.State("m_index", &RoomMember::m_index);
    about.State("m_player", &RoomMember::m_player);
    // MakeMember and the Sync handlers follow m_player and m_car without a null check, so neither
    // may be empty in a member.
    about.Needed();
    about.State("m_car", &RoomMember::m_car);
    about.Needed();
}

// SearchRoomRes makes these records in C++, and no constructor is described here, unlike for the
// lobby records below. The order matches the values it passes by position.
void RaceRoom::Describe(ClassDescription<RaceRoom>& about) {
    about.ForScripts();
    about.State("m_id", &RaceRoom::m_id);
    about.State("m_type", &RaceRoom::m_type);
    about.State("m_playerCount", &RaceRoom::m_playerCount);
    about.State("m_capacity", &RaceRoom::m_capacity);
    about.State("m_mapId", &RaceRoom::m_mapId);
    about.State("m_mapLv", &RaceRoom::m_mapLv);
}

void QueryRoomData::Describe(ClassDescription<QueryRoomData>& about) {
    about.ForScripts();
    // Scripts can make records themselves as well as take them from GetLobbyInfoData, which reuses
    // those given back.
    about.Constructor();
    about.State("roomID", &QueryRoomData::roomID);
    about.State("roomType", &QueryRoomData::roomType);
    about.State("methodType", &QueryRoomData::methodType);
    about.State("curMemberNum", &QueryRoomData::curMemberNum);
    about.State("maxCapacity", &QueryRoomData::maxCapacity);
    about.State("mapLv", &QueryRoomData::mapLv);
    about.State("mapID", &QueryRoomData::mapID);
    about.State("ownerPdbid", &QueryRoomData::ownerPdbid);
    about.State("oldOwnerPdbid", &QueryRoomData::oldOwnerPdbid);
    about.State("reasonsChange", &QueryRoomData::reasonsChange);
    about.State("roomStatus", &QueryRoomData::roomStatus);
    about.State("reason", &QueryRoomData::reason);
    about.State("roomCapacity", &QueryRoomData::roomCapacity);
    about.State("szPassword", &QueryRoomData::szPassword);
    about.State("success", &QueryRoomData::success);
}

// The leading underscore belongs to the script names. GetMemberForPdbId searches by _memberPdbid,
// and GetCarLoadLastPanel reads _paintInfo with the paint slot as key.
void RoomMemberData::Describe(ClassDescription<RoomMemberData>& about) {
    about.ForScripts();
    about.Constructor();
    about.State("_memberIndex", &RoomMemberData::_memberIndex);
    about.State("_memberPdbid", &RoomMemberData::_memberPdbid);
    about.State("_memberName", &RoomMemberData::_memberName);
    about.State("_memberLevel", &RoomMemberData::_memberLevel);
    about.State("_memberPrepare", &RoomMemberData::_memberPrepare);
    about.State("_memberLock", &RoomMemberData::_memberLock);
    about.State("_carID", &RoomMemberData::_carID);
    about.State("_roleId", &RoomMemberData::_roleId);
    about.State("_skinId", &RoomMemberData::_skinId);
    about.State("_viewID", &RoomMemberData::_viewID);
    about.State("_carType", &RoomMemberData::_carType);
    about.State("_paintInfo", &RoomMemberData::_paintInfo);
}

// Separate from m_exitMember: PlayerExitRoom sets that one and leaves this record alone.
void RoomMemberExit::Describe(ClassDescription<RoomMemberExit>& about) {
    about.ForScripts();
    about.Constructor();
    about.State("_exitIndex", &RoomMemberExit::_exitIndex);
    about.State("_exitPdbid", &RoomMemberExit::_exitPdbid);
}

void CriteriaGroup::Describe(ClassDescription<CriteriaGroup>& about) {
    about.ForScripts();
    about.Constructor();
    about.State("arryCriteria", &CriteriaGroup::arryCriteria);
}

// Being a member function, this may take pointers to the private lobby fields; a free function
// could not.
void PVPHallRoomMate::Describe(ClassDescription<PVPHallRoomMate>& about) {
    using Mate = PVPHallRoomMate;
    about.ForScripts();
    // The instance is asked for when the function is called, not while the description is being
    // built.
    about.StaticProperty("instance", [] { return instance(); });

    // RegisterNetmsgFunc isn't among the operations, so scripts can't register the handlers again.
    about.Operation("RequestCreateRoom", &Mate::RequestCreateRoom);
    about.Operation("RequestEnterRoom", &Mate::RequestEnterRoom);
    about.Operation("RequestExitRoom", &Mate::RequestExitRoom);
    about.Operation("RequestSwitchPrepare", &Mate::RequestSwitchPrepare);
    about.Operation("RequestStartPVPGame", &Mate::RequestStartPVPGame);
    about.Operation("RequestKickingPlayer", &Mate::RequestKickingPlayer);
    about.Operation("RequestUpdateRoom", &Mate::RequestUpdateRoom);
    about.Operation("RequestChangeRoomOwner", &Mate::RequestChangeRoomOwner);
    about.Operation("RequestChangeMap", &Mate::RequestChangeMap);
    about.Operation("RequestSearchRoom", &Mate::RequestSearchRoom);

    // Gives null until a room has been entered for the first time.
    about.Operation("GetRoom", &Mate::GetRoom);
    about.Operation("GetMember_Index", &Mate::GetMember_Index);
    about.Operation("GetMember_DBID", &Mate::GetMember_DBID);
    about.Operation("GetMemberCount", &Mate::GetMemberCount);
    about.Operation("GetRaceRoomCount", &Mate::GetRaceRoomCount);
    about.Operation("GetRaceRoom_Index", &Mate::GetRaceRoom_Index);
    // Copies: the game counts on what is in them.
    about.Property("m_members", [](Mate& mate) { return mate.m_members; });
    // Only the container is copied. Its entries are shared, so a script that removes one changes
    // nothing in the game, while one that writes to a room's or member's field changes the game's
    // own object.
    about.Property("m_rooms", [](Mate& mate) { return mate.m_rooms; });
    about.State("m_exitMember", &Mate::m_exitMember);
    about.State("m_enterPlayerIndex", &Mate::m_enterPlayerIndex);
    // EnterRoomNotify writes RoomTypeIn and RoomGo; the handlers leave RoomCarGo, IsLobby and
    // MapSelect as they are.
    about.State("RoomTypeIn", &Mate::RoomTypeIn);
    about.State("RoomGo", &Mate::RoomGo);
    about.State("RoomCarGo", &Mate::RoomCarGo);
    about.State("IsLobby", &Mate::IsLobby);
    about.State("MapSelect", &Mate::MapSelect);

    // A static constant has no member pointer that State could take, so a function gives its
    // value, 6.
    about.StaticProperty("playerIndexCount", [] { return playerIndexCount; });
    // The network handlers fill none of the lobby lists and numbers from here on. The C++ methods
    // read some of them, such as roomMembers and roomCache, and take spare records from
    // storeRoomQueryMembers.
    about.State("roomMembersDifOneList", &Mate::roomMembersDifOneList);
    about.State("roomMembersDifTwoList", &Mate::roomMembersDifTwoList);
    about.State("roomMembersDifThreeList", &Mate::roomMembersDifThreeList);
    about.State("roomMembersDifFourList", &Mate::roomMembersDifFourList);
    about.State("roomMembersDifFiveList", &Mate::roomMembersDifFiveList);
    about.State("roomMembersdiff", &Mate::roomMembersdiff);
    about.State("roomMembersList", &Mate::roomMembersList);
    about.State("roomQueryMembers", &Mate::roomQueryMembers);
    about.State("storeRoomQueryMembers", &Mate::storeRoomQueryMembers);
    about.State("roomCache", &Mate::roomCache);
    about.State("EnterRaceRemainTime", &Mate::EnterRaceRemainTime);
    about.State("Serail", &Mate::Serail);
    about.State("TotalNum", &Mate::TotalNum);
    about.State("ShowRoomCount", &Mate::ShowRoomCount);
    about.State("MemberQueryInfo", &Mate::MemberQueryInfo);
    // Starts with six empty places, so GetRoomMembersNum gives 6 even when nobody is there.
    // roomMemberCount is a number of its own that the C++ methods don't keep in step.
    about.State("roomMembers", &Mate::roomMembers);
    about.State("roomMemberCount", &Mate::roomMemberCount);
    about.State("MembersLength", &Mate::MembersLength);
    about.State("MemberQueryExit", &Mate::MemberQueryExit);
    // Empty until InitCarTextures has run with a valid size; after that it has one texture for
    // each of the six places.
    about.State("lstCarTextures", &Mate::lstCarTextures);
    // No field stands behind these four names: a script that reads one gets 0, whatever happens in
    // the room.
    for (const char* unused : {"ChangeCarPdbid", "ChangeRolePdbid", "ExitRoomIndex", "EnterIndex"})
        about.Property(unused, [](Mate&) { return 0; });

    about.Operation("GetRoomMembersNum", &Mate::GetRoomMembersNum);
    about.Operation("GetMemberForPdbId", &Mate::GetMemberForPdbId);
    about.Operation("GetRoomQueryMembersNum", &Mate::GetRoomQueryMembersNum);
    about.Operation("GetQueryMembersInfo", &Mate::GetQueryMembersInfo);
    about.Operation("GetQueryRoomInfo", &Mate::GetQueryRoomInfo);
    about.Operation("GetLobbyInfoData", &Mate::GetLobbyInfoData);
    about.Operation("PushLobbyInfoData", &Mate::PushLobbyInfoData);
    about.Operation("GetCarLoadLastPanel", &Mate::GetCarLoadLastPanel);
    about.Operation("InitCarTextures", &Mate::InitCarTextures);
}
