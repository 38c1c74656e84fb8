#pragma once

#include "game/race/RaceBase.h"

/// The race of a test start: the cars stand in the scene already.
class TestRace final : public RaceBase {
protected:
    Routine CreateCars() override { co_await NextFrame(); }
    void ShowRaceUI() override;
};
