#pragma once

#include <cstdint>
#include <map>

/// What the player has reached in a stage.
struct StageRecord {
    uint32_t stars = 0;  ///< bits: the tasks that were ever done
    uint32_t tries = 0;
    bool isOpen = false, isWon = false;
};

struct CampaignRecord {
    std::map<uint32_t, StageRecord> stages;  ///< by row of the stage table
    std::map<uint32_t, uint32_t> boxes;      ///< by chapter: bits of those that were opened
    uint32_t running = 0;                    ///< the stage that is being driven; ends with the server
};
