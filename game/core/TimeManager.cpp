#include "game/core/TimeManager.h"

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"

void TimeManager::Describe(ClassDescription<TimeManager>& about) {
    about.ForScripts();
    about.StaticProperty("instance", &TimeManager::instance);
    about.Operation("Update", &TimeManager::Update);
    about.StaticProperty("ScaleFixedDeltaTime", &TimeManager::ScaleFixedDeltaTime);
    about.StaticVariable("DefaultFixedDeltaTime", &DefaultFixedDeltaTime);
    about.StaticOperation("GetDateTimeSecond", &TimeManager::GetDateTimeSecond);
    about.StaticOperation("SecondToDateTime", &TimeManager::SecondToDateTime);
    about.StaticOperation("ConvertDateTimeMillisecond", &TimeManager::ConvertDateTimeMillisecond);
    about.StaticOperation("ConvertDateTimeSecond", &TimeManager::ConvertDateTimeSecond);
    about.StaticOperation("ConvertUtcDateTimeSecond", &TimeManager::ConvertUtcDateTimeSecond);
    about.StaticOperation("GetTime", &TimeManager::GetTime);
}

namespace {

const DateTime unixUtcBase(1970, 1, 1);

}  // namespace

void TimeManager::Update() { scaleFixedDeltaTime = Time::FixedStep() * Time::Scale(); }

uint64_t TimeManager::GetDateTimeSecond(DateTime dt) {
    return dt < unixUtcBase ? 0 : uint64_t(dt.ticks - unixUtcBase.ticks) / DateTime::ticksPerSecond;
}
DateTime TimeManager::SecondToDateTime(uint64_t dtVal) {
    return DateTime(unixUtcBase.ticks + int64_t(dtVal) * DateTime::ticksPerSecond);
}

int64_t TimeManager::ConvertDateTimeMillisecond(DateTime time) {
    return (time.ticks - unixUtcBase.ToLocal().ticks) / (DateTime::ticksPerSecond / 1000);
}
int TimeManager::ConvertDateTimeSecond(DateTime time) {
    return int((time.ticks - unixUtcBase.ToLocal().ticks) / DateTime::ticksPerSecond);
}
DateTime TimeManager::GetTime(const std::string& timeStamp) {
    auto seconds = ParseInt(timeStamp);
    if (!seconds) throw engine::Error("not a number of seconds: " + timeStamp);
    return DateTime(unixUtcBase.ToLocal().ticks + *seconds * DateTime::ticksPerSecond);
}

int TimeManager::ConvertUtcDateTimeSecond(DateTime utcTime) {
    return int((utcTime.ticks - unixUtcBase.ticks) / DateTime::ticksPerSecond);
}
