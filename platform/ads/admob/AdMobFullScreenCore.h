#pragma once

#include "platform/ads/admob/AdMobMediationHelper.h"

namespace Vorteq::Promotion
{

/// What the rewarded video and the interstitial have in common: the one ad that they hold, who has filled it, its events, the
/// game's sound while it plays, and a show that ends once however many ends are reported.
class AdMobFullScreenCore
{
protected:
    using AdError = GoogleMobileAds::AdError;
    using AdValue = GoogleMobileAds::AdValue;
    static constexpr const char* UNKNOWN = "unknown";
    static constexpr float FallbackCloseDelay = 2; // seconds

    AdMobFullScreenCore(Engine::Object& unit, AdType adType) : unit(unit), adType(adType) {}
    ~AdMobFullScreenCore() = default;

    // These come in the game's update, but for the last.
    virtual void OnAdClicked() = 0;
    virtual void OnAdFullScreenContentOpened() = 0;
    virtual void OnAdFullScreenContentClosed() = 0;
    virtual void OnAdFullScreenContentFailed(const std::optional<AdError>& error) = 0;
    virtual void OnAdPaid(const std::optional<AdValue>& adValue) = 0;
    virtual void OnAdImpressionRecorded() = 0;

    /// Takes a loaded ad in place of the one before.
    void Hold(Engine::Ref<GoogleMobileAds::FullScreenAd> ad);
    bool ReleaseAd(); // false when there was none
    bool CanShowAd() const { return admob && admob->CanShowAd(); }
    std::string LoadedAdText() const;

    void ReportChance(const std::string& zone); // of each show that is asked for
    void BeginShow();
    void PutOnScreen(std::function<void()> onRewarded = {});
    static void PauseAudio();
    /// A step that runs only while the show that is on now has not ended.
    template <class Step> auto DuringThisShow(Step step)
    {
        return WhileItLives(unit, [this, step, show = showCount](auto... arguments)
        {
            if (show == showCount && isShowing) step(arguments...);
        });
    }
    void EndShow(bool isSuccess);
    void ReportImpression(std::string_view stage) const;
    void ReportDelay() const;
    double SecondsSinceShow() const;

    Engine::Ref<GoogleMobileAds::FullScreenAd> admob;
    FullScreenStatus status = FullScreenStatus::None;
    std::string targetZone, responseId, networkAdapterName;
    GoogleMobileAds::AdapterResponseInfo adSource;
    bool didClicked = false;

private:
    void ReadResponseInfo();
    void SetCustomKey() const;

    Engine::Object& unit;
    AdType adType;
    double showInvokeTime = 0;
    std::optional<bool> alBak; // whether the sound was paused before the show
    bool isShowing = false;
    int showCount = 0;
};

}
