/*
 * Drives one Google Mobile Ads banner view and turns its events into a status and a load callback.
 * Initialize creates the view and attaches the listeners, Load requests an ad, and
 * OnBannerAdLoaded makes the banner ready for Show and Hide. Most events are passed through
 * ExecuteInUpdate before they touch the banner, so an answer may arrive after Destroy has dropped
 * the view. Reload runs the whole course again with a new view.
 */
#include "platform/ads/admob/AdMobBannerImpl.h"

#include "engine/core/Words.h"
#include "platform/ads/AdManager.h"
#include "platform/ads/admob/AdRevenue.h"
#include "platform/core/Platform.h"

namespace Vorteq::Promotion
{

using namespace Engine;

// Adds this class to the makers that Banner::CreateInstance holds, so no other code has to name
// it.
static const ListEntry createsBanners(Banner::CreateInstance, 0,
                                      [](const std::string& network, bool onBottom, const std::string& key, AdSize size)
{ return Ref<Banner>(New<AdMobBannerImpl>(network, onBottom, key, size)); });

AdMobBannerImpl::AdMobBannerImpl(std::string network, bool onBottom, std::string key, AdSize bannerSize)
    : onBottom(onBottom), adMobId(std::move(key)), networkInConfig(std::move(network)), bannerSize(bannerSize)
{
    // Reads the member, since the parameter key has been moved from by now.
    Assertion::Check(!IsBlank(adMobId), "AdMobBannerImpl] Constructor : adMobId is null, empty or whitespace");
}

void AdMobBannerImpl::Say(std::string_view text) { Q7NLogger::Log("AdMobBannerImpl] {}", text); }
void AdMobBannerImpl::SayStatus(std::string_view after) const { Say(fmt::format("{}::this.status : {}", after, NameOf(status))); }

bool AdMobBannerImpl::HasView(std::string_view asker) const
{
    return Assertion::Check(bool(admob), fmt::format("AdMobBannerImpl] {} : admob is null", asker));
}

void AdMobBannerImpl::Initialize()
{
    using GoogleMobileAds::AdPosition;
    // A second call keeps the view and its listeners, for adding them twice would report each
    // event twice. The status still goes back to None.
    if (!admob)
    {
        // A size without a Google counterpart makes value() throw, and admob then stays null.
        admob = GoogleMobileAds::MobileAds::Get().CreateBannerView(
            adMobId, AdSizeUtil::ConvertPromotionAdSizeToGoogleAdSize(bannerSize).value(), onBottom ? AdPosition::Bottom : AdPosition::Top);
        ListenToView();
    }
    status = Status::None;
}

void AdMobBannerImpl::ListenToView()
{
    // The text is kept as a bare pointer until the update, so pass literals here.
    const auto sayInUpdate = [this](const char* text) { return [this, text] { ExecuteInUpdate(*this, [text] { Say(text); }); }; };
    admob->OnAdClicked.Add(*this, sayInUpdate("Banner.Click"));
    admob->OnBannerAdLoaded.Add(*this, [this] { ExecuteInUpdate(*this, [this] { OnBannerAdLoaded(); }); });
    admob->OnBannerAdLoadFailed.Add(*this, [this](const GoogleMobileAds::AdError& error) { OnBannerAdLoadFailed(error); });
    admob->OnAdFullScreenContentOpened.Add(*this, [] { Say("OnAdFullScreenContentOpened"); });
    admob->OnAdFullScreenContentClosed.Add(*this, sayInUpdate("OnAdFullScreenContentClosed"));
    admob->OnAdPaid.Add(*this, [this](const std::optional<GoogleMobileAds::AdValue>& adValue)
    {
        ExecuteInUpdate(*this,
                        [this, adValue] { ReportAdRevenue({Type, "AdMobBannerImpl", "AdMobBannerImpl] OnAdPaid", admob}, adValue); });
    });
    admob->OnAdImpressionRecorded.Add(*this, sayInUpdate("OnAdImpressionRecorded"));
}

void AdMobBannerImpl::Destroy()
{
    Say("OnDestroy");
    if (!admob) return;
    // Hide needs the view, so it comes before the view is given up.
    Hide();
    // These events carry no arguments and fit one pointer type; the two below have arguments and
    // are removed by themselves.
    for (Event<>* event : {&admob->OnAdClicked, &admob->OnBannerAdLoaded, &admob->OnAdFullScreenContentOpened,
                           &admob->OnAdFullScreenContentClosed, &admob->OnAdImpressionRecorded})
        event->Remove(*this);
    admob->OnBannerAdLoadFailed.Remove(*this);
    admob->OnAdPaid.Remove(*this);
    // The member is already null while the view is being destroyed, so HasView and the status
    // questions no longer see it.
    std::exchange(admob, nullptr)->Destroy();
    status = Status::Init;
}

void AdMobBannerImpl::Load(LoadCallback callback)
{
    AdMobMediationHelper::DoWithInitSafety(WhileItLives(*this, [this, callback] { LoadNow(callback); }));
}

void AdMobBannerImpl::LoadNow(const LoadCallback& callback)
{
    if (!HasView("Load")) return Say("Load : Banner Instance is null");
    // An empty callback leaves the earlier one in place. Reload passes none, and so the first
    // caller hears of the new load too.
    if (callback) admanagerCallback.OnAdLoad = callback;
    // Set before the request, so that it cannot overwrite the status of an answer that comes
    // during LoadAd.
    status = Status::Loading;
    admob->LoadAd(AdMobMediationHelper::CreateAdRequest());
    SayStatus("Load");
}

void AdMobBannerImpl::Reload()
{
    AdMobMediationHelper::DoWithInitSafety(WhileItLives(*this, [this]
    {
        if (!admob) return Say("Reload() : admob instance is null");
        // Destroy has to come first, because Initialize creates a view only when there is none.
        Destroy();
        Initialize();
        Load({});
    }));
}

void AdMobBannerImpl::OnBannerAdLoaded()
{
    // This runs in a later update, and Destroy may have come in between.
    if (!admob) return;
    // A network other than admob in the configuration is taken as the adapter's name. Otherwise
    // the response is asked, and an empty name ends as unknown.
    if (networkInConfig != "admob") networkAdapterName = networkInConfig;
    else if (const auto info = admob->GetResponseInfo()) networkAdapterName = info->mediationAdapterClassName.value_or("");
    if (networkAdapterName.empty()) networkAdapterName = "unknown";
    // A new ad can load while the banner is shown or hidden. Falling back to Loaded would make
    // IsVisibleImpl false, and Hide would then do nothing.
    if (!IsLoadedImpl()) status = Status::Loaded;
    SayStatus("OnBannerAdLoaded");
    Say("Banner.LResult : success");
    Say("adapterName : " + networkAdapterName);
    Platform::SafeCallback(admanagerCallback.OnAdLoad, true);
}

// Leaves the status alone: a first load that fails stays at Loading, and a shown banner stays at
// Show. The callback gets false in either case.
void AdMobBannerImpl::OnBannerAdLoadFailed(const GoogleMobileAds::AdError& error)
{
    Say("OnBannerAdLoadFailed Reason : " + error.message);
    ExecuteInUpdate(*this, [this]
    {
        Say("OnBannerAdLoadFailed");
        Platform::SafeCallback(admanagerCallback.OnAdLoad, false);
    });
}

void AdMobBannerImpl::Show()
{
    if (!HasView("Show")) return;
    Say("Banner.Show");
    // A call before the ad has loaded is not remembered; Show has to be called again after the
    // load.
    if (IsLoadedImpl())
    {
        admob->Show();
        status = Status::Show;
    }
    SayStatus("Show");
}

void AdMobBannerImpl::Hide()
{
    if (!HasView("Hide")) return;
    Say("OnHide");
    if (IsVisibleImpl())
    {
        admob->Hide();
        status = Status::Hide;
    }
    SayStatus("Hide");
}

int AdMobBannerImpl::GetBannerHeightInPixel()
{
    const int height = AdManager::GetBannerHeightInPixel();
    Say(fmt::format("GetBannerHeightInPixelImpl :{}", height));
    return height;
}

}
