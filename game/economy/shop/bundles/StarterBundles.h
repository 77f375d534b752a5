#pragma once

#include "game/economy/shop/bundles/BundleControllerBase.h"

// Offers for a player who has never paid. Each is sold once.

/// There from the start, while no better offer is. It opens by itself once in a run at most.
class BeginnerBundleController final : public BundleControllerBase
{
public:
    using BundleControllerBase::BundleControllerBase;
    static constexpr int MaxBuyCount = 1;
    static inline bool shownForceOnThisSession = false;

    static inline OrderedList<bool()> GivesWayTo; // what has its place in the lobby while it is on

    static int BeginnerBundleBuyCount() { return buyCount(); }

    bool CanBuy() const override;
    bool CanShowIcon() const override { return CanBuy() && !GivesWayTo.FirstAnswer(); }
    bool NeedShowPopupOnLevelPage() const;
    bool NeedShowPopupOnClearPopup() const;
    bool NeedShowOnAfterInterstitial() const;
    Task<bool> TryShowPopupOnLevelPage() override;
    Task<bool> TryShowPopupOnClearPopup() override;
    Task<bool> TryShowPopupOnAfterInterstitial();

    void OnBuy() override;
    void Reset() override;
    void SaveToSyncData(DataSync::SyncDataContainer& container) const override;

private:
    static inline const ValueAt<int> buyCount{"BEGINNER_BUNDLE_BUY_COUNT"};

    bool TakeThisRunsTurn(bool isDue, std::string_view moment);
};

/// On sale for a day: a week after the game was installed, and again a week after each such day.
class LuckyBundleController final : public BundleControllerBase
{
public:
    using BundleControllerBase::BundleControllerBase;
    static inline SavedValue<DateTime> ExpireTime{"LUCKY_BUNDLE_ACTIVATE_EXPIRE_KEY", OnPhone};

    static bool IsActivated() { return PlayerPrefsHelper::Now() < ExpireTime(); }
    void ActivateBundleIfCan();
    void ForcedActivate(); // only for testers

    bool CanBuy() const override;
    bool CanShowIcon() const override { return CanBuy(); }
    TimeSpan GetRemainTime() const override { return TimeUntil(ExpireTime()); }
    void Pretend() const override { ExpireTime = PlayerPrefsHelper::Now() + Day; }
    bool NeedShowPopupForce() const;
    Task<bool> TryShowPopupOnLevelPage() override;
    void OnBuy() override;

private:
    static constexpr TimeSpan Day{1, 0, 0, 0}, Week{7, 0, 0, 0};
    bool TryResetExpireTime();

    bool forcedActivate = false;
};
