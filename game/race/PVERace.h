// A stage of the campaign: a race against the stage's own drivers, perhaps also against the ghost of a recorded drive. A
// dialogue may come before the countdown and another after the finish. When somebody else arrives first, the player has ten
// more seconds. The server judges the result.
#pragma once

#include <array>

#include "game/race/RaceBase.h"

struct RecordFrames;

class PVERace final : public RaceBase {
public:
    PVERace() { raceType = RaceType::ePVERace; }

    bool IsLocalPlayerFinishRacing = true;  ///< else the time ran out

    int GetTeamRank(int team) const;  ///< from 1; 0 where nobody races in teams
    int GetTeamScore(int team) const;
    int GetTeamFirstRank(int team) const;  ///< place of the team's first car in the car list

protected:
    void OnInitCompleted() override;
    void OnRacePrepareForStart() override;
    void OnRaceStartCountDown() override;
    void RacingContinueUpdate() override;
    void OnRaceOver() override;
    Routine CreateCars() override;
    Routine CreateRaceUI() override;
    void ShowRaceUI() override;
    bool IsUILoaded() const override;

private:
    Routine WaitDestroyLoading();
    Routine WaitReady2Countdown();
    Routine WaitPVERecvPrize();
    void __StartCountdown() { Run(WaitReady2Countdown()); }
    void AfterAnimation();
    bool LoadGhost();  ///< its track becomes the only one of the record in memory
    void SetUpGhost(BaseCar& car, const RecordFrames& track) const;
    int GhostSlot(const RecordFrames& track) const;
    void UpdateNoneLocalPlayerFinishRacingCountDown();
    void ResetNoneLocalPlayerFinishRacingInfo();

    bool hasNonePlayerFinishRacing = false;
    float nonePlayerFinishRacingCountDown = 0;  ///< s
    bool hasAnnounced = false;                  ///< the finish
};
