#pragma once

#include "game/race/RaceBase.h"

/// Drives itself against recorded drives, for tests.
class AutoTestRace : public RaceBase {
public:
    AutoTestRace() { raceType = RaceType::eAutoTestGhostRace; }
};
