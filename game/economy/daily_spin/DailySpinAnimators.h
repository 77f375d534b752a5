#pragma once

#include "game/economy/daily_spin/DailySpinData.h"
#include "game/rewards/RewardChests.h"

/// An overlay that presents what a spin has won, which is booked already and pending under GainWhere::Common.
class DailySpinAnimatorBase : public Component
{
    DESCRIBE(DailySpinAnimatorBase, Component)

public:
    /// Ends when the player has claimed it and it has flown home.
    virtual Task<> GainRewardAsync(DailySpinRewardInfo spinRewardInfo) = 0;
};

/// The rewards pop up in a row.
class DailySpinGainAnimator final : public DailySpinAnimatorBase
{
    DESCRIBE(DailySpinGainAnimator, DailySpinAnimatorBase, curtain, shine, rewardDrawers, heartStatusBar, claimButton, OnClickClaim)

public:
    Task<> GainRewardAsync(DailySpinRewardInfo spinRewardInfo) override;
    void OnClickClaim();

private:
    void Initialize();
    Task<> Present(RewardInfos rewards);
    Task<> FlyAndFade(RewardInfos rewards);

    Weak<Image> curtain;
    Weak<Node> shine, claimButton;
    std::vector<Weak<RewardDrawer>> rewardDrawers;
    Weak<HeartStatusBarHandler> heartStatusBar;
    bool clickedClaim = false;
};

/// They spring out of a chest.
class DailySpinJackpotAnimator final : public DailySpinAnimatorBase
{
    DESCRIBE(DailySpinJackpotAnimator, DailySpinAnimatorBase, box, chestAnimator)

public:
    Task<> GainRewardAsync(DailySpinRewardInfo spinRewardInfo) override;

private:
    Weak<BoxRewardAnimator> box;
    Weak<EpisodeChest> chestAnimator;
};
