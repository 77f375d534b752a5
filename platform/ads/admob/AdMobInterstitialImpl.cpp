/*
 * Loads, shows and replaces one interstitial. Load waits for the SDK and LoadNow sends the
 * request; the result moves status to Loaded or, after a failure, back to Init with a retry half a
 * minute later. Once a show has begun, the first end to be reported reaches Finish, which restores
 * the state, tells the caller, drops the ad and loads the next. Later ends of the same show are
 * ignored through DuringThisShow.
 */
#include "platform/ads/admob/AdMobInterstitialImpl.h"

#include "engine/core/Log.h"
#include "engine/core/Words.h"
#include "platform/ads/admob/AdRevenue.h"
#include "platform/ads/PromotionLog.h"
#include "platform/core/Platform.h"
#include "platform/core/tasks/TaskManager.h"

namespace Vorteq::Promotion
{

using namespace Engine;

// A static object, so the factory joins CreateInstance at start-up without a call from elsewhere.
// The unnamed first argument has no part in the unit it makes.
static const ListEntry createsInterstitials(Interstitial::CreateInstance, 0,
                                            [](const std::string&, const std::string& key, const PlacementIds& pID)
{ return Ref<Interstitial>(New<AdMobInterstitialImpl>(key, pID)); });

// pID is tested before it is moved from, and an empty one is replaced by "none".
AdMobInterstitialImpl::AdMobInterstitialImpl(std::string key, PlacementIds pID)
    : AdMobFullScreenCore(*this, Type), interstitialKey(std::move(key)), placementID(pID.empty() ? PlacementIds{"none"} : std::move(pID))
{
    Assertion::Check(!IsBlank(interstitialKey), "AdMobInterstitialImpl] Constructor : key is null,empty or whitespace");
}

void AdMobInterstitialImpl::Say(std::string_view text) { Q7NLogger::Log("AdMobInterstitialImpl] {}", text); }

void AdMobInterstitialImpl::Destroy()
{
    Say("Destroy()");
    if (ReleaseAd()) Say("admob object Destroyed");
    // Init is one of the two states that allow a load; without it the next LoadNow would be turned
    // away.
    status = Status::Init;
}

// ---- loading

void AdMobInterstitialImpl::Load(LoadCallback onLoaded)
{
    // The action may wait a long time for the SDK to start, so it holds the unit weakly and does
    // nothing if that has gone.
    AdMobMediationHelper::DoWithInitSafety(WhileItLives(*this, [this, onLoaded] { LoadNow(onLoaded); }));
}

void AdMobInterstitialImpl::LoadNow(const LoadCallback& callback)
{
    if (admob) Destroy();
    if (!IsLoadable()) return Log::Warning("AdMobInterstitialImpl] Load(). Not loadable status : " + NameOf(status));
    // Retries and the reload after a show pass an empty callback, which keeps the earlier one, so
    // its owner hears of those results too.
    if (callback) admanagerCallback.OnAdLoad = callback;
    status = Status::Loading;
    const auto onResult = [this](Ref<GoogleMobileAds::FullScreenAd> ad, const std::optional<AdError>& error)
    {
        if (!ad || error)
        {
            Q7NLogger::Log("Interstitial ad failed to load an ad with error : {}",
                           error && !error->message.empty() ? error->message : "Unexpected Error");
            return OnAdFailedToLoad();
        }
        Hold(std::move(ad));
        OnAdLoaded();
    };
    GoogleMobileAds::MobileAds::Get().LoadInterstitialAd(interstitialKey, AdMobMediationHelper::CreateAdRequest(),
                                                         WhileItLives(*this, onResult));
}

void AdMobInterstitialImpl::OnAdLoaded()
{
    // The ad is already held, but status stays Loading until this step runs. It is set before the
    // callback, which therefore finds the unit loaded, and a click on the ad before is forgotten.
    ExecuteInUpdate(*this, [this]
    {
        Say(LoadedAdText());
        didClicked = false;
        status = Status::Loaded;
        Platform::SafeCallback(admanagerCallback.OnAdLoad, true);
    });
}

void AdMobInterstitialImpl::OnAdFailedToLoad()
{
    Say("OnAdFailedToLoad Interstitial.LResult : ");
    ExecuteInUpdate(*this, [this]
    {
        Say("OnAdFailedToLoad");
        // Puts status back to Init even though there is no ad, so the callback below can ask for
        // another load at once.
        Destroy();
        Platform::SafeCallback(admanagerCallback.OnAdLoad, false);
        const auto retry = [this]
        {
            if (status == Status::Init) Load({}); // else somebody has asked for one meanwhile, and it may be on the screen
        };
        TaskManager::DoSecondsAfter(WhileItLives(*this, retry), 30);
    });
}

// ---- showing

void AdMobInterstitialImpl::Show(const std::string& zone, ShownCallback onShown, CloseCallback onClosed)
{
    Say("Show");
    ReportChance(zone);
    Q7NLogger::Log("name = admob, networkAdapterName : " + networkAdapterName);
    admanagerCallback.OnAdShown = std::move(onShown);
    admanagerCallback.OnAdClosed = std::move(onClosed);
    // Without an ad no show begins, so status and sound stay untouched. The step copies the
    // callback and so doesn't need the unit to be alive in the next frame.
    if (!Assertion::Check(bool(admob), "AdMobInterstitialImpl] OnShow() : admob is null" + NameOf(status)))
        return TaskManager::DoNextFrame([onClosed = admanagerCallback.OnAdClosed]
        { Platform::SafeCallback(onClosed, Result::NOT_LOADED); });
    BeginShow();
    if (CanShowAd()) ShowAdMobInterstitial();
    else TaskManager::DoNextFrame(DuringThisShow([this] { Finish(Result::NOT_LOADED); })); // it has expired
}

void AdMobInterstitialImpl::ShowAdMobInterstitial()
{
    // Registered before the ad goes up. If the resolver answers CLOSED after a real close has
    // ended the show, DuringThisShow discards the answer.
    RegisterClosedCallbackSafeResolver(DuringThisShow([this](Result result) { Finish(result); }), Result::CLOSED, FallbackCloseDelay);
    PutOnScreen();
}

void AdMobInterstitialImpl::OnAdFullScreenContentOpened()
{
    Say("OnAdFullScreenContentOpened");
    ReportDelay();
    // This handler runs an update late, when the show may have ended already. Pausing then would
    // silence the game, as EndShow has restored the sound and won't do so again.
    if (status == Status::Show) PauseAudio();
    Platform::SafeCallback(admanagerCallback.OnAdShown);
}

void AdMobInterstitialImpl::OnAdClicked()
{
    Say("OnAdClicked");
    didClicked = true;
}

void AdMobInterstitialImpl::OnAdFullScreenContentClosed()
{
    Say("OnAdFullScreenContentClosed");
    Say(Format("Interstitial.Close clicked : {0}", didClicked));
    // The trailing call runs the step at once; it is wrapped only for the test that the show is
    // still on.
    DuringThisShow([this] { Finish(didClicked ? Result::CLICKED : Result::CLOSED); })();
}

void AdMobInterstitialImpl::OnAdFullScreenContentFailed(const std::optional<AdError>& error)
{
    Say("OnAdFullScreenContentFailed Reason : " + error.value_or(AdError()).message);
    DuringThisShow([this] { Finish(Result::SHOW_FAILED); })();
}

void AdMobInterstitialImpl::OnAdPaid(const std::optional<AdValue>& adValue)
{
    ReportAdRevenue({Type, "AdMobInterstitialImpl", "AdMobInterstitialImpl] OnAdPaidEvent", admob}, adValue);
}

void AdMobInterstitialImpl::Finish(Result result)
{
    // Success means a click here: CLICKED is reported as "success", while CLOSED, SHOW_FAILED and
    // NOT_LOADED are reported as "fail".
    EndShow(result == Result::CLICKED);
    // The callback runs after the sound and status are restored, and is taken out first so that it
    // can't be called twice.
    Platform::SafeCallback(std::exchange(admanagerCallback.OnAdClosed, nullptr), result);
    if (admob) Destroy();
    Load({});
}

}
