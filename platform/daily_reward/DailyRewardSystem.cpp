/*
 * Keeps a run of daily rewards in the store as two values, the number of the last day received and
 * its date. The reward table comes from a resource, and the initializer sets the rules: length,
 * looping, and whether a missed day starts the run again. Asking for today's day may itself reset
 * the run, so it is not a plain read.
 */
#include "platform/daily_reward/DailyRewardSystem.h"

#include "engine/resources/Resources.h"
#include "engine/store/Store.h"
#include "foundation/utility/DateTimeExtension.h"
#include "platform/time/ServerTime.h"

using namespace Engine;

namespace Q7NModule::DailyRewardSystem
{

std::vector<std::pair<std::string, int>> DailyReward::GetRewards() const
{
    std::vector<std::pair<std::string, int>> rewards;
    // at() throws when a row has fewer counts than items, while surplus counts are ignored.
    for (size_t i = 0; i < itemIds.size(); ++i) rewards.emplace_back(itemIds[i], itemCounts.at(i));
    return rewards;
}

DailyRewardSystem::DailyRewardSystem(std::unique_ptr<IDailyRewardInitializer> initializer, ListenerList listeners)
    : initializer(std::move(initializer)), listeners(std::move(listeners))
{
    DailyRewardDataCenter table;
    FromJson(table, ParseJson(Resources::Load<TextAsset>("DailyRewardDataCenter")->text));
    dailyRewards = std::move(table.data);
}

// Null for a day without a row. The pointer leads into dailyRewards and holds as long as that
// does.
const DailyReward* DailyRewardSystem::RewardOf(int day) const
{
    const auto row = std::ranges::find(dailyRewards, day, &DailyReward::day);
    return row == dailyRewards.end() ? nullptr : &*row;
}

// The time of day is cut off after the change to local time, so a new day begins at local
// midnight.
DateTime DailyRewardSystem::Today() const { return TimeUtility::ClientTime::GetClientTime(true).ToLocalTime().Date(); }
DateTime DailyRewardSystem::LastReceivedDate() { return Utility::ToExactDateTimeOrDefault(Store::Main().GetString(DateKey)); }
int DailyRewardSystem::LastReceivedRewardDay() { return Store::Main().GetInt(DayKey); }

bool DailyRewardSystem::HasReceiveAllRewards() const
{
    return !initializer->IsLooping() && LastReceivedRewardDay() == initializer->MaxDay();
}

// With looping and a MaxDay of 7, a stored 7 is reset to 0 and gives 1. Without looping it gives
// 8, past the end, unless a missed day resets it; HasReceiveAllRewards tells that case.
int DailyRewardSystem::GetRewardDayOfToday()
{
    const bool isBroken = !initializer->NotResetIfMissed() && HasMissedLastDay() && !GetReceivedToday();
    if (isBroken || (initializer->IsLooping() && LastReceivedRewardDay() == initializer->MaxDay())) ResetRewardDay();
    return LastReceivedRewardDay() + 1;
}

void DailyRewardSystem::SetReceivedToday()
{
    // The day is worked out before the new date is stored, while the old date can still show a
    // missed day.
    Store::Main().SetInt(DayKey, GetRewardDayOfToday());
    Store::Main().SetString(DateKey, Utility::ToExactString(Today()));
    for (const auto& listener : listeners)
        if (listener) listener->OnReceiveReward(GetRewardDayOfToday(), GetTodayReward());
}

void DailyRewardSystem::ResetRewardDay()
{
    // 0 makes the next reward that of day 1. The stored date is left as it is.
    Store::Main().SetInt(DayKey, 0);
    for (const auto& listener : listeners)
        if (listener) listener->OnReset();
}

}
