/*
 * Sends three analytics events and keeps the saved numbers that they need. Joined stores the
 * player's level and counts the join; Finished and SeasonEnded subtract those stored levels from
 * the present one, so they mean something only after a Joined. The level at the last join has one
 * fixed key, while the other two values have a key for each season.
 */
#include "game/events/race/RaceLog.h"

#include "game/analytics/LogHelper.h"
#include "game/data/DataSyncTarget.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"

namespace Custom
{

static SavedValue<int> levelAtJoin{"BALLOON_RACE_USER_CLEARED_LEVEL_ON_LAST_RACE_START", InCloud};

// Without a season the events carry -1, while the two keys below clamp it to 0.
static int SeasonOf(const Race& race) { return race.CurrentSeason() ? race.CurrentSeason()->seasonNumber : -1; }
static ValueAt<int> LevelAtSeasonStart(int season)
{
    return ValueAt<int>(fmt::format("BALLOON_RACE_USER_CLEARED_LEVEL_ON_SEASON_{}_START", std::max(season, 0)));
}
static ValueAt<int> JoinCount(int season)
{
    return ValueAt<int>(fmt::format("BALLOON_RACE_USER_JOIN_COUNT_ON_SEASON_{}", std::max(season, 0)));
}

// These keys change with the season, so they are built anew whenever this runs, for the current
// season alone.
static const DataSyncTarget keepsTheCounts([](SyncDataContainer& container)
{
    const int season = SeasonOf(*Race::Instance());
    container.AddSyncData(LevelAtSeasonStart(season).Key, DataType::Int);
    container.AddSyncData(JoinCount(season).Key, DataType::Int);
});

void RaceLog::Joined(const Race& race)
{
    const int level = PlayerInfo::HighestClearedLevelIndex(), season = SeasonOf(race);
    const auto& group = race.CurrentGroup();
    levelAtJoin = level;
    JoinCount(season) += 1;
    // Only the first join of a season writes this. Joins at levels 40 and 52 leave 40 here, 52 in
    // levelAtJoin and a count of 2.
    if (!LevelAtSeasonStart(season).IsStored()) LevelAtSeasonStart(season) = level;
    LogHelper::SendCustomLog("balloonrace_join", {season, group ? group->groupId : "-", group ? int(group->itemDatas.size()) : 0,
                                                  group ? group->tier : -1, JoinCount(season)(), level});
}

// CurrentGroup must still be set. Joined at level 52 and now at 67, he is logged with 15 levels
// gained.
void RaceLog::Finished(const Race& race)
{
    const int level = PlayerInfo::HighestClearedLevelIndex(), season = SeasonOf(race);
    const auto& group = race.CurrentGroup();
    const auto mine = race.Mine(); // with the points that the service has not heard of
    LogHelper::SendCustomLog("balloonrace", {season, group->groupId, mine ? mine->rank : 0, group->tier, JoinCount(season)(), levelAtJoin(),
                                             level, level - levelAtJoin(), mine ? mine->score : 0});
}

// The keys come from CurrentSeason, so the season that ended must still be the current one there.
void RaceLog::SeasonEnded(const Race& race)
{
    const int level = PlayerInfo::HighestClearedLevelIndex(), season = SeasonOf(race);
    LogHelper::SendCustomLog("end_balloonrace", {season, JoinCount(season)(), level - LevelAtSeasonStart(season)(), level});
}

}
