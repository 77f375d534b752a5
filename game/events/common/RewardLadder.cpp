#include "game/events/common/RewardLadder.h"

int RewardLadder::StepAt(int count) const
{
    int step = 0;
    for (; step < int(steps.size()) && count >= steps[size_t(step)].goal; ++step) count -= steps[size_t(step)].goal;
    return step;
}

int RewardLadder::GoalBefore(int step) const
{
    int goal = 0;
    for (int before = 0; before < std::min(step, int(steps.size())); ++before) goal += steps[size_t(before)].goal;
    return goal;
}
