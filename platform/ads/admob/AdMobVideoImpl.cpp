/*
 * Loads, shows and replaces one rewarded ad, and decides whether the show counts as complete. Load
 * passes through the update and the SDK's start to LoadNow, whose result leads to status Loaded or
 * to a later retry. During a show the reward, paid and close events can come in differing orders;
 * each notes its time, and the first two set isCompleteShow. The close waits half a second before
 * Finish turns that flag into the result, tells the caller, drops the ad and loads the next.
 */
#include "platform/ads/admob/AdMobVideoImpl.h"

#include "engine/core/Words.h"
#include "platform/ads/AdManager.h"
#include "platform/ads/admob/AdRevenue.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Platform.h"
#include "platform/core/tasks/TaskManager.h"

namespace Vorteq::Promotion
{

using namespace Engine;
using Q7NPlatform::AnalyticsBase::AnalyticsHelper, Q7NPlatform::AnalyticsBase::ANALYTICS_TYPE;

static const ListEntry createsVideos(Video::CreateInstance, 0,
                                     [](const std::string& network, const std::string& key, const PlacementIds& pID)
{ return Ref<Video>(New<AdMobVideoImpl>(network, key, pID)); });

AdMobVideoImpl::AdMobVideoImpl(std::string network, std::string key, PlacementIds pID)
    : AdMobFullScreenCore(*this, Type), videoKey(std::move(key)), networkInConfig(std::move(network)), placementID(std::move(pID))
{
    Assertion::Check(!IsBlank(videoKey), "AdMobVideoImpl] Constructor : key is null,empty or whitespace");
}

void AdMobVideoImpl::Say(std::string_view text) const { Q7NLogger::Log("{}] {}", TAG(), text); }

bool AdMobVideoImpl::IsLoadableImpl() const
{
    Say("IsLoadable()");
    return status == Status::None || status == Status::Init;
}

void AdMobVideoImpl::Initialize()
{
    Say("Initialize()");
    status = Status::Init;
}

void AdMobVideoImpl::Destroy()
{
    Say("Destroy()");
    Say(ReleaseAd() ? "admob object Destroyed" : "Destroy() : admob instance is null");
}

// ---- loading

void AdMobVideoImpl::Load(LoadCallback adManagerLoadCallback)
{
    // Waits twice: for the next update, which is also where the SDK is marked as ready, and then
    // for that mark if it isn't there yet. The unit may die during either wait, so both steps
    // check that it lives.
    ExecuteInUpdate(*this, [this, callback = std::move(adManagerLoadCallback)]
    { AdMobMediationHelper::DoWithInitSafety(WhileItLives(*this, [this, callback] { LoadNow(callback); })); });
}

void AdMobVideoImpl::LoadNow(const LoadCallback& callback)
{
    Say("Load()");
    if (admob) Destroy();
    if (status == Status::None) Initialize();
    // A refusal answers the callback of this very call and leaves the stored one as it was.
    if (status != Status::Init) return void(Platform::SafeCallback(callback, false));
    // The retry and the reload after a show pass an empty callback, so the earlier one goes on
    // hearing of results.
    if (callback) admanagerCallback.OnAdLoad = callback;
    // The start time is copied into the callback as the request goes out, so the logged load time
    // covers the whole request.
    const auto onResult = [this, start = DateTime::UtcNow()](Ref<GoogleMobileAds::FullScreenAd> ad, const std::optional<AdError>& error)
    { OnLoadResult(std::move(ad), error, DateTime::UtcNow() - start); };
    GoogleMobileAds::MobileAds::Get().LoadRewardedAd(videoKey, AdMobMediationHelper::CreateAdRequest(), WhileItLives(*this, onResult));
}

void AdMobVideoImpl::OnLoadResult(Ref<GoogleMobileAds::FullScreenAd> ad, const std::optional<AdError>& error, TimeSpan loadTime)
{
    Say("Video Load Time: " + loadTime.ToString());
    // An ad that arrives together with an error counts as failed and isn't held.
    const bool hasFailed = !ad || error;
    if (hasFailed) Say("Rewarded ad failed to load an ad with error");
    // An error brings its own text, a missing ad without one gives "Unexpected Error", and only an
    // ad without an error gives "Success".
    const std::string message = error ? error->message : hasFailed ? "Unexpected Error" : "Success";
    AnalyticsHelper::LogEvent(
        "VideoLoadResult", ANALYTICS_TYPE::STRANNIC,
        {"AdMob", fmt::format("{}-{}", zoneId, videoNumber), hasFailed ? "Fail" : "Success", loadTime.ToString(), message});
    if (hasFailed) return OnAdFailedToLoad(message);
    Hold(std::move(ad));
    OnAdLoaded();
}

void AdMobVideoImpl::OnAdLoaded()
{
    ExecuteInUpdate(*this, [this]
    {
        Say(LoadedAdText());
        Platform::SafeCallback(admanagerCallback.OnAdLoad, true);
        didClicked = false;
        status = Status::Loaded;
    });
}

void AdMobVideoImpl::OnAdFailedToLoad(const std::string& message)
{
    Say("OnAdFailedToLoad Reason : " + message);
    ExecuteInUpdate(*this, [this]
    {
        Destroy();
        Platform::SafeCallback(admanagerCallback.OnAdLoad, false);
        const auto retry = [this]
        {
            status = Status::Init;
            Load({});
        };
        TaskManager::DoSecondsAfter(WhileItLives(*this, retry), float(AdManager::VideoLoadRetryInterval));
    });
}

// ---- showing

void AdMobVideoImpl::Show(const std::string& zone, ShownCallback adManagerShownCallback, EarnedCallback onEarned,
                          CloseCallback adManagerRewardedCallback)
{
    Say("Video.Show");
    ReportChance(zone);
    Say("name = " + networkInConfig + ", networkAdapterName : " + networkAdapterName);
    if (adManagerShownCallback) admanagerCallback.OnAdShown = std::move(adManagerShownCallback);
    // Replaced even by an empty callback, unlike the two beside it, so that this show can't grant
    // the reward of an earlier one.
    admanagerCallback.OnEarned = std::move(onEarned);
    if (adManagerRewardedCallback) admanagerCallback.OnRewarded = std::move(adManagerRewardedCallback);
    // Its result isn't used: a null ad also fails CanShowAd below, which takes the path for a
    // failed show.
    Assertion::Check(bool(admob), TAG() + "] Show() : admob is null" + NameOf(status));
    BeginShow();
    if (Assertion::Check(CanShowAd(), TAG() + "] Show() : admob is not loaded")) return ShowAdMobVideo();
    TaskManager::DoNextFrame(DuringThisShow([this]
    {
        Platform::SafeCallback(admanagerCallback.OnAdClosed, false);
        Finish(Result::SHOW_FAILED);
    }));
}

void AdMobVideoImpl::ShowAdMobVideo()
{
    // If the resolver has to end the show, it counts as complete. An answer that comes after
    // Finish is dropped by DuringThisShow.
    RegisterClosedCallbackSafeResolver(DuringThisShow([this](Result result) { Finish(result); }), Result::COMPLETE_SHOW,
                                       FallbackCloseDelay);
    // The sound stops before the ad opens and not on the opened event. BeginShow has already noted
    // the earlier state, and EndShow restores it after a failure too.
    PauseAudio();
    AdManager::Instance()->VideoAdShown = true;
    // The flag and times must be cleared before the ad goes up, or a reward from the last show
    // would complete this one and the timing log would mix the two.
    isCompleteShow = false;
    onAdPaidTime = onAdRewardedTime = onAdClosedTime = std::nullopt;
    PutOnScreen(DuringThisShow([this] { OnAdRewarded(); }));
}

void AdMobVideoImpl::OnAdClicked()
{
    Say("OnAdClicked");
    didClicked = true;
}

void AdMobVideoImpl::OnAdFullScreenContentOpened()
{
    Say("OnAdFullScreenContentOpened");
    ReportDelay();
    Platform::SetRecoverPoint("rewardvideoads");
    Platform::SafeCallback(admanagerCallback.OnAdShown);
}

void AdMobVideoImpl::OnAdImpressionRecorded()
{
    Say(fmt::format("OnAdImpressionRecorded :: networkAdapterName = {} | responseId = {} | adSourceId = {}", networkAdapterName, responseId,
                    adSource.AdSourceId));
}

void AdMobVideoImpl::OnAdRewarded()
{
    Say("OnAdRewarded");
    // Set in the SDK's callback itself, while OnEarned waits for the update, so a close that is
    // already queued still finds the show complete.
    isCompleteShow = true;
    onAdRewardedTime = SecondsSinceShow();
    LogVideoEventSequence();
    ExecuteInUpdate(*this, DuringThisShow([this] { Platform::SafeCallback(admanagerCallback.OnEarned); }));
}

void AdMobVideoImpl::OnAdPaid(const std::optional<AdValue>& adValue)
{
    // Payment counts like a reward: a show whose reward event never comes still ends as
    // COMPLETE_SHOW if this runs before Finish.
    isCompleteShow = true;
    onAdPaidTime = SecondsSinceShow();
    LogVideoEventSequence();
    ReportAdRevenue({Type, "AdMobVideoImpl", TAG() + "] OnAdPaid", admob}, adValue);
}

// The result is read when the delayed step runs, not when the close is handled. After a close at
// 12.0 s, a reward at 12.3 s still gives COMPLETE_SHOW; one at 12.6 s comes after Finish and is
// ignored.
void AdMobVideoImpl::OnAdFullScreenContentClosed()
{
    Say("AdMobVideoImpl] OnAdFullScreenContentClosed");
    onAdClosedTime = SecondsSinceShow();
    LogVideoEventSequence();
    // Covers a show that only the paid event has marked as complete, for which OnAdRewarded never
    // ran.
    if (isCompleteShow) Platform::SafeCallback(admanagerCallback.OnEarned);
    // Some networks tell of the reward only after the close.
    TaskManager::DoSecondsAfter(DuringThisShow([this] { Finish(isCompleteShow ? Result::COMPLETE_SHOW : Result::USER_CANCELED); }), 0.5f);
}

void AdMobVideoImpl::OnAdFullScreenContentFailed(const std::optional<AdError>& error)
{
    Say("OnAdFullScreenContentFailed");
    if (error) Q7NLogger::Log("[Promotion] OnAdFullScreenContentFailed with error: " + error->message);
    DuringThisShow([this] { Finish(Result::SHOW_FAILED); })();
}

void AdMobVideoImpl::LogVideoEventSequence() const
{
    // Each of the three events calls this, and only the one that fills the last gap gets past the
    // test, whatever their order.
    if (!onAdRewardedTime || !onAdClosedTime || !onAdPaidTime) return;
    const auto text = [](double seconds) { return fmt::format("{:.3f}", seconds); };
    // Closed at 12 and rewarded at 12.3 gives REWARDED_AFTER_CLOSED, then "12.000" and "12.300",
    // with the paid time last.
    AnalyticsHelper::LogEvent("ad_callback_timing", ANALYTICS_TYPE::STRANNIC,
                              {onAdRewardedTime < onAdClosedTime ? "REWARDED_BEFORE_CLOSED" : "REWARDED_AFTER_CLOSED",
                               text(*onAdClosedTime), text(*onAdRewardedTime), text(*onAdPaidTime)});
}

void AdMobVideoImpl::Finish(Result result)
{
    EndShow(result == Result::COMPLETE_SHOW);
    // Taken out before it is called, so a later end can't run the same callback again.
    Platform::SafeCallback(std::exchange(admanagerCallback.OnRewarded, nullptr), result);
    didClicked = isCompleteShow = false;
    if (admob) Destroy();
    // EndShow has put status back to Init, without which LoadNow would refuse this request.
    Load({});
}

}
