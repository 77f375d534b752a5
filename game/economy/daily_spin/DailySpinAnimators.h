#pragma once

#include "game/economy/daily_spin/DailySpinData.h"
#include "game/rewards/RewardChests.h"

/// An overlay that presents what a spin has won, which is booked already and pending under GainWhere::Common.
class DailySpinAnimatorBase : public Engine::Component
{
    DESCRIBE(DailySpinAnimatorBase, Engine::Component)

public:
    /// Ends when the player has claimed it and it has flown home.
    virtual Engine::Task<> GainRewardAsync(DailySpinRewardInfo spinRewardInfo) = 0;
};

/// The rewards pop up in a row.
class DailySpinGainAnimator final : public DailySpinAnimatorBase
{
    DESCRIBE(DailySpinGainAnimator, DailySpinAnimatorBase, curtain, shine, rewardDrawers, heartStatusBar, claimButton, OnClickClaim)

public:
    Engine::Task<> GainRewardAsync(DailySpinRewardInfo spinRewardInfo) override;
    void OnClickClaim();

private:
    void Initialize();
    Engine::Task<> Present(RewardInfos rewards);
    Engine::Task<> FlyAndFade(RewardInfos rewards);

    Engine::Weak<Engine::Image> curtain;
    Engine::Weak<Engine::Node> shine, claimButton;
    std::vector<Engine::Weak<RewardDrawer>> rewardDrawers;
    Engine::Weak<HeartStatusBarHandler> heartStatusBar;
    bool clickedClaim = false;
};

/// They spring out of a chest.
class DailySpinJackpotAnimator final : public DailySpinAnimatorBase
{
    DESCRIBE(DailySpinJackpotAnimator, DailySpinAnimatorBase, box, chestAnimator)

public:
    Engine::Task<> GainRewardAsync(DailySpinRewardInfo spinRewardInfo) override;

private:
    Engine::Weak<BoxRewardAnimator> box;
    Engine::Weak<EpisodeChest> chestAnimator;
};
