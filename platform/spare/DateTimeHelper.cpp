/*
 * Puts lengths of time into short English phrases by going down a ladder of limits where the first
 * match wins, so the order of the lines matters. GetFriendlyRelativeTime measures in seconds
 * against universal time and words both directions; ToRelativeDate measures in minutes against
 * local time and marks only what lies ahead. StartOfWeek stands apart and does plain calendar
 * arithmetic.
 */
#include "platform/spare/DateTimeHelper.h"

namespace Vorteq
{

using namespace Engine;

std::string DateTimeHelper::GetFriendlyRelativeTime(DateTime dateTime)
{
    const DateTime now = DateTime::UtcNow();
    if (now == dateTime) return "Right Now!";
    const bool future = now < dateTime;
    // The span is made positive here, and from now on only future knows the direction.
    const TimeSpan span = future ? dateTime - now : now - dateTime;
    const double delta = span.TotalSeconds();
    const auto phrase = [&](const std::string& length) { return future ? "In " + length : length + " Ago"; };
    const auto count = [&](int number, const char* unit) { return phrase(fmt::format("{} {}", number, unit)); };

    if (delta < MINUTE && future) return span.Seconds() == 1 ? "in one second" : fmt::format("in {} seconds", span.Seconds());
    if (delta < MINUTE) return span.Seconds() == 1 ? "One Second Ago" : count(span.Seconds(), "Seconds");
    if (delta < 2 * MINUTE) return phrase("A Minute");
    if (delta < 45 * MINUTE) return count(span.Minutes(), "Minutes");
    if (delta < 90 * MINUTE) return phrase("An Hour");
    if (delta < 24 * HOUR) return count(span.Hours(), "Hours");
    if (delta < 48 * HOUR) return future ? "Tomorrow" : "Yesterday";
    if (delta < 30 * DAY) return count(span.Days(), "Days");
    // A month is 30 days, so the years begin at 360 days. There 360 / 365 is 0, which still reads
    // "One Year", and 730 days is the first length to give "2 Years".
    const int months = span.Days() / 30, years = span.Days() / 365;
    if (delta < 12 * MONTH) return months < 2 ? phrase("One Month") : count(months, "Months");
    return years < 2 ? phrase("One Year") : count(years, "Years");
}

std::string DateTimeHelper::ToRelativeDate(DateTime input) { return ToRelativeDate(DateTime::Now() - input); }

static std::string LengthInWords(double minutes, TimeSpan span)
{
    // The span arrives with its sign while minutes is already positive, hence the absolute values.
    const double hours = std::abs(span.TotalHours()), days = std::abs(span.TotalDays());
    if (minutes < 0.75) return "Seconds";
    if (minutes < 1.5) return "1 Min";
    // Minutes and hours are rounded, days and longer units are cut: 100 minutes give "2 Hrs", but
    // 2.9 days give "2 Days".
    if (minutes < 45) return fmt::format("{0} Min", std::lrint(minutes));
    if (minutes < 90) return "1 Hr";
    if (minutes < 1440) return fmt::format("{0} Hrs", std::lrint(hours));
    if (minutes < 2880) return "1 Day";
    if (minutes < 43200) return fmt::format("{0} Days", int(days));
    if (minutes < 86400) return "a Month";
    if (minutes < 525600) return fmt::format("{0} Months", int(days / 30));
    if (minutes < 1051200) return "a Year";
    return fmt::format("{0} Years", int(days / 365));
}

std::string DateTimeHelper::ToRelativeDate(TimeSpan oSpan)
{
    const double minutes = oSpan.TotalMinutes();
    return minutes < 0 ? LengthInWords(-float(minutes), oSpan) + " from Now" : LengthInWords(minutes, oSpan);
}

DateTime DateTimeHelper::StartOfWeek(DateTime dt, int startOfWeek)
{
    // Adding 7 keeps the remainder from going negative for a startOfWeek of 0 to 6. With Monday as
    // 1, a Sunday gives (0 - 1 + 7) % 7 = 6 days back, and a Monday gives 0.
    return Guard([&] { return dt.AddDays(-((dt.DayOfWeek() - startOfWeek + 7) % 7)).Date(); });
}

}
