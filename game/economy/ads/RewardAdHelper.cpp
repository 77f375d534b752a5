/*
 * Takes a rewarded video from the tap to its callbacks and works out how many videos to preload.
 * ShowVideoAd deals with the editor, a missing network and an unavailable ad first; otherwise it
 * locks the screen and asks AdManager, whose close callback starts DelayedCallback to sort the
 * result into OnSuccess or OnFailed. Both act on one shared RewardAdFailController, whose count a
 * success clears and a failure raises. The number of tries also feeds the stored preload count
 * that GetMultiPreCachingCount reads at a later start.
 */
#include "game/economy/ads/RewardAdHelper.h"

#include "engine/core/Clock.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/data/CheatData.h"
#include "game/data/Define.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/QualitySettingHandler.h"
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/NoConnectionPopup.h"
#include "platform/ads/AdManager.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/Platform.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Optimization::QualitySettingHandler;
using Q7NModule::Core::ScreenLock;

static constexpr int mostPreCachedVideos = 3;
static constexpr std::string_view forceMultiCacheKey = "IsForceMultiCacheMaxUser_MaxUser";

static const ListEntry cachesTheMost(KasbrinRewardHelper::Commands, "ads_cache3",
                                     [](int) { RewardAdHelper::OnForceSetMultiCacheMaxUser(); });

// ---- one attempt

static void SendLogAfterRewardAd(const std::string& zone, bool success)
{
    LogHelper::EndChanceProcessIfExist(zone, success ? "success" : "");
}

void RewardAdHelper::ShowVideoAd(std::string zone, Callback onEarned, Callback callbackOnSuccess, Callback callbackOnFailed)
{
    LogHelper::SendVerboseLog(
        fmt::format("RewardAdHelper:ShowVideoAd :: zone : {0} / MultiPreCachingCount {1}", zone, MultiPreCachingCount()), true);
    Q7NLogger::Log("Called RewardManager:ShowVideoAd({})", zone);
    if (!Assertion::Check(!zone.empty(), "(RewardManager.ShowVideoAd) Video zone is null!")) zone = "unknown";
    // The editor plays a success without an ad, in the real order: onEarned first, then the
    // success callback. With the failure test on, it falls through to the failing branch below.
    if (Define::IsEditor() && !IsAdFailTest())
    {
        SetTodayVideoShowTryCount(todayVideoShowTryCount + 1);
        SendLogAfterRewardAd(zone, true);
        Vorteq::Platform::SafeCallback(onEarned);
        return OnSuccess(callbackOnSuccess);
    }
    // Stands before the counter, so a tap without a network is neither a try nor a failure.
    if (!Director::IsNetworkOK()) return PopupUtility::Show<NoConnectionPopup>();

    SetTodayVideoShowTryCount(todayVideoShowTryCount + 1);
    LogHelper::CreateChanceLoggerIfNotExist(zone, How::EVENT_EXPOSURE); // the button stays after a video that was not watched
    LogHelper::ChanceClassification(zone, Q7NModule::CommonLog::Classification::REWARD, "watch");
    if (!IsAvailableRewardVideoAd() || IsAdFailTest())
    {
        OnFailed(zone, callbackOnFailed);
        SendLogAfterRewardAd(zone, false);
        return HandleTesterLog();
    }

    // Has to outlive this function, because the close callback is what releases it; the shared
    // pointer keeps it alive inside that callback.
    const auto lock = std::make_shared<std::optional<ScreenLock>>(std::in_place);
    const bool isAsked = Guard([&]
    {
        Vorteq::Platform::SetRecoverPoint("videoad");
        AdManager::Instance()->SkipInterstitialOnce();
        const auto onClose = [=](Result result)
        {
            // Started before the reset, so that DelayedCallback can take its own lock before this
            // one goes.
            DelayedCallback(result, zone, callbackOnSuccess, callbackOnFailed).Start();
            lock->reset();
        };
        AdManager::Instance()->ShowVideo(zone, onClose, {}, onEarned);
        return true;
    });
    // The lambda can only return true, so false means it broke off. The close callback may then
    // never come, and the screen would stay locked.
    if (!isAsked) lock->reset();
}

Task<> RewardAdHelper::DelayedCallback(Result result, std::string zone, Callback callbackOnSuccess, Callback callbackOnFailed)
{
    LogHelper::SendVerboseLog("RewardAdHelper:ShowVideoAd:DelayedCallback", true);
    {
        const ScreenLock lock;
        co_await Frame.Delay(0.5);
    }
    // The log goes out before the callbacks, and a cancelled video is logged as not successful
    // although it does not raise the failure count.
    SendLogAfterRewardAd(zone, result == Result::COMPLETE_SHOW);
    if (result == Result::COMPLETE_SHOW) co_return OnSuccess(callbackOnSuccess);
    if (result == Result::USER_CANCELED) Q7NLogger::Log("RewardAdHelper.ShowVideoAd() :: user cancelled");
    else if (result != Result::DAILY_LIMIT_REACHED) OnFailed(zone, callbackOnFailed);
    HandleTesterLogAfterAd(result);
}

void RewardAdHelper::OnSuccess(const Callback& onSuccessCallback)
{
    rewardAdFailController.ResetFailCount();
    Vorteq::Platform::SafeCallback(onSuccessCallback);
}

void RewardAdHelper::OnFailed(const std::string& zone, const Callback& onFailedCallback)
{
    Guard([&] { rewardAdFailController.ShowAdFailPopup(zone); });
    Vorteq::Platform::SafeCallback(onFailedCallback);
}

void RewardAdHelper::OnExposedRewardAd(const std::string& zone, How how)
{
    // A new offer starts the count afresh, so IsRewardAdDisabled() is false again after it.
    rewardAdFailController.ResetFailCount();
    LogHelper::CreateChanceLoggerIfNotExist(zone, how);
}

static void TellTesterOfVideo(int code)
{
    if (Define::IsTesting()) MessageBoxAnim::ShowText(fmt::format("Test: Fail Reward Video - Error Code {0}", code), 1000, 1);
}

void RewardAdHelper::HandleTesterLog()
{
    const Ptr<AdManager> ads = AdManager::Instance();
    // The order matters: each test makes sure of what the next one uses, so VideoInst() is not
    // called without a manager. A loaded video ends at code 1.
    TellTesterOfVideo(!ads ? 2 : !AdManager::Config() ? 3 : !ads->VideoInst() ? 4 : !ads->VideoInst()->IsLoaded() ? 5 : 1);
}

void RewardAdHelper::HandleTesterLogAfterAd(Result result)
{
    // A completed video has returned before this is called, so 6 is left for the daily limit and
    // results not named here.
    TellTesterOfVideo(result == Result::USER_CANCELED          ? 8
                      : result == Result::SHOW_FAILED          ? 7
                      : result == Result::NOT_POSSIBLE_TO_SHOW ? 9
                                                               : 6);
}

// ---- whether there is one

bool RewardAdHelper::IsAdFailTest() { return bool(CheatData::RewardAdFailTest); }

bool RewardAdHelper::IsAvailableRewardVideoAd() { return !Define::IsEditor() && Director::IsNetworkOK() && IsPossibleToShowVideo(); }

bool RewardAdHelper::IsPossibleToShowVideo()
{
    // The device is asked first, so an excluded device does not trip the assertion about a missing
    // manager.
    return IsRewardVideoAdAvailableDevice() && Assertion::Check(bool(AdManager::Instance()), "AdManager is null!!") &&
           AdManager::Instance()->IsPossibleToShowVideo();
}

bool RewardAdHelper::IsRewardVideoAdAvailableDevice()
{
    // The first reason that applies is the one logged. A device model whose crash status is still
    // unknown counts as fine.
    const char* reason = Director::IsCrashDeviceModel.value_or(false) ? "CrashDeviceModel"
                         : QualitySettingHandler::IsAdFreeTarget()    ? "AdFreeTarget"
                         : IsAlmostRunningOutOfMemory()               ? "AlmostRunningOutOfMemory"
                                                                      : nullptr;
    if (reason) Q7NLogger::Log("IsRewardVideoAdAvailableDevice : {}", reason);
    return !reason;
}

bool RewardAdHelper::IsAlmostRunningOutOfMemory()
{
    if (Define::IsEditor() || Define::IsIOS()) return false;
    const float available = Vorteq::NativeInterface::GetAvailableMemoryByMegabytes();
    Q7NLogger::Log("Available Ram : {0}", available);
    // The limit itself counts as low: 100 megabytes free gives true, 101 gives false.
    if (!Define::IsAndroid() || available > LowRamThreshold) return false;
    Q7NLogger::Log("Video is not ready :: available ram issue {0}", available);
    return true;
}

// ---- how many are kept loaded

int RewardAdHelper::MultiPreCachingCount() { return Director::CommonRecorder().Get(std::string(MultiPrecachingCountKey), 1); }
void RewardAdHelper::SetMultiPreCachingCount(int value) { Director::CommonRecorder().Set(std::string(MultiPrecachingCountKey), value); }
bool RewardAdHelper::IsForceMultiCacheMaxUser() { return Director::CommonRecorder().Get(std::string(forceMultiCacheKey), false); }
void RewardAdHelper::SetIsForceMultiCacheMaxUser(bool value) { Director::CommonRecorder().Set(std::string(forceMultiCacheKey), value); }
bool RewardAdHelper::IsUseFixedPreCachingCount() { return !QualitySettingHandler::IsLowSpecAndroidDevice() || IsForceMultiCacheMaxUser(); }

int RewardAdHelper::GetMultiPreCachingCount()
{
    // These devices get the same number at each start, 0 for ad-free targets and 3 for the rest,
    // whatever was tried before.
    if (QualitySettingHandler::IsAdFreeTarget() || IsUseFixedPreCachingCount())
    {
        const int count = QualitySettingHandler::IsAdFreeTarget() ? 0 : mostPreCachedVideos;
        SetMultiPreCachingCount(count);
        return count;
    }
    Q7NLogger::Log("GetMultiPreCachingCount");
    if (!ValueAt<int>(std::string(MultiPrecachingCountKey)).IsStored())
    {
        Q7NLogger::Log("GetMultiPreCachingCount First");
        SetMultiPreCachingCount(mostPreCachedVideos);
    }
    const int count = MultiPreCachingCount();
    // Falls back to 1 once it has been read, so a run without tries leaves 1 for the next start. A
    // second call in the same run would get that 1 instead of the real count.
    SetMultiPreCachingCount(1);
    return count;
}

void RewardAdHelper::SetTodayVideoShowTryCount(int value)
{
    todayVideoShowTryCount = value;
    // Two tries store 2 for the next start, five are held to 3, and zero still gives 1. Devices
    // with a fixed number are left alone.
    if (!QualitySettingHandler::IsAdFreeTarget() && !IsUseFixedPreCachingCount())
        SetMultiPreCachingCount(std::clamp(value, 1, mostPreCachedVideos));
}

void RewardAdHelper::OnForceSetMultiCacheMaxUser()
{
    SetMultiPreCachingCount(mostPreCachedVideos);
    // The count alone would drop to 1 after the next start; the flag makes
    // IsUseFixedPreCachingCount() true and keeps it at 3.
    SetIsForceMultiCacheMaxUser(true);
    LogHelper::SendCustomLog("ads_cache3");
}
