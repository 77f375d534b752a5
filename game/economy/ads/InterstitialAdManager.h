#pragma once

#include "engine/scene/Component.h"
#include "game/Prelude.h"
#include "platform/ads/AdTypes.h"
#include "platform/core/ApplicationEventHelper.h"

/// The places that ask for an interstitial; the ad manager's zones have their names.
NAMED_ENUM(InterstitialAdZone, CustomResume, ClearPopup, FailPopup)

/// The game's gate in front of interstitials, which is shut; and the count of those that were shown.
class InterstitialAdManager final : public Object, public Q7NPlatform::Base::IApplicationEventListener
{
public:
    using Zone = InterstitialAdZone;
    using Result = Vorteq::Promotion::InterstitialResult;
    using CloseCallback = std::function<void(Result)>;
    static constexpr std::string_view InterstitialActiveVersion = "23.1116.00";

    static InterstitialAdManager& Instance();
    void Initialize();
    bool IsEnable() const { return false; }

    /// Answers at once that nothing can be shown.
    void ShowInterstitial(Zone zone, bool isEnter, const CloseCallback& onClose = {});
    /// Goes past the gate, behind the screen lock.
    Task<> ShowInterstitialWithCallback(Zone zone, bool isEnter, CloseCallback onClose = {});

    static inline int ShowCountOnThisSession = 0;
    static int ShowCountInLifetime();
    static void SetShowCountInLifetime(int value);
    static bool IsTestNow(); // a switch of the testers'
    static void SetTestNow(bool value);

    int callbackOrder() const override { return 10; }
    void OnApplicationPause(bool paused) override;

private:
    bool isInitialized = false;
};

/// The shop's hint that a purchase ends the interstitials. It shows only while there are any.
class NoAdsMessage final : public Component
{
    DESCRIBE(NoAdsMessage, Component)

public:
    void Refresh();

protected:
    void OnCreated() override { Refresh(); }
};
