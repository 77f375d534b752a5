/*
 * Runs the daily reward in two versions, a calendar and the eggs, over one DailyRewardHelper
 * instance that the first IsInitialized call sets up. Lobby entry and a change of day go through
 * CheckToday, which may start a new week before it says whether a reward is waiting. The version
 * then picks the popup. GiveTodayRewards claims the calendar's reward and marks the day, and a
 * saved flag for each day lets GetReceivedRewardInfos list it later without hearts.
 */
#include "game/economy/daily_reward/DailyRewardMediator.h"

#include "engine/core/Random.h"
#include "engine/core/Words.h"
#include "foundation/utility/SemanticVersion.h"
#include "game/badges/BadgeMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/economy/daily_reward/DailyRewardPopup.h"
#include "game/economy/daily_reward/NewDailyRewardPopup.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/Lobby.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "platform/core/Profile.h"
#include "platform/time/ServerTime.h"

using Q7NModule::Utility::Q7NVersion;

static const DataSyncTarget syncsTheDailyReward([](SyncDataContainer& container)
{
    using Q7NModule::DailyRewardSystem::DailyRewardSystem;
    container.AddSyncData(DailyRewardSystem::DateKey, DataType::String);
    container.AddSyncData(DailyRewardSystem::DayKey, DataType::Int);
    // Takes the keys from GainedExceptHeart itself, so the synced names cannot drift from the
    // stored ones. Both 0 and MaxRewardDay are included.
    for (int day = 0; day <= DailyRewardMediator::MaxRewardDay; ++day)
        container.AddSyncData(DailyRewardMediator::GainedExceptHeart(day).Key, DataType::Int);
});

namespace
{

SavedValue<bool> hasLeftTheCalendar{"DailyRewardMediator_IsAllReceivePrevReward", OnPhone};

class DailyRewardInitializer final : public Q7NModule::DailyRewardSystem::IDailyRewardInitializer
{
public:
    int MaxDay() const override { return DailyRewardMediator::MaxRewardDay; }
    // The days do not start over by themselves; StartNextWeekIfDue resets them.
    bool IsLooping() const override { return false; }
    bool NotResetIfMissed() const override { return true; }
    bool IsOpen() const override { return Custom::PlayerInfo::HighestClearedLevelIndex() >= DailyRewardMediator::UnlockLevel; }
};

// The lobby is also set up anew when a cloud save has come in.
const ListEntry looksAtEachEntry(Lobby::AfterSetup, Lobby::Setup::Views, [] { DailyRewardMediator::UpdateBadge(); });
const ListEntry looksAtMidnight(Lobby::DayChanged, Lobby::Setup::Views, [] { DailyRewardMediator::UpdateBadge(); });

const EntryStep offersTheDailyReward("DailyReward", {.First = EntryPhase::Offers + 10, .FromLevel = EntryPhase::Owed + 40},
                                     DailyRewardMediator::ShowPopupIfCan);

}

bool DailyRewardMediator::IsInitialized()
{
    static bool wasTried = false;
    // The flag is set before Initialize runs, because Initialize can come back here through
    // CheckUpdateUserInit. That inner call skips the set-up and just reports whether the instance
    // exists. A failed attempt is not repeated.
    if (!std::exchange(wasTried, true)) Guard([] { Initialize(); });
    return bool(DailyRewardHelper::Instance);
}

void DailyRewardMediator::Initialize()
{
    DailyRewardHelper::Initialize(New<Q7NModule::DailyRewardSystem::DailyRewardSystem>(std::make_unique<DailyRewardInitializer>()));
    if (!IsNewUser()) CheckUpdateUserInit();
}

bool DailyRewardMediator::CanGetReward() { return !IsExpired() && DailyRewardHelper::IsOpen() && !IsTodayReceived(); }

// The bool counts as 1: if the helper says day 4 and today is already received, the answer is 3.
// HasReceived(3) is then true and HasReceived(4) false.
int DailyRewardMediator::GetTodayDayCount() { return IsInitialized() ? DailyRewardHelper::GetRewardDayOfToday() - IsTodayReceived() : 0; }

bool DailyRewardMediator::HasReceived(int dayCount)
{
    return dayCount < GetTodayDayCount() || (dayCount == GetTodayDayCount() && IsTodayReceived());
}

// ---- which version

bool DailyRewardMediator::IsNewUser()
{
    // Strictly later, so an install of exactly this version still counts as an existing user.
    return Guard([] { return Q7NVersion(Vorteq::Profile::InstallVersion()) > Q7NVersion("24.1212.00"); });
}

bool DailyRewardMediator::IsAllReceivePrevReward() { return hasLeftTheCalendar(); }
void DailyRewardMediator::SetIsAllReceivePrevReward(bool value) { hasLeftTheCalendar = value; }

void DailyRewardMediator::CheckUpdateUserInit()
{
    if (!IsInitialized() || IsAllReceivePrevReward()) return;
    // Decided before the reset below, which could take away the expiry that sets the flag. While
    // the calendar is open and still running, neither line changes anything.
    if (IsExpired() || !DailyRewardHelper::IsOpen()) SetIsAllReceivePrevReward(true);
    StartNextWeekIfDue();
}

void DailyRewardMediator::StartNextWeekIfDue()
{
    if (IsInitialized() && IsExpired()) DailyRewardHelper::ResetRewardDay();
}

bool DailyRewardMediator::CheckToday()
{
    if (!IsNewUser()) CheckUpdateUserInit();
    if (IsShowReward2Version()) StartNextWeekIfDue(); // before it is asked, or the week's first entry would offer nothing
    return CanGetReward();
}

// More than a display update: CheckToday can reset the reward day or set the saved flag on the
// way.
void DailyRewardMediator::UpdateBadge() { BadgeMediator::UpdateBadge(CheckToday(), BadgeMediator::BadgeType::DailyReward); }

void DailyRewardMediator::SetReceivedToday()
{
    DailyRewardHelper::SetReceivedToday();
    BadgeMediator::UpdateBadge(false, BadgeMediator::BadgeType::DailyReward);
}

Task<bool> DailyRewardMediator::ShowPopupIfCan()
{
    Q7NLogger::Log("Called DailyRewardMediator:ShowPopupIfCan()");
    if (!CheckToday()) co_return false;

    if (IsShowReward2Version()) co_await PopupUtility::ShowAsync<NewDailyRewardPopup>(false);
    else co_await PopupUtility::ShowAsync<DailyRewardPopup>();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::DailyReward);
    co_return true;
}

Task<> DailyRewardMediator::ShowPopup()
{
    if (!IsShowReward2Version())
    {
        co_await PopupUtility::ShowAsync<DailyRewardPopup>();
        co_return;
    }
    co_await PopupUtility::ShowAsync<NewDailyRewardPopup>(true);
    // Waits until the popup has closed, so a finished week stays as it is while the player looks
    // at it.
    StartNextWeekIfDue();
    co_await GainAnimateHelper::GainRewardsIfCan(GainWhere::DailyReward); // or it would fly in with tomorrow's
}

// ---- the calendar

RewardInfos DailyRewardMediator::ConvertToRewardInfos(const DailyReward* dailyReward)
{
    RewardInfos rewards;
    if (Assertion::Check(dailyReward, "(DailyRewardMediator.ConvertToRewardInfos) dailyReward is null"))
        for (const auto& [itemId, count] : dailyReward->GetRewards()) rewards.push_back(RewardInfo::Create(itemId, count));
    return rewards;
}

RewardInfos DailyRewardMediator::GiveTodayRewards()
{
    if (!IsInitialized()) return {};
    RewardInfos rewards = ConvertToRewardInfos(DailyRewardHelper::GetTodayReward());
    if (!Assertion::Check(!rewards.empty(), "(DailyRewardMediator.GiveTodayRewards) rewardInfos is null")) return {};

    const bool needsNoLives = LevelEpisodeData::IsAllClear();
    // With all levels cleared, hearts are dropped: a heart and a hammer become just the hammer. A
    // day of nothing but hearts is logged and keeps them, or the claim would be empty.
    if (needsNoLives && std::ranges::all_of(rewards, &RewardInfo::IsHeart))
        Q7NLogger::LogError("(DailyRewardMediator.GiveTodayRewards) Day {0} has only heart reward!", GetTodayDayCount());
    else if (needsNoLives) std::erase_if(rewards, std::mem_fn(&RewardInfo::IsHeart));

    const auto markTaken = [needsNoLives]
    {
        // Written before SetReceivedToday, while the helper still names the day being claimed;
        // afterwards the flag could land on the next day.
        GainedExceptHeart(DailyRewardHelper::GetRewardDayOfToday()) = needsNoLives;
        SetReceivedToday();
    };
    // The marking is handed to the claim, not done beforehand. If the claim fails, the caller gets
    // an empty list and has nothing to show.
    return RewardManager::Claim({rewards, "daily_reward"}, markTaken) ? rewards : RewardInfos();
}

RewardInfos DailyRewardMediator::GetReceivedRewardInfos(int dayCount)
{
    if (!IsInitialized()) return {};
    // Rebuilt from the reward table, not from a record of the claim, so a changed table also
    // changes what past days show.
    RewardInfos rewards = ConvertToRewardInfos(DailyRewardHelper::Instance->RewardOf(dayCount));
    if (GainedExceptHeartThisDay(dayCount)) std::erase_if(rewards, std::mem_fn(&RewardInfo::IsHeart));
    return rewards;
}

bool DailyRewardMediator::GainedExceptHeartThisDay(int dayCount) { return GainedExceptHeart(dayCount)(); }

ValueAt<bool> DailyRewardMediator::GainedExceptHeart(int oneBasedDayIndex)
{
    // Day 3 has the key ending in _3. Another wording would lose the flags already saved.
    return ValueAt<bool>(fmt::format("DAILY_REWARD_RECEIVED_EXCEPT_HEART_SAVE_KEY_{0}", oneBasedDayIndex));
}

// ---- the eggs

static SavedValue<std::string> todaysEggs{"DAILYREWARD_TODAY_ITEM_DATA", OnPhone};

RewardInfos DailyRewardMediator::DailyRewardInfoList()
{
    using R = RewardInfo;
    return {R::InfiniteLine(15), R::InfiniteBomb(15), R::InfiniteRainbow(15), R::HeartInfinite(15), R::Hammer(1),
            R::HoneyStick(1),    R::HoneyBrush(1),    R::MiniBomb(1),         R::MagicGlove(1)};
}

RewardInfo DailyRewardMediator::GetRandomReward()
{
    RewardInfos rewards = DailyRewardInfoList();
    std::erase_if(rewards, std::mem_fn(&RewardInfo::IsHeart));
    // The range comes from the list after the hearts are gone, so the index fits what is left.
    return rewards[size_t(Random::Range(0, int(rewards.size())))];
}

std::optional<TodayRewardInfoWrapper> DailyRewardMediator::LoadTodayReceiveRewardData()
{
    const std::string text = todaysEggs();
    if (IsBlank(text)) return {};
    try
    {
        // Filled as a local inside the try, so broken text gives no eggs at all, as a blank save
        // does, and not a half-read set.
        TodayRewardInfoWrapper eggs;
        FromJson(eggs, ParseJson(text));
        return eggs;
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogError("(DailyRewardMediator.LoadRewardData) Error deserializing rewardData: {}, {}", ShortName(typeid(failure)),
                            failure.what());
        return {};
    }
}

void DailyRewardMediator::SaveTodayReceiveRewardData(const TodayRewardInfoWrapper& eggs) { todaysEggs = WriteJson(ToJson(eggs)); }
