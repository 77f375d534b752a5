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
    return fmt::format("{}, season {}\nCurrent Tier: {}\nAccumulated Mission: {}\nCurrent Mission: {}/{}\nReward: {}",
                       NameOf(event.Phase()), event.Season.LastBegun(), at, earned, earned - ladder.GoalBefore(at), step.goal,
                       fmt::join(rewards, "/"));
}

/// What the steps below hold counts as given.
static void GoToStep(LadderEvent& event, int step)
{
    step = std::clamp(step, 0, std::max(int(event.Ladder().steps.size()) - 1, 0));
    LadderProgress& progress = event.Progress();
    progress.PaidSteps = step;
    progress.Earned = event.Ladder().GoalBefore(step);
    progress.Shown = progress.Earned();
    progress.Counted = progress.Earned();
    CheatElements::ShowInLobby();
}

std::vector<PanelRow> LadderCheats(LadderEvent& event)
{
    return {
        PanelRow::Info([&event] { return StatusOf(event); }),
        PanelRow::Number("Earn",
                         [&event](int count)
    {
        event.Earn(count);
        CheatElements::ShowInLobby();
    }),
        PanelRow::Number("Go to tier", [&event](int step) { GoToStep(event, step); }),
        PanelRow::Buttons({{"Last tier", [&event] { GoToStep(event, int(event.Ladder().steps.size()) - 1); }},
                           {"Reset", [&event] { GoToStep(event, 0); }},
                           {"End the season",
                            [&event]
    {
        event.Season.Settle();
        CheatElements::ShowInLobby();
    }},
                           {"Begin the season anew",
                            [&event]
    {
        event.Season.Reset();
        CheatElements::ShowInLobby();
    }}}),
    };
}
