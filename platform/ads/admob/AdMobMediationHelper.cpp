/*
 * Starts the mobile ads SDK and serves the ad units around it. Actions given to DoWithInitSafety
 * too early wait in an event that is run in an update after initialisation; later ones run at
 * once. The rest builds requests with the player's consent, mutes ads, destroys the banner,
 * interstitial and video at quit, and works out the banner's height in pixels for the store the
 * game runs from.
 */
#include "platform/ads/admob/AdMobMediationHelper.h"

#include "engine/core/Program.h"
#include "engine/drawing/Camera.h"
#include "platform/ads/AdManager.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"

namespace Vorteq::Promotion
{

using namespace Engine;
using GoogleMobileAds::MobileAds;
using Q7NPlatform::Core::ApplicationUtil;

static const AtStart registersTheMediation(StartStage::BeforeFirstScene, []
{ AdManager::SetMediationHelper(New<AdMobMediationHelper>(), MediationInitTiming::AtCreation); });

void AdMobMediationHelper::Initialize()
{
    // Set before Initialize, so that it already holds for the first callbacks.
    MobileAds::Get().SetRaiseAdEventsOnMainThread(true);
    MobileAds::Get().Initialize(WhileItLives(*this, [this](const MobileAds::AdapterStatusMap& adapters) { OnInitialized(adapters); }));
    MobileAds::Get().SetiOSAppPauseOnBackground(true);
}

void AdMobMediationHelper::OnInitialized(const MobileAds::AdapterStatusMap& adapters)
{
    Q7NLogger::Log("finished initialize admob : {} adapters", adapters.size());
    for (const auto& [name, state] : adapters)
        Q7NLogger::Log("Adapter: {}{}", name, state == MobileAds::AdapterState::Ready ? " is initialized." : " not ready.");
    Q7NPlatform::Base::ApplicationEventHelper::AddListener(*this);
    // The waiting loads start from the game's update and not from within the SDK's initialisation
    // callback.
    ExecuteInUpdate(*this, []
    {
        isSDKInitialized = true; // first, so that nothing is lost that the actions ask for in turn
        afterInitAction();
    });
}

void AdMobMediationHelper::DoWithInitSafety(std::function<void()> action)
{
    // The flag is shared by the units and never goes back to false, so actions are queued only
    // until the SDK is ready.
    if (isSDKInitialized) Guard(action);
    else afterInitAction.Add(std::move(action));
}

GoogleMobileAds::AdRequest AdMobMediationHelper::CreateAdRequest()
{
    // "1" asks for non-personalised ads. Only a player in the EU who hasn't agreed gets it;
    // outside the EU the answer is "0" whatever the consent. It is worked out for each request, so
    // a change of consent counts from the next load.
    return {{{"npa", !Platform::IsEU() || Platform::IsTargetingAdsAgreed() ? "0" : "1"}}};
}

void AdMobMediationHelper::SetAdsMuted(bool muted)
{
    // Unmuting sets the full volume of 1, not the one from before.
    MobileAds::Get().SetApplicationVolume(muted ? 0 : 1);
    MobileAds::Get().SetApplicationMuted(muted);
}

bool AdMobMediationHelper::WantsToQuit()
{
    // The parameter is auto because the units are of different types; one that doesn't exist is
    // skipped.
    const auto release = [](auto unit, std::string_view kind)
    {
        if (!unit) return;
        Q7NLogger::Log("AdMobMediationHelper] Destroy {}", kind);
        unit->Destroy();
    };
    Q7NLogger::Log("AdMobMediationHelper] WantsToQuit");
    Guard([&]
    {
        release(AdManager::Instance()->BannerInst(), "Banner");
        release(AdManager::Instance()->InterstitialInst(), "interstitial");
        release(AdManager::Instance()->VideoInst(), "video");
    });
    return true;
}

// ---- the banner's size

int AdMobMediationHelper::GetBannerHeightInPixel(AdSize adSize)
{
    const int height = NativeBanner::GetBannerHeightInPixel(AdSizeUtil::ConvertPromotionAdSizeToGoogleAdSize(adSize)) +
                       GetBannerAdditionalRequiredHeight();
    Q7NLogger::Log("NativeInterface.GetBannerHeightInPixel : {} => {}", NameOf(adSize), height);
    return height;
}

int AdMobMediationHelper::GetBannerAdditionalRequiredHeight()
{
    // Three density-independent pixels, of which one is a pixel at 160 dpi: a 480 dpi screen gives
    // 480 / 160 * 3 = 9.
    const int margin = int(Phone::Get().ScreenDpi() / 160 * 3);
    // On Apple devices the safe area's offset is added: an offset of 102 and a margin of 9 make
    // 111.
    return ApplicationUtil::IsRuntimeAppleStore() ? int(Screen::SafeArea().y) + margin : margin;
}

std::optional<GoogleMobileAds::AdSize> AdSizeUtil::ConvertPromotionAdSizeToGoogleAdSize(AdSize adSize)
{
    using Size = GoogleMobileAds::AdSize;
    switch (adSize)
    {
    // The default is SmartBanner or AdaptiveBanner and never None, so this calls itself only once.
    case AdSize::None: return ConvertPromotionAdSizeToGoogleAdSize(GetDefaultAdSize());
    case AdSize::Banner: return Size::Banner;
    case AdSize::MediumRectangle: return Size::MediumRectangle;
    case AdSize::IABBanner: return Size::IABBanner;
    case AdSize::Leaderboard: return Size::Leaderboard;
    case AdSize::SmartBanner: return Size::SmartBanner;
    case AdSize::AdaptiveBanner: return Size::AnchoredAdaptiveFullWidth;
    }
    Assertion::Check(false, "AdMobMediationHelper::GetBannerHeightInPixel _ Not support AdSize : " + NameOf(adSize));
    return std::nullopt;
}

AdSize AdSizeUtil::GetDefaultAdSize() { return ApplicationUtil::IsRuntimeAppleStore() ? AdSize::SmartBanner : AdSize::AdaptiveBanner; }

int NativeBanner::GetBannerHeightInPixel(std::optional<GoogleMobileAds::AdSize> adSize)
{
    constexpr int usualHeight = 60;
    return GuardOr(usualHeight, [&]
    {
        if (Q7NModule::Utility::Define::IS_EDITOR) Q7NLogger::Log("PromotionAdMob::Native Editor");
        else if (ApplicationUtil::IsRuntimeGoogleStore())
        {
            Q7NLogger::Log("PromotionAdMob::Native Google");
            // Only this branch needs the size. value() throws if the size had no counterpart, and
            // usualHeight is what GuardOr is given to fall back on.
            return GoogleMobileAds::AdMobHelper::Get().GetBannerHeightInPixel(adSize.value());
        }
        else if (ApplicationUtil::IsRuntimeAppleStore()) Q7NLogger::LogWarning("PromotionAdMob::Native Apple store without an iOS bridge");
        else Q7NLogger::Log("PromotionAdMob::Native Unknown Supported Platform");
        return usualHeight;
    });
}

}
