#pragma once

#include "engine/core/OrderedList.h"
#include "platform/ads/VideoLimitManager.h"

namespace Vorteq::Promotion
{

using LoadCallback = std::function<void(bool success)>;
using ShownCallback = std::function<void()>;
using EarnedCallback = std::function<void()>;
using PlacementIds = std::vector<std::string>;

// Where a unit keeps the manager's callbacks until its network reports.
struct AdManagerCallbackListener
{
    LoadCallback OnAdLoad;
    ShownCallback OnAdShown;
    std::function<void(bool)> OnAdClosed, OnRewarded;
};
struct AdManagerInterstitialCallbackListener
{
    LoadCallback OnAdLoad;
    ShownCallback OnAdShown;
    std::function<void(InterstitialResult)> OnAdClosed;
};
struct AdManagerVideoCallbackListener
{
    LoadCallback OnAdLoad;
    ShownCallback OnAdShown;
    EarnedCallback OnEarned;
    std::function<void(bool)> OnAdClosed;
    std::function<void(VideoResult)> OnRewarded;
};

/// The three kinds of unit as the manager sees them. A network derives from them and enters its creators into their CreateInstance;
/// all creators are asked, and the last one's unit is taken. Create answers nothing, and says why, when there is none.
class Banner : public Engine::Object
{
public:
    static constexpr AdType Type = AdType::BANNER;
    static inline Engine::OrderedList<Engine::Ref<Banner>(const std::string& stype, bool onBottom, const std::string& key1, AdSize size)>
        CreateInstance;
    static Engine::Ref<Banner> Create(const std::string& stype, const std::string& key1, AdSize bannerSize, bool bannerOnBottom);

    virtual void Reload() = 0;
    virtual void Initialize() = 0;
    virtual void Load(LoadCallback callback) = 0;
    virtual int GetBannerHeightInPixel() = 0;
    virtual void Show() = 0;
    virtual void Destroy() = 0;
    virtual void Hide() = 0;

    bool IsVisible() const { return IsVisibleImpl(); }
    bool IsLoadable() const { return IsLoadableImpl(); }
    bool IsLoaded() const { return IsLoadedImpl(); }
    bool IsHidden() const { return IsHiddenImpl(); }

    bool bannerOnBottom = true;

protected:
    virtual bool IsVisibleImpl() const = 0;
    virtual bool IsLoadableImpl() const = 0;
    virtual bool IsLoadedImpl() const = 0;
    virtual bool IsHiddenImpl() const = 0;

    AdManagerCallbackListener admanagerCallback;
};

class Interstitial : public Engine::Object
{
public:
    using Result = InterstitialResult;
    using Status = FullScreenStatus;
    using CloseCallback = std::function<void(Result)>;

    static constexpr AdType Type = AdType::INTERSTITIAL;
    static inline Engine::OrderedList<Engine::Ref<Interstitial>(const std::string& stype, const std::string& key1, const PlacementIds& pID)>
        CreateInstance;
    static Engine::Ref<Interstitial> Create(const std::string& stype, const std::string& key1, const PlacementIds& pID);

    virtual void Initialize() = 0;
    virtual void Load(LoadCallback onLoaded) = 0;
    virtual void Show(const std::string& zone, ShownCallback onShown, CloseCallback onClosed) = 0; // every show is closed
    virtual void Destroy() = 0;
    virtual std::string GetNetworkAdapterName() const = 0;

    bool IsLoaded(const std::string& zone) const;
    bool IsLoadable() const { return IsLoadableImpl(); }

protected:
    virtual bool IsLoadedImpl(const std::string& zone) const = 0;
    virtual bool IsLoadableImpl() const = 0;
    static void RegisterClosedCallbackSafeResolver(CloseCallback callback, Result result, float delay);

    AdManagerInterstitialCallbackListener admanagerCallback;
};

class Video : public Engine::Object
{
public:
    using Result = VideoResult;
    using Status = FullScreenStatus;
    using AdShowStatus = Promotion::AdShowStatus;
    using AdShowStatusResult = Promotion::AdShowStatusResult;
    using CloseCallback = std::function<void(Result)>;

    static constexpr AdType Type = AdType::VIDEO;
    static inline Engine::OrderedList<Engine::Ref<Video>(const std::string& stype, const std::string& key1, const PlacementIds& pID)>
        CreateInstance;
    static Engine::Ref<Video> Create(const std::string& stype, const std::string& key1, const PlacementIds& pID);

    virtual void Destroy() = 0;
    virtual void Initialize() = 0;
    virtual void Load(LoadCallback onLoaded) = 0;
    /// Every show is closed. One that has earned its reward says so as soon as it is certain, with the ad still on the screen.
    virtual void Show(const std::string& zone, ShownCallback onShown, EarnedCallback onEarned, CloseCallback onClosed) = 0;
    virtual std::string GetNetworkAdapterName() const = 0;

    bool IsLoaded() const;
    bool IsLoadable() const { return IsLoadableImpl(); }
    bool IsAvailable() const { return IsAvailableImpl(); }

    AdShowStatusResult SetDefaultAdShowStatusResult() const { return StatusOfToday(AdShowStatus::NOT_SHOWABLE); }
    AdShowStatusResult GetAdShowStatusResult() const { return StatusOfToday(AdShowStatus::DAILY_LIMIT_REACHED); }

    VideoLimitManager videoLimitManager;
    std::string zoneId; // the key with which it was made
    int videoNumber = 0; // among the manager's, from 1

protected:
    virtual bool IsLoadedImpl() const = 0;
    virtual bool IsLoadableImpl() const = 0;
    virtual bool IsAvailableImpl() const = 0;
    static void RegisterClosedCallbackSafeResolver(CloseCallback callback, Result result, float delay);

    AdManagerVideoCallbackListener admanagerCallback;

private:
    static AdShowStatusResult StatusOfToday(AdShowStatus status);
};

/// Speaks to a network's SDK as a whole. The class that implements it is an Object.
class IMediationHelper
{
public:
    virtual ~IMediationHelper() = default;
    virtual void Initialize() = 0;
    virtual void SetAdsMuted(bool muted) = 0;
    virtual int GetBannerHeightInPixel(AdSize adSize) = 0;
};

/// Keeps the player's fingers away while an ad opens.
class IScreenLock : public Engine::Object
{
public:
    virtual void Lock(const std::string& displayMessage) = 0;
    virtual void Unlock() = 0;
};

class DefaultScreenLock final : public IScreenLock
{
public:
    void Lock(const std::string& displayMessage) override;
    void Unlock() override;
};

}
