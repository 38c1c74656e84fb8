// The members of a room in which players gather before an online race.
#pragma once

#include <cstdint>
#include <vector>

#include "game/core/Game.h"

struct RoomMember_Car {
    uint32_t m_type = 0;            ///< row of the car table
    std::vector<uint32_t> m_paints;  ///< material, colour, texture, glass, cover, spoiler, wheel
    OrderedMap<uint32_t, uint32_t> m_props;
};

struct RoomMemberData {
    uint32_t _roleId = 0, _skinId = 0;  ///< the rider and what it wears
};
