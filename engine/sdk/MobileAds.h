#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Event.h"
#include "engine/device/Service.h"

namespace GoogleMobileAds
{

struct AdRequest
{
    std::map<std::string, std::string> Extras;
};

struct AdError
{
    std::string message;
};

NAMED_ENUM(PrecisionType, Unknown, Estimated, PublisherProvided, Precise)

/// What one impression has earned.
struct AdValue
{
    PrecisionType Precision = PrecisionType::Unknown;
    int64_t Value = 0; // in millionths of the currency
    std::optional<std::string> CurrencyCode;
};

struct AdapterResponseInfo
{
    std::string AdSourceId, AdSourceName, AdapterClassName, AdSourceInstanceId, AdSourceInstanceName;
    int64_t LatencyMillis = 0;
};

/// Who has filled an ad.
struct ResponseInfo
{
    std::optional<std::string> responseId, mediationAdapterClassName;
    std::optional<AdapterResponseInfo> loadedAdapterResponseInfo;
};

enum class AdSize { Banner, MediumRectangle, IABBanner, Leaderboard, SmartBanner, AnchoredAdaptiveFullWidth };
enum class AdPosition { Top, Bottom };

class Ad : public Engine::Object
{
public:
    Engine::Event<> OnAdClicked, OnAdFullScreenContentOpened, OnAdFullScreenContentClosed, OnAdImpressionRecorded;
    Engine::Event<std::optional<AdValue>> OnAdPaid;

    virtual std::optional<ResponseInfo> GetResponseInfo() const = 0;
    virtual void Destroy() = 0;
};

/// A rewarded ad or an interstitial. It is shown once, and the game is in the background meanwhile.
class FullScreenAd : public Ad
{
public:
    Engine::Event<std::optional<AdError>> OnAdFullScreenContentFailed;

    virtual bool CanShowAd() const = 0; // a loaded ad expires
    virtual void Show(std::function<void()> onRewarded = {}) = 0;
};

class BannerView : public Ad
{
public:
    Engine::Event<> OnBannerAdLoaded;
    Engine::Event<AdError> OnBannerAdLoadFailed;

    virtual void LoadAd(const AdRequest& request) = 0;
    virtual void Show() = 0;
    virtual void Hide() = 0;
};

/// The ad network. It may answer late, or never.
class MobileAds
{
public:
    static MobileAds& Get() { return Engine::Service<MobileAds>::Get(); }
    virtual ~MobileAds() = default;

    enum class AdapterState { NotReady, Ready };
    using AdapterStatusMap = std::map<std::string, AdapterState>;
    using LoadCallback = std::function<void(Engine::Ref<FullScreenAd> ad, std::optional<AdError> error)>;

    virtual void SetRaiseAdEventsOnMainThread(bool value) = 0;
    virtual void Initialize(std::function<void(const AdapterStatusMap&)> onDone) = 0;
    virtual void SetiOSAppPauseOnBackground(bool value) = 0;
    virtual void SetApplicationVolume(float volume) = 0;
    virtual void SetApplicationMuted(bool muted) = 0;

    /// Later, on the main thread, in the order of the calls.
    virtual void ExecuteInUpdate(std::function<void()> action) = 0;

    virtual void LoadRewardedAd(const std::string& key, const AdRequest& request, LoadCallback callback) = 0;
    virtual void LoadInterstitialAd(const std::string& key, const AdRequest& request, LoadCallback callback) = 0;
    virtual Engine::Ref<BannerView> CreateBannerView(const std::string& key, AdSize size, AdPosition position) = 0;
};

/// The app's own Java code beside the network's. The call may throw.
class AdMobHelper
{
public:
    static constexpr const char* JavaClass = "com.vorteq.externallibwrapper.AdMobHelper";
    static AdMobHelper& Get() { return Engine::Service<AdMobHelper>::Get(); }
    virtual ~AdMobHelper() = default;

    virtual int GetBannerHeightInPixel(AdSize size) = 0;
};

}
