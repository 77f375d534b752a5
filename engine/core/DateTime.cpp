#include "engine/core/DateTime.h"

#include "engine/core/Calendar.h"
#include "engine/core/Describe.h"

namespace Engine
{

namespace
{

using std::chrono::year_month_day, std::chrono::sys_days, std::chrono::days;

constexpr const char* monthNames[] = {"January", "February", "March",     "April",   "May",      "June",
                                      "July",    "August",   "September", "October", "November", "December"};
constexpr const char* dayNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
constexpr int64_t unixEpochDay = DateTime::UnixEpochTicks / TimeSpan::TicksPerDay;

year_month_day DateOf(int64_t ticks) { return sys_days(days(ticks / TimeSpan::TicksPerDay - unixEpochDay)); }

int64_t TicksOf(int year, int month, int day)
{
    const year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    if (year < 1 || year > 9999 || !date.ok()) throw std::out_of_range(fmt::format("{}-{}-{} is no date", year, month, day));
    return (sys_days(date).time_since_epoch().count() + unixEpochDay) * TimeSpan::TicksPerDay;
}

int64_t Clamp(int64_t ticks) { return std::clamp<int64_t>(ticks, 0, DateTime::MaxTicks); }

/// How far local time is ahead of universal time at that universal moment.
int64_t OffsetAt(int64_t utcTicks) { return Calendar::ZoneAt(DateTime(utcTicks)).Ticks(); }

/// Walks a pattern: runs of one letter, and literal text.
template <class OnRun, class OnLiteral> void Walk(std::string_view pattern, OnRun onRun, OnLiteral onLiteral)
{
    for (size_t i = 0; i < pattern.size();)
    {
        const char c = pattern[i];
        if (c == '\\' && i + 1 < pattern.size())
        {
            onLiteral(pattern[i + 1]);
            i += 2;
        }
        else if (c == '\'' || c == '"')
        {
            for (++i; i < pattern.size() && pattern[i] != c; ++i) onLiteral(pattern[i]);
            ++i;
        }
        else if (std::isalpha((unsigned char)c))
        {
            size_t end = i;
            while (end < pattern.size() && pattern[end] == c) ++end;
            onRun(c, int(end - i));
            i = end;
        }
        else
        {
            onLiteral(c);
            ++i;
        }
    }
}

}

TimeSpan TimeSpan::Of(double count, int64_t unit)
{
    const double ticks = count * double(unit);
    if (!(std::abs(ticks) < 9.2e18)) throw std::out_of_range("the time span is too long");
    return TimeSpan(std::llround(ticks));
}

std::string TimeSpan::ToString(std::string_view pattern) const
{
    const TimeSpan size(std::abs(ticks));
    const int64_t fraction = size.ticks % TicksPerSecond;
    std::string text;
    if (pattern.empty() || pattern == "c")
    {
        if (ticks < 0) text += '-';
        if (size.Days() > 0) text += fmt::format("{}.", size.Days());
        text += fmt::format("{:02}:{:02}:{:02}", size.Hours(), size.Minutes(), size.Seconds());
        if (fraction) text += fmt::format(".{:07}", fraction);
        return text;
    }
    if (pattern.starts_with('%')) pattern.remove_prefix(1); // "%d" is a lone letter
    Walk(pattern, [&](char letter, int count)
    {
        switch (letter)
        {
        case 'd': text += fmt::format("{:0{}}", size.Days(), count); break;
        case 'h': text += fmt::format("{:0{}}", size.Hours(), count); break;
        case 'm': text += fmt::format("{:0{}}", size.Minutes(), count); break;
        case 's': text += fmt::format("{:0{}}", size.Seconds(), count); break;
        case 'f': text += fmt::format("{:07}", fraction).substr(0, size_t(count)); break;
        default: text.append(size_t(count), letter);
        }
    }, [&](char c) { text += c; });
    return text;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind)
    : ticks(TicksOf(year, month, day) + TimeSpan(hour, minute, second).Ticks()), kind(kind)
{
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) throw std::out_of_range("no time of day");
}

DateTime DateTime::UtcNow() { return Calendar::UtcNow(); }

DateTime DateTime::Now() { return UtcNow().ToLocalTime(); }

int DateTime::Year() const { return int(DateOf(ticks).year()); }
int DateTime::Month() const { return int(unsigned(DateOf(ticks).month())); }
int DateTime::Day() const { return int(unsigned(DateOf(ticks).day())); }

DateTime DateTime::ToLocalTime() const { return kind == Kind::Local ? *this : DateTime(Clamp(ticks + OffsetAt(ticks)), Kind::Local); }

DateTime DateTime::ToUniversalTime() const
{
    if (kind == Kind::Utc) return *this;
    const int64_t guess = ticks - OffsetAt(ticks);
    return DateTime(Clamp(ticks - OffsetAt(guess)), Kind::Utc);
}

DateTime DateTime::AddMonths(int months) const
{
    const year_month_day date = DateOf(ticks);
    const int count = int(date.year()) * 12 + int(unsigned(date.month())) - 1 + months;
    if (count < 12 || count >= 120'000) throw std::out_of_range("the date is beyond the years 1 to 9999");
    const int year = count / 12, month = count % 12 + 1;
    return DateTime(TicksOf(year, month, std::min(int(unsigned(date.day())), DaysInMonth(year, month))) + TimeOfDay().Ticks(), kind);
}

DateTime DateTime::operator+(TimeSpan span) const
{
    int64_t sum = 0;
    if (__builtin_add_overflow(ticks, span.Ticks(), &sum) || sum < 0 || sum > MaxTicks)
        throw std::out_of_range("the date is beyond the years 1 to 9999");
    return DateTime(sum, kind);
}

int DateTime::DaysInMonth(int year, int month)
{
    return int(unsigned(
        std::chrono::year_month_day_last(std::chrono::year(year), std::chrono::month_day_last(std::chrono::month(unsigned(month)))).day()));
}

std::string DateTime::ToString(std::string_view pattern) const
{
    if (pattern.empty()) pattern = "MM/dd/yyyy HH:mm:ss";
    std::string text;
    const year_month_day date = DateOf(ticks);
    const int month = int(unsigned(date.month())), twelve = Hour() % 12 ? Hour() % 12 : 12;
    Walk(pattern, [&](char letter, int count)
    {
        const auto number = [&](int value) { text += fmt::format("{:0{}}", value, std::min(count, 2)); };
        switch (letter)
        {
        case 'y':
            text += count <= 2 ? fmt::format("{:0{}}", int(date.year()) % 100, count) : fmt::format("{:0{}}", int(date.year()), count);
            break;
        case 'M':
            if (count >= 4) text += monthNames[month - 1];
            else if (count == 3) text.append(monthNames[month - 1], 3);
            else number(month);
            break;
        case 'd':
            if (count >= 4) text += dayNames[DayOfWeek()];
            else if (count == 3) text.append(dayNames[DayOfWeek()], 3);
            else number(int(unsigned(date.day())));
            break;
        case 'H': number(Hour()); break;
        case 'h': number(twelve); break;
        case 'm': number(Minute()); break;
        case 's': number(Second()); break;
        case 'f': text += fmt::format("{:07}", ticks % TimeSpan::TicksPerSecond).substr(0, size_t(count)); break;
        case 't': text.append(Hour() < 12 ? "AM" : "PM", size_t(std::min(count, 2))); break;
        case 'K':
            if (kind == Kind::Utc) text += 'Z';
            break;
        default: text.append(size_t(count), letter);
        }
    }, [&](char c) { text += c; });
    return text;
}

std::optional<DateTime> DateTime::ParseExact(std::string_view text, std::string_view pattern)
{
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
    int64_t fraction = 0;
    bool fits = true, afternoon = false, twelveHours = false, utc = false;
    const auto number = [&](int fewest, int most)
    {
        int value = 0, read = 0;
        while (read < most && !text.empty() && std::isdigit((unsigned char)text.front()))
        {
            value = value * 10 + text.front() - '0';
            text.remove_prefix(1);
            ++read;
        }
        fits = fits && read >= fewest;
        return value;
    };
    const auto name = [&](const char* const* names, int count, bool isShort)
    {
        for (int i = 0; i < count; ++i)
        {
            const std::string_view wanted = std::string_view(names[i]).substr(0, isShort ? 3 : std::string_view::npos);
            if (text.starts_with(wanted))
            {
                text.remove_prefix(wanted.size());
                return i + 1;
            }
        }
        fits = false;
        return 1;
    };
    Walk(pattern,
         [&](char letter, int count)
    {
        switch (letter)
        {
        case 'y':
            year = number(std::min(count, 4), count <= 2 ? 2 : 4);
            if (count <= 2) year += year < 30 ? 2000 : 1900;
            break;
        case 'M': month = count >= 3 ? name(monthNames, 12, count == 3) : number(count, 2); break;
        case 'd':
            if (count >= 3) name(dayNames, 7, count == 3);
            else day = number(count, 2);
            break;
        case 'h': twelveHours = true; [[fallthrough]];
        case 'H': hour = number(count, 2); break;
        case 'm': minute = number(count, 2); break;
        case 's': second = number(count, 2); break;
        case 'f':
            fraction = number(count, count);
            for (int i = count; i < 7; ++i) fraction *= 10;
            break;
        case 't':
            afternoon = text.starts_with('P');
            text.remove_prefix(std::min(text.size(), size_t(count)));
            break;
        case 'K':
            if (text.starts_with('Z'))
            {
                utc = true;
                text.remove_prefix(1);
            }
            break;
        default: fits = false;
        }
    }, [&](char c)
    {
        fits = fits && text.starts_with(c);
        if (fits) text.remove_prefix(1);
    });
    if (twelveHours) hour = hour % 12 + (afternoon ? 12 : 0);
    if (!fits || !text.empty() || year < 1 || month < 1 || month > 12 || day < 1 || day > DaysInMonth(year, month) || hour > 23 ||
        minute > 59 || second > 59)
        return std::nullopt;
    return DateTime(DateTime(year, month, day, hour, minute, second).ticks + fraction, utc ? Kind::Utc : Kind::Unspecified);
}

std::optional<DateTime> DateTime::Parse(std::string_view text)
{
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    for (const char* pattern : {"MM/dd/yyyy HH:mm:ss", "M/d/yyyy h:m:s tt", "M/d/yyyy H:m:s", "M/d/yyyy", "yyyy-M-d H:m:s",
                                "yyyy/M/d H:m:s", "yyyy-M-d H:m", "yyyy-M-d", "yyyy/M/d"})
        if (const auto found = ParseExact(text, pattern)) return found;

    // ISO: a time after T or a space, a fraction of any length, and where it is measured
    const size_t split = text.find_first_of("T ");
    if (split == text.npos) return std::nullopt;
    std::string_view time = text.substr(split + 1);
    Kind kind = Kind::Unspecified;
    int64_t offset = 0;
    if (time.ends_with('Z'))
    {
        kind = Kind::Utc;
        time.remove_suffix(1);
    }
    else if (const size_t sign = time.find_first_of("+-"); sign != time.npos)
    {
        std::string_view zone = time.substr(sign + 1);
        const auto span = zone.find(':') != zone.npos ? ParseExact(zone, "HH:mm")
                          : zone.size() > 2           ? ParseExact(zone, "HHmm")
                                                      : ParseExact(zone, "HH");
        if (!span) return std::nullopt;
        offset = span->ticks * (time[sign] == '-' ? -1 : 1);
        kind = Kind::Utc;
        time = time.substr(0, sign);
    }
    const size_t dot = std::min(time.find('.'), time.size());
    std::string fraction(time.substr(std::min(dot + 1, time.size())));
    if (fraction.find_first_not_of("0123456789") != fraction.npos) return std::nullopt;
    fraction.resize(7, '0');
    const auto date = ParseExact(text.substr(0, split), "yyyy-MM-dd");
    auto clock = ParseExact(time.substr(0, dot), "HH:mm:ss");
    if (!clock) clock = ParseExact(time.substr(0, dot), "HH:mm");
    if (!date || !clock) return std::nullopt;
    return DateTime(Clamp(date->ticks + clock->TimeOfDay().Ticks() + std::stoll(fraction) - offset), kind);
}

Json WriteOwnJson(const DateTime& date)
{
    std::string fraction = fmt::format(".{:07}", date.Ticks() % TimeSpan::TicksPerSecond);
    fraction.erase(fraction.find_last_not_of(".0") + 1);
    return Json(date.ToString("yyyy-MM-dd'T'HH:mm:ss") + fraction + (date.GetKind() == DateTime::Kind::Utc ? "Z" : ""));
}

/// Databases also write {"$date": {"$numberLong": "1700000000000"}}, in milliseconds.
void ReadOwnJson(DateTime& date, const Json& json)
{
    const Json& number = Member(Member(json, "$date"), "$numberLong");
    int64_t milliseconds = 0;
    if (number.is_string() && FromText(milliseconds, std::string_view(number.get_string())))
    {
        date = DateTime::UnixEpoch().AddMilliseconds(double(milliseconds));
        return;
    }
    const std::optional<DateTime> read = json.is_string() ? DateTime::Parse(json.get_string()) : std::nullopt;
    if (!read) Detail::Unexpected("a date", json);
    date = *read;
}

}
