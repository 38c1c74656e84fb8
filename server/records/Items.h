#pragma once

#include <cstdint>
#include <map>

/// A pile of the same, or one part for cars.
struct OwnedItem {
    uint32_t item = 0;  ///< row of the item table
    uint32_t count = 0;
    uint32_t level = 0, experience = 0;  ///< of a part
    uint32_t created = 0;                ///< UTC s since 1970
    uint32_t ends = 0;                   ///< likewise; 0: never
    bool isFitted = false;               ///< on a car, so not in the store
};

struct ItemsRecord {
    std::map<uint32_t, OwnedItem> owned;  ///< by the number that the client knows it by
    uint32_t lastNumber = 0;
    bool isWelcomed = false;  ///< has got the newcomer's gift
};
