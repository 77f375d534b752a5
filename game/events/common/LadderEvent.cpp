/*
 * Runs the count of a ladder event from the level to the reward. Entering a level makes a hook, a
 * win earns what the hook has collected, and Earn at once pays the steps this fills. The lobby
 * calls PayFullSteps again for whatever is still unpaid. All counts go through Progress, which
 * follows the season begun last.
 */
#include "game/events/common/LadderEvent.h"

#include "game/levels/InterruptedLevel.h"
#include "game/lobby/NextToPlay.h"

LadderProgress LadderProgress::Under(const std::string& event, int season)
{
    const auto number = [&](std::string_view what) { return KeptNumber::Under(fmt::format("{}{}_{}", event, what, season)); };
    return {season, number("Mission"), number("ShownMission"), number("LastGainRewardTier"), number("CountedMission")};
}

LadderEvent::LadderEvent(std::string name, std::string placeInLog, int unlockLevel, Seasons dates, std::optional<SeasonRecord::Kept> kept)
    : SeasonEvent(std::move(name), std::move(placeInLog), unlockLevel, std::move(dates), std::move(kept)), LadderClimb(Name),
      entersLevels(Custom::InGameEventController::Hooks, 0,
                   [this](Custom::InGameEventController& level)
{
    // One that was begun in time and goes on after the season's end still has its count.
    const bool goesOn = GameSave::InterruptedLevel::IsWaiting() && Phase() == SeasonPhase::Owing;
    if (!CanEarn() && !goesOn) return;
    // The member is only Weak, so this Ref holds the new hook until the level has been given it.
    // An empty one clears the member too, and OnLevelWon then earns nothing.
    const Ref<Custom::CollectingHook> made = MakeHook();
    hook = made;
    if (made) level.AddInGameEvent(made);
}),
      countsWins(Custom::LevelRecords::Cleared, Custom::LevelRecords::Phase::Counts, [this](const Custom::GameEndResult&) { OnLevelWon(); })
{}

/// None begins for who has no level left to win.
SeasonPhase LadderEvent::Phase() const
{
    const SeasonPhase phase = SeasonEvent::Phase();
    return phase == SeasonPhase::MayBegin && !NextToPlay::IsAnyLevelLeft() ? SeasonPhase::Closed : phase;
}

void LadderEvent::OnLevelWon()
{
    if (hook) Earn(CollectedInLevel());
}

LadderProgress& LadderEvent::Progress() const
{
    // A new season replaces the whole record, so a reference taken from Progress before that must
    // not be used after it.
    if (const int season = Season.LastBegun(); !progress || progress->Season != season) progress.emplace(ProgressOf(season));
    return *progress;
}

void LadderEvent::PretendSteps(int count)
{
    Season.Pretend(0);
    Progress().Earned = Ladder().GoalBefore(count);
}

void LadderEvent::Earn(int count)
{
    if (!CanEarn()) return;
    const int paid = Progress().PaidSteps();
    Progress().Earned = std::min(Progress().Earned() + count, MostEarned());
    PayFullSteps();
    OnEarned(Progress().PaidSteps() - paid);
}

void LadderEvent::PayFullSteps()
{
    if (Phase() != SeasonPhase::Running && Phase() != SeasonPhase::Owing) return;
    // With 1 step paid and 3 full, this pays steps 1 and 2, counted from zero. The callback moves
    // PaidSteps on one by one, and a refused payment ends the loop, so no later step is paid ahead
    // of it.
    for (int step = std::max(Progress().PaidSteps(), 0); step < Ladder().StepAt(Progress().Earned()); ++step)
        if (!Pay(Ladder().steps[size_t(step)].rewards, [&] { Progress().PaidSteps = step + 1; })) return;
}

/// Before the banners show what has come.
const EntryStep LadderEvent::paysInTheLobby(
    "LadderSteps", {.First = EntryPhase::Events + 60, .FromLevel = EntryPhase::Owed + 60, .InPlace = EntryPhase::Owed + 60}, []() -> Task<>
{
    for (SeasonEvent* const event : All())
        if (auto* const ladder = dynamic_cast<LadderEvent*>(event)) ladder->PayFullSteps();
    co_return;
});
