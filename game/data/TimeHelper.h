#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "game/Prelude.h"

NAMED_ENUM(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

/// Days and weeks, by the server's time or by the device's own. A week begins on Monday.
struct TimeHelper
{
    /// The device's also as long as the server's is unknown. PlayerPrefsHelper::Now() has an estimate then.
    static DateTime GetCurrentTime(bool useServerTime);
    /// The first such midnight after today.
    static DateTime GetNextDateTo(DayOfWeek dayOfWeek, bool useServerTime);
    /// It may have passed.
    static DateTime GetCurrentWeekDateTime(bool useServerTime, DayOfWeek day, int hours = 0, int minutes = 0, int seconds = 0);

    static DayOfWeek DayOf(DateTime date) { return DayOfWeek(date.DayOfWeek()); }
    static int DayOfWeekIndex(DayOfWeek dayOfWeek) { return (int(dayOfWeek) + 6) % 7; } // Monday is 0
    static bool AreDatesAreInTheSameWeek(DateTime date1, DateTime date2); // never before the year 2000

    // By the device's own clock.
    static bool IsWeekend();
    static TimeSpan GetSpanUntilTomorrow();

    /// The pattern in which an event's time is shown: "05:07:09" within its last day, and "3 days" before.
    static std::string_view GetEventTimerFormat(TimeSpan span);
};

/// The game's way to the trusted clock.
struct ServerTimeManager
{
    static bool CanUseServerTime();
    /// The trusted clock has an estimate of its own while it does not know the server's time.
    static DateTime GetLocalTime(bool useServerTime);

    /// When the network is back and the time is still unknown, our own service is asked for it.
    static void OnNetworkStatusChange(bool networkOk);
};
