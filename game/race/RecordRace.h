// Plays the record in memory as a race.
#pragma once

#include "game/race/RaceBase.h"

struct RecordFrames;

class RecordRace final : public RaceBase {
public:
    RecordRace() { raceType = RaceType::eRecordRace; }

protected:
    void OnRaceOver() override;
    void RacingContinueUpdate() override;
    void RaceOverUpdate() override;
    Routine CreateCars() override;
    void ShowRaceUI() override;
    Routine CreateRaceUI() override;
    bool IsUILoaded() const override;

private:
    Routine CreateRecordCars();
    int StartSlotOf(const RecordFrames& frames) const;
    int localTrack = -1;  ///< of the record: the one of the player's car
};
