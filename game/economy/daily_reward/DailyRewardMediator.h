#pragma once

#include "engine/core/Task.h"
#include "game/data/RewardInfo.h"
#include "game/data/SavedValue.h"
#include "platform/daily_reward/DailyRewardSystem.h"

using Q7NModule::DailyRewardSystem::DailyRewardHelper;

/// The eggs as they were opened last.
struct TodayRewardInfoWrapper
{
    DESCRIBE_RECORD(TodayRewardInfoWrapper, rewards, isReceive)

    RewardInfos rewards;
    std::deque<bool> isReceive; // true for the one that was picked
};

/// The reward for coming back each day. Most players pick a chocolate egg; those of early versions first finish a week of the calendar.
class DailyRewardMediator
{
public:
    using DailyReward = Q7NModule::DailyRewardSystem::DailyReward;
    static constexpr int MaxRewardDay = 7, UnlockLevel = 8;

    /// It is set up at its first use. Without its table it is not, and never opens.
    static bool IsInitialized();
    static bool CanGetReward();
    static bool IsExpired() { return !IsInitialized() || DailyRewardHelper::GetRewardDayOfToday() > MaxRewardDay; }
    static bool IsTodayReceived() { return IsInitialized() && DailyRewardHelper::GetReceivedToday(); }
    static int GetTodayDayCount(); // the day of today's reward, taken or not
    static bool IsSpecialDay() { return GetTodayDayCount() == MaxRewardDay; }
    static bool HasReceived(int dayCount);

    static bool IsNewUser();
    static bool IsAllReceivePrevReward(); // he has left the calendar for good
    static void SetIsAllReceivePrevReward(bool value);
    static bool IsShowReward2Version() { return IsNewUser() || (IsInitialized() && IsAllReceivePrevReward()); } // the eggs
    static void CheckUpdateUserInit();

    static void UpdateBadge(); // the events' tab has a dot while a reward waits
    static void SetReceivedToday();

    static Task<bool> ShowPopupIfCan();
    static Task<> ShowPopup();

    // ---- the calendar

    /// Books today's row with its mark, as pending gains of GainWhere::Common. Empty when nothing was given.
    static RewardInfos GiveTodayRewards();
    static RewardInfos ConvertToRewardInfos(const DailyReward* dailyReward);
    static RewardInfos GetReceivedRewardInfos(int dayCount);
    static bool GainedExceptHeartThisDay(int dayCount);
    static ValueAt<bool> GainedExceptHeart(int oneBasedDayIndex);

    // ---- the eggs

    static RewardInfos DailyRewardInfoList();
    static RewardInfo GetRandomReward(); // never the unlimited lives
    static std::optional<TodayRewardInfoWrapper> LoadTodayReceiveRewardData();
    static void SaveTodayReceiveRewardData(const TodayRewardInfoWrapper& eggs);

private:
    static void Initialize();
    static void StartNextWeekIfDue();
    static bool CheckToday(); // begins a new week or version that is due; true when a reward waits
};
