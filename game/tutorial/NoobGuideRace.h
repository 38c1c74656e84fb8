#pragma once

#include "game/race/RaceBase.h"

/// The first race of a new player.
class NoobGuideRace final : public RaceBase {
public:
    NoobGuideRace() { raceType = RaceType::eNoobGuideRace; }
};
