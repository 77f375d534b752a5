/*
 * Decides whether a spin is possible, what it costs and what it wins, and books it. One
 * DailySpinManager, made on first use, holds the tables and the player's record; DailySpinHelper
 * passes questions on to it. A spin checks the day, draws a slot, claims the prize together with
 * price and record, and then raises OnSpinAfter. A change of day and a finished sync both lead to
 * CheckReset.
 */
#include "game/economy/daily_spin/DailySpinHelper.h"

#include "foundation/utility/SemanticVersion.h"
#include "game/app/Director.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Define.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/TimeHelper.h"
#include "game/data/TimerManager.h"
#include "game/economy/daily_spin/DailySpinPopup.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/lobby/entry_tasks/Invitations.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "platform/core/Profile.h"
#include "platform/store/Wallet.h"

using Q7NModule::Utility::Q7NVersion;
using Q7NPlatform::Store::Wallet;

static void SaveSpinsToSyncData(SyncDataContainer& container)
{
    // The container is given only the key and the type, so the record in memory has to be written
    // out first.
    DailySpinHelper::UserData().Save();
    container.AddSyncData(DailySpinUserData::SaveKey, DataType::String);
}

static const DataSyncTarget syncsTheSpins(SaveSpinsToSyncData, [] { DailySpinHelper::Manager().OnDataSyncCompleted(); });

// Called for its side effect: it makes the manager, which reads the record and subscribes to the
// change of day.
static const ListEntry readsTheSpins(Director::WithPlatform, Director::Late::DailySpin, [] { DailySpinHelper::GetCurrentData(); });
static const EntryStep introducesTheWheel("DailySpin", {.FromLevel = EntryPhase::Owed + 50}, DailySpinHelper::ShowPopupIfCan);

// UserData is loaded before this body runs. Use only the manager's own methods here:
// DailySpinHelper::Manager() has not stored the object yet and would start building another.
// Players past the unlock level whose install is older than the version below are marked as
// introduced, so ShowPopupIfCan passes them by. A version that cannot be compared leaves the mark
// off.
DailySpinManager::DailySpinManager(DailySpinDataContainer data) : Data(std::move(data))
{
    CheckReset();
    const auto isOlderThanTheIntroduction = [] { return Q7NVersion(Vorteq::Profile::InstallVersion()) < Q7NVersion("24.0926.00"); };
    if (UserData.hasExposedPopup || !IsAvailableLevel() || !Guard(isOlderThanTheIntroduction)) return;
    UserData.hasExposedPopup = true;
    UserData.Save();
}

bool DailySpinManager::IsAvailableLevel() const { return Custom::PlayerInfo::HighestClearedLevelIndex() >= Data.unlockLevel; }

// The order matters: coins come last, so CanSpinButNotEnoughCoin means that nothing else stands in
// the way, and CanSpinExceptCoin relies on that.
auto DailySpinManager::CanSpin() const -> SpinStatus
{
    if (!IsAvailableLevel()) return SpinStatus::Lock;
    if (HasSpinedAllToday()) return SpinStatus::AlreadyUsedAllSpin;
    if (!ServerTimeManager::CanUseServerTime() && !Director::IsNetworkOK()) return SpinStatus::NoConnection;
    if (Wallet::GetItemCount(ItemId::Coin) < GetCurrentPrice()) return SpinStatus::CanSpinButNotEnoughCoin;
    return SpinStatus::CanUseNow;
}

int DailySpinManager::GetCurrentPrice() const
{
    if (!UserData.usedTodayFreeSpin) return 0;
    // With prices 500, 600, 700 the first bonus spin of the day costs 500, the second 600 and each
    // later one 700.
    const int step = std::clamp(UserData.todayCoinSpinCount, 0, int(Data.coinSpinPrice.size()) - 1);
    return std::max(0, Data.coinSpinPrice.at(size_t(step)));
}

const DailySpinTable& DailySpinManager::GetRewardTable(bool isAd) const
{
    constexpr int richAbove = 900;
    if (!IsFreeSpin(isAd)) return Data.bonusInfos;
    // Exactly 900 coins still get the ordinary table, 901 the other. The wallet is read on each
    // call, so compare indices only between calls with no payment in between.
    return Wallet::GetItemCount(ItemId::Coin) > richAbove ? Data.freeInfosForRich : Data.freeInfos;
}

std::optional<DailySpinRewardInfo> DailySpinManager::GetSpinReward(bool isAd) const
{
    if (IsFreeSpin(isAd)) return DailySpinUtility::GetRandomInfo(GetRewardTable());
    // Leaves out the prize of the last bonus spin, so that the same one does not come twice
    // running. The code outlives CheckReset, so this holds across midnight too.
    return DailySpinUtility::GetRandomInfoExcept(GetRewardTable(isAd), UserData.lastGainedRewardCode);
}

// Changes what IsFreeSpin, GetCurrentPrice and GetRewardTable answer, so read those first. A free
// spin leaves lastGainedRewardCode alone.
void DailySpinManager::OnSpin(const DailySpinRewardInfo& selectedReward, bool isAd)
{
    if (IsFreeSpin(isAd)) UserData.usedTodayFreeSpin = true;
    else
    {
        UserData.haveEverUsedBonusSpin = true;
        UserData.lastGainedRewardCode = DailySpinUtility::GetRewardIdentifier(selectedReward);
        ++UserData.todayCoinSpinCount;
    }
    // CheckReset compares this date with today; without it the counts would be cleared at the next
    // check.
    UserData.SetLastSpinTime(PlayerPrefsHelper::Now());
    UserData.Save();
}

void DailySpinManager::CheckReset()
{
    // Any other date resets, a later one too. The stored time stays as it is, so until the next
    // spin further calls reset again, which changes nothing.
    if (PlayerPrefsHelper::Today() == UserData.LastSpinTime().Date()) return;
    UserData.todayCoinSpinCount = 0;
    UserData.usedTodayFreeSpin = false;
    UserData.Save();
}

void DailySpinManager::OnDataSyncCompleted()
{
    // Replaces the whole record, including changes that were not saved. The one read may be from
    // an earlier day, hence the check after it.
    UserData = DailySpinUserData::LoadOrCreateData();
    CheckReset();
}

// ---- for the rest of the game

DailySpinManager& DailySpinHelper::Manager()
{
    if (!manager)
    {
        manager = New<DailySpinManager>(DailySpinDataContainer::Load());
        RegularEventInvoker::Worker::OnDayChanged.Add(*manager, &DailySpinManager::CheckReset);
    }
    return *manager;
}

auto DailySpinHelper::GetCurrentData() -> DailySpinCurrentData
{
    return {UserData().usedTodayFreeSpin, UserData().todayCoinSpinCount, Manager().GetCurrentPrice(), Data().maxCoinSpinCount};
}

std::optional<DailySpinRewardInfo> DailySpinHelper::Draw(bool isAd)
{
    const DailySpinTable& table = Manager().GetRewardTable(isAd);
    // The first bonus spin ever takes the jackpot whatever its weight. OnSpin sets the flag, so a
    // claim that fails does not use this up.
    if (!Manager().IsFreeSpin(isAd) && !UserData().haveEverUsedBonusSpin)
        if (const auto jackpot = std::ranges::find_if(table, &DailySpinRewardInfo::isSpecial); jackpot != table.end()) return *jackpot;

    const std::optional<DailySpinRewardInfo> slot = Manager().GetSpinReward(isAd);
    // Hearts are of no use once all levels are cleared, so the draw is repeated without this slot.
    const bool isOfNoUse = slot && LevelEpisodeData::IsAllClear() && std::ranges::any_of(slot->rewardInfos, &RewardInfo::IsHeart);
    return isOfNoUse ? DailySpinUtility::GetRandomInfoExcept(table, DailySpinUtility::GetRewardIdentifier(*slot)) : slot;
}

auto DailySpinHelper::SpinAndGiveRewards(bool isAd) -> SpinResult
{
    Manager().CheckReset(); // the beat that tells of midnight may be still to come
    if (!(isAd ? CanShowUI() : CanSpin())) return {}; // a video that was watched pays, also when the network has gone meanwhile
    const std::optional<DailySpinRewardInfo> slot = Draw(isAd);
    if (!slot) return {};

    const DailySpinTable& table = Manager().GetRewardTable(isAd);
    // The popup turns the wheel to this index. It is searched before the payment, while the table
    // is still the one drawn from.
    const auto onTable = std::ranges::find(table, DailySpinUtility::GetRewardIdentifier(*slot), DailySpinUtility::GetRewardIdentifier);
    const SpinResult result{true, Manager().IsFreeSpin(isAd), Wallet::GetItemCount(ItemId::Coin),
                            onTable == table.end() ? 0 : int(onTable - table.begin()), *slot};
    const auto payAndRecord = [&]
    {
        // Pay before OnSpin, which raises the count: with prices 500, 600, 700 the first bonus
        // spin would otherwise cost 600.
        if (!result.isFree && !isAd) Wallet::Use(ItemId::Coin, Manager().GetCurrentPrice(), "daily_spin");
        Manager().OnSpin(*slot, isAd);
    };
    const MarrowbyStatus status = isAd ? MarrowbyStatus::EARN_AD : MarrowbyStatus::EARN;
    if (!RewardManager::Claim({slot->rewardInfos, "daily_spin", GainWhere::Common, status}, payAndRecord)) return {};
    OnSpinAfter();
    return result;
}

void DailySpinHelper::Save()
{
    UserData().Save();
    DataSyncMediator::UpdateData(false);
}

Task<> DailySpinHelper::ShowPopupIfCan()
{
    Q7NLogger::Log("Called DailySpinHelper:ShowPopupIfCan()");
    // TakeTurn comes last, so a turn is asked for only when the popup is really due.
    if (!CanShowUI() || UserData().hasExposedPopup || !Invitations::TakeTurn()) co_return;
    // Saved before the popup opens, so an interrupted introduction is not repeated.
    UserData().hasExposedPopup = true;
    UserData().Save();
    co_await PopupUtility::ShowAsync<DailySpinPopup>();
}

void DailySpinHelper::ResetTodayOnDebug()
{
    if (!Define::IsTesting()) return;
    // This clears savedText as well, so the Save below finds a difference and writes.
    UserData() = {};
    UserData().SetLastSpinTime(DateTime::MinValue());
    UserData().Save();
    OnSpinAfter();
}
