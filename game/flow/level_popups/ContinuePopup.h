#pragma once

#include "engine/animation/Tween.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/level_popups/HangingBadge.h"
#include "game/ui/Popup.h"

class BannerStrip;
class ContinueInfoDrawer;
class FailInfoSelector;
class MissionsHolder;
class RewardAdButton;

/// Offers more moves for coins, a ticket or a video. Who wants to give up is first told what that costs.
class ContinuePopup : public Popup<Custom::ContinueManager::ContinueParameter, Custom::ContinueManager::CloseParam>
{
    DESCRIBE(ContinuePopup, BasePopupHandler, panel, titleText, rewardRoot, warningRoot, warningInfoDrawer, failInfoHolder,
             failInfoHolderAdditional, continueInfoDrawers, continueVideoDrawer, playOnButtonsOrigin, playOnButtonsWithTicket,
             firstRewardButton, continueVideoCoolTimeHandler, warningNonVideoRoot, warningVideoRoot, warningRewardButton, bundleBanners,
             minimizeText, tapToReturnText, coinBar, curtain, marshIcon, failInfoBubble, effectRoot, missionsHolder, OnClickPlayOn,
             OnClickPlayOnTicket, OnClickPlayOnVideo, OnClickQuit, OnClickMinimize)

public:
    using CloseParam = Custom::ContinueManager::CloseParam;

    void OnWillEnter() override;
    void OnWillLeave() override;
    void OnDidLeave() override;
    bool UseBlocker() const override { return false; }
    void HandleEscapeKey() override;
    std::vector<Sample> Samples() const override;

    void OnClickPlayOn();
    void OnClickPlayOnTicket();
    void OnClickPlayOnVideo();
    void OnClickQuit();
    void OnClickMinimize(); // for a look at the board

private:
    // ---- the offer: ContinuePopup.cpp
    void ShowWays(bool video, RewardAdButton& videoButton);
    void RefreshPlayButton();
    Engine::Task<> PlayOnTicket();
    void OnVideoWatched();
    bool CanTakePayment();
    void OnPaidWithCoins(int price);
    static void SendLog(std::string_view postfix, int coinCount);
    static void SendIapContinueLog() { SendLog("iap", 0); }
    void ContinueGame(int moveToAddCount, bool addBooster);
    void TogglePopupMinimize(bool minimize);

    // ---- what is bought meanwhile: ContinuePopupPurchases.cpp
    void UpdateBanner();
    void OnShopItemStatusChanged(std::string shopItemId);
    Engine::Task<> WaitUntilBackFromBuying();
    Engine::Task<> HandleContinueBySeasonPass();
    Engine::Task<> ShowAnimaAndConvertPlayButton();

    // ---- giving up: ContinuePopupWarnings.cpp
    Engine::Task<> ActivateWarning1();
    void ActivateWarning2();
    Engine::Task<> WarnOfBadge(bool isLastWord);
    Engine::Task<> QuitPopupAsync();
    void QuitPopup();

    Engine::Weak<Engine::Text> titleText;
    Engine::Weak<Engine::Node> panel, rewardRoot, warningRoot, warningNonVideoRoot, warningVideoRoot, marshIcon, failInfoBubble;
    Engine::Weak<Engine::Node> continueVideoCoolTimeHandler, minimizeText, tapToReturnText, coinBar, curtain, effectRoot;
    std::vector<Engine::Weak<ContinueInfoDrawer>> continueInfoDrawers; // by the offer's RewardDrawIndex
    Engine::Weak<ContinueInfoDrawer> continueVideoDrawer, warningInfoDrawer;
    Engine::Weak<FailInfoSelector> failInfoHolder, failInfoHolderAdditional;
    std::vector<Engine::Weak<Engine::Node>> playOnButtonsOrigin, playOnButtonsWithTicket; // in pairs
    Engine::Weak<RewardAdButton> firstRewardButton, warningRewardButton;
    Engine::Weak<BannerStrip> bundleBanners;
    Engine::Weak<MissionsHolder> missionsHolder; // how little is missing

    Custom::ContinueInfo continueReward;
    int quitClickCount = 0;
    bool minimized = false, hadTicketWhenEnterPopup = false, isPaid = false, checkPopup = false;
    PopupBadge badge;
    bool badgeHasToWarn = false;
    std::string chanceInfoZone;
    Engine::Weak<RewardAdButton> currentRewardButton;
    Engine::AnimationSlot curtainMotion;
};
