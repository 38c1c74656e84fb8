#pragma once

#include <cstdint>
#include <map>

/// How an online race went.
struct PastRace {
    uint32_t map = 0, place = 0, car = 0;
    uint32_t time = 0;     ///< ms; 0: didn't arrive
    uint32_t created = 0;  ///< UTC s since 1970; 0: there was none yet
    bool isBest = false;   ///< no earlier one on that map was as quick
};

struct HistoryRecord {
    PastRace last;
    std::map<uint32_t, uint32_t> best;  ///< ms by map
    uint32_t races = 0, score = 0;
};
