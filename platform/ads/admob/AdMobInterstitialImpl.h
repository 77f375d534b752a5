/*
 * Declares the interstitial unit: the calls made by the game, and the handlers through which
 * AdMobFullScreenCore passes on the SDK's events. The core's status links the two, since it
 * decides when an ad counts as loaded and when another may be requested.
 */
#pragma once

#include "platform/ads/admob/AdMobFullScreenCore.h"

namespace Vorteq::Promotion
{

/// Keeps one interstitial loaded: it fetches the next after each show, and tries again when a load fails.
class AdMobInterstitialImpl final : public Interstitial, AdMobFullScreenCore
{
public:
    AdMobInterstitialImpl(std::string key, PlacementIds pID);

    void Initialize() override { Say("OnInit()"); }
    void Load(LoadCallback onLoaded) override;
    void Show(const std::string& zone, ShownCallback onShown, CloseCallback onClosed) override;
    void Destroy() override;
    std::string GetNetworkAdapterName() const override { return networkAdapterName; }

private:
    // Tells what the last load came to, not whether the ad has expired since; Show asks CanShowAd
    // for that.
    bool IsLoadedImpl(const std::string&) const override { return status == Status::Loaded; }
    bool IsLoadableImpl() const override { return status == Status::None || status == Status::Init; }
    static void Say(std::string_view text);

    void LoadNow(const LoadCallback& callback);
    void OnAdLoaded();
    void OnAdFailedToLoad();

    void ShowAdMobInterstitial();
    void OnAdClicked() override;
    void OnAdFullScreenContentOpened() override;
    void OnAdFullScreenContentClosed() override;
    void OnAdFullScreenContentFailed(const std::optional<AdError>& error) override;
    void OnAdPaid(const std::optional<AdValue>& adValue) override;
    // Runs inside the SDK's callback and not in the update, so it only logs and touches no state.
    void OnAdImpressionRecorded() override { Say("(OnAdImpressionRecorded)"); }
    void Finish(Result result);

    std::string interstitialKey;
    PlacementIds placementID;
};

}
