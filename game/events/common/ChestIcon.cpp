/*
 * Draws a chest event's progress on its lobby icon and plays what was won since the last look.
 * ShowNewsOf() finds the icon and hands the old and new counts to Gain(), which fills the gauge
 * chest by chest. RedrawAsync() draws the resting state through Draw(), and isMoving keeps it from
 * disturbing a gauge that Gain() is still filling.
 */
#include "game/events/common/ChestIcon.h"

#include "game/analytics/NamedFailure.h"
#include "game/events/common/IconArrival.h"
#include "game/lobby/side_bar/SideBarController.h"

REGISTER(ChestIcon)

void ChestIcon::Initialize()
{
    EventIcon::Initialize();
    Event().HasNewChest = false;
}

Task<> ChestIcon::RedrawAsync()
{
    co_await EventIcon::RedrawAsync();
    if (!IsAlive()) co_return;
    open->SetActive(!CanShowLockIcon());
    if (!isMoving && CanShow()) NameFailure(event + "Icon.RedrawAsync :: ", [this] { Draw(Event().ShownCount()); });
}

void ChestIcon::DrawWaiting(int shown)
{
    const RewardLadder& ladder = Event().Ladder();
    // The steady one leaves out a chest that he has seen fill on the event's screen: that is offered by itself.
    const int seen = isSteady ? ladder.StepAt(Event().Progress().Counted()) : Event().RewardReceivedCount();
    const int full = std::max(ladder.StepAt(shown) - seen, 0);
    const bool isNews = isSteady && full > 0 && Event().HasNewChest;
    badge->Show(full);
    waiting->SetActive(isNews);
    gauge->GetNode().SetActive(!isNews);
}

void ChestIcon::Draw(int shown)
{
    DrawWaiting(shown);
    const RewardLadder& ladder = Event().Ladder();
    int step = ladder.ShownStepAt(shown);
    // With goals of 10 and 20, nothing opened and 10 shown, step 1 would give an empty gauge, 0 of
    // 20. One step back gives 10 of 10, so the waiting chest looks full.
    if (!isSteady && step > Event().RewardReceivedCount() && shown == ladder.GoalBefore(step)) --step; // just full, and still to be opened
    gauge->UpdateBarAsync(shown - ladder.GoalBefore(step), ladder.GetTier(step).goal, 0).Start();
}

Ptr<ChestIcon> ChestIcon::Of(const ChestEvent& event)
{
    if (!SideBarController::Controller) return nullptr;
    for (const Weak<SideBarIcon>& icon : SideBarController::Controller->SideBarIcons())
        if (auto* const found = dynamic_cast<ChestIcon*>(icon.IfAlive()); found && found->event == event.Name) return found;
    return nullptr;
}

Task<> ChestIcon::ShowNewsOf(const ChestEvent& event)
{
    if (!HasNewsOf(event)) co_return;
    const int from = event.ShownCount(), to = event.EarnedCount(), arriving = event.NewCount();
    // Noted before the animation and even when there is no icon, so the same news is not played
    // twice. The old count has to be read first.
    event.Progress().Shown = to;
    const Ref<ChestIcon> icon(Of(event).Get());
    if (icon && icon->GetNode().IsActive()) co_await icon->Gain(from, to, arriving);
}

/// Chest after chest fills up.
Task<> ChestIcon::Gain(int from, int to, int arriving)
{
    const Cancellation::Token token = WhileInUse();
    const RewardLadder& ladder = Event().Ladder();
    isMoving = true;
    co_await arrival->JumpIn(arriving);
    // From 5 to 25 with goals of 10 and 20, the first round goes from 5 to 10. A steady icon takes
    // half a second for it, bounces and stops there; the other goes on from 10 to 25 of the second
    // chest.
    for (int shown = from; shown < to && !token.IsCancelled();)
    {
        const int step = ladder.ShownStepAt(shown), before = ladder.GoalBefore(step), goal = ladder.GetTier(step).goal;
        const int next = std::min(to, before + goal);
        const float seconds = isSteady ? float(next - shown) / float(goal) : 0.5f;
        if (shown == before) gauge->UpdateBarAsync(0, goal, 0).Start(); // the last chest has left it full
        shown = next;
        gauge->GetNode().SetActive(true);
        waiting->SetActive(false);
        co_await gauge->UpdateBarAsync(shown - before, goal, seconds);
        if (token.IsCancelled()) break;
        const bool isFull = shown == before + goal;
        if (isFull) Event().HasNewChest = true;
        DrawWaiting(shown);
        if (!isFull || !isSteady) continue;
        co_await arrival->Bounce();
        break;
    }
    // Cleared before the redraw, since RedrawAsync() leaves the gauge alone while this is set.
    isMoving = false;
    if (!token.IsCancelled()) co_await RedrawAsync();
}
