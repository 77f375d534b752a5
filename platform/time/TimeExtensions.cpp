/*
 * Converts between dates and millisecond timestamps, and turns a remaining time into a short text
 * for display.
 */
#include "platform/time/TimeExtensions.h"

#include "engine/core/Format.h"
#include "engine/core/Words.h"

namespace Q7NModule::TimeUtility
{

using namespace Engine;

DateTime DateTimeExtension::ToDateTime(int64_t timestamp)
{
    // The check comes before the multiplication, which could overflow for a huge timestamp.
    // CustomTimeGetter::Read relies on the exception to turn down such a reply.
    if (timestamp < ToTimestamp(DateTime::MinValue()) || timestamp > ToTimestamp(DateTime::MaxValue()))
        throw std::out_of_range(fmt::format("{} is no timestamp", timestamp));
    return DateTime(DateTime::UnixEpochTicks + timestamp * TimeSpan::TicksPerMillisecond);
}

int64_t DateTimeExtension::ToTimestamp(DateTime time) { return (time.Ticks() - DateTime::UnixEpochTicks) / TimeSpan::TicksPerMillisecond; }

std::string TimeSpanExtension::ToRemainTimeText(TimeSpan remainTime, std::string_view localizedDayFormat,
                                                std::string_view localizedEndTimeText)
{
    // The day that has begun counts in full: 1 day and 5 hours gives 2, while 23:59:59 has no
    // whole day and falls through to the clock format.
    if (remainTime.Days() > 0) return Format(localizedDayFormat, remainTime.Days() + 1);
    if (!IsBlank(localizedEndTimeText) && remainTime.Ticks() <= 0) return std::string(localizedEndTimeText);
    return Format("{0:00}:{1:00}:{2:00}", remainTime.Hours(), remainTime.Minutes(), remainTime.Seconds());
}

}
