/*
 * Picks which run of an event is on, remembers which one is played, and counts the seasons over
 * the runs. Run numbers are places in the list counted from 1, with 0 for none. Activate stores
 * the number and begins that run's season; Playing then finds the run through the stored number
 * until Reset clears it.
 */
#include "game/events/common/SeasonSets.h"

bool SeasonSet::IsAvailable() const
{
    const DateTime now = PlayerPrefsHelper::Now();
    return FirstStart <= now && now <= LastEnd && IsQualified();
}

void SeasonSet::ActivateSeason()
{
    Season.Begin();
    OnSeasonActivated();
}

int SeasonSet::SeasonCount() const
{
    const std::optional<::Season> played = Season.LastBegun() < 0 ? Season.Current() : Season.Dates.Of(Season.LastBegun());
    const DateTime end = std::min(LastEnd, played ? played->end : PlayerPrefsHelper::Now());
    // An end is the first moment after a season, so one second less still lies in it. With numbers
    // from 0, the season numbered 4 makes 5.
    return Season.Dates.At(end.AddSeconds(-1)).value().index + 1;
}

// ---- all runs

SeasonSets::SeasonSets(const std::string& event, std::vector<Ref<SeasonSet>> sets)
    : sets(std::move(sets)), playingNumber(event + "_SeasonSet_PlayingSeasonSetNumber", OnPhone, 0, Within<0, INT_MAX>)
{}

/// On a phone that has only the seasons' records, from the cloud, it is the run in which a season has begun.
int SeasonSets::PlayingNumber() const
{
    if (playingNumber.IsStored()) return playingNumber();
    const auto begun = std::ranges::find_if(sets, [](const Ref<SeasonSet>& set) { return set->Season.LastBegun() >= 0; });
    return begun == sets.end() ? 0 : int(begun - sets.begin()) + 1;
}

Ptr<SeasonSet> SeasonSets::Playing() const
{
    const size_t number = size_t(PlayingNumber());
    return number >= 1 && number <= sets.size() ? sets[number - 1].Get() : nullptr;
}

int SeasonSets::AvailableNumber() const
{
    // Goes from the last run down, so of runs 2 and 3 both on it finds 3, and 0 when none is.
    int number = int(sets.size());
    while (number > 0 && !sets[size_t(number) - 1]->IsAvailable()) --number;
    return number;
}

bool SeasonSets::HasAvailableSeason() const
{
    return std::ranges::any_of(sets, [](const Ref<SeasonSet>& set) { return set->IsAvailable() && set->Season.Current(); });
}

int SeasonSets::SeasonCount() const
{
    int count = 0;
    for (const Ref<SeasonSet>& set : sets) count += set->SeasonCount();
    return count;
}

void SeasonSets::Activate()
{
    // Stored first, because Playing reads this number.
    playingNumber = AvailableNumber();
    if (const Ptr<SeasonSet> playing = Playing()) playing->ActivateSeason();
}

void SeasonSets::Reset()
{
    // The record is cleared before the number, without which Playing would no longer find the run.
    if (const Ptr<SeasonSet> playing = Playing()) playing->Season.Reset();
    playingNumber = 0;
}
