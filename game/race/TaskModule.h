// Answers whether the tasks of a campaign stage are met by what the player's car has done so far, and writes their
// texts.
#pragma once

#include <memory>
#include <string>

#include "game/core/Game.h"
#include "game/core/Singleton.h"

class CarStatisticInfo;
class StageInfo;

class TaskModule final : public Singleton<TaskModule> {
public:
    static void Describe(ClassDescription<TaskModule>& about);

    bool TaskShow(int index);  ///< of the current stage, from 0
    bool TaskState(int state, int index);
    void ResetBool() { isLV1TimeTrue = isLV2TimeTrue = false; }  ///< at each race start
    static std::shared_ptr<StageInfo> CurStageInfo();

    // texts
    static std::string StrReplace(const std::string& Str, int index, int stageId);  ///< a description with its goal
    static std::string TimeShow(int time);                                          ///< of s
    static std::string ResultTime(uint32_t utime);                                  ///< of ms

    static inline bool FailTimeShowFlag = false;  ///< the player's run was sent as finished
    static inline uint32_t FailTime = 0;          ///< ms at which it ended without finishing

private:
    bool isLV1TimeTrue = false, isLV2TimeTrue = false;  ///< a nitro run was once long enough
};
