#pragma once

#include "game/events/common/LadderGauge.h"
#include "game/lobby/banners/TopBannerController.h"

/// The trophies on their way to the next prize. A single prize that they have bought jumps out of the bar, and waits to be claimed; of
/// several the player hears when all trophies are there.
class MarshmallowCupProgressView final : public LadderGauge
{
    DESCRIBE(MarshmallowCupProgressView, LadderGauge, jumping, rewardTargetTfm, chestTargetTfm)

public:
    Task<> Fill() override;

protected:
    Task<> ShowReached(int step) override;
    Task<> FlyIn(int count) override;

private:
    Task<> ShowRewardJumpAsync(int step);
    Task<> ShowRewardAnim();
    RewardInfos Gained(bool isChest) const;

    Weak<StepPrize> jumping;
    Weak<Node> rewardTargetTfm, chestTargetTfm; // where it lands
    std::vector<int> gained; // the steps that the trophies have reached this time
};

/// At the top of the lobby while the cup has the map.
class MarshmallowCupBannerView final : public TopBannerBase
{
    DESCRIBE(MarshmallowCupBannerView, TopBannerBase, ProgressView, OnClick)

public:
    static constexpr const char* TriggerKey = "MarshmallowCupBannerView"; // for the lesson that points at it

    void Initialize() override;
    Task<> InitializeAsync() override { return ProgressView->Fill(); }
    void OnClick();

private:
    Weak<LadderGauge> ProgressView;
};
