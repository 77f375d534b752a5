#include "game/events/common/LadderCheats.h"

#include "game/Prelude.h"

#include <fmt/ranges.h>

using namespace Engine;

Season SeasonForTesters(const SeasonEvent& event)
{
    constexpr int days = 60;
    if (const std::optional<Season> current = event.Season.Current()) return *current;
    return event.Season.Dates.Of(event.Season.NextIndex(days)).value_or(Season());
}

std::string DatesOf(const Season& season)
{
    return season.index < 0 ? "no season soon" : season.start.ToString("yy/MM/dd") + " - " + season.end.ToString("yy/MM/dd");
}

static std::string SeasonOf(const LadderEvent& event)
{
    return fmt::format("{}, {}", NameOf(event.Phase()), DatesOf(SeasonForTesters(event)));
}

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
        PanelRow::Info([&event] { return SeasonOf(event); }),
        PanelRow::Info([&event] { return StatusOf(event); }),
        PanelRow::Number("Earn", [&event](int count) { Earn(event, count); }),
        PanelRow::Number("Go to tier", [&event](int step) { GoToStep(event, step); }),
        PanelRow::Buttons({{"Last tier", [&event] { GoToStep(event, int(event.Ladder().steps.size()) - 1); }},
                           {"Reset", [&event] { GoToStep(event, 0); }},
                           {"Show the popups again", [&event] { event.InviteAgain(); }},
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
