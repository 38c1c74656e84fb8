#pragma once

#include <cstdint>
#include <map>
#include <set>

struct OwnedRider {
    uint32_t skin = 0;  ///< the one worn
    uint32_t level = 1, experience = 0;
    uint32_t favorability = 0;
    std::set<uint32_t> stories;  ///< that were told
};

struct RidersRecord {
    uint32_t inUse = 1, skin = 101;  ///< and what he wears
    std::map<uint32_t, OwnedRider> owned;
    std::set<uint32_t> skins, photos;
};
