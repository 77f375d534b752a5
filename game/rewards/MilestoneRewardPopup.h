#pragma once

#include "engine/drawing/Opacity.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

struct MilestoneReward
{
    RewardInfos rewards;
    std::function<void()> markTaken; // runs in the frame in which they are booked
};

/// Celebrates a milestone of the map. The rewards are the player's from the moment it opens; the claim only flies them home.
class MilestoneRewardPopup final : public Popup<MilestoneReward>
{
    DESCRIBE(MilestoneRewardPopup, BasePopupHandler, rewardDrawers, heartDrawer, curtain, coinAndHeartBar, titleRoot, claimButtonRoot, desc,
             OnClickClaim)

public:
    void OnWillEnter() override;
    void OnDidEnter() override { ShowRewardsOnOpen().Start(); }
    bool UseBlocker() const override { return false; }
    bool CanEscape() const override { return false; }
    void HandleEscapeKey() override;
    void OnClickClaim();
    std::vector<Sample> Samples() const override;

private:
    void SetDrawers();
    Engine::Task<> ShowRewardsOnOpen();
    Engine::Task<> GainRewardsAndClose();
    Engine::Task<> GainRewardsWithAnimation();

    std::vector<Engine::Weak<RewardDrawer>> rewardDrawers;
    Engine::Weak<RewardDrawer> heartDrawer;
    Engine::Weak<Engine::Image> curtain;
    Engine::Weak<Engine::Opacity> coinAndHeartBar;
    Engine::Weak<Engine::Node> titleRoot, claimButtonRoot;
    Engine::Weak<Engine::Text> desc;

    std::vector<Engine::Weak<RewardDrawer>> enabledDrawers; // one for each reward, as far as there are drawers
};
