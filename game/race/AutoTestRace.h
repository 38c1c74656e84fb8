// The race of the automatic test: the drives that the test's scripts name, replayed side by side.
#pragma once

#include "game/race/GhostTracks.h"
#include "game/race/RaceBase.h"

class AutoTestRace final : public RaceBase {
public:
    AutoTestRace() { raceType = RaceType::eAutoTestGhostRace; }

    const RecordFrames* FindCarRecFrames(const BaseCar& car) const { return ghosts.Of(car); }
    float MinGhostRaceTime() const { return ghosts.BestTime(); }  ///< s; -1 without a ghost
    int GhostCarCount() const { return ghosts.Count(); }

protected:
    Routine CreateCars() override;

private:
    GhostTracks ghosts;
};
