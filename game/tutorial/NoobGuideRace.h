#pragma once

#include "game/race/RaceBase.h"

/// The first race of a new player: his car replays the stage's record, and the guide says when it goes on.
class NoobGuideRace final : public RaceBase {
public:
    NoobGuideRace() { raceType = RaceType::eNoobGuideRace; }

protected:
    void OnRaceStartCountDown() override;
    void OnRaceOver() override;
    Routine CreateCars() override;
    Routine CreateRaceUI() override;
    void ShowRaceUI() override;
    bool IsUILoaded() const override;
};
