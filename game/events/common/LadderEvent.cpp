#include "game/events/common/LadderEvent.h"

using namespace Engine;

LadderProgress::LadderProgress(const std::string& event, int season)
    : Season(season), Earned(fmt::format("{}Mission_{}", event, season), InCloud, 0, Within<0, INT_MAX>),
      Shown(fmt::format("{}ShownMission_{}", event, season), InCloud, 0, Within<0, INT_MAX>),
      PaidSteps(fmt::format("{}LastGainRewardTier_{}", event, season), InCloud, 0, Within<0, INT_MAX>),
      Counted(fmt::format("{}CountedMission_{}", event, season), InCloud, 0, Within<0, INT_MAX>)
{}

LadderEvent::LadderEvent(std::string name, std::string placeInLog, int unlockLevel, Seasons dates)
    : SeasonEvent(std::move(name), std::move(placeInLog), unlockLevel, std::move(dates)), LadderClimb(Name),
      entersLevels(Custom::InGameEventController::Hooks, 0,
                   [this](Custom::InGameEventController& level)
{
    if (!CanEarn()) return;
    const Ref<Custom::CollectingHook> made = MakeHook();
    hook = made;
    if (made) level.AddInGameEvent(made);
}),
      countsWins(Custom::LevelRecords::Cleared, 50, [this](const Custom::GameEndResult&) { OnLevelWon(); })
{}

void LadderEvent::OnLevelWon()
{
    if (hook) Earn(CollectedInLevel());
}

LadderProgress& LadderEvent::Progress() const
{
    if (!progress || progress->Season != Season.LastBegun()) progress.emplace(Name, Season.LastBegun());
    return *progress;
}

void LadderEvent::Earn(int count)
{
    if (!CanEarn()) return;
    const int paid = Progress().PaidSteps();
    Progress().Earned = std::min(Progress().Earned() + count, Ladder().TotalGoal());
    PayFullSteps();
    OnEarned(Progress().PaidSteps() - paid);
}

void LadderEvent::PayFullSteps()
{
    for (int step = std::max(Progress().PaidSteps(), 0); step < Ladder().StepAt(Progress().Earned()); ++step)
        if (!Pay(Ladder().steps[size_t(step)].rewards, [&] { Progress().PaidSteps = step + 1; })) return;
}
