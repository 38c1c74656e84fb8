#pragma once

#include <cstdint>
#include <string>

/// The room in which the player is, or none.
struct Room {
    std::string id;  ///< empty: none
    std::string owner;
    uint32_t method = 1, map = 1, level = 1;
};
