#pragma once

#include "game/events/common/SeasonRecord.h"

/// One run of an event, from a first day to a last, with a record of the seasons in it.
class SeasonSet : public Object
{
public:
    /// Its record is stored under the name, which is the run's own.
    SeasonSet(const std::string& name, Seasons dates, DateTime firstStart, DateTime lastEnd = DateTime::MaxValue())
        : FirstStart(firstStart), LastEnd(lastEnd), Season(name, std::move(dates))
    {}

    bool IsAvailable() const; // it is on, to its very last moment, and the player may take part
    void ActivateSeason();
    /// Up to the end of the season that is played. Throws when there is none at that time.
    int SeasonCount() const;

    const DateTime FirstStart, LastEnd;
    StrictSeasonRecord Season;

protected:
    virtual bool IsQualified() const { return true; }
    virtual void OnSeasonActivated() {}
};

/// The runs of an event, one after another. Where two overlap the later one counts. Which is played is stored, so that its rewards can
/// still be claimed when the next has begun:
///
///     if (sets.IsExpired() && NothingToClaim()) sets.Reset();
///     if (!sets.IsActivated() && sets.HasAvailableSeason()) sets.Activate();
class SeasonSets
{
public:
    SeasonSets(const std::string& event, std::vector<Ref<SeasonSet>> sets);

    int PlayingNumber() const; // from 1 on; 0: none
    Ptr<SeasonSet> Playing() const;
    bool IsActivated() const { return PlayingNumber() != 0; }
    bool IsExpired() const { return IsActivated() && PlayingNumber() != AvailableNumber(); }
    bool HasAvailableSeason() const;
    int SeasonCount() const; // of all runs

    void Activate(); // the run that is on, and its season
    void Reset();

private:
    int AvailableNumber() const;

    const std::vector<Ref<SeasonSet>> sets;
    SavedValue<int> playingNumber;
};
