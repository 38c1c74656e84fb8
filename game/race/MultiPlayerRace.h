#pragma once

#include "game/race/RaceBase.h"

/// A race against other players, run by the battle server.
class MultiPlayerRace : public RaceBase {
public:
    MultiPlayerRace() { raceType = RaceType::eSpeedMulti; }
};
