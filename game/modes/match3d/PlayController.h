#pragma once

#include "engine/core/Underway.h"
#include "game/modes/match3d/Tray.h"

namespace Custom::Match3D
{

/// Why a level has ended without a win; both may hold.
struct Defeat
{
    bool isTrayFull = false, isTimeOver = false;

    explicit operator bool() const { return isTrayFull || isTimeOver; }
};

/// Shows what the rules decide. What returns a Task is waited for.
class IPlayView
{
public:
    virtual ~IPlayView() = default;
    virtual Task<> FlyToTray(Ref<Tray::Item> item) = 0; // its slot may change on the way, and it may leave the tray
    virtual Task<> MoveToSlot(Ref<Tray::Item> item) = 0;
    virtual Task<> Match(Tray::Items three) = 0;
    virtual void SetMemoryShadow(int slot, bool isOn) = 0; // of what lies there
    virtual void SetWarning(bool isOn) = 0; // the last slot is the only one that is left

    // ---- what abilities do
    virtual Task<> ThrowBack(Ref<Tray::Item> item) = 0; // onto the heap
    virtual Task<> BringTime(int seconds) = 0; // which the countdown gets then
    virtual Task<> TakeAway(std::vector<Ref<Sweet>> sweets) = 0; // wherever they are
    virtual Task<> ShuffleHeap() = 0;
    virtual void ShowFrozen(bool isFrozen) = 0; // the countdown
    virtual void DropOntoHeap(Sweet& sweet) = 0; // that was not there before
};

/// The rules of a level. A tapped sweet flies into the tray, three of a kind go, and the goals count what flies. The level ends only when
/// nothing flies any more: so the last sweet still counts when the time runs out on its way.
class PlayController : public Object
{
public:
    enum class State { Waiting, Running, Won, Lost, Over };

    PlayController(Level level, IPlayView& view);

    const std::vector<Ref<Sweet>>& Sweets() const { return sweets; } // in the level's order
    const Tray& GetTray() const { return tray; }
    const std::vector<PieceCount>& Goals() const { return goals; } // what is still to be collected
    bool IsGoal(const Sweet& sweet) const { return GoalOf(sweet.kind) >= 0; }
    bool IsMissionCompleted() const; // all of them
    State GetState() const { return state; }
    Defeat WhyLost() const { return defeat; }

    /// Why the countdown stands still. It runs while nobody has a reason.
    enum class Pause : unsigned { Start = 1, Step = 2, Panel = 4 };
    void SetPaused(Pause reason, bool value);
    bool IsPaused() const { return pauses != 0; }
    bool IsPaused(Pause reason) const { return pauses & unsigned(reason); }
    void Begin(); // after the drop
    void Stop() { state = State::Over; } // for good: its view is no longer asked for anything
    double TimeLeft() const { return timeLeft; }
    int SecondsShown() const { return int(std::ceil(timeLeft)); }
    void AddTime(double seconds); // or takes some away
    void Freeze(double seconds); // that pass before the countdown goes on; several add up
    bool IsFrozen() const { return frozenLeft > 0; }

    bool IsBusy() const { return busy > 0 || !tray.IsStill(); } // something flies, slides or goes
    bool IsTimeOut() const { return timeLeft <= 0 && !InProcessingSteps(); } // and no more is on its way
    bool CanInput() const; // a finger lights up what it touches, also when the tray has no room
    bool CanTake(const Sweet& sweet) const;
    void Take(Sweet& sweet); // a tap; in vain when it cannot be taken

    /// What has to happen between two moves, such as a lesson: the countdown and the end of the level wait for it.
    void QueueStep(std::function<Task<>()> step, bool isLesson = false);
    bool InProcessingSteps() const { return IsPaused(Pause::Step); }
    bool CanShowTutorialSteps() const; // a lesson is still to begin

    /// Each frame, whatever lies over the level.
    void Update(float seconds);

    void ContinueGame(); // after a defeat, with a step queued that mends what has led to it

    Event<> Won, Lost; // once each time
    Event<int> SecondsChanged; // with what is shown
    Event<int> GoalChanged; // with its number: one less is missing
    Event<int> GoalReverted; // with its number: one more is missing again

    // ---- for abilities
    IPlayView& View() const { return view; }
    Task<> UseAbility(Ref<Ability> ability);
    bool HasEverUsedBooster() const { return hasEverUsedBooster; } // in this attempt
    Underway<int> LockInput() { return Underway(lockedInput); } // while it lives, no sweet can be taken
    int GoalOf(std::string_view kind) const; // its number; -1 when none wants this kind
    void ForceRemove(const Tray::Items& items); // from the tray; the others close up
    Tray::Items ForceRemoveMany(int count); // the last ones, which lie there until they are thrown back
    void Count(Sweet& sweet); // for its goal
    void OnRevert(Sweet& sweet); // it is in the heap again, and no longer counts
    void AddSpecial(std::string kind, Ref<Ability> ability); // which falls onto the heap

private:
    Task<> Play(Ref<Tray::Item> item);
    Task<> MatchThree(Tray::Items three);
    Task<> Release(Ref<Sweet> special);
    Task<> Slide(Ref<Tray::Item> item);
    void SlideAll();
    void PassTime(double seconds);
    Task<> TryQueueSteps();

    IPlayView& view; // outlives the controller
    std::vector<Ref<Sweet>> sweets;
    std::vector<PieceCount> goals;
    Tray tray;
    State state = State::Waiting;
    Defeat defeat;
    double timeLeft, frozenLeft = 0;
    double sinceTick = 0; // of the countdown
    unsigned pauses = unsigned(Pause::Start);
    int busy = 0; // flights, matches and abilities under way
    int lockedInput = 0;
    bool hasEverUsedBooster = false;

    struct AdditionalStep
    {
        std::function<Task<>()> activate;
        bool isLesson;
    };
    std::deque<AdditionalStep> additionalSteps;
};

}
