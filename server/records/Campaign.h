#pragma once

#include <cstdint>
#include <map>

/// What the player has reached in a stage.
struct StageRecord {
    uint32_t stars = 0, tries = 0;
    bool isOpen = false;
};

struct CampaignRecord {
    std::map<uint32_t, StageRecord> stages;  ///< by row of the stage table
};
