#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "game/economy/daily_spin/DailySpinData.h"

/// The rules of the wheel: one free spin a day, then some bonus spins for coins or a video.
class DailySpinManager final : public Object
{
public:
    enum class SpinStatus { CanUseNow, Lock, AlreadyUsedAllSpin, NoConnection, CanSpinButNotEnoughCoin };

    explicit DailySpinManager(DailySpinDataContainer data);

    bool IsAvailableLevel() const;
    bool HasSpinedAllToday() const { return UserData.todayCoinSpinCount >= Data.maxCoinSpinCount; }
    SpinStatus CanSpin() const;
    int GetCurrentPrice() const;
    /// A video pays a bonus spin, also when midnight has brought a free one since it began.
    bool IsFreeSpin(bool isAd) const { return !isAd && !UserData.usedTodayFreeSpin; }
    const DailySpinTable& GetRewardTable(bool isAd = false) const;
    std::optional<DailySpinRewardInfo> GetSpinReward(bool isAd) const;

    void OnSpin(const DailySpinRewardInfo& selectedReward, bool isAd = false);
    void CheckReset();
    void OnDataSyncCompleted();

    const DailySpinDataContainer Data;
    DailySpinUserData UserData = DailySpinUserData::LoadOrCreateData();
};

/// The wheel as the rest of the game sees it.
class DailySpinHelper
{
public:
    using SpinStatus = DailySpinManager::SpinStatus;

    struct DailySpinCurrentData
    {
        bool usedFreeSpin = false;
        int todayCoinSpinCount = 0, currentSpinPrice = 0, maxCoinCount = 0;

        bool UsedAllSpin() const { return todayCoinSpinCount >= maxCoinCount; }
    };

    struct SpinResult
    {
        bool isSuccess = false, isFree = false;
        int prevCoinCount = 0, rewardIndexOnTable = 0;
        DailySpinRewardInfo spinRewardInfo;
    };

    [[clang::no_destroy]] static inline Event<> OnSpinAfter;

    static DailySpinManager& Manager();
    static const DailySpinDataContainer& Data() { return Manager().Data; }
    static DailySpinUserData& UserData() { return Manager().UserData; }

    static int UnlockLevel() { return Data().unlockLevel; }
    static bool IsAvailableLevel() { return Manager().IsAvailableLevel(); }
    static bool HasSpinedAllToday() { return Manager().HasSpinedAllToday(); }
    static bool CanShowUI() { return IsAvailableLevel() && !HasSpinedAllToday(); }
    static DailySpinCurrentData GetCurrentData();
    static DailySpinTable GetClonedRewardTable() { return Manager().GetRewardTable(); }
    static SpinStatus Status() { return Manager().CanSpin(); }
    static bool CanSpin() { return Status() == SpinStatus::CanUseNow; }
    static bool CanSpinExceptCoin() { return CanSpin() || Status() == SpinStatus::CanSpinButNotEnoughCoin; }

    /// Price, prize and record are booked together. The prize is then a pending gain of GainWhere::Common.
    static SpinResult SpinAndGiveRewards(bool isAd);
    static void Save(); // and asks for an upload

    static Task<> ShowPopupIfCan(); // once ever
    static void ResetTodayOnDebug(); // only for testers

private:
    static std::optional<DailySpinRewardInfo> Draw(bool isAd);

    [[clang::no_destroy]] static inline Ref<DailySpinManager> manager;
};
