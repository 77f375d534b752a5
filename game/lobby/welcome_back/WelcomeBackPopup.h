#pragma once

#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

/// The place of one item of the gift. Its picture is the template's.
class WelcomeBackDrawer : public RewardDrawer
{
    DESCRIBE(WelcomeBackDrawer, RewardDrawer, targetItemId)

public:
    bool CanDraw(const RewardInfo& info) const { return info.itemId == targetItemId; }
    void DrawReward(const RewardInfo& info, DrawFlag drawFlag = DrawFlag::None) override;

protected:
    void DrawCountText(const RewardInfo& info) override;

private:
    std::string targetItemId;
};

/// Shows the gift, which is the player's already.
class WelcomeBackPopup : public Popup<RewardInfos>
{
    DESCRIBE(WelcomeBackPopup, BasePopupHandler, rewardDrawers)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    std::vector<Engine::Weak<WelcomeBackDrawer>> rewardDrawers;
};
