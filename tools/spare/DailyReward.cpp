/*
 * Keeps a calendar of numbered rewards in the store: one flag for each day taken, and the time of
 * the last one. IsRewardDay tells whether a reward is due, GetRewardDay which one, and
 * MarkTodayReward records it. Asking for the day can itself clear the flags when a finished
 * calendar starts over.
 */
#include "tools/spare/DailyReward.h"

#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"

namespace Toolkit
{

using namespace Engine;

static constexpr const char *timeKey = "VorteqDailyRewardDateTime", *timePattern = "yyyy/MM/dd HH:mm:ss";
static std::string KeyOf(int day) { return fmt::format("VorteqDailyReward{}", day); }

std::optional<DateTime> DailyReward::LastTime() { return DateTime::ParseExact(Store::Main().GetString(timeKey), timePattern); }

bool DailyReward::IsRewardDay()
{
    const std::optional<DateTime> last = LastTime();
    if (!last) return true;
    const DateTime now = DateTime::Now();
    // DAY_1 goes by the calendar, so 23:50 and 00:10 are two days; otherwise more than 24 hours
    // must have passed.
    return timeType == TIME_TYPE::DAY_1 ? last->Date() != now.Date() : last->AddDays(1) < now;
}

int DailyReward::GetRewardDay()
{
    Q7NPlatform::Diagnostics::Assertion::Check(IsRewardDay(), "DailyReward.GetRewardDay : IsRewardDay false");
    return isProgressive ? GetProgressiveTypeRewardDay() : GetNotProgressiveTypeRewardDay();
}

int DailyReward::GetProgressiveTypeRewardDay()
{
    // The first day not taken, so a pause costs no reward.
    for (int day = 1; day <= limit; ++day)
        if (!HasRecivedReward(day)) return day;
    return BeginAgain();
}

int DailyReward::GetNotProgressiveTypeRewardDay()
{
    const std::optional<DateTime> last = LastTime();
    int day = limit;
    while (day > 0 && !HasRecivedReward(day)) --day;
    if (!last || day == 0) return 1;
    // Counts on from the highest day taken, so missed days are lost: day 2 and three days later
    // give 5.
    day += int((DateTime::Now() - *last).TotalDays());
    return day <= limit ? day : BeginAgain();
}

int DailyReward::BeginAgain()
{
    if (!isRepeatDailyReward) return -1;
    ResetRewardDays();
    return 1;
}

bool DailyReward::MarkTodayReward()
{
    // Asked before the time is overwritten, since the answer depends on the previous one.
    const int day = GetRewardDay();
    if (day < 1) return false;
    Store::Main().SetInt(KeyOf(day), 1);
    Store::Main().SetString(timeKey, DateTime::Now().ToString(timePattern));
    return true;
}

bool DailyReward::HasRecivedReward(int rewardDay) { return Store::Main().GetInt(KeyOf(rewardDay)) >= 1; }

void DailyReward::ResetRewardDays()
{
    for (int day = 1; day <= limit; ++day) Store::Main().SetInt(KeyOf(day), 0);
}

}
