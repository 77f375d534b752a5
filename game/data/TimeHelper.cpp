#include "game/data/TimeHelper.h"

using namespace Engine;

static DateTime MondayOf(DateTime date) { return date.Date().AddDays(-TimeHelper::DayOfWeekIndex(TimeHelper::DayOf(date))); }

DateTime TimeHelper::GetCurrentTime(bool useServerTime) { return DateTime::Now(); }

DateTime TimeHelper::GetNextDateTo(DayOfWeek dayOfWeek, bool useServerTime)
{
    const DateTime tomorrow = GetCurrentTime(useServerTime).Date().AddDays(1);
    return tomorrow.AddDays((int(dayOfWeek) - tomorrow.DayOfWeek() + 7) % 7);
}

DateTime TimeHelper::GetCurrentWeekDateTime(bool useServerTime, DayOfWeek day, int hours, int minutes, int seconds)
{
    return MondayOf(ServerTimeManager::GetLocalTime(useServerTime)) + TimeSpan(DayOfWeekIndex(day), hours, minutes, seconds);
}

bool TimeHelper::AreDatesAreInTheSameWeek(DateTime date1, DateTime date2)
{
    return date1.Year() >= 2000 && date2.Year() >= 2000 && MondayOf(date1) == MondayOf(date2);
}

TimeSpan TimeHelper::GetSpanUntilTomorrow()
{
    const DateTime now = DateTime::Now();
    return now.Date().AddDays(1) - now;
}
