#pragma once

#include "game/events/hero_rush/HeroRushPopups.h"
#include "game/events/hero_rush/RushParts.h"

// What a popup about the rush needs inside, whatever it looks like. A core opens and closes nothing: it tells the popup that carries it,
// which sets the callbacks that it wants and calls Init or Setup each time it is shown.
namespace Custom
{

/// The standings, with the player's trophy and what it wins. At the end its buttons change by themselves.
class RushPopupCore final : public Engine::Component
{
    DESCRIBE(RushPopupCore, Engine::Component, root, claimButton, closeButton, smallCloseButton, continueButton, noRewardRoot,
             hasRewardRoot, soloTrophyHolder, trophyHolder, rewardHolder, timerHolder, OnClickClaim, OnClickClose)

public:
    /// What was booked, an empty list for a place without a prize. Nothing when the service refused.
    std::function<void(std::optional<RewardInfos>)> OnClickClaimButton;
    std::function<void()> OnClickCloseButton;

    Engine::Task<> Init();
    bool IsNeedClaim() const { return timerHolder->IsEnd() && rewardHolder->HasReward(); }
    Engine::Task<> OnClickClaim();
    void OnClickClose();

private:
    void SetMainButtons();

    Engine::Weak<HeroRushStandings> root;
    Engine::Weak<Engine::Node> claimButton, closeButton, smallCloseButton, continueButton, noRewardRoot, hasRewardRoot;
    Engine::Weak<RushTrophyHolder> soloTrophyHolder, trophyHolder;
    Engine::Weak<RushRewardHolder> rewardHolder;
    Engine::Weak<RushTimerHolder> timerHolder;
};

class RushJoinPopupCore final : public Engine::Component
{
    DESCRIBE(RushJoinPopupCore, Engine::Component, OnClickContinue, OnClickClose)

public:
    std::function<void()> OnClickContinueButton, OnClickCloseButton;
    std::function<void(bool hasJoined)> OnReceiveJoinResult;

    Engine::Task<> OnClickContinue();
    void OnClickClose();
};

/// After the claim. A tap takes leave of the rush.
class RushGainRewardPopupCore final : public Engine::Component
{
    DESCRIBE(RushGainRewardPopupCore, Engine::Component, trophyHolder, rewardHolder, OnClick)

public:
    std::function<void(std::optional<RewardInfos>)> OnClickTap; // nothing when the service did not hear of it

    void Setup(RewardInfos claimed);
    Engine::Task<> OnClick();

private:
    Engine::Weak<RushTrophyHolder> trophyHolder;
    Engine::Weak<RushRewardHolder> rewardHolder;
    RewardInfos prize;
};

}
