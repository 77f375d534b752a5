/*
 * Loads the tables of cascading rates from JSON text and puts them in order: values are clamped
 * first, then rows are sorted upwards by their minimum, in the outer table and inside each row.
 * Both loaders go through LoadTable, which does this to the defaults as well.
 */
#include "game/rules/cascading/CascadingData.h"

#include "engine/core/Random.h"
#include "foundation/utility/JsonTextAssetLoader.h"

namespace Custom
{

/// The defaults where there is no such text. One that cannot be read fails, so that nobody takes the defaults for it.
template <class T> static T LoadTable(const std::string& name)
{
    T table;
    const auto text = Resources::Load<TextAsset>(name);
    if (text && !text->text.empty() && !Q7NModule::Utility::JsonTextAssetLoader<T>(name, {}).TryLoad(table))
        throw std::runtime_error(name + " cannot be read");
    table.SortAndValidate();
    return table;
}

CascadingByNarrownessData CascadingByNarrownessData::LoadText(const std::string& dataName)
{
    return LoadTable<CascadingByNarrownessData>(dataName);
}
CascadingByWinStreakData CascadingByWinStreakData::LoadFromText()
{
    return LoadTable<CascadingByWinStreakData>("CascadingByWinStreakData");
}

void CascadingRateByNarrowness::SortAndValidate()
{
    minRemainMissionRate = std::max(minRemainMissionRate, 0);
    std::ranges::stable_sort(rateByRemainMove, {}, &CascadingRateByRemainMoveOnNarrowness::minMove);
}

void CascadingByNarrownessData::SortAndValidate()
{
    // The rows come first because clamping changes the sort key: minima of -3 and 0 both become 0
    // and then keep the order they had.
    for (CascadingRateByNarrowness& row : data) row.SortAndValidate();
    std::ranges::stable_sort(data, {}, &CascadingRateByNarrowness::minRemainMissionRate);
}

void CascadingRateByWinStreak::CheckValidate()
{
    minWinStreak = std::max(minWinStreak, 0);
    // With braces std::minmax returns values, not references to the temporaries. A minRate of 30
    // with a maxRate of -5 turns into 0 and 30.
    std::tie(minRate, maxRate) = std::pair(std::minmax({std::max(minRate, 0), std::max(maxRate, 0)}));
}

int CascadingRateByWinStreak::GetRandomValue()
{
    CheckValidate();
    // The + 1 lets maxRate itself be drawn and keeps the two bounds apart when both rates are
    // equal.
    return Random::Range(minRate, maxRate + 1);
}

void CascadingRateByWinStreakByCurrentLevel::SortAndValidate()
{
    minLevel = std::max(minLevel, 1);
    for (CascadingRateByWinStreak& row : dataByWinStreak) row.CheckValidate();
    std::ranges::stable_sort(dataByWinStreak, {}, &CascadingRateByWinStreak::minWinStreak);
}

void CascadingByWinStreakData::SortAndValidate()
{
    for (CascadingRateByWinStreakByCurrentLevel& row : data) row.SortAndValidate();
    std::ranges::stable_sort(data, {}, &CascadingRateByWinStreakByCurrentLevel::minLevel);
}

void CascadingReduceBySpecialPieces::Validate()
{
    // A count of 0 becomes 1, and a rate of 150 becomes 100.
    minSpecialCount = std::max(minSpecialCount, 1);
    reduceRate = std::clamp(reduceRate, 0, 100);
}

}
