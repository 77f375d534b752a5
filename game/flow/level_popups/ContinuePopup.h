#pragma once

#include "engine/core/OrderedList.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/level_popups/ContinuePopupBase.h"
#include "game/flow/level_popups/HangingBadge.h"

class ContinueInfoDrawer;
class FailInfoSelector;
class MissionsHolder;
class RewardAdButton;

/// Offers more moves for coins, a ticket or a video.
class ContinuePopup final : public Popup<Custom::ContinueManager::ContinueParameter, Custom::ContinueManager::CloseParam, ContinuePopupBase>
{
    DESCRIBE(ContinuePopup, ContinuePopupBase, panel, warningInfoDrawer, failInfoHolder, failInfoHolderAdditional, continueInfoDrawers,
             continueVideoDrawer, playOnButtonsOrigin, playOnButtonsWithTicket, firstRewardButton, continueVideoCoolTimeHandler,
             warningNonVideoRoot, warningVideoRoot, warningRewardButton, marshIcon, failInfoBubble, effectRoot, missionsHolder,
             lifeStatusBar, OnClickPlayOnTicket, OnClickPlayOnVideo)

public:
    /// A level that is played for lives of another kind names the template of the bar that shows them, beside the coins.
    static inline OrderedList<std::optional<std::string>()> LifeBars;

    /// What is sold beside this offer and brings moves of its own, by its id in the shop: its buyer goes on with the level once he has seen
    /// what else he has bought.
    static inline Handlers<Task<>(Cancellation::Token whileOffered), std::string_view> BringsMoves;

    using CloseParam = Custom::ContinueManager::CloseParam;

    void OnWillEnter() override;
    void OnWillLeave() override;
    void OnDidLeave() override;
    std::vector<Sample> Samples() const override;

    void OnClickMinimize() override;
    void OnClickPlayOnTicket();
    void OnClickPlayOnVideo();

private:
    // ---- the offer: ContinuePopup.cpp
    void ShowWays(bool video, RewardAdButton& videoButton);
    void RefreshPlayButton();
    bool CanTakePayment() override;
    int Price() const override { return continueReward.Cost; }
    void PlayOnForCoins(int price) override;
    void LogCoins(int price);
    Task<> PlayOnTicket();
    void OnVideoWatched();
    void ContinueGame(int moveToAddCount, bool addBooster);

    // ---- what is bought meanwhile: ContinuePopupPurchases.cpp
    void OnShopItemStatusChanged(std::string shopItemId) override;
    Task<> WaitUntilBackFromBuying();
    Task<> GoOnWithMovesOf(std::string shopItemId);
    Task<> ShowAnimaAndConvertPlayButton();

    // ---- giving up: ContinuePopupWarnings.cpp
    void PrepareWarning(Sequence& entry) override;
    bool WarnAgain(int earlierClicks) override;
    bool ShowMoreLines();
    Task<> WarnOfBadge(bool isLastWord);
    void GiveUp() override;

    Weak<Node> panel, warningNonVideoRoot, warningVideoRoot, marshIcon, failInfoBubble;
    Weak<Node> continueVideoCoolTimeHandler, effectRoot;
    std::vector<Weak<ContinueInfoDrawer>> continueInfoDrawers; // by the offer's RewardDrawIndex
    Weak<ContinueInfoDrawer> continueVideoDrawer, warningInfoDrawer;
    Weak<FailInfoSelector> failInfoHolder, failInfoHolderAdditional;
    std::vector<Weak<Node>> playOnButtonsOrigin, playOnButtonsWithTicket; // in pairs
    Weak<RewardAdButton> firstRewardButton, warningRewardButton;
    Weak<MissionsHolder> missionsHolder; // how little is missing
    Weak<Node> lifeStatusBar; // the place of one

    Custom::ContinueInfo continueReward;
    bool hadTicketWhenEnterPopup = false;
    PopupBadge badge;
    bool badgeHasToWarn = false;
    Weak<RewardAdButton> currentRewardButton;
};
