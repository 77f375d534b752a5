/*
 * Converts dates to and from the one stored form, and time spans to display text.
 */
#include "foundation/utility/DateTimeExtension.h"

#include "engine/core/Format.h"

namespace Q7NModule::Utility
{

using Engine::DateTime, Engine::TimeSpan;

std::string ToExactString(DateTime date) { return date.ToString(DateTimeExtension::Form); }

DateTime ToExactDateTime(std::string_view str)
{
    const auto date = DateTime::ParseExact(str, DateTimeExtension::Form);
    if (!date) throw std::invalid_argument(fmt::format("no date in the form {}: {}", DateTimeExtension::Form, str));
    return *date;
}

DateTime ToExactDateTimeOrDefault(std::string_view str) { return DateTime::ParseExact(str, DateTimeExtension::Form).value_or(DateTime()); }

std::string ToPrettyString(TimeSpan timeSpan)
{
    // A span of exactly one day is not beyond it and takes the clock form as 24:00:00, because the
    // hours there are total hours, not hours of the day.
    if (timeSpan.TotalDays() > 1) return fmt::format("{} days", timeSpan.Days());
    return Engine::Format("{0:D2}:{1:D2}:{2:D2}", int(timeSpan.TotalHours()), timeSpan.Minutes(), timeSpan.Seconds());
}

}
