#pragma once

#include <cstdint>
#include <map>
#include <vector>

/// A shelf of the dealer.
struct ShelfRecord {
    std::map<uint32_t, uint32_t> bought;  ///< by commodity or, on a shelf that changes, by place
    std::vector<uint32_t> goods;          ///< what a shelf that changes sells now
    uint32_t refreshed = 0;               ///< when they were chosen, s since 1970
    uint32_t refreshes = 0;               ///< that the player paid for in this period
};

/// A box of the pier.
struct BoxRecord {
    uint32_t opened = 0;   ///< in this period
    uint32_t since = 0;    ///< when the period began
    uint32_t without = 0;  ///< openings since the last of the best prizes
};

struct ShopsRecord {
    std::map<uint32_t, ShelfRecord> dealer;
    std::map<uint32_t, BoxRecord> pier;
    std::map<uint32_t, uint32_t> bank;  ///< bought, by commodity
};
