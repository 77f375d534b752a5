#include "game/events/common/LadderCheats.h"

#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"

#include <fmt/ranges.h>

/// Of the season that is on, though the player may not have begun it.
static std::string StatusOf(const LadderEvent& event)
{
    const int last = event.Season.LastBegun(), season = event.Season.Current() ? event.Season.CurrentIndex() : last;
    const RewardLadder& ladder = event.LadderOf(season);
    if (ladder.steps.empty()) return "";
    const int earned = season == last ? event.Progress().Earned() : 0, at = ladder.ShownStepAt(earned);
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

static bool ShowRefusal(const std::string& why)
{
    MessageBoxAnim::ShowText(why, 2000, 1);
    return false;
}

/// The lobby may not have come to the season yet, or the player may have ended it already. False, and said why, when there is none for him.
static bool Open(LadderEvent& event)
{
    event.BeginUninvited();
    if (event.Phase() == SeasonPhase::Owing || event.Phase() == SeasonPhase::Settled) event.Season.Begin();
    switch (event.Phase())
    {
    case SeasonPhase::Running: return true;
    case SeasonPhase::Locked: return ShowRefusal(fmt::format("It begins once {} levels are cleared", event.UnlockLevel));
    default: return ShowRefusal("No season is on, or another event has its place");
    }
}

/// A negative count takes some away. What was paid for it stays the player's.
static void Earn(LadderEvent& event, int count)
{
    if (!Open(event)) return;
    if (count < 0) SetEarned(event.Progress(), std::max(event.Progress().Earned() + count, 0));
    else if (event.CanEarn()) event.Earn(count);
    else
    {
        ShowRefusal("All its steps are full. Go to a lower one first");
        return;
    }
    CheatElements::ShowInLobby();
}

PanelRow EarnCheat(LadderEvent& event)
{
    return PanelRow::Number("Earn", [&event](int count) { Earn(event, count); });
}

/// What the steps below hold counts as given. The panel stays open for the next one.
static void GoToStep(LadderEvent& event, int step)
{
    if (!Open(event)) return;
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
