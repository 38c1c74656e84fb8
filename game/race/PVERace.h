#pragma once

#include <array>

#include "game/race/RaceBase.h"

/// A stage of the campaign.
class PVERace final : public RaceBase {
public:
    PVERace() { raceType = RaceType::ePVERace; }
    static constexpr std::array<int, 6> rankScore{8, 6, 4, 3, 2, 1};
    bool IsLocalPlayerFinishRacing = false;
};
