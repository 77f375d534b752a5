/*
 * Declares the rewarded unit: the calls made by the game, the handlers for the SDK's events, and
 * the flag and times that one show gathers. Those are cleared as the ad goes up, filled by the
 * events in whatever order they come, and read when the show ends.
 */
#pragma once

#include "platform/ads/admob/AdMobFullScreenCore.h"

namespace Vorteq::Promotion
{

/// Keeps one rewarded ad loaded: it fetches the next after each show, and tries again when a load fails.
class AdMobVideoImpl final : public Video, AdMobFullScreenCore
{
public:
    AdMobVideoImpl(std::string network, std::string key, PlacementIds pID);

    void Destroy() override;
    void Initialize() override;
    void Load(LoadCallback adManagerLoadCallback) override;
    void Show(const std::string& zone, ShownCallback adManagerShownCallback, EarnedCallback onEarned,
              CloseCallback adManagerRewardedCallback) override;
    std::string GetNetworkAdapterName() const override { return networkAdapterName; }

private:
    bool IsLoadedImpl() const override { return status == Status::Loaded; }
    bool IsLoadableImpl() const override;
    // Asks the ad itself, so it can be false for one that has expired while status still says
    // Loaded.
    bool IsAvailableImpl() const override { return CanShowAd(); }

    // Carries videoNumber, so that the log lines of several units can be told apart.
    std::string TAG() const { return fmt::format("AdMobVideoImpl({})", videoNumber); }
    void Say(std::string_view text) const;

    void LoadNow(const LoadCallback& callback);
    void OnLoadResult(Engine::Ref<GoogleMobileAds::FullScreenAd> ad, const std::optional<AdError>& error, Engine::TimeSpan loadTime);
    void OnAdLoaded();
    void OnAdFailedToLoad(const std::string& message);

    void ShowAdMobVideo();
    void OnAdClicked() override;
    void OnAdFullScreenContentOpened() override;
    void OnAdFullScreenContentClosed() override;
    void OnAdFullScreenContentFailed(const std::optional<AdError>& error) override;
    void OnAdPaid(const std::optional<AdValue>& adValue) override;
    void OnAdImpressionRecorded() override;
    // No override, as the core has no reward event: the step reaches the SDK as the argument of
    // PutOnScreen.
    void OnAdRewarded();
    void LogVideoEventSequence() const;
    void Finish(Result result);

    std::string videoKey, networkInConfig;
    PlacementIds placementID;
    bool isCompleteShow = false; // it was rewarded, or paid for
    // Empty means that the event hasn't come in this show, which differs from a time of 0.
    std::optional<double> onAdRewardedTime, onAdClosedTime, onAdPaidTime; // seconds into the show
};

}
