/*
 * Pays the chests of a season one by one and settles the season when none is left closed.
 * PayTheRest() repeats ReceiveReward() without a screen, while ShowDuePopups() lets the event's
 * screen come first and pays what is still closed after it.
 */
#include "game/events/common/ChestEvent.h"

#include "game/levels/PlayerInfo.h"
#include "game/lobby/side_bar/SideBarController.h"

/// The last one ends the season for this player.
bool ChestEvent::ReceiveReward()
{
    if (AvailableRewardCount() == 0) return false;
    const int opened = RewardReceivedCount() + 1;
    return Pay(NextChest(), [&]
    {
        Progress().PaidSteps = opened;
        // The count never falls back: with first goals of 10 and 20, opening the second chest
        // lifts 12 to 30.
        Progress().Counted = std::max(Progress().Counted(), Ladder().GoalBefore(opened));
        if (IsComplete()) Season.Settle();
    });
}

bool ChestEvent::SettleIfNothingIsOwed()
{
    if (Phase() != SeasonPhase::Owing) return true;
    return AvailableRewardCount() == 0 && Season.Settle();
}

void ChestEvent::PayTheRest()
{
    if (Phase() != SeasonPhase::Owing) return;
    // A chest that cannot be paid ends the loop, which would otherwise try it forever.
    while (AvailableRewardCount() > 0 && ReceiveReward())
    {}
    SettleIfNothingIsOwed();
}

Task<> ChestEvent::ShowDuePopups()
{
    const bool isOwing = Phase() == SeasonPhase::Owing;
    if (isOwing) co_await ShowScreen();
    PayTheRest();
    co_await GainAnimateHelper::GainRewardsIfCan(Origin);
    if (!isOwing || Phase() == SeasonPhase::Owing) co_return;
    co_await SayGoodbye();
    SideBarController::RedrawAll();
}

void ChestEvent::Pretend(int earned, int opened, int counted, bool isOver)
{
    constexpr int season = 1;
    Custom::PlayerInfo::SetHighestClear(UnlockLevel);
    if (isOver) Season.Reset(season + 1);
    else Season.Pretend(season);
    using Number = KeptNumber;
    progress.emplace(
        LadderProgress{season, Number::InMemory(earned), Number::InMemory(earned), Number::InMemory(opened), Number::InMemory(counted)});
}
