// The kinds of races, and the states that each of them goes through.
#pragma once

enum class RaceType {
    eNone,
    eTestRace,
    eRecordRace,
    eSingleRace,
    eRacing,
    eTimeTrial,
    eDrift,
    eNitrogen,
    eProps,
    ePVERace,
    eNoobGuideRace,
    eMultiRace,
    eSpeedMulti,
    eItemMulti,
    eGhostTrainRace,
    eAutoTestGhostRace,
    eFake,
};

/// In the order in which a race runs through them. Compare by name and order only.
enum class RaceStatus {
    eNone = -3,
    eAwake,
    ePrepareForStart,
    eRaceStartAnimation,
    eStartCountDown,
    eRacingContinue,
    eRaceOver,
};
