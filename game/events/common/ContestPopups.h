#pragma once

#include "engine/animation/Animation.h"
#include "game/events/common/Contest.h"
#include "game/rewards/GainItemAnimatePopup.h"

namespace Custom
{

/// What a place in a contest has won. Its chest comes in a way of its own and springs open; the claim flies home what was in it. Each
/// contest derives its own, and draws the scene. The animation of the arrival calls OpenLid and PlaySound.
class ContestPrizePopup : public Popup<ContestResult, Nothing, GainItemPopupBase>
{
    DESCRIBE(ContestPrizePopup, GainItemPopupBase, sound, says, description, medal, arrival, chests, claimButton, rewardRoot, OnClaimItem,
             OpenLid, PlaySound)

public:
    void OnWillEnter() override;
    void OnDidEnter() override { OpenChest().Start(); }
    void OnWillLeave() override;
    void OnClaimItem() { ShowAnimateGainAndClose().Start(); }
    void OpenLid();
    static void PlaySound(std::string name);

protected:
    explicit ContestPrizePopup(Animator::Names openings = {"1st_open", "2nd_open", "3rd_open"}) : arrival(std::move(openings)) {}
    virtual size_t Opening() const { return Place(); } // which of them
    virtual Task<> Arrive();

private:
    Task<> OpenChest();
    Task<> SetDrawerToNormalSize(std::vector<Weak<RewardDrawer>>) override { return Task<>::Done(); }
    size_t Place() const { return size_t(std::clamp(Param().Rank(), 1, int(chests.size())) - 1); }

    std::string sound, says; // when it opens, and a text with his place in it
    Weak<Text> description;
    Weak<Image> medal;
    Animator arrival;
    std::vector<Weak<Animation>> chests; // by place
    Weak<Node> claimButton, rewardRoot;
};

}
