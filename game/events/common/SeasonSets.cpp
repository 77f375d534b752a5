#include "game/events/common/SeasonSets.h"

using namespace Engine;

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
    return Season.Dates.At(end.AddSeconds(-1)).value().index + 1;
}

// ---- all runs

SeasonSets::SeasonSets(const std::string& event, std::vector<Ref<SeasonSet>> sets)
    : PlayingNumber(event + "_SeasonSet_PlayingSeasonSetNumber", InCloud, 0, Within<0, INT_MAX>), sets(std::move(sets))
{}

Ptr<SeasonSet> SeasonSets::Playing() const
{
    const size_t number = size_t(PlayingNumber());
    return number >= 1 && number <= sets.size() ? sets[number - 1].Get() : nullptr;
}

int SeasonSets::AvailableNumber() const
{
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
    PlayingNumber = AvailableNumber();
    if (const Ptr<SeasonSet> playing = Playing()) playing->ActivateSeason();
}

void SeasonSets::Reset()
{
    if (const Ptr<SeasonSet> playing = Playing()) playing->Season.Reset();
    PlayingNumber = 0;
}
