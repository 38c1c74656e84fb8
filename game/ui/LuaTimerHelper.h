// Timers that scripts start through LuaManager.StartTimer.
#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/classes/Value.h"
#include "game/core/Game.h"

class LuaTimerHelper {
public:
    static constexpr int withoutEnd = 2147483647;

    /// `callback(id, now, count)` after every `time` s of game time; `count` as it was before this firing. Below 1: no end.
    uint32_t StartTimer(float time, int count, std::shared_ptr<ScriptValue> callback);
    void StopTimer(uint32_t key);  ///< also from inside its callback; an unknown one does nothing
    void StopAllTimer();
    void PauseTimer(uint32_t key,
                    bool flag);  ///< keeps its due time; when that has passed it fires right after the pause
    bool IsDead(uint32_t key) const;
    std::vector<uint32_t> GetRunningID() const;

    void Update();  ///< once per frame; each timer fires at most once

private:
    struct TimerEntry {
        uint32_t id = 0;
        double duetime = 0;  ///< s of game time
        std::shared_ptr<ScriptValue> callback;
        int count = 0;  ///< firings left
        float duration = 0;
        bool pause = false;
    };
    bool Tick(TimerEntry& entry);  ///< false when it is finished
    TimerEntry* Find(uint32_t key) const;

    std::vector<std::unique_ptr<TimerEntry>> UpdateTimerEntryList;  ///< in order of their start
    std::unordered_map<uint32_t, TimerEntry*> ActiveTimerEntry;
    std::deque<std::unique_ptr<TimerEntry>> TimerEntryPool;
    uint32_t TimerID = 0;  ///< the last one given out
    bool isUpdating = false;
};
