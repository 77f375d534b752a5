/*
 * Reads a ladder from JSON and converts between a total count and the steps it fills.
 */
#include "game/events/common/RewardLadder.h"

#include "engine/resources/Resources.h"
#include "foundation/utility/TimeTracker.h"
#include "game/Prelude.h"

RewardLadder RewardLadder::Read(std::string_view resource)
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get(std::string(resource));
    RewardLadder read;
    FromJson(read, ParseJson(Resources::ReadText(resource)));
    return read;
}

auto RewardLadder::GetTier(int tier) const -> const Step&
{
    if (tier >= 0 && tier < int(steps.size())) return steps[size_t(tier)];
    Assertion::Check(false, fmt::format("tier is not Valid! {}", tier));
    return steps.at(0);
}

int RewardLadder::StepAt(int count) const
{
    int step = 0;
    // With goals 5, 10 and 20, a count of 17 leaves 12, then 2, which is short of 20: step 2. A
    // count equal to a goal fills it.
    for (; step < int(steps.size()) && count >= steps[size_t(step)].goal; ++step) count -= steps[size_t(step)].goal;
    return step;
}

int RewardLadder::GoalBefore(int step) const
{
    int goal = 0;
    // With the same goals step 2 begins at 15; a step past the end gives the sum of all.
    for (int before = 0; before < std::min(step, int(steps.size())); ++before) goal += steps[size_t(before)].goal;
    return goal;
}
