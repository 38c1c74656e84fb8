// The members of a room in which players gather before an online race.
#pragma once

#include <cstdint>
#include <vector>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

struct RoomMember_Car {
    uint32_t m_type = 0;             ///< row of the car table
    std::vector<uint32_t> m_paints;  ///< material, colour, texture, glass, cover, spoiler, wheel
    OrderedMap<uint32_t, uint32_t> m_props;
};

struct RoomMemberData {
    uint32_t _roleId = 0, _skinId = 0;  ///< the rider and what it wears
};

enum class RoomType { typeUnknow, typeSystem, typeIndividual, typeMaxid };
enum class RoomGoBack { initial, enterTheRoom, exitTheRoom };

/// The room that the player is in.
class PVPHallRoomMate final : public Singleton<PVPHallRoomMate> {
public:
    void RequestExitRoom() {}
    void RequestRoomData() {}  ///< asks the server for the room as it is now

    RoomType RoomTypeIn = RoomType::typeUnknow;
    RoomGoBack RoomGo = RoomGoBack::initial;  ///< where the way back to the garage leads
};
