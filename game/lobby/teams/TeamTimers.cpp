/*
 * Writes the time that is left as words, and keeps countdowns in the player's store, one JSON
 * record per timer key. SaveTimer and GetTimer must use the same date format, or a saved end could
 * not be read back.
 */
#include "game/lobby/teams/TeamTimers.h"

#include "game/analytics/LogHelper.h"
#include "game/data/SavedValue.h"
#include "game/data/TimerManager.h"
#include "game/Prelude.h"

using namespace Custom;

namespace
{

/// As it is stored, and goes along with the cloud save.
struct SerializedTimer
{
    std::string startTimeString, destTimeString;
    DESCRIBE_RECORD(SerializedTimer, startTimeString, destTimeString)
};

}

std::string TeamTimerType::Words(TimeSpan left, TimerFormat format)
{
    using Unit = Utility::TimerManager;
    const int days = left.Days(), hours = left.Hours(), minutes = left.Minutes();
    // The clock shows only the hours within the day, so whole days have to be put in front of it.
    const std::string clock = left.ToString("hh\\:mm\\:ss");
    if (format == TimerFormat::Heart && hours == 0) return left.ToString("mm\\:ss");
    if (format == TimerFormat::Reward)
    {
        // Exactly 3 days give the whole-day sentence; with 5 hours more, the short units below are
        // used.
        if (days >= 1 && hours == 0 && minutes == 0) return Localized("TIMER_WHOLE_DAYS", days);
        std::string words;
        if (days >= 1) words += fmt::format("{}{} ", days, Unit::DayUnit());
        if (hours >= 1) words += fmt::format("{}{} ", hours, Unit::HourUnit());
        // Minutes are written only below one day: 5 hours and 7 minutes give "5h 07m", but with 2
        // days in front the 7 minutes are dropped.
        if (minutes >= 1 && days == 0) words += fmt::format("{:02}{}", minutes, Unit::MinuteUnit());
        // Below one minute no unit has been written, so the plain form of the time stands in.
        return words.empty() ? left.ToString() : words;
    }
    if (days == 0) return clock;
    const bool isRough = format == TimerFormat::Event || format == TimerFormat::Bundle;
    return Localized("TIMER_DAYS_AND", days, isRough ? fmt::format("{:02}{}", hours, Unit::HourUnit()) : clock);
}

bool TimerDatasource::GetTimer(int key, DateTime& start, DateTime& end)
{
    SerializedTimer timer;
    try
    {
        if (const ValueAt<std::string> stored(GetTimerKey(key)); stored.IsStored()) FromJson(timer, ParseJson(stored()));
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendVerboseLog(fmt::format("LocalTImerManager.LoadTimer : {}", failure.what()));
        // A failure may come after one field was filled; the reset keeps a half-read record from
        // being used.
        timer = {};
    }
    const auto read = [](const std::string& text) { return DateTime::ParseExact(text, PlayerPrefsHelper::SavedDateFormat); };
    const auto storedStart = read(timer.startTimeString), storedEnd = read(timer.destTimeString);
    // The start stays at its default even on success. Still, both texts must be readable, or the
    // answer is false and the end is the default too.
    start = end = DateTime();
    if (!storedStart || !storedEnd) return false;
    end = *storedEnd;
    return true;
}

/// Only the end counts. What is stored as the start tells who reads the store when it was written, in local time.
void TimerDatasource::SaveTimer(int key, DateTime, DateTime end)
{
    const auto text = [](DateTime moment) { return moment.ToString(PlayerPrefsHelper::SavedDateFormat); };
    ValueAt<SerializedTimer>(GetTimerKey(key)) = {text(PlayerPrefsHelper::Now()), text(end)};
}

void TimerDatasource::ClearTimer(int key) { ValueAt<std::string>(GetTimerKey(key)).Forget(); }
