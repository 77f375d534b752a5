#pragma once

#include "engine/core/Vector.h"
#include "platform/ads/AdUnits.h"
#include "platform/ads/Configuration.h"
#include "platform/ads/PromotionLog.h"
#include "platform/core/Module.h"

/// The one door to the ads. It decides whether this device shows any, owns the units that the configuration names, keeps rewarded
/// videos loaded, and shows an ad behind the screen lock. The game goes through RewardAdHelper.
class AdManager final : public Engine::Object, public Q7NPlatform::Core::IModuleContext
{
public:
    using AdType = Vorteq::Promotion::AdType;
    using AdAllowedType = Vorteq::Promotion::AdAllowedType;
    using Banner = Vorteq::Promotion::Banner;
    using Interstitial = Vorteq::Promotion::Interstitial;
    using Video = Vorteq::Promotion::Video;
    using DailyLimitCallback = std::function<void(Video::AdShowStatusResult)>;

    static constexpr std::string_view Version = "4.0", LOW_MEMORY_CONFIG_KEY = "lowMemoryKey";

    AdManager();

    /// Empty until the platform's start has initialised it.
    static Engine::Ptr<AdManager> Instance() { return instance; }
    static const std::optional<Vorteq::Promotion::Configuration>& Config() { return config; }
    static AdAllowedType AdAllowedStatus() { return adAllowedStatus; }

    // ---- to be set before the platform starts

    static void SetMediationHelper(Engine::Ptr<Vorteq::Promotion::IMediationHelper> helper, Vorteq::Promotion::MediationInitTiming timing);
    static Vorteq::Promotion::IScreenLock& ScreenLock();
    static void SetScreenLock(Engine::Ref<Vorteq::Promotion::IScreenLock> value);

    static inline int VideoInstanceCount = 3; // for each video order
    static inline int LowEndDeviceMemoryThreshold = 2048; // megabytes, up to which videos load one after the other
    static inline int WaitForVideoLoadTimeOut = 100, VideoLoadRetryInterval = 30; // seconds
    static constexpr int VideoRenewInterval = 3; // seconds between two looks for those that have expired

    // ---- running

    void Initialize() override;
    void Run(int m); // the bits of AdManagerMode
    void Stop();
    bool Running() const { return running; }
    void RunInterstitialAds();
    Engine::Task<> RunVideoAds();
    static void SetAdsMuted(bool muted);
    void ReserveKillAds(int waitSeconds) {}

    /// The next unit that has an ad, else the first.
    Engine::Ptr<Video> VideoInst();
    Engine::Ptr<Interstitial> InterstitialInst() const { return interstitialInst; }
    Engine::Ptr<Banner> BannerInst() const { return bannerInst; }

    void ShowBanner();
    void HideBanner();
    void BannerReload();
    static int GetBannerHeightInPixel();
    static inline Engine::Rect bannerBgRect; // a backdrop for the banner, in pixels from the top, for whoever wants to draw one
    static constexpr Engine::Color bannerBgColor{0, 0, 0, 0.7f};

    // ---- full-screen ads. A refusal reaches the callback in the next frame

    bool IsPossibleToShowVideo();
    bool IsPossibleToShowVideo(Video::AdShowStatusResult& result); // asks nothing of the memory; true also at the day's limit
    /// Without onDailyLimitReached the limit is told by an alert. A video that is cancelled after 30 seconds counts as watched.
    /// onEarned comes once for each COMPLETE_SHOW, before it, and as soon as that is certain.
    void ShowVideo(const std::string& zone, Video::CloseCallback onClose, DailyLimitCallback onDailyLimitReached = {},
                   std::function<void()> onEarned = {});

    bool IsPossibleToShowInterstitial(const std::string& zone, bool isEnter); // uses up SkipInterstitialOnce
    const Vorteq::Promotion::InterstitialZone* IsTimeToShow(const std::string& zoneName, bool isEnter) const;
    void ShowInterstitial(const std::string& zone, bool isEnter, Interstitial::CloseCallback onClose = {});
    void SkipInterstitialOnce() { skipInterstitial = true; }
    void SkipInterstitial(float seconds);

    Engine::Event<AdType> OnPrevShow, OnShown, OnClosed;
    bool VideoAdShown = false, InterstitialAdShown = false;
    int ImpressionCount() const { return impressionCount; }
    double LastDisplayTime() const { return lastDisplayTime; }
    double RealTime() const; // seconds since the start, with those in the background

    // ---- the device

    static constexpr int LOW_MEMORY_THRESHOLD = 2048; // megabytes in all
    static inline float RUNTIME_LOW_MEMORY_THRESHOLD = 100; // megabytes that are free

    static bool IsASTCSupported();
    static std::string GetWebViewVersion();
    static bool IsAndroid10OrLower();
    static bool IsLimitedDevice();
    static bool IsLowMemory(std::string& memoryStr);
    static int SystemMemorySize();
    static void SetFirebaseCustomKey(const std::string& key, const std::string& value); // for crash reports
    static void SetCustomKeyToHelpshift(const std::string& key, const std::string& value);

    // ---- what the servers may change; it is kept

    static constexpr const char *RemotePromotionKey = "promotion", *InterstitialTriggerLevelKey = "admanager_interstitial_trigger_level",
                                *RewardDailyLimitKey = "admanager_reward_daily_limit";
    static constexpr int DefaultQ7NInterstitialTriggerLevel = 100, DefaultVorteqInterstitialTriggerLevel = 10,
                         DefaultRewardDailyLimit = 999;
    static inline int AdconfigRewardDailyLimit = DefaultRewardDailyLimit;

    int InterstitialTriggerLevel() const;
    void SetInterstitialTriggerLevel(int value);
    bool IsReached(int currentLevel) const;
    int RewardDailyLimit() const;
    void SetRewardDailyLimit(int value);
    Engine::Task<> WillChangeMediationAsync();
    void GetRemotePromotion(const std::string& promotionJson);

private:
    using Assertion = Q7NPlatform::Diagnostics::Assertion;
    using Q7NLogger = Q7NPlatform::Diagnostics::Q7NLogger;

    static bool IsProhibited() { return adAllowedStatus == AdAllowedType::PROHIBITED; }
    static void Prohibit(std::string_view reason);
    static void OnEnterFromApplicationPause();
    void CreateAdsInstance();
    void CreateVideos(const Vorteq::Promotion::Order& order, const std::string& key, bool isLimited);
    static void CreateBannerBG();
    void RunBannerAds();
    bool HasBanner() const;
    Engine::Task<> RenewExpiredVideos();
    static Engine::Task<bool> WaitForVideoLoad(Video& video, int timeoutSeconds, int checkIntervalMilliseconds);

    static bool HasMemoryFor(std::string_view asker);
    void ShowVideoAd(const std::string& zone, std::function<void()> onEarned, Video::CloseCallback innerOnClose);
    void ShowInterstitialAd(const std::string& zone, Interstitial::CloseCallback innerOnClose);
    Video::Result CountVideo(Video& videoInst, const std::string& zone, Video::Result result, double seconds);
    static bool LockForAnAd();
    void CountImpression(AdType type);

    static inline Engine::Weak<AdManager> instance;
    static inline std::optional<Vorteq::Promotion::Configuration> config;
    static inline AdAllowedType adAllowedStatus = AdAllowedType::ALL;
    [[clang::no_destroy]] static inline Engine::Ref<Vorteq::Promotion::IMediationHelper> mediationHelper;
    static inline Vorteq::Promotion::MediationInitTiming mediationInitTiming{};
    [[clang::no_destroy]] static inline Engine::Ref<Vorteq::Promotion::IScreenLock> screenLock;

    int mode = AdManagerMode::All;
    bool useVideo = false, useInterstitial = false, useBanner = false, running = false;
    std::vector<Engine::Ref<Video>> videoList;
    size_t currentVideoNumber = 0;
    Engine::Ref<Banner> bannerInst;
    Engine::Ref<Interstitial> interstitialInst;

    int impressionCount = 0;
    bool skipInterstitial = false;
    double startTime, lastDisplayTime = -1000, timeOfEndSkip = 0;
};
