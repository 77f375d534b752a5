/*
 * Keeps a unit's single full-screen ad and the bookkeeping around a show. Hold subscribes to the
 * ad's events and copies its response info into members that the logs, analytics and custom keys
 * read later. A show goes through ReportChance, BeginShow, PutOnScreen and EndShow in that order:
 * BeginShow numbers the show and remembers whether the sound was paused, and EndShow returns
 * status to Init and the sound to what it was. The derived units supply the event handlers.
 */
#include "platform/ads/admob/AdMobFullScreenCore.h"

#include "engine/core/Calendar.h"
#include "engine/core/Words.h"
#include "engine/sound/AudioSource.h"
#include "platform/ads/AdManager.h"
#include "platform/analytics/core/AnalyticsHelper.h"

namespace Vorteq::Promotion
{

using namespace Engine;
using Q7NPlatform::AnalyticsBase::AnalyticsHelper;

void AdMobFullScreenCore::Hold(Ref<GoogleMobileAds::FullScreenAd> ad)
{
    // The ad before loses its listeners and is destroyed first, so its late events can't reach
    // handlers that now speak for the new ad.
    ReleaseAd();
    admob = std::move(ad);
    // Turns a handler into a callback that only queues it. The arguments are copied into the
    // queued step, since the SDK's own may be gone by the next update.
    const auto inUpdate = [this]<class... Arguments>(void (AdMobFullScreenCore::*handler)(Arguments...))
    { return [this, handler](Arguments... arguments) { ExecuteInUpdate(unit, [=, this] { (this->*handler)(arguments...); }); }; };
    admob->OnAdClicked.Add(unit, inUpdate(&AdMobFullScreenCore::OnAdClicked));
    admob->OnAdFullScreenContentOpened.Add(unit, inUpdate(&AdMobFullScreenCore::OnAdFullScreenContentOpened));
    admob->OnAdFullScreenContentClosed.Add(unit, inUpdate(&AdMobFullScreenCore::OnAdFullScreenContentClosed));
    admob->OnAdFullScreenContentFailed.Add(unit, inUpdate(&AdMobFullScreenCore::OnAdFullScreenContentFailed));
    admob->OnAdImpressionRecorded.Add(unit, [this] { OnAdImpressionRecorded(); });
    admob->OnAdPaid.Add(unit, inUpdate(&AdMobFullScreenCore::OnAdPaid));
    ReadResponseInfo();
}

void AdMobFullScreenCore::ReadResponseInfo()
{
    const auto info = admob->GetResponseInfo();
    if (!info)
    {
        responseId = networkAdapterName = adSource.AdSourceId = UNKNOWN;
        return;
    }
    // A field that the SDK left out reads "unknown" in logs and keys. Without a loaded adapter the
    // latency is -1, which can't be mistaken for a measured 0.
    responseId = info->responseId.value_or(UNKNOWN);
    networkAdapterName = info->mediationAdapterClassName.value_or(UNKNOWN);
    adSource =
        info->loadedAdapterResponseInfo.value_or(GoogleMobileAds::AdapterResponseInfo{UNKNOWN, UNKNOWN, UNKNOWN, UNKNOWN, UNKNOWN, -1});
}

bool AdMobFullScreenCore::ReleaseAd()
{
    // The member is emptied before anything else happens, so a second call, or one made from
    // inside Destroy, finds no ad and returns false.
    const Ref<GoogleMobileAds::FullScreenAd> ad = std::exchange(admob, nullptr);
    if (!ad) return false;
    for (Event<>* event :
         {&ad->OnAdClicked, &ad->OnAdFullScreenContentOpened, &ad->OnAdFullScreenContentClosed, &ad->OnAdImpressionRecorded})
        event->Remove(unit);
    ad->OnAdFullScreenContentFailed.Remove(unit);
    ad->OnAdPaid.Remove(unit);
    // The listeners are gone by now, so events raised by the destruction don't come back to this
    // unit.
    Guard([&] { ad->Destroy(); });
    return true;
}

std::string AdMobFullScreenCore::LoadedAdText() const
{
    return fmt::format("OnAdLoaded [AdMob] : {} | {} | {} | {} | {} | {} | {} | {}", networkAdapterName, responseId, adSource.AdSourceId,
                       adSource.AdSourceName, adSource.AdapterClassName, adSource.AdSourceInstanceId, adSource.AdSourceInstanceName,
                       adSource.LatencyMillis);
}

void AdMobFullScreenCore::ReportChance(const std::string& zone)
{
    targetZone = zone;
    ReportImpression("chance");
}

void AdMobFullScreenCore::BeginShow()
{
    // DuringThisShow captures this number: a step made in show 4 does nothing once show 5 has
    // begun, although isShowing is true again.
    ++showCount;
    isShowing = true;
    status = FullScreenStatus::Show;
    showInvokeTime = Monotonic::Seconds();
    // Must be read before PauseAudio, or EndShow would take the ad's own pause for the game's and
    // leave the sound off.
    alBak = AudioSource::IsListenerPaused();
}

void AdMobFullScreenCore::ReportImpression(std::string_view stage) const
{
    AnalyticsHelper::LogEvent("impression", {stage, targetZone, networkAdapterName, NameOf(adType), responseId, adSource.AdSourceId});
}

void AdMobFullScreenCore::ReportDelay() const
{
    AnalyticsHelper::LogEvent("impression", {"delay", targetZone, networkAdapterName, NameOf(adType), float(SecondsSinceShow())});
}

void AdMobFullScreenCore::SetCustomKey() const
{
    const std::pair<const char*, std::string> keys[] = {{"promotion.lastViewed.adType", InSmallLetters(NameOf(adType))},
                                                        {"promotion.lastViewed.responseId", responseId},
                                                        {"promotion.lastViewed.networkAdapterName", networkAdapterName},
                                                        {"promotion.lastViewed.adSourceId", adSource.AdSourceId},
                                                        {"promotion.lastViewed.adSourceName", adSource.AdSourceName},
                                                        {"promotion.lastViewed.adAdapterClassName", adSource.AdapterClassName},
                                                        {"promotion.lastViewed.adSourceInstanceId", adSource.AdSourceInstanceId},
                                                        {"promotion.lastViewed.adSourceInstanceName", adSource.AdSourceInstanceName},
                                                        {"promotion.lastViewed.adLatency", std::to_string(adSource.LatencyMillis)}};
    for (const auto& [key, value] : keys) AdManager::SetFirebaseCustomKey(key, value);
    for (const auto& [key, value] : keys) AdManager::SetCustomKeyToHelpshift(key, value);
}

void AdMobFullScreenCore::PutOnScreen(std::function<void()> onRewarded)
{
    // The keys are set before Show, so they already name this ad while it is on the screen.
    SetCustomKey();
    // The comma makes the step yield true once Show has returned. Otherwise the failure is
    // reported in the next update through the handler that serves the SDK's own failures, with no
    // error to pass on.
    if (Guard([&] { return admob->Show(std::move(onRewarded)), true; })) return;
    ExecuteInUpdate(unit, DuringThisShow([this] { OnAdFullScreenContentFailed(std::nullopt); }));
}

void AdMobFullScreenCore::PauseAudio() { AudioSource::SetListenerPaused(true); }

void AdMobFullScreenCore::EndShow(bool isSuccess)
{
    ReportImpression(isSuccess ? "success" : "fail");
    isShowing = false;
    status = FullScreenStatus::Init;
    // Emptying alBak makes a second EndShow leave the sound alone until another BeginShow.
    if (alBak) AudioSource::SetListenerPaused(*std::exchange(alBak, std::nullopt));
}

double AdMobFullScreenCore::SecondsSinceShow() const { return Monotonic::Seconds() - showInvokeTime; }

}
