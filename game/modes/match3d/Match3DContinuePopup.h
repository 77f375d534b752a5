#pragma once

#include "engine/animation/Tween.h"
#include "game/modes/match3d/PlayController.h"
#include "game/ui/Popup.h"

class BannerStrip;

namespace Custom
{

struct Match3DContinueOffer
{
    Match3D::Defeat reason;
    int number = 1; // of the offer in this attempt: 1 to 3, which is also for all that follow

    int Cost() const;
};

/// Offers to play on for coins. Who wants to give up is first told what that costs. True when the coins are paid.
class Match3DContinuePopup : public Popup<Match3DContinueOffer, bool>
{
    DESCRIBE(Match3DContinuePopup, BasePopupHandler, titleText, price, rewardRoot, warningRoot, goHeart, outOfSpaceRoot, outOfTimesRoot,
             bundleBanners, minimizeText, tapToReturnText, coinBar, curtain, OnClickPlayOn, OnClickQuit, OnClickMinimize)

public:
    void OnWillEnter() override;
    void OnWillLeave() override;
    bool UseBlocker() const override { return false; }
    void HandleEscapeKey() override;
    std::vector<Sample> Samples() const override;

    void OnClickPlayOn();
    void OnClickQuit();
    void OnClickMinimize() { TogglePopupMinimize(!minimized); } // for a look at the sweets

private:
    void UpdateBanner();
    void TogglePopupMinimize(bool minimize);
    Task<> ActivateWarning();
    Task<> QuitPopupAsync();

    Weak<Text> titleText, price;
    Weak<Node> rewardRoot, warningRoot, goHeart, outOfSpaceRoot, outOfTimesRoot;
    Weak<BannerStrip> bundleBanners;
    Weak<Node> minimizeText, tapToReturnText, coinBar, curtain;
    AnimationSlot curtainMotion;
    int quitClickCount = 0;
    bool isPaid = false, minimized = false;
    bool checkPopup = false; // he has bought the last offer once, and is not asked again
};

}
