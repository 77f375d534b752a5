#pragma once

#include "engine/core/DateTime.h"

namespace Vorteq
{

/// Lengths of time as English phrases.
struct DateTimeHelper
{
    static constexpr int SECOND = 1, MINUTE = 60, HOUR = 3600, DAY = 86400, MONTH = 30 * DAY;

    static std::string GetFriendlyRelativeTime(Engine::DateTime dateTime); // universal time: "5 Minutes Ago", "Tomorrow"
    static std::string ToRelativeDate(Engine::DateTime input); // local time
    static std::string ToRelativeDate(Engine::TimeSpan oSpan); // "5 Min"; a negative one is "5 Min from Now"

    /// Midnight of the last such day (Sunday is 0) that is not after dt.
    static Engine::DateTime StartOfWeek(Engine::DateTime dt, int startOfWeek);
};

}
