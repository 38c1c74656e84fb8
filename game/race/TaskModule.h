// Answers whether the tasks of a campaign stage are met by what the player's car has done so far, and writes their
// texts.
#pragma once

#include <memory>
#include <string>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class StageInfo;

class TaskModule final : public Singleton<TaskModule> {
public:
    static void Describe(ClassDescription<TaskModule>& about);

    bool TaskShow(int index);  ///< of the current stage, from 0
    bool TaskState(int state, int index);
    void ResetBool() { isLV1TimeTrue = isLV2TimeTrue = false; }  ///< at each race start
    static std::shared_ptr<StageInfo> CurStageInfo();

    // whether so much is enough for a task of that kind; `index` is the task's place in the current stage, whose goal counts
    bool TaskRanking(int rank, int index) const { return float(rank) <= Goal(index); }
    bool TaskFinishTime(float seconds, int index) const { return seconds <= Goal(index); }
    bool TaskDriftTimes(int count, int index) const { return float(count) >= Goal(index); }
    bool TaskNitrogenInjectionTimes(int count, int index) const { return float(count) >= Goal(index); }
    bool TaskSecondaryNitrogenInjectionTimes(int count, int index) const { return float(count) >= Goal(index); }
    bool TaskLeapTimes(int count, int index) const { return float(count) >= Goal(index); }
    bool TaskDriftDistance(float metres, int index) const { return metres >= Goal(index); }
    bool TaskCurrentNitroLV1Time(float seconds, int index);  ///< once enough, always enough until ResetBool
    bool TaskCurrentNitroLV2Time(float seconds, int index);  ///< likewise
    bool TaskLeapOnceDistance(float metres, int index) const { return metres >= Goal(index); }
    bool TaskDriftTotalDistance(float metres, int index) const { return metres >= Goal(index); }
    bool TaskNitrogenInjectionTotalTime(float seconds, int index) const { return seconds >= Goal(index); }
    bool TaskSecondaryNitrogenInjectionTotalTime(float seconds, int index) const { return seconds >= Goal(index); }
    bool TaskLeapTotalDistance(float metres, int index) const { return metres >= Goal(index); }
    bool TaskHitOtherCarRollOverCount(float count, int index) const { return count >= Goal(index); }
    bool TaskCarDeadCount(float count, int index) const { return count < Goal(index); }
    bool TaskHitCount(float count, int index) const { return count < Goal(index); }
    bool TaskCountDown(float seconds, int index) const { return seconds < Goal(index); }
    bool TaskTurboEjectiongCount(float count, int index) const { return count >= Goal(index); }
    bool TaskTriggerBoostCount(float count, int index) const { return count >= Goal(index); }

    // texts
    static std::string StrReplace(const std::string& Str, int index, int stageId);  ///< a description with its goal
    static std::string TimeShow(int time);                                          ///< of s
    static std::string ResultTime(uint32_t utime);  ///< of ms: minutes, seconds, hundredths

    static inline bool FailTimeShowFlag = false;  ///< the player's run was sent as finished
    static inline uint32_t FailTime = 0;          ///< ms at which it ended without finishing

private:
    static float Goal(int index);  ///< no number where there is no such task: nothing is enough then
    bool isLV1TimeTrue = false, isLV2TimeTrue = false;  ///< a nitro run was once long enough
};
