#include "game/events/ultimate_sundae/UltimateSundaeUserData.h"

#include "game/analytics/ReadRecord.h"
#include "game/events/ultimate_sundae/UltimateSundae.h"

using Data = UltimateSundaeUserData;

/// A wrong date can begin a season that has not come. The record of the one before it lies beside it meanwhile, and is found as it was.
static SavedValue<Data> record{"ULTIMATE_SUNDAE_USER_DATA", InCloud}, recordBefore{"ULTIMATE_SUNDAE_USER_DATA_BEFORE", OnPhone};

// ---- two periods, and the weeks since the first season

static constexpr int WeeksOfFirstSummer = 3, FirstWeekAfterThePause = 5;

static int WeekOf(const Data& data)
{
    if (data.playingSeasonNumber < 1 || data.playingPeriodNumber < 1) return -1;
    const int weeks = std::min(data.playingSeasonNumber, 100'000) - 1; // it may come from the cloud
    return data.playingPeriodNumber == 1 ? std::min(weeks, WeeksOfFirstSummer - 1) : FirstWeekAfterThePause + weeks;
}

static Data NewOf(int week)
{
    Data data;
    if (week < 0) return data;
    const bool isFirstSummer = week < WeeksOfFirstSummer;
    data.playingPeriodNumber = isFirstSummer ? 1 : 2;
    data.playingSeasonNumber = std::max(isFirstSummer ? week : week - FirstWeekAfterThePause, 0) + 1;
    return data;
}

void Data::ReportDamage() { ReadRecord<Data>(ValueAt<std::string>(record.Key)(), "UltimateSundaeUserData.LoadOrCreate"); }

Data Data::Of(int season)
{
    for (const SavedValue<Data>* const kept : {&record, &recordBefore})
        if (const Data data = (*kept)(); WeekOf(data) == season) return data;
    return NewOf(season);
}

void Data::Change(int season, const std::function<void(Data&)>& change)
{
    Data data = Of(season);
    change(data);
    (WeekOf(record()) == season ? record : recordBefore) = data;
}

// ---- as the event knows it

static int CountOpened(const Data& data)
{
    const auto closed = std::ranges::find_if(data.rewardStatusList, [](int status) { return status != Data::Claim; });
    return int(closed - data.rewardStatusList.begin());
}

static void MarkChests(Data& data, int opened)
{
    const RewardLadder& ladder = Sundae().LadderOf(0);
    data.rewardStatusList.resize(ladder.steps.size());
    for (int step = 0; step < int(ladder.steps.size()); ++step)
    {
        const bool isCounted = ladder.GoalBefore(step + 1) <= data.popupTotalCollectCount;
        data.rewardStatusList[size_t(step)] = step < opened ? Data::Claim : isCounted ? Data::Reserve : Data::None;
    }
}

SeasonRecord::Kept Data::Seasons()
{
    const auto begin = [](int season)
    {
        if (season == WeekOf(record())) return;
        const Data next = Of(season);
        recordBefore = season < 0 ? Data() : record();
        record = next;
    };
    const auto settled = []
    {
        const Data data = record();
        const bool isSettled = data.hasReservedReset || CountOpened(data) >= int(Sundae().LadderOf(0).steps.size());
        return WeekOf(data) - (isSettled ? 0 : 1);
    };
    const auto settle = [](int season)
    {
        Data data = record();
        data.hasReservedReset = WeekOf(data) >= 0 && season >= WeekOf(data);
        record = data;
    };
    return {{[] { return WeekOf(record()); }, begin}, {settled, settle}};
}

LadderProgress Data::ProgressOf(int season)
{
    const auto number = [season](int Data::* count, std::function<void(Data&, int)> change)
    {
        return KeptNumber{[season, count] { return std::max(Of(season).*count, 0); },
                          [season, change](int value) { Change(season, [&](Data& data) { change(data, value); }); }};
    };
    return {season,
            number(&Data::totalCollectCount,
                   [](Data& data, int earned)
    {
        data.deltaCollectCount = std::max(earned - data.totalCollectCount, 0);
        data.totalCollectCount = earned;
    }),
            number(&Data::iconTotalCollectCount,
                   [](Data& data, int shown)
    {
        data.deltaCollectCount = 0;
        data.iconTotalCollectCount = shown;
    }),
            {[season] { return CountOpened(Of(season)); },
             [season](int opened) { Change(season, [opened](Data& data) { MarkChests(data, opened); }); }},
            number(&Data::popupTotalCollectCount, [](Data& data, int counted)
    {
        data.popupTotalCollectCount = counted;
        MarkChests(data, CountOpened(data));
    })};
}
