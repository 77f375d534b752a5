#pragma once

#include "engine/core/Json.h"

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine
{

/// A length of time in steps of 100 ns.
class TimeSpan
{
public:
    static constexpr int64_t TicksPerMillisecond = 10'000, TicksPerSecond = 10'000'000, TicksPerMinute = 60 * TicksPerSecond,
                             TicksPerHour = 60 * TicksPerMinute, TicksPerDay = 24 * TicksPerHour;

    constexpr TimeSpan() = default;
    constexpr explicit TimeSpan(int64_t ticks) : ticks(ticks) {}
    constexpr TimeSpan(int hours, int minutes, int seconds) : TimeSpan(0, hours, minutes, seconds) {}
    constexpr TimeSpan(int days, int hours, int minutes, int seconds, int milliseconds = 0)
        : ticks(days * TicksPerDay + hours * TicksPerHour + minutes * TicksPerMinute + seconds * TicksPerSecond +
                milliseconds * TicksPerMillisecond)
    {}

    static TimeSpan FromDays(double days) { return Of(days, TicksPerDay); }
    static TimeSpan FromHours(double hours) { return Of(hours, TicksPerHour); }
    static TimeSpan FromMinutes(double minutes) { return Of(minutes, TicksPerMinute); }
    static TimeSpan FromSeconds(double seconds) { return Of(seconds, TicksPerSecond); }
    static TimeSpan FromMilliseconds(double milliseconds) { return Of(milliseconds, TicksPerMillisecond); }

    constexpr int64_t Ticks() const { return ticks; }
    constexpr int Days() const { return int(ticks / TicksPerDay); }
    constexpr int Hours() const { return int(ticks / TicksPerHour % 24); }
    constexpr int Minutes() const { return int(ticks / TicksPerMinute % 60); }
    constexpr int Seconds() const { return int(ticks / TicksPerSecond % 60); }
    constexpr int Milliseconds() const { return int(ticks / TicksPerMillisecond % 1000); }
    constexpr double TotalDays() const { return double(ticks) / TicksPerDay; }
    constexpr double TotalHours() const { return double(ticks) / TicksPerHour; }
    constexpr double TotalMinutes() const { return double(ticks) / TicksPerMinute; }
    constexpr double TotalSeconds() const { return double(ticks) / TicksPerSecond; }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    constexpr TimeSpan operator-() const { return TimeSpan(-ticks); }
    constexpr TimeSpan operator+(TimeSpan other) const { return TimeSpan(ticks + other.ticks); }
    constexpr TimeSpan operator-(TimeSpan other) const { return TimeSpan(ticks - other.ticks); }

    /// "1.02:03:04" and "02:03:04.5000000", or by a pattern of d h m s f with '\' before what is meant literally.
    std::string ToString(std::string_view pattern = "") const;

private:
    static TimeSpan Of(double count, int64_t unit);
    int64_t ticks = 0;
};

/// A moment in steps of 100 ns since 0001-01-01, which is also its empty value.
class DateTime
{
public:
    enum class Kind { Unspecified, Utc, Local };
    static constexpr int64_t UnixEpochTicks = 621'355'968'000'000'000, MaxTicks = 3'155'378'975'999'999'999;

    constexpr DateTime() = default;
    constexpr explicit DateTime(int64_t ticks, Kind kind = Kind::Unspecified) : ticks(ticks), kind(kind) {}
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);

    static constexpr DateTime MinValue() { return {}; }
    static constexpr DateTime MaxValue() { return DateTime(MaxTicks); }
    static constexpr DateTime UnixEpoch() { return DateTime(UnixEpochTicks, Kind::Utc); }
    static DateTime UtcNow();
    static DateTime Now();
    static DateTime Today() { return Now().Date(); }
    static DateTime FromUnixSeconds(double seconds) { return UnixEpoch() + TimeSpan::FromSeconds(seconds); }

    constexpr int64_t Ticks() const { return ticks; }
    constexpr Kind GetKind() const { return kind; }
    int Year() const;
    int Month() const;
    int Day() const;
    int DayOfWeek() const { return int((ticks / TimeSpan::TicksPerDay + 1) % 7); } // Sunday is 0
    int Hour() const { return TimeOfDay().Hours(); }
    int Minute() const { return TimeOfDay().Minutes(); }
    int Second() const { return TimeOfDay().Seconds(); }
    int Millisecond() const { return TimeOfDay().Milliseconds(); }
    DateTime Date() const { return DateTime(ticks - ticks % TimeSpan::TicksPerDay, kind); }
    TimeSpan TimeOfDay() const { return TimeSpan(ticks % TimeSpan::TicksPerDay); }
    double UnixSeconds() const { return double(ticks - UnixEpochTicks) / TimeSpan::TicksPerSecond; }

    /// A moment without a kind is taken as universal by ToLocalTime and as local by ToUniversalTime.
    DateTime ToLocalTime() const;
    DateTime ToUniversalTime() const;

    DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }
    DateTime AddHours(double hours) const { return *this + TimeSpan::FromHours(hours); }
    DateTime AddMinutes(double minutes) const { return *this + TimeSpan::FromMinutes(minutes); }
    DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
    DateTime AddMilliseconds(double milliseconds) const { return *this + TimeSpan::FromMilliseconds(milliseconds); }
    DateTime AddMonths(int months) const;
    DateTime AddYears(int years) const { return AddMonths(12 * years); }

    std::strong_ordering operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
    bool operator==(const DateTime& other) const { return ticks == other.ticks; }
    DateTime operator+(TimeSpan span) const; // throws std::out_of_range beyond the years 1 to 9999
    DateTime operator-(TimeSpan span) const { return *this + -span; }
    TimeSpan operator-(const DateTime& other) const { return TimeSpan(ticks - other.ticks); }

    /// Patterns of yyyy yy MMMM MMM MM M dddd ddd dd d HH H hh h mm m ss s fff tt, with quotes or '\' around what is meant
    /// literally. Without one, "MM/dd/yyyy HH:mm:ss".
    std::string ToString(std::string_view pattern = "") const;

    /// Reads ISO dates ("2026-12-26", "2026-12-26T05:36:38.5Z", with offsets) and "MM/dd/yyyy HH:mm:ss".
    static std::optional<DateTime> Parse(std::string_view text);
    /// Reads a text that was written with this pattern.
    static std::optional<DateTime> ParseExact(std::string_view text, std::string_view pattern);

    static int DaysInMonth(int year, int month);

private:
    int64_t ticks = 0;
    Kind kind = Kind::Unspecified;
};

/// In JSON it is an ISO text: "2026-12-26T05:36:38.5Z".
Json WriteOwnJson(const DateTime& date);
void ReadOwnJson(DateTime& date, const Json& json);

}
