#pragma once

#include "game/race/RaceBase.h"

/// Training against recorded drives.
class GhostTrainRace : public RaceBase {
public:
    GhostTrainRace() { raceType = RaceType::eGhostTrainRace; }
};
