#include "game/core/DateTime.h"

#include <chrono>
#include <ctime>

#include "engine/base/Text.h"
#include "engine/classes/Describe.h"
#include "engine/scene/Time.h"

using namespace std::chrono;

void DateTime::Describe(ClassDescription<DateTime>& about) {
    about.ForScripts();
    about.StaticProperty("Now", &DateTime::Now);
    about.StaticProperty("UtcNow", &DateTime::UtcNow);
    about.Operation("Format", &DateTime::Format);
}

namespace {

/// Days of this calendar count from 1970.
constexpr int64_t daysBefore1970 = 719'162;
constexpr int64_t ticksPerDay = 86'400 * DateTime::ticksPerSecond;
constexpr int64_t ticksBefore1970 = daysBefore1970 * ticksPerDay;

std::tm TimeOfDay(const DateTime& time) {
    year_month_day date{sys_days{days{time.ticks / ticksPerDay - daysBefore1970}}};
    int64_t second = time.ticks % ticksPerDay / DateTime::ticksPerSecond;
    std::tm parts{};
    parts.tm_year = int(date.year()) - 1900;
    parts.tm_mon = int(unsigned(date.month())) - 1;
    parts.tm_mday = int(unsigned(date.day()));
    parts.tm_hour = int(second / 3600);
    parts.tm_min = int(second / 60 % 60);
    parts.tm_sec = int(second % 60);
    parts.tm_isdst = -1;
    return parts;
}

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second) {
    year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    bool isDay = date.ok() && year >= 1 && year <= 9999;
    if (!isDay || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        throw engine::Error(
            FormatTexts("no such time: {0}-{1}-{2} {3}:{4}:{5}",
                        {ToText(year), ToText(month), ToText(day), ToText(hour), ToText(minute), ToText(second)}));
    int64_t days = sys_days(date).time_since_epoch().count() + daysBefore1970;
    ticks = days * ticksPerDay + (hour * 3600 + minute * 60 + second) * ticksPerSecond;
}

DateTime DateTime::Now() { return DateTime(Time::LocalTicks()); }
DateTime DateTime::UtcNow() { return DateTime(Time::UtcTicks()); }

DateTime DateTime::ToLocal() const {
    std::time_t seconds = std::time_t((ticks - ticksBefore1970) / ticksPerSecond);
    std::tm local{};
    localtime_r(&seconds, &local);
    return DateTime(ticks + int64_t(local.tm_gmtoff) * ticksPerSecond);
}

DateTime DateTime::ToUtc() const {
    std::tm parts = TimeOfDay(*this);
    return DateTime(int64_t(std::mktime(&parts)) * ticksPerSecond + ticksBefore1970 + ticks % ticksPerSecond);
}

std::string DateTime::Format(const std::string& pattern) const {
    std::tm parts = TimeOfDay(*this);
    const std::pair<const char*, int> fields[] = {
        {"yyyy", parts.tm_year + 1900},        {"MM", parts.tm_mon + 1}, {"dd", parts.tm_mday}, {"HH", parts.tm_hour},
        {"hh", (parts.tm_hour + 11) % 12 + 1}, {"mm", parts.tm_min},     {"ss", parts.tm_sec}};
    std::string text = pattern;
    for (auto& [field, value] : fields)
        text = ReplaceAll(text, field, PadLeft(ToText(value), std::string_view(field).size()));
    return text;
}
