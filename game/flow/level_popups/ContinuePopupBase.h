#pragma once

#include "engine/animation/Tween.h"
#include "game/ui/Popup.h"

class BannerStrip;

/// What the popups share that offer to go on with a lost level. The player pays with coins, looks at the level behind the offer, or gives
/// up: then he is first told what that costs, and at last offered a bundle. Their templates build on ContinueFrame.
class ContinuePopupBase : public BasePopupHandler
{
    DESCRIBE(ContinuePopupBase, BasePopupHandler, titleText, rewardRoot, warningRoot, bundleBanners, minimizeText, tapToReturnText, coinBar,
             curtain, chanceInfoZone, OnClickPlayOn, OnClickQuit, OnClickMinimize)

public:
    bool UseBlocker() const override { return false; }
    void OnWillLeave() override;
    void OnDidLeave() override;
    void HandleEscapeKey() override;

    void OnClickPlayOn();
    void OnClickQuit();
    virtual void OnClickMinimize(); // for a look at the level

protected:
    void BeginOffer(std::string title); // for OnWillEnter
    bool IsMinimized() const { return minimized; }

    // ---- what each answers for itself
    virtual int Price() const = 0;
    virtual void PlayOnForCoins(int price) = 0; // they are taken
    virtual void PrepareWarning(Sequence& entry) = 0; // that slides in; it may add to the entry
    virtual bool WarnAgain(int earlierClicks) { return false; } // whether there was more to say
    virtual void GiveUp() = 0; // closes

    virtual bool CanTakePayment() { return !isPaid; }
    virtual void OnShopItemStatusChanged(std::string shopItemId); // something was bought

    bool isPaid = false;
    std::string chanceInfoZone; // under which the records follow what it offers; they close it when the popup has gone

private:
    void UpdateBanner();
    Task<> ActivateWarning();
    Task<> QuitPopupAsync();

    Weak<Text> titleText;
    Weak<Node> rewardRoot, warningRoot, minimizeText, tapToReturnText, coinBar, curtain;
    Weak<BannerStrip> bundleBanners;
    AnimationSlot curtainMotion;
    int quitClickCount = 0;
    bool minimized = false;
    bool checkPopup = false; // he has bought the last offer, and is not asked again
};
