#pragma once

#include "game/events/hero_rush/HeroRushPopups.h"
#include "game/events/hero_rush/RushParts.h"

// What a popup about the rush needs inside, whatever it looks like. A core opens and closes nothing: it tells the popup that carries it,
// which sets the callbacks that it wants and calls Init or Setup each time it is shown.
namespace Custom
{

/// The standings, with the player's trophy and what it wins. At the end its buttons change by themselves.
class RushPopupCore final : public Component
{
    DESCRIBE(RushPopupCore, Component, root, claimButton, closeButton, smallCloseButton, continueButton, noRewardRoot, hasRewardRoot,
             soloTrophyHolder, trophyHolder, rewardHolder, timerHolder, OnClickClaim, OnClickClose)

public:
    /// What was booked, an empty list for a place without a prize. Nothing when the service refused.
    std::function<void(std::optional<RewardInfos>)> OnClickClaimButton;
    std::function<void()> OnClickCloseButton;

    Task<> Init();
    bool IsNeedClaim() const { return timerHolder->IsEnd() && rewardHolder->HasReward(); }
    Task<> OnClickClaim();
    void OnClickClose();

private:
    void SetMainButtons();

    Weak<HeroRushStandings> root;
    Weak<Node> claimButton, closeButton, smallCloseButton, continueButton, noRewardRoot, hasRewardRoot;
    Weak<RushTrophyHolder> soloTrophyHolder, trophyHolder;
    Weak<RushRewardHolder> rewardHolder;
    Weak<RushTimerHolder> timerHolder;
};

class RushJoinPopupCore final : public Component
{
    DESCRIBE(RushJoinPopupCore, Component, OnClickContinue, OnClickClose)

public:
    std::function<void()> OnClickContinueButton, OnClickCloseButton;
    std::function<void(bool hasJoined)> OnReceiveJoinResult;

    Task<> OnClickContinue();
    void OnClickClose();
};

/// After the claim. A tap takes leave of the rush.
class RushGainRewardPopupCore final : public Component
{
    DESCRIBE(RushGainRewardPopupCore, Component, trophyHolder, rewardHolder, OnClick)

public:
    std::function<void(std::optional<RewardInfos>)> OnClickTap; // nothing when the service did not hear of it

    void Setup(RewardInfos claimed);
    Task<> OnClick();

private:
    Weak<RushTrophyHolder> trophyHolder;
    Weak<RushRewardHolder> rewardHolder;
    RewardInfos prize;
};

}
