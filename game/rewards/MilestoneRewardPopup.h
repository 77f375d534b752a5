#pragma once

#include "game/rewards/RewardFeastPopup.h"

struct MilestoneReward
{
    RewardInfos rewards;
    std::function<void()> markTaken; // runs in the frame in which they are booked
};

/// Celebrates a milestone of the map. The rewards are the player's from the moment it opens.
class MilestoneRewardPopup final : public Popup<MilestoneReward, Nothing, RewardFeastPopup>
{
    DESCRIBE(MilestoneRewardPopup, RewardFeastPopup)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;
};
