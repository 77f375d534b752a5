/*
 * Decides whether this device shows ads, builds the units that the configuration names, and keeps
 * the rewarded videos loaded. Initialize must come first: it reads the configuration and either
 * prohibits ads for good or creates the units and starts the video tasks, which go on by
 * themselves. Run then picks the ad types by bits and starts the banner and the interstitial, and
 * Stop ends that run. Configuration, allowed status, mediation helper and screen lock are static
 * and shared by all of it, so the helper has to be set before Initialize uses it.
 */
#include "platform/ads/AdManager.h"

#include "engine/core/Calendar.h"
#include "engine/core/Calls.h"
#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/core/Words.h"
#include "engine/drawing/Camera.h"
#include "foundation/logging/Debugger.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/Platform.h"
#include "platform/core/Profile.h"
#include "platform/core/tasks/TaskManager.h"

using namespace Engine;
using Q7NPlatform::Core::ApplicationUtil;

static const AtStart addsTheAds(StartStage::BeforeFirstScene, [] { Vorteq::Module::AddModuleContext(*New<AdManager>()); },
                                Vorteq::Module::Ads);

// RealTime counts from here, and lastDisplayTime and timeOfEndSkip are on the same scale. The
// pause handler is static and finds the manager through instance, so it may be called before
// Initialize.
AdManager::AdManager() : startTime(Monotonic::Seconds()) { Vorteq::Platform::OnEnterFromApplicationPause.Add(OnEnterFromApplicationPause); }

double AdManager::RealTime() const { return Monotonic::Seconds() - startTime; }

// Call this before Initialize, which uses the helper without asking whether there is one.
void AdManager::SetMediationHelper(Ptr<Vorteq::Promotion::IMediationHelper> helper, Vorteq::Promotion::MediationInitTiming timing)
{
    Assertion::Check(bool(helper), "helper is null");
    Assertion::Check(!mediationHelper, "Mediation Helper is already setted. Check Multi Mediation is included");
    mediationHelper = helper;
    mediationInitTiming = timing;
}

// The default lock is made at the first use, so one that was set earlier is never replaced by it.
Vorteq::Promotion::IScreenLock& AdManager::ScreenLock()
{
    if (!screenLock) screenLock = New<Vorteq::Promotion::DefaultScreenLock>();
    return *screenLock;
}

// Change the lock only while no ad is up. The close callbacks ask ScreenLock() anew, so a lock
// swapped in between would get an Unlock without its Lock, and the old one would stay locked.
void AdManager::SetScreenLock(Ref<Vorteq::Promotion::IScreenLock> value)
{
    if (!value) throw std::invalid_argument("AdManager.ScreenLock: value is null");
    const auto& lock = *value;
    Q7NLogger::Log("AdManager :: ScreenLock setter :: {}", ShortName(typeid(lock)));
    screenLock = std::move(value);
}

// ---- the start

void AdManager::Initialize()
{
    Q7NLogger::Log("AdManager Initialize Start");
    // Set before the refusals below, so Instance() is there on a prohibited device too, and the
    // methods have to ask IsProhibited themselves.
    instance = this;
    const bool hasAstc = IsASTCSupported();
    // Both keys are set before the method may return, so that crash reports have them from devices
    // without ads as well.
    SetFirebaseCustomKey("device_astc_supported", hasAstc ? "True" : "False");
    SetFirebaseCustomKey("device_webview_version", GetWebViewVersion());
    config = Vorteq::Promotion::Configuration::GetConfig();
    if (!config) return Prohibit("Configuration is null");
    // Missing ASTC stops the ads on the Google store only; elsewhere it is just recorded in the
    // key above.
    if (!hasAstc && ApplicationUtil::IsRuntimeGoogleStore()) return Prohibit("ASTC is not supported");

    Q7NLogger::Log("MediationHelper Initialize start");
    mediationHelper->Initialize();
    Q7NLogger::Log("MediationHelper Initialize end");
    // If one unit throws, the start goes on with the units that were made before it.
    Guard([this] { CreateAdsInstance(); });
    // Needs the configuration and the helper, since the height of the banner comes from both.
    CreateBannerBG();
    if (useVideo)
    {
        RunVideoAds().Start();
        RenewExpiredVideos().Start();
    }
    Q7NLogger::Log("AdManager Video Instance Count = {0}", videoList.size());
    WillChangeMediationAsync().Start();
}

void AdManager::Prohibit(std::string_view reason)
{
    adAllowedStatus = AdAllowedType::PROHIBITED;
    Q7NLogger::LogWarning("[Promotion] AdManager will not run because {}.", reason);
    SetFirebaseCustomKey("ads_status", NameOf(adAllowedStatus));
}

void AdManager::CreateAdsInstance()
{
    const bool isLimited = IsLimitedDevice();
    std::vector<std::string> replaced;
    for (const Vorteq::Promotion::Order& order : config->order)
    {
        // An empty key or "none" switches an ad type off: no unit is made and its use flag stays
        // false.
        if (order.primaryKey.empty() || IsSameWord(order.primaryKey, "none")) continue;
        // Both conditions are needed. A limited device whose order has no lowMemoryKey keeps the
        // primaryKey and is not listed as replaced.
        const bool fallsBack = isLimited && !order.lowMemoryKey.empty();
        const std::string& key = fallsBack ? order.lowMemoryKey : order.primaryKey;
        if (fallsBack) replaced.push_back(NameOf(order.adType));
        switch (order.adType)
        {
        // A second interstitial or banner order replaces the unit of the first, while video orders
        // add up in videoList.
        case AdType::INTERSTITIAL:
            useInterstitial = true;
            interstitialInst = Interstitial::Create(order.adNetwork, key, order.placementID);
            break;
        case AdType::VIDEO: CreateVideos(order, key, isLimited); break;
        case AdType::BANNER:
            useBanner = true;
            bannerInst = Banner::Create(order.adNetwork, key, config->bannerSize, true);
            break;
        default: Assertion::Check(false, fmt::format("{0} is not supported", NameOf(order.adType)));
        }
    }
    if (!replaced.empty())
        Q7NLogger::LogWarning("[Promotion] This device has low memory or older OS version. The fallback ad key will be used instead. "
                              "Replaced targets: {}",
                              fmt::join(replaced, ","));
    SetFirebaseCustomKey("ads_status", NameOf(replaced.empty() ? AdAllowedType::ALL : AdAllowedType::RESTRICTED));
}

void AdManager::CreateVideos(const Vorteq::Promotion::Order& order, const std::string& key, bool isLimited)
{
    useVideo = true;
    // Outside admob, or on a limited device, one unit is enough: min(3, 1) gives 1, and a count of
    // 0 stays 0. The static itself is lowered, so RunVideoAds sees the new number too.
    if (isLimited || !IsSameWord(config->mediation, "admob")) VideoInstanceCount = std::min(VideoInstanceCount, 1);
    for (int number = 1; number <= VideoInstanceCount; ++number)
    {
        const Ref<Video> video = Video::Create(order.adNetwork, key, order.placementID);
        // A null unit is left out, so videoList holds none and the loops over it need no check.
        // Numbers start at 1 for each order: two orders of three give 1, 2, 3, 1, 2, 3.
        if (video)
        {
            video->videoNumber = number;
            videoList.push_back(video);
        }
        else Q7NLogger::LogWarning("Video value is null");
    }
}

// The search starts at the unit found last, so repeated calls return the same one as long as it is
// loaded. With three units and currentVideoNumber 2 it looks at 2, 0, 1; if 0 is the first loaded,
// that becomes the current one. If none is loaded, the first unit is returned and the current
// number stays. Null means that there are no units.
Ptr<AdManager::Video> AdManager::VideoInst()
{
    if (videoList.empty()) return nullptr;
    for (size_t i = 0; i < videoList.size(); ++i)
        if (const size_t index = (i + currentVideoNumber) % videoList.size(); videoList[index]->IsLoaded())
            return videoList[currentVideoNumber = index];
    return videoList.front();
}

Task<> AdManager::RunVideoAds()
{
    Q7NLogger::Log("AdManager :: RunVideoAds Start");
    if (IsProhibited()) co_return Q7NLogger::Log("AdManager :: RunVideoAds :: Ad is Prohibited in this device.");
    if (videoList.empty() && VideoInstanceCount >= 2)
        Q7NLogger::LogWarning("AdManager :: RunVideoAds :: VideoInstanceCount is {} but VideoInst is null", VideoInstanceCount);
    for (size_t i = 0; i < videoList.size(); ++i)
    {
        Q7NLogger::Log("AdManager :: RunVideoAds :: Loading video {}", i);
        videoList[i]->Load({});
        // With more memory than the threshold all units load at once. At 2048 megabytes or less
        // each load is waited for, and after a timeout the next one starts anyway.
        if (SystemMemorySize() > LowEndDeviceMemoryThreshold) continue;
        if (!co_await WaitForVideoLoad(*videoList[i], WaitForVideoLoadTimeOut, 5000))
            Q7NLogger::Log("AdManager :: RunVideoAds :: Video failed to load within timeout");
    }
}

// The time is compared only between two looks, so with 100 seconds and a look every 5000
// milliseconds it gives up after roughly 100 to 105 seconds. The video is held by reference across
// the waits and must outlive them; videoList sees to that.
Task<bool> AdManager::WaitForVideoLoad(Video& video, int timeoutSeconds, int checkIntervalMilliseconds)
{
    const double start = Monotonic::Seconds();
    while (!video.IsLoaded())
    {
        if (Monotonic::Seconds() - start > timeoutSeconds) co_return false;
        co_await Frame.Delay(checkIntervalMilliseconds / 1000.0);
    }
    co_return true;
}

/// A loaded video that nobody has watched expires after an hour, also in the background. Who asked for it then would be told that videos
/// don't work, and a second time that there are none for today.
Task<> AdManager::RenewExpiredVideos()
{
    // This loop has no end, so it is to be started once, as Initialize does.
    for (;;)
    {
        co_await Frame.Delay(VideoRenewInterval);
        for (const Ref<Video>& video : videoList)
        {
            // A unit that is not loaded is passed over, as its load may still be under way. Only
            // one that says it is loaded and yet not available is renewed.
            if (!useVideo || !video->IsLoaded() || video->IsAvailable()) continue; // a run without videos has let go of them
            Q7NLogger::Log("AdManager :: a video has expired");
            video->Initialize();
            video->Load({});
        }
    }
}

// ---- running

void AdManager::Run(int m)
{
    Q7NLogger::Log("AdManager.Run");
    // Zero is refused, since a run without any ad type makes no sense; everything up to All is a
    // valid set of bits.
    if (!Assertion::Check(m >= 1 && m <= AdManagerMode::All, fmt::format("{0} is not AdType", m))) return;
    if (IsProhibited()) return Q7NLogger::Log("AdManager.Run Failed - Ad is Prohibited in this device.");
    if (Vorteq::Profile::IsBigMouth()) return Q7NLogger::Log("AdManager.Run - Stop because user is BigMouth.");
    // After Initialize a missing configuration has already led to PROHIBITED, so this catches a
    // Run that comes before Initialize.
    if (!Assertion::Check(config.has_value(), "AdManager.Run configuration is null")) return;
    // A second Run needs a Stop in between.
    if (!Assertion::Check(!running, "AdManager.Run Already Running!")) return;

    mode = m;
    running = true;
    Q7NLogger::Log("AdManager.Run - Mode : {} Ads Type", mode);
    // These overwrite the flags set when the units were created. A flag may now be true without a
    // unit, which is why the pointers are asked as well below.
    useVideo = mode & AdManagerMode::Video;
    useInterstitial = mode & AdManagerMode::Interstitial;
    useBanner = mode & AdManagerMode::Banner;
    Q7NLogger::Log(Format("AdManager.Run use Video : {0}, Interstiial : {1}, Banner : {2}", useVideo, useInterstitial, useBanner));
    // The units stay in videoList after this, and useVideo keeps RenewExpiredVideos from loading
    // them again.
    if (!useVideo)
        for (const Ref<Video>& video : videoList) video->Destroy();
    if (useBanner && bannerInst) RunBannerAds();
    if (adAllowedStatus == AdAllowedType::ALL && useInterstitial && interstitialInst) RunInterstitialAds();
}

void AdManager::RunInterstitialAds()
{
    if (IsProhibited()) return Q7NLogger::Log("AdManager.RunInterstitialAds - Ad is Prohibited in this device.");
    if (!interstitialInst) return Q7NLogger::Log("AdManager.RunInterstitialAds - InterstitialInst is null");
    Q7NLogger::Log("AdManager.RunInterstitialAds");
    if (interstitialInst->IsLoadable()) interstitialInst->Load({});
}

// Only the banner is destroyed. Interstitials are refused from then on because running is false,
// but rewarded videos don't depend on running and can still be shown.
void AdManager::Stop()
{
    Q7NLogger::Log("AdManager :: Stop");
    if (IsProhibited()) return;
    if (!running) return Q7NLogger::LogWarning("AdManager :: Stop :: AdManager is not running..");
    // An exception from the banner is reported and goes no further, so running is cleared in any
    // case and Run can be called again.
    try
    {
        if (useBanner && bannerInst) bannerInst->Destroy();
    }
    catch (const std::exception& error)
    {
        Assertion::Check(false, fmt::format("BannerDestory failed msg:{}, stack:{}", error.what(), CallStack(error)));
    }
    running = false;
}

void AdManager::SetAdsMuted(bool muted)
{
    if (Assertion::Check(bool(mediationHelper), "mediationHelper is null")) mediationHelper->SetAdsMuted(muted);
}

void AdManager::OnEnterFromApplicationPause()
{
    if (!ApplicationUtil::IsRuntimeGoogleStore() && !ApplicationUtil::IsRuntimeAppleStore() && !ApplicationUtil::IsRuntimeAmazonStore())
        return Q7NLogger::Log("OnEnterFromApplicationPauseEvent resume interstitial not available");
    if (!instance) return;
    Q7NLogger::Log("AdManager :: OnEnterFromApplicationPauseEvent");
    // Reading the flag clears it, so it holds back the interstitial of one return only; the next
    // return gets one again.
    if (std::exchange(instance->VideoAdShown, false)) return;
    // The zone "resume" has to be in the configuration as an enter zone, and its interval must
    // have passed, or nothing is shown.
    Vorteq::TaskManager::DoNextFrame([] { instance->ShowInterstitial("resume", true); });
}

// ---- the banner

void AdManager::RunBannerAds()
{
    Q7NLogger::Log("AdManager.RunBannerAds");
    bannerInst->Initialize();
    if (!bannerInst->IsLoadable()) return;
    bannerInst->Load([this](bool success) // the banner, which keeps this callback, is the manager's
    {
        // The state is asked now and not when the load began, because the game may have hidden the
        // banner in the meantime.
        const bool isLoaded = bannerInst->IsLoaded(), isHidden = bannerInst->IsHidden();
        Q7NLogger::Log(
            Format("BannerInst.Load::Callback from AdManager.RunBannerAds::success:{0},BannerInst.IsLoaded:{1}, BannerInst.IsHidden:{2}",
                   success, isLoaded, isHidden));
        if (success && isLoaded && !isHidden) ShowBanner();
    });
}

bool AdManager::HasBanner() const
{
    if (!bannerInst) Q7NLogger::LogWarning("Banner Instance is null");
    return bool(bannerInst);
}

// Calling this too early does no harm: a banner still loading is shown by the callback in
// RunBannerAds, unless it is hidden by then.
void AdManager::ShowBanner()
{
    Q7NLogger::Log("AdManager :: ShowBanner :: Start");
    if (IsProhibited()) return Q7NLogger::Log("AdManager :: ShowBanner :: Ad is Prohibited in this device.");
    if (!HasBanner()) return;
    if (bannerInst->IsLoaded()) bannerInst->Show();
    else Q7NLogger::Log("AdManager :: ShowBanner :: The banner hasn't loaded yet!");
}

// Unlike ShowBanner this doesn't ask whether the banner has loaded, so a hide during loading gets
// through to the unit.
void AdManager::HideBanner()
{
    Q7NLogger::Log("AdManager :: HideBanner :: Start");
    if (IsProhibited()) return Q7NLogger::Log("AdManager :: HideBanner :: Ad is Prohibited in this device.");
    if (HasBanner()) bannerInst->Hide();
}

void AdManager::BannerReload()
{
    if (IsProhibited()) return Q7NPlatform::Diagnostics::Debugger::Verbose("AdManager :: BannerReload :: Ad is Prohibited in this device.");
    if (!running) return Q7NLogger::Log("AdManager :: BannerReload :: Running is false");
    if (HasBanner()) bannerInst->Reload();
}

// Zero stands for no helper, no configuration or a helper that throws, so callers can subtract the
// result without a check.
int AdManager::GetBannerHeightInPixel()
{
    if (!Assertion::Check(bool(mediationHelper), "mediationHelper is null") || !config) return 0;
    return GuardOr(0, [] { return mediationHelper->GetBannerHeightInPixel(config->bannerSize); });
}

void AdManager::CreateBannerBG()
{
    const Vector2 screen = Screen::Size();
    // Left, top, right and bottom edge. A screen of 1080 x 1920 with a banner of 150 gives {0,
    // 1770, 1080, 1920}; a height of 0 gives an empty strip at the bottom.
    bannerBgRect = {0, screen.y - float(GetBannerHeightInPixel()), screen.x, screen.y};
}
