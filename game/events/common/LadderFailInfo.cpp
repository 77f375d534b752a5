#include "game/events/common/LadderFailInfo.h"

#include "game/events/common/LadderEvent.h"

using namespace Engine;

REGISTER(LadderFailInfo)
REGISTER(LadderGoalFailInfo)

bool LadderFailInfo::CanShow() const
{
    const LadderEvent& counting = SeasonEvent::Of<LadderEvent>(event);
    return counting.CanEarn() && counting.CollectedInLevel() > 0;
}

void LadderFailInfo::Redraw() { count->SetText(std::to_string(SeasonEvent::Of<LadderEvent>(event).CollectedInLevel())); }

bool LadderGoalFailInfo::CanShow() const
{
    const LadderEvent& counting = SeasonEvent::Of<LadderEvent>(event);
    const int earned = counting.Progress().Earned();
    return LadderFailInfo::CanShow() && counting.Ladder().StepAt(earned + counting.CollectedInLevel()) > counting.Ladder().StepAt(earned);
}

void LadderGoalFailInfo::Redraw()
{
    const LadderEvent& counting = SeasonEvent::Of<LadderEvent>(event);
    const int reached = counting.Ladder().steps.at(size_t(counting.Ladder().ShownStepAt(counting.Progress().Earned()))).goal;
    goal->SetText(fmt::format("{0}/{0}", reached));
}
