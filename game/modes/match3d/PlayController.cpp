/*
 * Decides what happens in a level and leaves all that is seen to an IPlayView, whose tasks it
 * awaits. Take puts a sweet into the tray and counts it at once; then Play waits for its flight,
 * MatchThree clears three of a kind, and SlideAll closes the gaps. Counters of what is under way
 * keep Update from ending the level before things have settled. Stop may come during a wait, so
 * Play, MatchThree and Slide look for State::Over before they go on.
 */
#include "game/modes/match3d/PlayController.h"

#include "game/modes/match3d/Ability.h"

namespace Custom::Match3D
{

Sweet::Sweet(std::string kind, Ref<Ability> ability) : kind(std::move(kind)), ability(std::move(ability)) {}
Sweet::~Sweet() = default;
bool Sweet::IsSpecial() const { return bool(ability); }

PlayController::PlayController(Level level, IPlayView& view) : view(view), goals(std::move(level.goals)), timeLeft(level.seconds)
{
    // An entry of one kind with a count of 3 becomes three sweets, each with a state of its own.
    for (const PieceCount& one : level.objects)
        for (int i = 0; i < one.count; ++i) sweets.push_back(New<Sweet>(one.kind));
}

// ---- the countdown

void PlayController::SetPaused(Pause reason, bool value)
{
    if (reason == Pause::Panel && IsPaused(reason) != value)
        Q7NLogger::Log("{}, {}", value ? "Pause" : "Resume", IsFrozen() ? "True" : "False");
    // Each reason is a bit, so the end of one leaves the others: with Start and Step set (1 | 2 =
    // 3), clearing Step leaves 1, and the countdown still stands.
    pauses = value ? pauses | unsigned(reason) : pauses & ~unsigned(reason);
}

void PlayController::Begin()
{
    SetPaused(Pause::Start, false);
    if (state == State::Waiting) state = State::Running;
}

void PlayController::AddTime(double seconds)
{
    timeLeft = std::max(timeLeft + seconds, 0.);
    SecondsChanged(SecondsShown());
}

void PlayController::Freeze(double seconds)
{
    if (!IsFrozen())
    {
        // What was gathered of a tick before the freeze must not be taken from it. A second freeze
        // only adds its seconds.
        sinceTick = 0;
        view.ShowFrozen(true);
    }
    frozenLeft += seconds;
}

/// In tenths of a second.
void PlayController::PassTime(double seconds)
{
    constexpr double tick = 0.1;
    sinceTick += seconds;
    if (sinceTick < tick) return;
    // Takes all that has gathered, not just a tenth: two frames of 0.07 pass nothing at first and
    // then 0.14 at once.
    const double passed = std::exchange(sinceTick, 0);
    if (IsFrozen())
    {
        frozenLeft -= passed;
        if (!IsFrozen()) view.ShowFrozen(false);
        return;
    }
    const int shown = SecondsShown();
    timeLeft = std::max(timeLeft - passed, 0.);
    // The shown second is rounded up, so going from 10.05 to 9.95 tells of a change from 11 to 10,
    // and going on to 9.85 tells of none.
    if (SecondsShown() != shown) SecondsChanged(SecondsShown());
}

// ---- the end

bool PlayController::IsMissionCompleted() const
{
    return std::ranges::all_of(goals, [](const PieceCount& goal) { return goal.count == 0; });
}

void PlayController::Update(float seconds)
{
    if (state != State::Running) return;
    if (IsPaused()) sinceTick = 0;
    else if (timeLeft > 0) PassTime(seconds);
    if (IsBusy() || InProcessingSteps()) return;
    // Asked before the defeat: when the last goal is met just as the time runs out or the tray
    // fills, the player wins.
    if (IsMissionCompleted())
    {
        state = State::Won;
        Won();
        return;
    }
    defeat = {tray.IsFull(), timeLeft <= 0};
    if (!defeat) return;
    // Set before the event, so that a handler may call ContinueGame at once and the level stays
    // Running.
    state = State::Lost;
    Lost();
}

void PlayController::ContinueGame()
{
    if (state == State::Lost) state = State::Running;
}

// ---- between two moves

void PlayController::QueueStep(std::function<Task<>()> step, bool isLesson)
{
    additionalSteps.push_back({std::move(step), isLesson});
    // One loop serves the whole queue. It sets Pause::Step as its first act, so a step that comes
    // while another runs is only appended, and the loop finds it.
    if (!InProcessingSteps()) TryQueueSteps().Start();
}

bool PlayController::CanShowTutorialSteps() const { return std::ranges::any_of(additionalSteps, &AdditionalStep::isLesson); }

Task<> PlayController::TryQueueSteps()
{
    SetPaused(Pause::Step, true);
    while (!additionalSteps.empty())
    {
        // A step queued after a defeat waits here until ContinueGame lets the level run again.
        co_await Frame.Until([this] { return state == State::Running || state == State::Over; });
        if (state == State::Over) co_return;
        // The local keeps the function alive until its task has ended, as a coroutine lambda reads
        // its captures from it. The step leaves the queue first, so CanShowTutorialSteps tells
        // only of lessons that have not begun.
        const AdditionalStep step = std::move(additionalSteps.front());
        additionalSteps.pop_front();
        co_await step.activate();
    }
    SetPaused(Pause::Step, false);
}

// ---- the goals

int PlayController::GoalOf(std::string_view kind) const
{
    const auto found = std::ranges::find(goals, kind, &PieceCount::kind);
    return found == goals.end() ? -1 : int(found - goals.begin());
}

void PlayController::Count(Sweet& sweet)
{
    const int goal = GoalOf(sweet.kind);
    if (goal < 0 || goals[size_t(goal)].count == 0) return; // it has said good-bye, and does so once
    Q7NLogger::Log("ZozirIrid.Match3DPlayView.OnAchieveMission");
    --goals[size_t(goal)].count;
    sweet.countedFor = goal;
    GoalChanged(goal);
}

/// Only what was counted is given back: there may be more of a kind than its goal asks for.
void PlayController::OnRevert(Sweet& sweet)
{
    sweet.state = Sweet::State::OnBoard;
    // The mark is wiped as it is read, so reverting the same sweet twice raises its goal only
    // once.
    const int goal = std::exchange(sweet.countedFor, -1);
    if (goal < 0) return;
    ++goals[size_t(goal)].count;
    GoalReverted(goal);
}

// ---- from the heap into the tray

bool PlayController::CanInput() const { return state == State::Running && !IsTimeOut() && !IsMissionCompleted() && lockedInput == 0; }

bool PlayController::CanTake(const Sweet& sweet) const
{
    // A special sweet needs no slot, as Release sets off its ability instead of putting it into
    // the tray.
    return CanInput() && sweet.state == Sweet::State::OnBoard && (tray.HasRoom() || sweet.IsSpecial());
}

void PlayController::Take(Sweet& sweet)
{
    if (!CanTake(sweet)) return;
    if (sweet.IsSpecial()) return Release(Ref<Sweet>(&sweet)).Start();
    // Changed before anything is awaited, so a second tap on the same sweet fails in CanTake.
    sweet.state = Sweet::State::InTray;
    const Ref<Tray::Item> item = tray.Add(Ref<Sweet>(&sweet));
    // The slots have to be settled before Play starts, because the view reads the item's slot as
    // the flight begins.
    SlideAll();
    Count(sweet);
    Play(item).Start();
}

Task<> PlayController::Play(Ref<Tray::Item> item)
{
    // Holds off the end of the level until this coroutine is done, including a match that the
    // landing leads to.
    const Underway flight(busy);
    co_await view.FlyToTray(item);
    if (state == State::Over) co_return;
    view.SetWarning(tray.IsWarning());
    // An ability may have taken the item out of the tray during its flight; then it neither lands
    // nor matches.
    if (item->hasLeft) co_return;
    item->hasLanded = true;
    view.SetMemoryShadow(item->slot, true);
    if (const Tray::Items three = tray.MatchOf(*item); !three.empty()) co_await MatchThree(three);
}

Task<> PlayController::MatchThree(Tray::Items three)
{
    co_await Frame.Until([three] { return std::ranges::all_of(three, [](const Ref<Tray::Item>& one) { return one->moves == 0; }); });
    // While the three came to rest, one of them may have left the tray, and the match is off.
    if (state == State::Over || std::ranges::any_of(three, [](const Ref<Tray::Item>& one) { return one->hasLeft; })) co_return;
    tray.Remove(three);
    view.SetWarning(tray.IsWarning());
    for (const Ref<Tray::Item>& one : three)
    {
        view.SetMemoryShadow(one->slot, false);
        one->sweet->state = Sweet::State::Collected;
    }
    co_await view.Match(three);
    if (state != State::Over) SlideAll();
}

/// What flies follows its slot by itself.
void PlayController::SlideAll()
{
    for (const auto& [item, former] : tray.AssignSlots())
    {
        if (former >= 0) view.SetMemoryShadow(former, false);
        if (item->hasLanded) Slide(item).Start();
    }
}

Task<> PlayController::Slide(Ref<Tray::Item> item)
{
    {
        // The scope gives the count back before the check below, which would otherwise find at
        // least 1 and never set the shadow. When two slides of one item overlap, only the last to
        // end sets it.
        const Underway move(item->moves);
        co_await view.MoveToSlot(item);
    }
    if (state != State::Over && !item->hasLeft && item->moves == 0) view.SetMemoryShadow(item->slot, true);
}

void PlayController::ForceRemove(const Tray::Items& items)
{
    tray.Remove(items);
    view.SetWarning(tray.IsWarning());
    for (const Ref<Tray::Item>& item : items) view.SetMemoryShadow(item->slot, false);
    SlideAll();
}

Tray::Items PlayController::ForceRemoveMany(int count)
{
    Tray::Items last = tray.All();
    // The cut is limited to what lies there: asking for 5 of 3 yields all three.
    last.erase(last.begin(), last.end() - std::min<std::ptrdiff_t>(count, std::ssize(last)));
    // Unlike ForceRemove, this leaves the shadows on and slides nothing, since the items stay in
    // their slots until the view throws them back.
    tray.Remove(last);
    view.SetWarning(tray.IsWarning());
    return last;
}

// ---- abilities

Task<> PlayController::UseAbility(Ref<Ability> ability)
{
    const Underway use(busy);
    hasEverUsedBooster = true;
    co_await ability->Run(*this);
}

Task<> PlayController::Release(Ref<Sweet> special)
{
    const Underway use(busy);
    special->state = Sweet::State::Destroyed;
    // Not awaited, so the sweet leaps away while its ability already runs.
    view.TakeAway({special}).Start();
    co_await special->ability->Run(*this);
}

void PlayController::AddSpecial(std::string kind, Ref<Ability> ability)
{
    // The list owns the new sweet before the view gets its reference, so the view may keep a plain
    // pointer to it.
    view.DropOntoHeap(*sweets.emplace_back(New<Sweet>(std::move(kind), std::move(ability))));
}

}
