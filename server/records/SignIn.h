#pragma once

#include <cstdint>

struct SignInRecord {
    uint32_t day = 1;    ///< which of the seven days it is
    uint32_t taken = 0;  ///< bits of the days whose reward was taken
    uint32_t date = 0;   ///< of the last reward, in days since 1970 by the local calendar
};
