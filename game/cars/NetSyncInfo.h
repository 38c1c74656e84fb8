// How well the states of other players' cars arrive in an online race: intervals between those applied, by car, and how
// many came too late or had to be applied at once. The report goes to the log and to the profiling file.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/core/Game.h"

class NetSyncInfo {
public:
    /// Why a state could not be blended in.
    enum class ForceSyncImmediateType { eRunningStateChange, eDeadDiff, eFloatDiff, eCollideDiff, eTooFar, eMAX };
    struct DelayLevelInfo {
        std::string tag;  ///< the range in ms, as the report shows it
        int count = 0;
    };

    // of the race
    static void ResetCollectionInfo();  ///< at its start; takes in the cars that other players drive
    static void AddForceSyncTypeCount(ForceSyncImmediateType type);
    static void Report();             ///< at its end; nothing without such cars
    static int NetSyncCountTotal;     ///< states that arrived
    static int NetSyncObsoleteCount;  ///< of these, dropped

    // of one car
    void Reset();
    void CollectDelayInfo(float delayTime);  ///< s since the last state that was applied
    std::string OutPutNetDelayInfo() const;

private:
    float minDelayTime = 0, maxDelayTime = 0, avgDelayTime = 0, totalDelayTime = 0;  ///< s
    int totalCount = 0;
    std::vector<DelayLevelInfo> delayLvInfos;  ///< from short to long; the last one is open
};
