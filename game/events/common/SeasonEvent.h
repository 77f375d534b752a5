#pragma once

#include "engine/core/OrderedList.h"
#include "game/data/Dated.h"
#include "game/events/common/SeasonRecord.h"
#include "game/lobby/entry_tasks/EntryStep.h"
#include "game/rewards/GainAnimateHelper.h"

/// An event in seasons, as everything around it sees it. Each is one object that lives as long as the program:
///
///     static AppleEvent apples;
class SeasonEvent : public Object
{
public:
    /// The name is that of its stored values and its templates, and the place that of its payments in the economy log. So many levels must
    /// be cleared. An event with a stored record of its own says how its season lies in it.
    SeasonEvent(std::string name, std::string placeInLog, int unlockLevel, Seasons dates, std::optional<SeasonRecord::Kept> kept = {});

    /// What templates and tests know by its name. Throws when there is none.
    template <class E = SeasonEvent> static E& Of(std::string_view name) { return dynamic_cast<E&>(*Named(name)); }
    static std::vector<SeasonEvent*> All() { return all.Answers(); }

    virtual SeasonPhase Phase() const;
    virtual bool IsComplete() const { return false; } // all of the season's aims are reached
    virtual bool CanEarn() const { return false; } // a won level counts for it
    virtual std::string Dress(int /*season*/) const { return {}; } // the look of a season that is dressed for a holiday
    virtual bool IsShown() const; // in the lobby, though perhaps with a lock

    /// "ApplesMainPopup" and "ApplesStartPopup"; the second begins the season, or tells of the lock. An event may have more than popups.
    virtual void OpenMainPopup() const;
    virtual void OpenStartPopup() const;
    /// The lobby invites to one thing at a time. Who plays before it was this event's turn misses nothing: it counts, and he is invited
    /// all the same.
    void BeginUninvited();
    void BeginInvited(); // the season may have begun already
    void InviteAgain() { uninvitedSeason = Season.LastBegun(); } // for testers
    /// At each entry into the lobby: "ApplesEndPopup" when a season is over or complete; else the two above when one may begin.
    virtual Task<> ShowDuePopups();

    /// When an event has paid, be it in seasons or not. Tests compare it with what the player owns.
    static inline Event<const RewardInfos&> Paid;

    const std::string Name, PlaceInLog;
    const GainWhere Origin{Name}; // of what is still to be seen coming
    const int UnlockLevel;
    SeasonRecord Season;

protected:
    /// Books the rewards in the same frame as the mark that they were given, and holds them back from the bars until they are shown.
    /// False, with none of this done, when one of them cannot be given. An event with several purses adds which one to its place in the
    /// log.
    bool Pay(const RewardInfos& rewards, const std::function<void()>& markPaid, std::string_view purse = {}) const;

    /// Gives this event's due popups a place of their own among the lobby's steps.
    void ShowDuePopupsAt(EntryStep::Places places, std::source_location where = std::source_location::current());

private:
    bool IsInvitationDue() const;
    Task<> Invite() const;

    using List = OrderedList<SeasonEvent*()>;
    static Ptr<SeasonEvent> Named(std::string_view name);

    /// The season that is on, or the next; for lists of dates.
    std::optional<DatedRound> RoundAt(DateTime moment) const;

    static inline List all;
    List::Entry entry;
    decltype(Dated::Computed)::Entry listsDates;
    std::optional<EntryStep> ownStep;
    SavedValue<int> uninvitedSeason;
    static const EntryStep showsTheOthers;
};
