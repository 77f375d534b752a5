#pragma once

#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

/// An item that a template names. One that the game does not know is reported there.
struct ItemSelector
{
    std::string id;
};
bool FromText(ItemSelector& item, std::string_view text);

/// The place of one item of the gift. Its picture is the template's.
class WelcomeBackDrawer : public RewardDrawer
{
    DESCRIBE(WelcomeBackDrawer, RewardDrawer, targetItemId)

public:
    bool CanDraw(const RewardInfo& info) const { return info.itemId == targetItemId.id; }
    void DrawReward(const RewardInfo& info, DrawFlag drawFlag = DrawFlag::None) override;

protected:
    void DrawCountText(const RewardInfo& info) override;

private:
    ItemSelector targetItemId;
};

/// Shows the gift, which is the player's already.
class WelcomeBackPopup : public Popup<RewardInfos>
{
    DESCRIBE(WelcomeBackPopup, BasePopupHandler, rewardDrawers)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    std::vector<Weak<WelcomeBackDrawer>> rewardDrawers;
};
