#pragma once

#include "game/data/RewardInfo.h"

/// The chests of an event whose ladder says in which the rewards of a step lie.
NAMED_ENUM(BoxType, Free, Premium1, Premium2, Premium3, LastBonus)

/// The steps that a count climbs. Each has a goal of its own, which begins where the one before is full.
struct RewardLadder
{
    struct Step
    {
        DESCRIBE_RECORD(Step, goal, rewards, premiumRewards, boxType)
        int goal = 0;
        RewardInfos rewards, premiumRewards; // the second only for those who have bought the season's pass
        BoxType boxType = BoxType::Free;
    };
    DESCRIBE_RECORD(RewardLadder, steps)
    std::vector<Step> steps;

    static RewardLadder Read(std::string_view resource);

    /// To be shown; the first for a number that none has. Throws when the ladder has no steps.
    const Step& GetTier(int tier) const;

    /// Of the step that is being filled; their number when all are full.
    int StepAt(int count) const;
    /// The same, but the last when all are full.
    int ShownStepAt(int count) const { return std::clamp(StepAt(count), 0, std::max(int(steps.size()) - 1, 0)); }
    int GoalBefore(int step) const; // what it takes to get there
    int TotalGoal() const { return GoalBefore(int(steps.size())); }
};
