// The player against bots that drive copies of his own car.
#pragma once

#include "game/race/RaceBase.h"

class SingleRace final : public RaceBase {
protected:
    Routine CreateCars() override;

private:
    Routine CreateBotCars(std::shared_ptr<AllCarLoadOperation> loadOperation);
};

/// Stands for nothing but its name; the factory makes plain races of that type.
class RacingRace {};

/// Races that run as the base does.
class CircuitRace final : public RaceBase {};
class DriftingRace final : public RaceBase {
public:
    DriftingRace() { raceType = RaceType::eRacing; }
};
