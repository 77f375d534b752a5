#pragma once

#include "game/economy/ads/RewardAdFailController.h"
#include "platform/ads/AdTypes.h"
#include "platform/analytics/How.h"

using Q7NModule::CommonLog::How;

/// The one door to a rewarded video:
///     if (RewardAdHelper::IsPossibleToShowVideo()) { …show the button…; RewardAdHelper::OnExposedRewardAd(zone, How::EVENT_EXPOSURE); }
///     RewardAdHelper::ShowVideoAd(zone, Book, [self = Weak<Me>(this)] { if (self) self->ShowWhatWasBooked(); });
class RewardAdHelper
{
public:
    using Callback = std::function<void()>;
    static constexpr float LowRamThreshold = 100; // megabytes

    /// onEarned books the reward while the ad is still on the screen, so that a kill cannot take it; callbackOnSuccess shows it when
    /// the game is back. No callback comes without a network, when the player cancels, or at the day's limit. The player is told of a
    /// failure before its callback. The screen is locked meanwhile.
    static void ShowVideoAd(std::string zone, Callback onEarned, Callback callbackOnSuccess, Callback callbackOnFailed = {});
    static void OnExposedRewardAd(const std::string& zone, How how);

    static bool IsPossibleToShowVideo();
    static bool IsAvailableRewardVideoAd(); // and there is a network
    static bool IsRewardVideoAdAvailableDevice();
    static bool IsAlmostRunningOutOfMemory();
    static bool IsAdFailTest();
    static bool IsRewardAdDisabled() { return rewardAdFailController.IsRewardAdDisabled(); }

    // ---- how many videos are kept loaded. A weak device keeps as many as were tried in its last run

    static constexpr std::string_view MultiPrecachingCountKey = "MultiPreCachingCount";
    static int GetMultiPreCachingCount(); // once, at the start
    static int MultiPreCachingCount();
    static void SetMultiPreCachingCount(int value);
    static bool IsForceMultiCacheMaxUser();
    static void SetIsForceMultiCacheMaxUser(bool value);
    static void OnForceSetMultiCacheMaxUser();
    static int TodayVideoShowTryCount() { return todayVideoShowTryCount; } // of this run
    static void SetTodayVideoShowTryCount(int value);

private:
    using Result = Vorteq::Promotion::VideoResult;

    static Task<> DelayedCallback(Result result, std::string zone, Callback callbackOnSuccess, Callback callbackOnFailed);
    static void OnSuccess(const Callback& onSuccessCallback);
    static void OnFailed(const std::string& zone, const Callback& onFailedCallback);
    static void HandleTesterLog();
    static void HandleTesterLogAfterAd(Result result);
    static bool IsUseFixedPreCachingCount();

    static inline RewardAdFailController rewardAdFailController;
    static inline int todayVideoShowTryCount = 0;
};
