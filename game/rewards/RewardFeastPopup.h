#pragma once

#include "engine/drawing/Opacity.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

/// Celebrates what the player has been given. The rewards pop in one after the other; the claim only flies them home.
class RewardFeastPopup : public BasePopupHandler
{
    DESCRIBE(RewardFeastPopup, BasePopupHandler, rewardDrawers, heartDrawer, curtain, coinAndHeartBar, titleRoot, claimButtonRoot, desc,
             OnClickClaim)

public:
    void OnDidEnter() override;
    bool UseBlocker() const override { return false; }
    bool CanEscape() const override { return false; }
    void HandleEscapeKey() override;
    void OnClickClaim();

protected:
    void SetRewards(const RewardInfos& given, GainWhere from); // booked, and pending

    Weak<Text> desc;

private:
    Task<> ShowRewardsOnOpen();
    Task<> GainRewardsAndClose();
    Task<> GainRewardsWithAnimation();

    std::vector<Weak<RewardDrawer>> rewardDrawers;
    Weak<RewardDrawer> heartDrawer;
    Weak<Image> curtain;
    Weak<Opacity> coinAndHeartBar;
    Weak<Node> titleRoot, claimButtonRoot;

    GainWhere origin = GainWhere::Common;
    RewardInfos rewardInfos;
    std::vector<Weak<RewardDrawer>> enabledDrawers; // one for each reward, as far as there are drawers
};
