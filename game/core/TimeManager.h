#pragma once

#include <cstdint>
#include <string>

#include "game/core/DateTime.h"
#include "game/core/Game.h"
#include "game/core/Singleton.h"

/// Step lengths, and dates as counts of seconds since 1970-01-01.
class TimeManager final : public Singleton<TimeManager> {
public:
    static void Describe(ClassDescription<TimeManager>& about);

    void Update();                                                      ///< every fixed step
    static float ScaleFixedDeltaTime() { return scaleFixedDeltaTime; }  ///< the fixed step at the current time scale
    static inline float DefaultFixedDeltaTime = 0.03f;                  ///< the fixed step as it was at start-up

    // the calendar's values as they stand, without a time zone
    static uint64_t GetDateTimeSecond(DateTime dt);
    static DateTime SecondToDateTime(uint64_t dtVal);

    // from local time
    static int64_t ConvertDateTimeMillisecond(DateTime time);
    static int ConvertDateTimeSecond(DateTime time);
    static DateTime GetTime(const std::string& timeStamp);  ///< whole seconds; throws for anything else

    static int ConvertUtcDateTimeSecond(DateTime utcTime);

private:
    static inline float scaleFixedDeltaTime = 0;
};
