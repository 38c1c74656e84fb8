// What a car did in this race: counts, distances and times. Stage tasks, the finish screen and the result upload read it.
#pragma once

#include "game/core/Game.h"

class BaseCar;
enum class CarRunningEventType : int;

class CarStatisticInfo {
public:
    static void Describe(ClassDescription<CarStatisticInfo>& about);

    void Update(BaseCar& carScript);  ///< each frame until the car has finished
    void OnCarRunningEvent(BaseCar& carScript, CarRunningEventType evtType);
    void Reset();

    int Ranking = 0, RankScore = 0;
    float FinishTime = 0;          ///< s
    float FinishSpeedAverage = 0;  ///< km/h

    int DriftingCount = 0, NitroLV1EjectingCount = 0, NitroLV2EjectingCount = 0, TurboEjectiongCount = 0,
        JumpingCount = 0;
    int TurboNitroLV1EjectingCount = 0, NitroLV1TurboEjectingCount = 0, NitroLV1TurboNitroLV2EjectingCount = 0;
    int DriftDriftingCount = 0;

    // longest single actions and totals; m and s
    float MaxDistanceOneDrifting = 0, MaxTimeOneNitroLV1Ejecting = 0, MaxTimeOneNitroLV2Ejecting = 0,
          MaxDistanceOneJumping = 0;
    float AccumulateDistanceOnDrifting = 0, AccumulateTimeOnNitroLV1Ejecting = 0, AccumulateTimeOnNitroLV2Ejecting = 0;
    float AccumulateDistanceOnJumping = 0;
    // the actions going on
    float CurrentDriftingDist = 0, CurrentJumpingDist = 0, CurrentNitroLV1Time = 0, CurrentNitroLV2Time = 0;

    int HitOtherCarRollOverCount = 0, HitSceneObjRollOverCount = 0, CarDeadCount = 0, HitCount = 0;
    float CountDown = 0;  ///< s driven after the finish countdown began
    int TriggerBoostCount = 0;

private:
    void EndDrift();
    void EndJump();
    void EndNitro();

    double totalSpeed = 0;  ///< sum over all frames, km/h
    int addSpeedCount = 0;
};
