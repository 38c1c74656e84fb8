/*
 * Timers live in one list that Update walks once per frame, while a map by id lets the other
 * methods reach the same entries. Stopping only sets the firings left to zero; Update takes
 * finished entries out and puts them in a pool, from which StartTimer draws first.
 */
#include "game/ui/LuaTimerHelper.h"

#include <algorithm>

#include "engine/scene/Time.h"

uint32_t LuaTimerHelper::StartTimer(float time, int count, std::shared_ptr<ScriptValue> callback) {
    std::unique_ptr<TimerEntry> entry;
    if (TimerEntryPool.empty()) {
        entry = std::make_unique<TimerEntry>();
    } else {
        // The assignment below overwrites every field, the pause flag too, so nothing of the
        // former timer remains.
        entry = std::move(TimerEntryPool.front());
        TimerEntryPool.pop_front();
    }
    *entry = {++TimerID, Time::GameTime() + time, std::move(callback), count < 1 ? withoutEnd : count, time};
    ActiveTimerEntry[TimerID] = entry.get();
    UpdateTimerEntryList.push_back(std::move(entry));
    return TimerID;
}

LuaTimerHelper::TimerEntry* LuaTimerHelper::Find(uint32_t key) const {
    auto found = ActiveTimerEntry.find(key);
    return found == ActiveTimerEntry.end() ? nullptr : found->second;
}

void LuaTimerHelper::StopTimer(uint32_t key) {
    if (TimerEntry* entry = Find(key)) entry->count = 0;
}

void LuaTimerHelper::StopAllTimer() {
    for (auto& [id, entry] : ActiveTimerEntry) entry->count = 0;
}

void LuaTimerHelper::PauseTimer(uint32_t key, bool flag) {
    if (TimerEntry* entry = Find(key)) entry->pause = flag;
}

bool LuaTimerHelper::IsDead(uint32_t key) const {
    TimerEntry* entry = Find(key);
    return !entry || entry->count < 1;
}

std::vector<uint32_t> LuaTimerHelper::GetRunningID() const {
    std::vector<uint32_t> running;
    for (auto& [id, entry] : ActiveTimerEntry)
        if (entry->count > 0) running.push_back(id);
    std::sort(running.begin(), running.end());
    return running;
}

void LuaTimerHelper::Update() {
    if (isUpdating) return;  // a script may call this from a timer
    isUpdating = true;
    bool hasFinished = false;
    for (size_t i = 0; i < UpdateTimerEntryList.size();
         ++i) {  // callbacks add timers, which are visited in the same walk
        // Refers to the entry, not to its slot: the list may move its slots when a callback starts
        // a timer.
        TimerEntry& entry = *UpdateTimerEntryList[i];
        if (entry.pause || Tick(entry)) continue;
        entry.callback.reset();
        ActiveTimerEntry.erase(entry.id);
        // Leaves a null slot behind, so the indexes hold until the walk is over.
        TimerEntryPool.push_back(std::move(UpdateTimerEntryList[i]));
        hasFinished = true;
    }
    if (hasFinished) std::erase(UpdateTimerEntryList, nullptr);
    isUpdating = false;
}

bool LuaTimerHelper::Tick(TimerEntry& entry) {
    if (entry.count < 1) return false;
    double now = Time::GameTime();
    if (now < entry.duetime) return true;
    // A count of 3 reaches the callback as 3, 2 and 1.
    int before = entry.count--;
    auto callback = entry.callback;
    bool wentWell = Guarded("script timer", [&] {
        if (callback) callback->Call({int64_t(entry.id), now, before});
    });
    if (!wentWell) entry.count = 0;
    // Counted from this firing: due at 10.0 s but fired at 10.3 s, a 1 s timer is next due at 11.3
    // s.
    entry.duetime = now + entry.duration;
    return entry.count > 0;
}
