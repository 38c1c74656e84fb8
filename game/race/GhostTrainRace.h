// Training alone against ghosts, which replay recorded drives of the same track. When one of them arrives first, the player
// has ten more seconds.
#pragma once

#include "game/race/GhostTracks.h"
#include "game/race/RaceBase.h"

class GhostTrainRace final : public RaceBase {
public:
    GhostTrainRace() { raceType = RaceType::eGhostTrainRace; }

    const RecordFrames* FindCarRecFrames(const BaseCar& car) const { return ghosts.Of(car); }
    float MinGhostRaceTime() const { return ghosts.BestTime(); }  ///< s; -1 without a ghost
    int GhostCarCount() const { return ghosts.Count(); }

protected:
    Routine CreateCars() override;
    Routine CreateRaceUI() override;
    void ShowRaceUI() override;
    bool IsUILoaded() const override;
    void OnRacePrepareForStart() override;
    void RacingContinueUpdate() override;

private:
    void LoadGhosts();

    GhostTracks ghosts;
    bool hasTriggerFinishCountDown = false;
    float nonePlayerFinishRacingCountDown = 0;  ///< s
};
