#pragma once

#include "engine/interface/Button.h"
#include "game/data/BoosterType.h"
#include "game/ui/Popup.h"

struct BoosterItemInfo
{
    BoosterType boosterType = BoosterType::NONE;
    bool isFree = false; // it has just been unlocked, and is only shown
};

/// Sells a pack of a booster for coins, and is true when one was bought. In its free form it announces a new booster.
class BoosterPurchasePopup : public Popup<BoosterItemInfo, bool>
{
    DESCRIBE(BoosterPurchasePopup, BasePopupHandler, titleText, normalTextRoot, claimTextRoot, coinPriceText, itemCountText,
             boosterDescriptionText, buyButton, buyButtonText, quitButton, coinStatusBar, boosterSprite, celebration, panels, icing,
             OnClickBuyBooster, OnClickQuit)

public:
    static constexpr int PurchaseCount = 3;
    static int GetBoosterPrice(BoosterType boosterType); // of a pack

    void OnWillEnter() override;
    bool HandleClickOutside() const override { return !Param().isFree; }
    std::vector<Sample> Samples() const override;

    void OnClickBuyBooster();
    void OnClickQuit();

private:
    void OnClickClaim();
    void TryToBuyBooster();
    void SetBuyable(bool isBuyable);

    Weak<Text> titleText, coinPriceText, itemCountText, boosterDescriptionText, buyButtonText;
    Weak<Node> normalTextRoot, claimTextRoot, quitButton, coinStatusBar, celebration;
    Weak<Button> buyButton;
    Weak<Image> boosterSprite;
    std::vector<Weak<Image>> panels; // a new booster stands free, without them and their trimmings
    std::vector<Weak<Node>> icing;
};
