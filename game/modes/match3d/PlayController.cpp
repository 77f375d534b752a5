#include "game/modes/match3d/PlayController.h"

namespace Custom::Match3D
{

PlayController::PlayController(Level level, IPlayView& view) : view(view), goals(std::move(level.goals)), timeLeft(level.seconds)
{
    for (const PieceCount& one : level.objects)
        for (int i = 0; i < one.count; ++i) sweets.push_back(New<Sweet>(one.kind));
}

// ---- the countdown

void PlayController::SetPaused(Pause reason, bool value) { pauses = value ? pauses | unsigned(reason) : pauses & ~unsigned(reason); }

void PlayController::Begin()
{
    SetPaused(Pause::Start, false);
    if (state == State::Waiting) state = State::Running;
}

void PlayController::Update(float seconds)
{
    if (state != State::Running) return;
    if (!IsPaused() && timeLeft > 0)
    {
        const int shown = SecondsShown();
        timeLeft = std::max(timeLeft - seconds, 0.);
        if (SecondsShown() != shown) SecondsChanged(SecondsShown());
    }
    if (IsBusy() || IsPaused(Pause::Step)) return; // a lesson is heard to its end
    if (std::ranges::all_of(goals, [](const PieceCount& goal) { return goal.count == 0; }))
    {
        state = State::Won;
        Won();
        return;
    }
    defeat = {tray.IsFull(), timeLeft <= 0};
    if (!defeat) return;
    state = State::Lost;
    Lost();
}

// ---- the goals

int PlayController::GoalOf(const Sweet& sweet) const
{
    const auto found = std::ranges::find(goals, sweet.kind, &PieceCount::kind);
    return found == goals.end() ? -1 : int(found - goals.begin());
}

void PlayController::Count(Sweet& sweet)
{
    const int goal = GoalOf(sweet);
    if (goal < 0 || goals[size_t(goal)].count == 0) return;
    --goals[size_t(goal)].count;
    sweet.countedFor = goal;
    GoalChanged(goal);
}

/// Only what was counted: there may be more of a kind than its goal asks for.
void PlayController::GiveBack(Sweet& sweet)
{
    sweet.state = Sweet::State::OnBoard;
    const int goal = std::exchange(sweet.countedFor, -1);
    if (goal < 0) return;
    ++goals[size_t(goal)].count;
    GoalChanged(goal);
}

// ---- from the heap into the tray

bool PlayController::CanTake(const Sweet& sweet) const
{
    const bool isOver = (timeLeft <= 0 && !(pauses & unsigned(Pause::Start))) ||
                        std::ranges::all_of(goals, [](const PieceCount& goal) { return goal.count == 0; });
    return state == State::Running && !isOver && sweet.state == Sweet::State::OnBoard && tray.HasRoom();
}

void PlayController::Take(Sweet& sweet)
{
    if (!CanTake(sweet)) return;
    sweet.state = Sweet::State::InTray;
    const Ref<Tray::Item> item = tray.Add(Ref<Sweet>(&sweet));
    SlideAll();
    Count(sweet);
    Play(item).Start();
}

Task<> PlayController::Play(Ref<Tray::Item> item)
{
    const Underway flight(busy);
    co_await view.FlyToTray(item);
    if (state == State::Over) co_return;
    item->hasLanded = true;
    TrayChanged();
    if (const auto three = tray.MatchOf(*item); !three.empty()) co_await MatchThree(three);
}

Task<> PlayController::MatchThree(std::vector<Ref<Tray::Item>> three)
{
    co_await Frame.Until([three] { return std::ranges::all_of(three, [](const Ref<Tray::Item>& one) { return one->moves == 0; }); });
    if (state == State::Over) co_return;
    tray.Remove(three);
    for (const Ref<Tray::Item>& one : three) one->sweet->state = Sweet::State::Collected;
    TrayChanged();
    co_await view.Match(three);
    if (state == State::Over) co_return;
    SlideAll();
}

/// What flies follows its slot by itself.
void PlayController::SlideAll()
{
    for (const Ref<Tray::Item>& item : tray.AssignSlots())
        if (item->hasLanded) Slide(item).Start();
}

Task<> PlayController::Slide(Ref<Tray::Item> item)
{
    const Underway move(item->moves);
    co_await view.MoveToSlot(item);
}

Task<> PlayController::Continue()
{
    if (state != State::Lost) co_return;
    const Underway step(busy);
    state = State::Running;
    SetPaused(Pause::Step, true);
    if (std::exchange(defeat.isTrayFull, false))
    {
        const std::vector<Ref<Tray::Item>> all = tray.Items();
        tray.Remove(all);
        TrayChanged();
        co_await view.ReturnToHeap(all);
        if (state == State::Over) co_return;
        for (const Ref<Tray::Item>& one : all) GiveBack(*one->sweet);
    }
    if (std::exchange(defeat.isTimeOver, false))
    {
        co_await view.BringTime(int(timeLeft + SecondsOfContinue));
        if (state == State::Over) co_return;
        AddTime(SecondsOfContinue);
        SecondsChanged(SecondsShown());
    }
    SetPaused(Pause::Step, false);
}

}
