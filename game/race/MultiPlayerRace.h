// A race against other players. The battle server says who takes part, when it begins and when it is over; each client
// reports its own player, and the robots that it drives.
#pragma once

#include "game/race/RaceBase.h"

class MultiPlayerRace final : public RaceBase {
public:
    MultiPlayerRace() { raceType = RaceType::eSpeedMulti; }
    double Clock() const override { return Time::RealTime(); }  ///< nobody waits for a client that stands still

protected:
    Routine CreateCars() override;
    void OnRaceStartCountDown() override;
    void OnRaceRacingContinue() override;
    void RacingContinueUpdate() override;
    void OnCarRaceOver(BaseCar& carScript) override;
    void OnRaceOver() override;
    void RaceOverUpdate() override;  ///< the others may still be on the road

private:
    void ReadClock();
    void RollOutArrived();

    double startTime = 0;  ///< by the clock; when the cars were released
};
