#pragma once

#include "engine/core/Event.h"
#include "game/events/common/KeptNumber.h"
#include "game/events/common/Season.h"

#include <set>

/// How far the player has come in the seasons of one event: the last that he began, and the last that was settled. Beginning a season
/// settles those before it, so pay first what they still owe:
///
///     if (seasons.Owing()) { PayTheRest(); seasons.Settle(); }
///     if (seasons.PhaseNow() == SeasonPhase::MayBegin) seasons.Begin();
///
/// A start with the phone's date ahead may begin a later season. That one counts as not begun while it lies in the future, and the record
/// goes back to the present as soon as the server has told the time. Who keeps the number of a season elsewhere listens to WentBack.
class SeasonRecord : public Object
{
public:
    /// Which was begun last, and which was settled; -1 for none.
    struct Kept
    {
        KeptNumber begun, settled;
        /// Under the event's name.
        static Kept Under(const std::string& event, std::string_view begun = "Started", std::string_view settled = "Ended");
    };
    SeasonRecord(const std::string& event, Seasons seasons) : SeasonRecord(event, std::move(seasons), Kept::Under(event)) {}
    SeasonRecord(const std::string& event, Seasons seasons, Kept kept);

    Event<int> WentBack; // to this season, or to -1

    /// For tests: the others have no seasons.
    static inline std::optional<std::set<std::string>> OnlyEvents;
    static bool MayRun(const std::string& event) { return !OnlyEvents || OnlyEvents->contains(event); }

    /// The one on now. A season that was begun does not go away when the phone flies to where it begins tomorrow.
    std::optional<Season> Current() const;
    int CurrentIndex() const;
    std::optional<Season> Owing() const; // begun, over and not settled
    int LastBegun() const; // -1: none
    int LastSettled() const;

    virtual SeasonPhase PhaseOf(const Season& season) const;
    SeasonPhase PhaseNow() const;
    TimeSpan RemainTime() const; // of the current one; zero without
    /// Of the season with this number, or else of the current one. Where there is none, the earliest date there is.
    DateTime StartOf(int season = -1) const { return Datum(season).start; }
    DateTime EndOf(int season = -1) const { return Datum(season).end; }

    /// The number of the one after this, or of the first that begins within so many days; -1.
    virtual int NextIndex(int days) const;

    /// This one and, with it, all before it; or else the current one. False when none is on.
    virtual bool Begin(int season = -1);
    /// This one, or else the last that was begun, which may still be on. False when there is none.
    virtual bool Settle(int season = -1);
    /// As if neither this one nor a later had ever begun, and none had been settled.
    virtual void Reset(int season = 0);

    /// For pictures of the screens: this season is on, whatever the date, and the player has begun it.
    void Pretend(int season);

    const Seasons Dates;

private:
    Season Datum(int season) const;
    virtual void MissDatum(int season) const; // there is none with this number, or none is on
    virtual void MissNext() const;
    bool IsAhead(int index) const;
    int LatestOnTheCalendar() const;
    void GoBack();

    const std::string event;
    KeptNumber begunIndex, settledIndex;
    std::optional<Season> pretended;
};

/// The same for an event that wants to be sure: only the season that is on is begun, once; only the last begun is settled, once; and others
/// hear of it. One that was missed owes nothing, and the next is only one that there is.
class StrictSeasonRecord final : public SeasonRecord
{
public:
    StrictSeasonRecord(const std::string& event, Seasons seasons)
        : SeasonRecord(event, std::move(seasons), Kept::Under(event, "Active", "Finalized"))
    {}

    SeasonPhase PhaseOf(const Season& season) const override;
    int NextIndex(int days) const override;
    bool Begin(int season = -1) override;
    bool Settle(int season = -1) override;
    void Reset(int season = 0) override;

    Event<int> HasBegun, HasSettled, HasReset; // this season

private:
    void MissDatum(int season) const override;
    void MissNext() const override;
};
