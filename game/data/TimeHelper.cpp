/*
 * Works out days and weeks from either the server's time or the device's clock, always in local
 * time. Week calculations go through MondayOf, which rests on DayOfWeekIndex counting from Monday.
 */
#include "game/data/TimeHelper.h"

#include "platform/time/ServerTime.h"

using Q7NModule::TimeUtility::ClientTime, Q7NModule::TimeUtility::ServerTime;

// Sunday has index 6 and so goes back six days, to the Monday before it.
static DateTime MondayOf(DateTime date) { return date.Date().AddDays(-TimeHelper::DayOfWeekIndex(TimeHelper::DayOf(date))); }

DateTime TimeHelper::GetCurrentTime(bool useServerTime)
{
    DateTime known;
    return useServerTime && ServerTime::Instance().TryGetServerTime(known) ? known.ToLocalTime() : DateTime::Now();
}

DateTime TimeHelper::GetNextDateTo(DayOfWeek dayOfWeek, bool useServerTime)
{
    const DateTime tomorrow = GetCurrentTime(useServerTime).Date().AddDays(1);
    // Counting from tomorrow rules out today. Asked for Monday on a Monday, tomorrow is 2 and (1 -
    // 2 + 7) % 7 = 6, which lands a full week ahead; the 7 keeps the remainder from going
    // negative.
    return tomorrow.AddDays((int(dayOfWeek) - tomorrow.DayOfWeek() + 7) % 7);
}

DateTime TimeHelper::GetCurrentWeekDateTime(bool useServerTime, DayOfWeek day, int hours, int minutes, int seconds)
{
    return MondayOf(ServerTimeManager::GetLocalTime(useServerTime)) + TimeSpan(DayOfWeekIndex(day), hours, minutes, seconds);
}

bool TimeHelper::AreDatesAreInTheSameWeek(DateTime date1, DateTime date2)
{
    // The year check keeps two unset dates from passing as the same week.
    return date1.Year() >= 2000 && date2.Year() >= 2000 && MondayOf(date1) == MondayOf(date2);
}

bool TimeHelper::IsWeekend() { return DayOfWeekIndex(DayOf(ServerTimeManager::GetLocalTime(false))) >= 5; }

TimeSpan TimeHelper::GetSpanUntilTomorrow()
{
    const DateTime now = ServerTimeManager::GetLocalTime(false);
    // Exactly at midnight this is a whole day, not zero.
    return now.Date().AddDays(1) - now;
}

std::string_view TimeHelper::GetEventTimerFormat(TimeSpan span) { return span.Days() == 0 ? "hh':'mm':'ss" : "%d' days'"; }

bool ServerTimeManager::CanUseServerTime() { return ServerTime::Instance().IsValidServerTime(); }

DateTime ServerTimeManager::GetLocalTime(bool useServerTime)
{
    return useServerTime ? ClientTime::GetClientTime().ToLocalTime() : DateTime::Now();
}

void ServerTimeManager::OnNetworkStatusChange(bool networkOk)
{
    if (networkOk && !CanUseServerTime()) ServerTime::Instance().SwitchToVorteq();
}
