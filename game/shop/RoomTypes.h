// What the client knows of rooms and matches: plain records, filled from the server's messages and by the lobby's scripts.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/Game.h"

namespace ClientMessage {
enum EN_ROOM_PLAYER_PROP : int;
}

enum class RoomType { typeUnknow, typeSystem, typeIndividual, typeMaxid };
enum class RoomGoBack { initial, enterTheRoom, exitTheRoom };
enum class CarMode { roomSelect, mainSelect, pveSelect };
enum class MapMode { lobbySelect, roomSelect };

// --- the room that the player is in ---

struct Room {
    static void Describe(ClassDescription<Room>& about);
    std::string m_id;
    uint32_t m_method = 0, m_mapId = 0, m_mapLv = 0, m_capacity = 0;
    std::string m_oldOwner, m_owner;       ///< ids of players
    std::optional<uint32_t> m_remainTime;  ///< rooms of the server only: when it last started a race
};

struct RoomMember_Player {
    static void Describe(ClassDescription<RoomMember_Player>& about);
    uint32_t GetProp(ClientMessage::EN_ROOM_PLAYER_PROP id) const;  ///< 0 when absent
    std::string m_actorId, m_name;
    OrderedMap<uint32_t, uint32_t> m_props;
};

struct RoomMember_Car {
    static void Describe(ClassDescription<RoomMember_Car>& about);
    uint32_t m_type = 0;             ///< row of the car table
    std::vector<uint32_t> m_paints;  ///< material, colour, texture, glass, cover, spoiler, wheel
    OrderedMap<uint32_t, uint32_t> m_props;
};

struct RoomMember {
    static void Describe(ClassDescription<RoomMember>& about);
    uint32_t m_index = 0;  ///< his place
    std::shared_ptr<RoomMember_Player> m_player = std::make_shared<RoomMember_Player>();
    std::shared_ptr<RoomMember_Car> m_car = std::make_shared<RoomMember_Car>();
};

/// One that a search found.
struct RaceRoom {
    static void Describe(ClassDescription<RaceRoom>& about);
    std::string m_id;
    uint32_t m_type = 0;  ///< the race method
    uint32_t m_playerCount = 0, m_capacity = 0, m_mapId = 0, m_mapLv = 0;
};

// --- kept for the lobby's scripts, which fill and read them; their lists may have free places ---

struct QueryRoomData {
    static void Describe(ClassDescription<QueryRoomData>& about);
    static constexpr bool mayBeMissing = true;
    uint32_t roomID = 0, roomType = 0, methodType = 0, curMemberNum = 0, maxCapacity = 0, mapLv = 0, mapID = 0;
    uint32_t ownerPdbid = 1, oldOwnerPdbid = 0, reasonsChange = 10000, roomStatus = 0, reason = 0, roomCapacity = 0;
    std::string szPassword;
    bool success = false;
};

struct RoomMemberData {
    static void Describe(ClassDescription<RoomMemberData>& about);
    static constexpr bool mayBeMissing = true;
    uint32_t _memberIndex = 0, _memberPdbid = 0;
    std::string _memberName;
    uint32_t _memberLevel = 0, _memberPrepare = 0, _memberLock = 0, _carID = 0;
    uint32_t _roleId = 0, _skinId = 0;  ///< the rider and what it wears
    uint32_t _viewID = 0, _carType = 0;
    OrderedMap<int, uint32_t> _paintInfo;  ///< by Enum_CarPaint_Prop
};

struct RoomMemberExit {
    static void Describe(ClassDescription<RoomMemberExit>& about);
    uint32_t _exitIndex = 0, _exitPdbid = 0;
};

struct CriteriaGroup {
    static void Describe(ClassDescription<CriteriaGroup>& about);
    uint32_t arryCriteria = 0;
};
