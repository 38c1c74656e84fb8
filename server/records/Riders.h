#pragma once

#include <cstdint>

struct RidersRecord {
    uint32_t inUse = 1, skin = 101;
};
