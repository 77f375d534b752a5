// When a full-screen ad may come, and what its close sets off.
#include "platform/ads/AdManager.h"
#include "platform/ads/ClosedCallbackSafeResolver.h"
#include "platform/analytics/action_events/ActionEventManager.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "platform/core/tasks/TaskManager.h"

using namespace Engine;
using Q7NPlatform::AnalyticsBase::ActionEventManager, Q7NPlatform::AnalyticsBase::AnalyticsHelper;
using AEO_Events = Q7NPlatform::AnalyticsBase::Constants::AEO_Events;
using Vorteq::Platform, Vorteq::TaskManager;

// Refusals go through here so that a callback doesn't run inside the very call that asked for the
// ad. Callback and result are copied, as the caller's own are gone by the next frame. An empty
// callback is allowed.
template <class T> static void CallbackNextFrame(std::function<void(T)> callback, T param)
{
    if (callback) TaskManager::DoNextFrame([callback, param] { callback(param); });
}

// Memory is measured on the Google store only; elsewhere the answer is true. Asking has effects: a
// refusal logs an event, and a pass updates the crash key.
bool AdManager::HasMemoryFor(std::string_view asker)
{
    if (!Q7NPlatform::Core::ApplicationUtil::IsRuntimeGoogleStore()) return true;
    std::string memoryStr;
    if (IsLowMemory(memoryStr))
    {
        Q7NLogger::LogWarning("[promotion] AdManager.{} false with low memory size: {}", asker, memoryStr);
        AnalyticsHelper::LogEvent("memory_state", {memoryStr, Vorteq::Profile::UsedMemory(), SystemMemorySize(), "", asker});
        return false;
    }
    SetFirebaseCustomKey("ads_runtime_memory", memoryStr);
    return true;
}

// False means that nothing was locked, so the caller must not unlock. After true, the ad's close
// callback owes the Unlock.
bool AdManager::LockForAnAd()
{
    const auto context = Vorteq::PlatformContext::Instance();
    if (!Assertion::Check(bool(context), "PlatformContext.Instance is null")) return false;
    ScreenLock().Lock(context->appDisplayName());
    return true;
}

void AdManager::CountImpression(AdType type)
{
    Q7NLogger::Log("AdManager :: ImpressionCount : {}", ++impressionCount);
    // The time of the close, not of the opening, and of videos as well. If a video closes at 100,
    // a zone with an Interval of 60 stays shut until after 160.
    lastDisplayTime = RealTime();
    Q7NLogger::Log("LastDisplayTime : {}", float(lastDisplayTime));
    OnClosed(type);
}

// ---- rewarded videos

bool AdManager::IsPossibleToShowVideo()
{
    if (IsProhibited() || !config) return false;
    if (!VideoInst())
    {
        Q7NLogger::Log("AdManager :: IsPossibleToShowVideo :: video instance is null");
        return false;
    }
    // VideoInst was just found not to be null, so it can be used directly here. An exception from
    // either question counts as no.
    return Guard([this] { return HasMemoryFor("IsPossibleToShowVideo") && VideoInst()->IsLoaded(); });
}

bool AdManager::IsPossibleToShowVideo(Video::AdShowStatusResult& result)
{
    const Ptr<Video> video = VideoInst();
    const bool isAtLimit = video && video->videoLimitManager.IsAdExposureLimitReached(); // begins a new day's count, so it is asked first
    if (video) result = video->SetDefaultAdShowStatusResult();
    else result = {};
    // The early return below leaves this answer, so the caller gets a filled result with false
    // too.
    result.adShowStatus = Video::AdShowStatus::NOT_SHOWABLE;
    if (!video || IsProhibited() || !config || !video->IsLoaded()) return false;
    result.adShowStatus = isAtLimit ? Video::AdShowStatus::DAILY_LIMIT_REACHED : Video::AdShowStatus::SHOWABLE;
    return true;
}

void AdManager::ShowVideo(const std::string& zone, Video::CloseCallback onClose, DailyLimitCallback onDailyLimitReached,
                          std::function<void()> onEarned)
{
    // Without a zone or onClose the call ends here, and no callback comes.
    if (!Assertion::Check(!zone.empty(), "zone is null") || !Assertion::Check(bool(onClose), "onClose is null")) return;
    if (!IsPossibleToShowVideo()) return CallbackNextFrame(onClose, Video::Result::NOT_POSSIBLE_TO_SHOW);
    const Ptr<Video> video = VideoInst();
    // Asked before OnPrevShow, so listeners don't prepare for a video that the limit forbids.
    if (video->videoLimitManager.IsAdExposureLimitReached())
    {
        Q7NLogger::Log("AdManager ShowVideo :: Daily ad limit reached");
        const Video::AdShowStatusResult status = video->GetAdShowStatusResult();
        // Whoever passes onDailyLimitReached tells the player himself and gets no dialog. onClose
        // follows in both cases, even when the dialog throws.
        if (onDailyLimitReached) CallbackNextFrame(onDailyLimitReached, status);
        else Guard([&] { video->videoLimitManager.ShowDefaultAdLimitReachedDialog(status); });
        return CallbackNextFrame(onClose, Video::Result::DAILY_LIMIT_REACHED);
    }
    OnPrevShow(AdType::VIDEO);
    ShowVideoAd(zone, std::move(onEarned), std::move(onClose));
}

void AdManager::ShowVideoAd(const std::string& zone, std::function<void()> onEarned, Video::CloseCallback innerOnClose)
{
    Q7NLogger::Log("AdManager :: ShowVideoAd");
    if (!LockForAnAd()) return CallbackNextFrame(innerOnClose, Video::Result::NOT_POSSIBLE_TO_SHOW); // the caller holds a lock until then

    // Weak, because the close callback below captures it and is handed to that same unit, which a
    // strong reference could keep alive through its own callback.
    const Weak<Video> videoInst(VideoInst());
    const auto shown = [this]
    {
        Q7NLogger::Log("ShownCallback");
        OnShown(AdType::VIDEO);
    };
    // Shared, because earn is copied into Show and into close, and both copies must see the same
    // flag for onEarned to come once.
    const auto isEarned = std::make_shared<bool>();
    const auto earn = [isEarned, onEarned]
    {
        if (!std::exchange(*isEarned, true)) Platform::SafeCallback(onEarned);
    };
    // All is captured by value, since this runs long after the method has returned. showInvokeTime
    // is taken here, just before Show, so the time until the ad appears counts as watched too.
    const Video::CloseCallback close = [=, this, showInvokeTime = RealTime(), isClosed = std::make_shared<bool>()](Video::Result result)
    {
        Q7NLogger::Log("CloseCallback");
        if (std::exchange(*isClosed, true)) return; // before the resolver, which may be armed for the next show already
        Vorteq::Promotion::AdManagerVideoClosedCallbackSafeResolver::SetResolved();
        if (*isEarned) result = Video::Result::COMPLETE_SHOW; // whatever went wrong after that
        // This may turn a late cancel into COMPLETE_SHOW. With USER_CANCELED after 35 seconds the
        // next line calls earn, and the caller then gets COMPLETE_SHOW. If the counting throws,
        // the result stays as it was.
        result = GuardOr(result, [&] { return CountVideo(*videoInst, zone, result, RealTime() - showInvokeTime); });
        if (result == Video::Result::COMPLETE_SHOW) earn();
        // Unlock comes before the callback, because the callback may start something that locks
        // the screen again, and a later Unlock would undo that.
        ScreenLock().Unlock();
        Platform::SafeCallback(innerOnClose, result);
        CountImpression(AdType::VIDEO);
    };
    // Show's own return is dropped, and true only means that it didn't throw. If it called close
    // before throwing, isClosed swallows the second close.
    if (!Guard([&] { return videoInst->Show(zone, shown, earn, close), true; })) CallbackNextFrame(close, Video::Result::SHOW_FAILED);
}

// Returns the result the caller is to see, and counts the video only when that is COMPLETE_SHOW. A
// cancel after 29 seconds comes back unchanged and uncounted; one after exactly 30 is logged,
// counted and returned as COMPLETE_SHOW.
auto AdManager::CountVideo(Video& videoInst, const std::string& zone, Video::Result result, double seconds) -> Video::Result
{
    constexpr double secondsThatCount = 30;
    const bool isLateCancel = result == Video::Result::USER_CANCELED && seconds >= secondsThatCount;
    if (!isLateCancel && result != Video::Result::COMPLETE_SHOW) return result;
    if (isLateCancel)
        AnalyticsHelper::LogEvent("UserCanceledRewardAds", {"USER_CANCELED", NameOf(Video::Type), zone, videoInst.GetNetworkAdapterName()});
    ActionEventManager::AddValue(AEO_Events::VIDEO, 1);
    // Raises the count that IsAdExposureLimitReached checks before the next show.
    videoInst.videoLimitManager.IncrementVideoExposureCount();
    videoInst.videoLimitManager.RaiseOnVideoShowSuccess();
    return Video::Result::COMPLETE_SHOW;
}

// ---- interstitials

bool AdManager::IsPossibleToShowInterstitial(const std::string& zone, bool isEnter)
{
    const auto refuse = [](std::string_view reason)
    {
        Q7NLogger::Log("AdManager :: IsPossibleToShowInterstitial :: {}", reason);
        return false;
    };
    if (IsProhibited()) return false;
    if (!running) return refuse(" Running is false");
    if (!useInterstitial) return refuse("useInterstitial is false");
    if (!interstitialInst)
    {
        Q7NLogger::Log("InterstitialInst is null");
        return false;
    }
    if (!Assertion::Check(config.has_value(), "Configuration is null")) return false;
    if (!IsTimeToShow(zone, isEnter)) return refuse(Format("({0}, {1}) not time to show", zone, isEnter));
    // Asked after the time, so a request that comes too early doesn't use up the flag. Once past
    // this line it is spent, even if memory or loading then refuses.
    if (std::exchange(skipInterstitial, false)) return refuse("Flag skipInterstitial is true.");
    if (!Guard([] { return HasMemoryFor("IsPossibleToShowInterstitial"); })) return false;
    // refuse returns false, so the right side only adds the reason to the log.
    return interstitialInst->IsLoaded(zone) || refuse(Format("({0}, {1}) not loaded", zone, isEnter));
}

const Vorteq::Promotion::InterstitialZone* AdManager::IsTimeToShow(const std::string& zoneName, bool isEnter) const
{
    if (!Assertion::Check(!zoneName.empty(), "zoneName is null") || IsProhibited() || RealTime() < timeOfEndSkip) return nullptr;
    if (!Assertion::Check(config.has_value(), "Config is null")) return nullptr;
    const auto* zone = config->GetZoneByCondition(zoneName, isEnter);
    if (!zone)
    {
        Q7NLogger::Log(Format("no zone({0},{1}) matched.", zoneName, isEnter));
        return nullptr;
    }
    // Seconds still to wait. Last close at 100 and Interval 60: at 130 there are 30 to go, at 160
    // it is 0 and still refused, at 161 it is -1 and allowed. Before the first ad lastDisplayTime
    // is -1000, so an Interval of 60 is over from the start.
    const double toGo = lastDisplayTime + zone->Interval - RealTime();
    if (toGo < 0) return zone;
    Q7NLogger::Log("AdManager :: IsTimeToSHow :: IsIntervalPassed fail. {} Wait for more {} seconds", zoneName, float(toGo));
    return nullptr;
}

void AdManager::SkipInterstitial(float seconds)
{
    Q7NLogger::Log("SkipInterstitialForSeconds : {}", seconds);
    // The last call wins, even if it ends sooner: 60 seconds asked at 100 last until 160, but 10
    // more asked at 105 end it at 115. Zero lifts the pause.
    timeOfEndSkip = RealTime() + seconds;
}

void AdManager::ShowInterstitial(const std::string& zone, bool isEnter, Interstitial::CloseCallback onClose)
{
    if (!Assertion::Check(!zone.empty(), "zone is null")) return;
    // onClose may be empty here, unlike in ShowVideo.
    if (!IsPossibleToShowInterstitial(zone, isEnter)) return CallbackNextFrame(onClose, Interstitial::Result::NOT_POSSIBLE_TO_SHOW);
    OnPrevShow(AdType::INTERSTITIAL);
    // Cleared so that a video from before doesn't hold back the interstitial at the next return
    // from the background.
    VideoAdShown = false;
    ShowInterstitialAd(zone, std::move(onClose));
}

void AdManager::ShowInterstitialAd(const std::string& zone, Interstitial::CloseCallback innerOnClose)
{
    // The screen is locked at once, though the ad comes a second later, so the lock covers that
    // second too.
    if (!LockForAnAd()) return CallbackNextFrame(innerOnClose, Interstitial::Result::NOT_POSSIBLE_TO_SHOW);

    const auto shown = [this]
    {
        OnShown(AdType::INTERSTITIAL);
        Q7NLogger::Log("ShownCallback");
        InterstitialAdShown = true;
    };
    const auto close = [this, innerOnClose, isClosed = std::make_shared<bool>()](Interstitial::Result result)
    {
        // close can be called by the ad and again by the failure branch below. The flag is shared
        // by its copies, so the Unlock and the caller's callback come once.
        if (std::exchange(*isClosed, true)) return;
        Vorteq::Promotion::AdManagerInterstitialClosedCallbackSafeResolver::SetResolved();
        // Only an ad that was really on the screen adds to the value; SHOW_FAILED does not.
        if (result == Interstitial::Result::CLICKED || result == Interstitial::Result::CLOSED)
            ActionEventManager::AddValue(AEO_Events::INTERSTITIAL, 1);
        Q7NLogger::Log("CloseCallback");
        ScreenLock().Unlock();
        Platform::SafeCallback(innerOnClose, result);
        CountImpression(AdType::INTERSTITIAL);
    };
    // self keeps the manager alive for the second of waiting, as the callbacks hold only a bare
    // this.
    TaskManager::DoSecondsAfter([=, self = Ref<AdManager>(this)]
    {
        // A failure can call close directly here, since the caller's own call returned a second
        // ago.
        if (!Guard([&] { return self->interstitialInst->Show(zone, shown, close), true; })) close(Interstitial::Result::SHOW_FAILED);
    }, 1);
}
