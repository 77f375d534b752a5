/*
 * Declares a banner whose answers about itself come from two things, whether it holds a view and
 * how far its status has gone. Without a view it is neither loadable, loaded, visible nor hidden,
 * whatever the status says.
 */
#pragma once

#include "platform/ads/admob/AdMobMediationHelper.h"

namespace Vorteq::Promotion
{

// The order matters, as the status is compared with <= and >=. Hide comes after Loaded, so a
// hidden banner still counts as loaded and can be shown again.
NAMED_ENUM(BannerStatus, None, Init, Loading, Loaded, Show, Hide)

/// One view at the top or the bottom of the screen, from Initialize to Destroy. It does not try again when a load fails.
class AdMobBannerImpl final : public Banner
{
public:
    using Status = BannerStatus;

    AdMobBannerImpl(std::string network, bool onBottom, std::string adMobId, AdSize bannerSize);
    // The empty network name makes OnBannerAdLoaded report the adapter as unknown.
    AdMobBannerImpl(bool onBottom, std::string adMobId) : AdMobBannerImpl("", onBottom, std::move(adMobId), AdSize::None) {}

    void Reload() override;
    void Initialize() override;
    void Load(LoadCallback callback) override;
    int GetBannerHeightInPixel() override;
    void Show() override;
    void Destroy() override;
    void Hide() override;

private:
    bool IsVisibleImpl() const override { return admob && status == Status::Show; }
    bool IsLoadableImpl() const override { return admob && status <= Status::Init; }
    bool IsLoadedImpl() const override { return admob && status >= Status::Loaded; }
    bool IsHiddenImpl() const override { return admob && status == Status::Hide; }

    static void Say(std::string_view text);
    void SayStatus(std::string_view after) const;
    bool HasView(std::string_view asker) const;
    void LoadNow(const LoadCallback& callback);
    void ListenToView();
    void OnBannerAdLoaded();
    void OnBannerAdLoadFailed(const GoogleMobileAds::AdError& error);

    bool onBottom;
    std::string adMobId, networkInConfig, networkAdapterName;
    AdSize bannerSize;
    // Null before Initialize and after Destroy.
    Engine::Ref<GoogleMobileAds::BannerView> admob;
    // Init is set by Destroy, while a banner that was just initialized has None.
    Status status = Status::None;
};

}
