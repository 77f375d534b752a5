#pragma once

#include "engine/sdk/MobileAds.h"
#include "platform/ads/AdUnits.h"
#include "platform/core/ApplicationEventHelper.h"

namespace Vorteq::Promotion
{

/// Starts the network's SDK, holds the units back until it is there, and releases their ads when the game quits.
class AdMobMediationHelper final : public Engine::Object, public IMediationHelper, public Q7NPlatform::Base::IApplicationEventListener
{
public:
    void Initialize() override;
    void SetAdsMuted(bool muted) override;
    int GetBannerHeightInPixel(AdSize adSize) override;
    static int GetBannerAdditionalRequiredHeight();
    void OnApplicationQuit() override { WantsToQuit(); }
    static bool WantsToQuit();

    /// At once, or in the order of the calls when the SDK has started.
    static void DoWithInitSafety(std::function<void()> action);

    /// Asks for personalised ads only where that needs no consent, or has it now.
    static GoogleMobileAds::AdRequest CreateAdRequest();

private:
    void OnInitialized(const GoogleMobileAds::MobileAds::AdapterStatusMap& adapters);

    static inline bool isSDKInitialized = false;
    [[clang::no_destroy]] static inline Engine::Event<> afterInitAction;
};

struct AdSizeUtil
{
    static std::optional<GoogleMobileAds::AdSize> ConvertPromotionAdSizeToGoogleAdSize(AdSize adSize);
    static AdSize GetDefaultAdSize();
};

struct NativeBanner
{
    static int GetBannerHeightInPixel(std::optional<GoogleMobileAds::AdSize> adSize); // 60 where the system cannot be asked
};

/// A callback for the SDK, which may outlive the unit.
template <class Step> auto WhileItLives(Engine::Object& unit, Step step)
{
    return [unit = Engine::Weak<Engine::Object>(&unit), step](auto&&... arguments)
    {
        if (unit) step(std::forward<decltype(arguments)>(arguments)...);
    };
}

/// Leaves the SDK's callback for the game's next update.
inline void ExecuteInUpdate(Engine::Object& unit, std::function<void()> step)
{
    GoogleMobileAds::MobileAds::Get().ExecuteInUpdate(WhileItLives(unit, std::move(step)));
}

}
