#pragma once

#include "game/economy/shop/bundle_views/BundleContents.h"
#include "game/ui/Popup.h"

class ChristmasSnowEffectHandler;

/// The popup of every bundle; true when the player has bought it. Each has a template that builds on BundleFrame.
class BundlePopupBase : public Popup<Nothing, bool>
{
public:
    /// What follows a purchase. In the lobby and in a level the goods also fly at once, as far as they have a bar there.
    NAMED_MEMBER_ENUM(Feedback, Thanks, // BuySuccessPopup
                      ThanksOrLater, // the same in the lobby, in a level and above the shop; elsewhere like Later
                      TicketThanksOrLater, // and also above the continue popup
                      Later, // what does not fly now does so in the lobby
                      None)
    DESCRIBE(BundlePopupBase, BasePopupHandler, bundleType, feedback, contents, snowEffect, OnClickBuy)

public:
    std::string GetName() const override;
    void OnWillEnter() override;
    void OnWillLeave() override;
    std::vector<Sample> Samples() const override;
    void OnClickBuy();

protected:
    static bool ShowGainAnimation();
    bool ShowSuccessPopupOnBuy() const;
    virtual void OnAfterGiveReward() { Close(true); }

private:
    void InitializeBundleDetails();
    void Buy();

    BundleType bundleType = BundleType::None;
    Feedback feedback = Feedback::Thanks;
    Weak<BundleContents> contents;
    Weak<ChristmasSnowEffectHandler> snowEffect;
    const ShopItem* shopItem = nullptr;
};
