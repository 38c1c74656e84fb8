#pragma once

#include <cstdint>
#include <string>

#include "game/core/Game.h"

/// A date and time of day as the calendar shows it, without a time zone.
struct DateTime {
    static void Describe(ClassDescription<DateTime>& about);
    static constexpr int64_t ticksPerSecond = 10'000'000;

    int64_t ticks = 0;  ///< 100 ns since 0001-01-01

    DateTime() = default;
    explicit DateTime(int64_t ticks) : ticks(ticks) {}
    /// Throws for a date that the calendar does not have.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
    static DateTime Now();  ///< local
    static DateTime UtcNow();

    DateTime ToLocal() const;  ///< this taken as UTC
    DateTime ToUtc() const;    ///< this taken as local time

    /// yyyy, MM, dd, HH (0 to 23), hh (1 to 12), mm, ss; everything else stands for itself.
    std::string Format(const std::string& pattern) const;

    auto operator<=>(const DateTime&) const = default;
};
