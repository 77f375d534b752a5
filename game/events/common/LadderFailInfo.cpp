/*
 * Two notices for giving up a level, which take their numbers from the climb named by the event.
 * The second also needs all that the first asks for.
 */
#include "game/events/common/LadderFailInfo.h"

#include "game/events/common/LadderClimb.h"

REGISTER(LadderFailInfo)
REGISTER(LadderGoalFailInfo)

bool LadderFailInfo::CanShow() const
{
    const LadderClimb& counting = LadderClimb::Of(event);
    return counting.CanEarn() && counting.CollectedInLevel() > 0;
}

void LadderFailInfo::Redraw() { count->SetText(std::to_string(LadderClimb::Of(event).CollectedInLevel())); }

bool LadderGoalFailInfo::CanShow() const
{
    const LadderClimb& counting = LadderClimb::Of(event);
    const int earned = counting.EarnedCount(), together = earned + counting.CollectedInLevel();
    // With a first goal of 10 and 7 earned, 4 collected show it, as StepAt(10) is 1, but 3 do not,
    // as StepAt(9) is still 0.
    return LadderFailInfo::CanShow() && counting.Ladder().StepAt(together - 1) > counting.Ladder().StepAt(earned);
}

void LadderGoalFailInfo::Redraw()
{
    const LadderClimb& counting = LadderClimb::Of(event);
    const int reached = counting.Ladder().GetTier(counting.Ladder().ShownStepAt(counting.EarnedCount())).goal;
    goal->SetText(fmt::format("{0}/{0}", reached));
}
