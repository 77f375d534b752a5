#pragma once

#include "game/data/DataSyncTarget.h"
#include "game/events/common/CollectingHook.h"
#include "game/events/common/LadderClimb.h"
#include "game/events/common/SeasonEvent.h"
#include "game/levels/LevelRecords.h"

/// What the player has done in one season of a ladder event. It only grows. A season that comes twice, since somebody has set the date,
/// finds all as it was.
struct LadderProgress
{
    static LadderProgress Under(const std::string& event, int season); // keys of its own

    const int Season;
    KeptNumber Earned, Shown; // what was counted, and how much of it the lobby has shown
    KeptNumber PaidSteps;
    KeptNumber Counted; // before the player's eyes, where the event's own screen counts up what he has won
};

/// An event in which won levels collect something, and the collected climbs a ladder of rewards. A step is paid in the frame that wins the
/// level; what is seen of it later is only shown. Of its own an event has the dates, the steps and a hook that counts on the board. One
/// whose player opens his rewards himself is a ChestEvent.
class LadderEvent : public SeasonEvent, public LadderClimb
{
public:
    using SeasonEvent::Of;

    LadderEvent(std::string name, std::string placeInLog, int unlockLevel, Seasons dates, std::optional<SeasonRecord::Kept> kept = {});

    SeasonPhase Phase() const override;
    virtual const RewardLadder& LadderOf(int season) const = 0;
    const RewardLadder& Ladder() const override { return LadderOf(IsToCome() ? Season.CurrentIndex() : Season.LastBegun()); }
    LadderProgress& Progress() const; // of the season that was begun last
    /// Never more than fills the ladder, though the record may say so: it can come from another phone, or from when the goals were higher.
    int EarnedCount() const override { return IsToCome() ? 0 : std::min(Progress().Earned(), Ladder().TotalGoal()); }
    int ShownCount() const override { return IsToCome() ? 0 : Progress().Shown(); }
    void MarkShown(int count) override { Progress().Shown = count; }

    bool IsComplete() const override { return EarnedCount() >= Ladder().TotalGoal(); }
    bool CanEarn() const override { return Phase() == SeasonPhase::Running && Progress().Earned() < Ladder().TotalGoal(); }
    void Earn(int count);
    int CollectedInLevel() const override { return hook ? hook->CollectedCount() : 0; }
    void Explain() const override { OpenStartPopup(); }
    void PretendSteps(int count) override;

protected:
    virtual void OnEarned(int paidSteps) {} // by a won level, or a tester
    bool IsInLevel() const { return bool(hook); } // which counts
    virtual int MostEarned() const { return Ladder().TotalGoal(); } // what a level brings beyond it is not counted
    virtual Ref<Custom::CollectingHook> MakeHook() const { return {}; } // for one level; an event that counts wins has none
    virtual void OnLevelWon(); // earns what the hook has counted; an event that counts wins earns them here
    /// That are not paid yet. A win does it, and the lobby when the goals have become lower since.
    virtual void PayFullSteps();
    virtual LadderProgress ProgressOf(int season) const { return LadderProgress::Under(Name, season); }

    mutable std::optional<LadderProgress> progress; // of the season that it was asked for last

private:
    /// A season is on that the player has not begun. What he sees of it is its own, not what the last one has left.
    bool IsToCome() const { return Phase() == SeasonPhase::MayBegin || Phase() == SeasonPhase::Locked; }

    Weak<Custom::CollectingHook> hook;
    decltype(Custom::InGameEventController::Hooks)::Entry entersLevels;
    decltype(Custom::LevelRecords::Cleared)::Entry countsWins;
    static const EntryStep paysInTheLobby;
    const DataSyncTarget declaresTheSeason{[this](SyncDataContainer&) { Progress(); }};
};
