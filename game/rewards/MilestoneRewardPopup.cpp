/*
 * Names the highest cleared level, books the milestone's rewards as the popup opens, and lays them
 * out if that succeeds.
 */
#include "game/rewards/MilestoneRewardPopup.h"

#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"

REGISTER(MilestoneRewardPopup)

void MilestoneRewardPopup::OnWillEnter()
{
    desc->SetText(Localized("MILESTONE_REACHED", Custom::PlayerInfo::HighestClearedLevelIndex()));
    // The order matters: an empty list is reported and not claimed, and a claim that fails leaves
    // nothing laid out.
    if (Assertion::Check(!Param().rewards.empty(), "(MilestoneRewardPopup) rewards is null") &&
        RewardManager::Claim({Param().rewards, "milestone", GainWhere::MilestoneReward}, Param().markTaken))
        SetRewards(Param().rewards, GainWhere::MilestoneReward);
}

auto MilestoneRewardPopup::Samples() const -> std::vector<Sample>
{
    const MilestoneReward milestone{
        {RewardInfo::Coin(1000), RewardInfo::Line(1), RewardInfo::Bomb(1), RewardInfo::Rainbow(1), RewardInfo::HeartInfinite(60)}};
    return {Sample(milestone, [] { Custom::PlayerInfo::UpdateFirstTryObject(100, true); })};
}
