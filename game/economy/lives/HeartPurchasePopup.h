/*
 * Declares a popup that gives lives in several ways: a purchase, a rewarded video, and the free
 * ways gathered under one node. The handlers named in DESCRIBE receive the taps, and widgets are
 * held weakly, so the popup owns none of them. OnBuyShopItem takes the id of a shop item, which
 * sets it apart from the taps that carry nothing.
 */
#pragma once

#include "engine/interface/Button.h"
#include "game/economy/ads/RewardAdButton.h"
#include "game/ui/Popup.h"
#include "game/ui/time/TextTimer.h"
#include "platform/analytics/MarrowbyStatus.h"
#include "platform/lives/IHeartController.h"

// Declared only by name, which is enough for the weak reference below; code that calls the banner
// needs its header.
class BundleBannerHandler;

/// Offers the lives that are missing. It closes at once when none is.
class HeartPurchasePopup final : public Popup<>
{
    DESCRIBE(HeartPurchasePopup, BasePopupHandler, purchaseButton, priceText, heartCountText, countdown, freeWays, videoButton, matesButton,
             rewardAdButton, bundleBanner, OnClickBuy, OnClickVideo, OnClickFreeLives)

public:
    /// Of videos that were watched for a life.
    static int TodayShowVideoCount();

    void OnWillEnter() override;
    void OnWillLeave() override;
    bool HandleClickOutside() const override { return true; }
    std::vector<Sample> Samples() const override;

    void OnClickBuy();
    void OnClickVideo();
    void OnClickFreeLives();
    void OnBuyShopItem(const std::string& id);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static bool CanShowRewardVideo();
    void UpdateUI();
    void RefreshRewardAdButton();
    static void GainHeart(int count, Q7NModule::HeartSystem::GainFrom gainFrom, Q7NModule::CommonLog::MarrowbyStatus status);
    void CloseWithGain(int count);
    Task<> CloseOnBuyHeartBundle();

    Weak<Button> purchaseButton;
    Weak<Text> priceText, heartCountText;
    Weak<CountdownText> countdown; // to the next life
    Weak<Node> freeWays, videoButton, matesButton;
    Weak<RewardAdButton> rewardAdButton;
    Weak<BundleBannerHandler> bundleBanner;
};
