#pragma once

#include <cstdint>
#include <map>

struct ItemsRecord {
    std::map<uint32_t, uint32_t> counts;  ///< by row of the item table
};
