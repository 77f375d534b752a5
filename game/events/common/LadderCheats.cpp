#include "game/events/common/LadderCheats.h"

#include "game/Prelude.h"

#include <fmt/ranges.h>

using namespace Engine;

static std::string StatusOf(const LadderEvent& event)
{
    const RewardLadder& ladder = event.Ladder();
    if (ladder.steps.empty()) return "";
    const int earned = event.Progress().Earned(), at = ladder.ShownStepAt(earned);
    const RewardLadder::Step& step = ladder.steps[size_t(at)];
    std::vector<std::string> rewards;
    for (const RewardInfo& reward : step.rewards) rewards.push_back(fmt::format("{}:{}", reward.itemId, reward.count));
    return fmt::format("Current Tier: {}\nAccumulated Mission: {}\nCurrent Mission: {}/{}\nReward: {}", at, earned,
                       earned - ladder.GoalBefore(at), step.goal, fmt::join(rewards, "/"));
}

/// The lobby has nothing of it left to show.
static void SetEarned(LadderProgress& progress, int count)
{
    progress.Earned = count;
    progress.Shown = count;
    progress.Counted = count;
}

/// A negative count takes some away. What was paid for it stays the player's.
static void Earn(LadderEvent& event, int count)
{
    event.BeginUninvited(); // the lobby may not have come to it yet
    if (count < 0) SetEarned(event.Progress(), std::max(event.Progress().Earned() + count, 0));
    else event.Earn(count);
    CheatElements::ShowInLobby();
}

PanelRow EarnCheat(LadderEvent& event)
{
    return PanelRow::Number("Earn", [&event](int count) { Earn(event, count); });
}

/// What the steps below hold counts as given. The panel stays open for the next one.
static void GoToStep(LadderEvent& event, int step)
{
    event.BeginUninvited();
    step = std::clamp(step, 0, std::max(int(event.Ladder().steps.size()) - 1, 0));
    event.Progress().PaidSteps = step;
    SetEarned(event.Progress(), event.Ladder().GoalBefore(step));
}

std::vector<PanelRow> LadderCheats(LadderEvent& event)
{
    return {
        PanelRow::Info([&event] { return StatusOf(event); }),
        EarnCheat(event),
        PanelRow::Number("Go to tier", [&event](int step) { GoToStep(event, step); }),
        PanelRow::Buttons({{"Last tier", [&event] { GoToStep(event, int(event.Ladder().steps.size()) - 1); }},
                           {"Reset", [&event] { GoToStep(event, 0); }},
                           {"Show the popups again", [&event] { event.InviteAgain(); }}}),
    };
}
