#pragma once

#include "game/modes/match3d/Tray.h"

namespace Custom::Match3D
{

/// Why a level has ended without a win; both may hold.
struct Defeat
{
    bool isTrayFull = false, isTimeOver = false;

    explicit operator bool() const { return isTrayFull || isTimeOver; }
};

/// Counts something that is under way, however it ends.
struct Underway
{
    explicit Underway(int& count) : count(count) { ++count; }
    ~Underway() { --count; }
    Underway(const Underway&) = delete;
    int& count;
};

/// Shows what the rules decide. What returns a Task is waited for.
class IPlayView
{
public:
    virtual ~IPlayView() = default;
    virtual Task<> FlyToTray(Ref<Tray::Item> item) = 0; // its slot may change on the way
    virtual Task<> MoveToSlot(Ref<Tray::Item> item) = 0;
    virtual Task<> Match(std::vector<Ref<Tray::Item>> three) = 0;
    virtual Task<> ReturnToHeap(std::vector<Ref<Tray::Item>> items) = 0;
    virtual Task<> BringTime(int secondsThen) = 0; // that the countdown is about to have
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
    bool IsGoal(const Sweet& sweet) const { return GoalOf(sweet) >= 0; }
    State GetState() const { return state; }
    Defeat WhyLost() const { return defeat; }

    /// Why the countdown stands still. It runs while nobody has a reason.
    enum class Pause : unsigned { Start = 1, Step = 2, Panel = 4, Background = 8 };
    void SetPaused(Pause reason, bool value);
    bool IsPaused() const { return pauses != 0; }
    bool IsPaused(Pause reason) const { return pauses & unsigned(reason); }
    void Begin(); // after the drop and the lesson
    void Stop() { state = State::Over; } // for good: its view is no longer asked for anything
    double TimeLeft() const { return timeLeft; }
    int SecondsShown() const { return int(std::ceil(timeLeft)); }
    void AddTime(double seconds) { timeLeft += seconds; }

    bool IsBusy() const { return busy > 0 || !tray.IsStill(); } // something flies, slides or goes
    bool CanTake(const Sweet& sweet) const;
    void Take(Sweet& sweet); // a tap; in vain when it cannot be taken

    /// Each frame, whatever lies over the level.
    void Update(float seconds);

    /// After a defeat: mends all that has led to it. A full tray goes back to the heap, and a level without time gets some.
    Task<> Continue();
    static constexpr double SecondsOfContinue = 30;

    Event<> Won, Lost; // once each time
    Event<int> SecondsChanged; // with what is shown
    Event<int> GoalChanged; // with its number
    Event<> TrayChanged;

private:
    Task<> Play(Ref<Tray::Item> item);
    Task<> MatchThree(std::vector<Ref<Tray::Item>> three);
    Task<> Slide(Ref<Tray::Item> item);
    void SlideAll();
    int GoalOf(const Sweet& sweet) const;
    void Count(Sweet& sweet);
    void GiveBack(Sweet& sweet);

    IPlayView& view; // outlives the controller
    std::vector<Ref<Sweet>> sweets;
    std::vector<PieceCount> goals;
    Tray tray;
    State state = State::Waiting;
    Defeat defeat;
    double timeLeft;
    unsigned pauses = unsigned(Pause::Start);
    int busy = 0; // flights, matches and continues under way
};

}
