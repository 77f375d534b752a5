#pragma once

#include "engine/core/DateTime.h"

namespace Q7NModule::TimeUtility
{

/// Timestamps are milliseconds since 1970. The kind of a date is not looked at.
struct DateTimeExtension
{
    static Engine::DateTime ToDateTime(int64_t timestamp); // throws std::out_of_range beyond the years 1 to 9999
    static int64_t ToTimestamp(Engine::DateTime time);
};

struct TimeSpanExtension
{
    /// From one day on the days that have begun, in the given format; below it "23:59:59"; at the end the given text, if there is one.
    static std::string ToRemainTimeText(Engine::TimeSpan remainTime, std::string_view localizedDayFormat,
                                        std::string_view localizedEndTimeText);
};

}
