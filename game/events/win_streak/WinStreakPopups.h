#pragma once

#include "game/rewards/RewardFeastPopup.h"
#include "game/ui/EventLocks.h"

/// Explains the streak: what waits on the next board, and how much more after further wins. True when the player wants to play.
class WinStreakPopup final : public Popup<Nothing, bool>
{
    DESCRIBE(WinStreakPopup, BasePopupHandler, lockButton, goPlayButton, flag, flagRoots, shines, OnClickPlay)

public:
    void OnWillEnter() override;
    bool HandleClickOutside() const override { return true; }
    void OnClickPlay() { Close(true); }
    std::vector<Sample> Samples() const override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Weak<EventLockButton> lockButton;
    Weak<Node> goPlayButton, flag; // the flag marks where the player is
    std::vector<Weak<Node>> flagRoots, shines; // a place for each tier, from the start on, and what shines from the first
};

/// Offers a shield to somebody who is about to lose a long streak. True when he has bought it; the store gives it to him.
class BuyWinStreakProtectPopup final : public Popup<Nothing, bool>
{
    DESCRIBE(BuyWinStreakProtectPopup, BasePopupHandler, badge, contents, priceText, OnClickBuy)

public:
    void OnWillEnter() override;
    void OnWillLeave() override;
    void OnClickBuy();
    std::vector<Sample> Samples() const override;

private:
    Task<> OnBuyAfter();

    Weak<class WinStreakBadge> badge;
    Weak<RewardDrawerHolder> contents; // what else is in the offer
    Weak<Text> priceText;
};

/// Celebrates a round number. The gifts are the player's since he won.
class CongratWinStreakPopup final : public Popup<RewardInfos, Nothing, RewardFeastPopup>
{
    DESCRIBE(CongratWinStreakPopup, RewardFeastPopup, badge)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    Weak<class WinStreakBadge> badge;
};
