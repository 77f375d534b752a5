#pragma once

#include "engine/core/DateTime.h"

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

/// Days and weeks, in the device's zone. A week begins on Monday.
struct TimeHelper
{
    using DateTime = Engine::DateTime;

    /// The server's time when that is wanted and known, else the device's.
    static DateTime GetCurrentTime(bool useServerTime);

    /// The first such midnight after today.
    static DateTime GetNextDateTo(DayOfWeek dayOfWeek, bool useServerTime);
    /// It may have passed.
    static DateTime GetCurrentWeekDateTime(bool useServerTime, DayOfWeek day, int hours = 0, int minutes = 0, int seconds = 0);

    static DayOfWeek DayOf(DateTime date) { return DayOfWeek(date.DayOfWeek()); }
    static int DayOfWeekIndex(DayOfWeek dayOfWeek) { return (int(dayOfWeek) + 6) % 7; } // Monday is 0
    static bool AreDatesAreInTheSameWeek(DateTime date1, DateTime date2); // never before the year 2000

    // On the device's clock.
    static Engine::TimeSpan GetSpanUntilTomorrow();
    static bool IsWeekend() { return DayOfWeekIndex(DayOf(DateTime::Now())) >= 5; }

    /// The pattern with which a span reads "05:07:09" or "3 days".
    static std::string GetEventTimerFormat(Engine::TimeSpan span) { return span.Days() == 0 ? "hh':'mm':'ss" : "%d' days'"; }
};

/// The game's way to the trusted clock.
struct ServerTimeManager
{
    static bool CanUseServerTime();
    /// The trusted clock has an estimate of its own while it does not know the server's time.
    static Engine::DateTime GetLocalTime(bool useServerTime);

    /// When the network is back and the time is still unknown, our own service is asked for it.
    static void OnNetworkStatusChange(bool networkOk);
};
