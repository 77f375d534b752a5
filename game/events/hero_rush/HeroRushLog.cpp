/*
 * Sends analytics one event when the player is in a group and one when his rush is finished. Both
 * pass through the same gate, which compares the season's number with the last one reported and
 * keeps it on the phone, so repeated calls and restarts add no second event. HeroRush calls the
 * first on each change, and the second when the end is confirmed.
 */
#include "game/events/hero_rush/HeroRushLog.h"

#include "game/analytics/LogHelper.h"
#include "game/data/Items.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "platform/store/Wallet.h"

namespace Custom
{

static SavedValue<int> lastStarted{"HeroRushLastStartedSeason", OnPhone, -1}, lastEnded{"HeroRushLastEndedSeasonLog", OnPhone, -1};

// It answers and remembers in one go, so ask it last: a true answer uses up the season's one
// report. Without a group or a season it leaves the mark alone, and a later call can still report.
static bool IsNews(const HeroRush& rush, SavedValue<int>& last)
{
    if (!rush.CurrentGroup() || !rush.CurrentSeason() || last() == rush.CurrentSeason()->seasonNumber) return false;
    last = rush.CurrentSeason()->seasonNumber;
    return true;
}

/// What he owns, one number after the other.
static std::string ItemCounts()
{
    using Q7NPlatform::Store::Wallet;
    std::string counts;
    const auto add = [&counts](std::string_view id)
    {
        if (const auto* item = Wallet::Get(id)) counts += std::to_string(item->count);
    };
    for (const char* id : {"coin", "liner", "bomb", "honey_brush", "honey_stick", "minibomb"}) add(id);
    // A count of 0 also goes out as endless hearts. The plain hearts are sent only if that entry
    // is absent or negative.
    const auto* endless = Wallet::Get("heart_infinity");
    add(endless && endless->count >= 0 ? "heart_infinity" : "heart");
    return counts;
}

/// 1: he is in; 0: no more groups are made; 2: nobody is let in any more; 3: he may still join.
static int JoinState(const HeroRush& rush)
{
    if (rush.Mine()) return 1;
    // Asked before the deadline for joining, so once both have passed the answer is 0, not 2.
    if (rush.TimeUntil(&HeroRush::Season::lastTimeToCreateTable) < TimeSpan()) return 0;
    return rush.TimeUntil(&HeroRush::Season::lastTimeToJoin) < TimeSpan() ? 2 : 3;
}

void HeroRushLog::Started(const HeroRush& rush)
{
    // CanPlay stands before IsNews, or a moment without network would mark the season as reported
    // with nothing sent.
    if (!rush.CanPlay() || !IsNews(rush, lastStarted)) return;
    const auto& season = *rush.CurrentSeason();
    LogHelper::SendCustomLog("herorush", {JoinState(rush), season.seasonNumber, rush.CurrentGroup()->groupId, rush.GetTier(season),
                                          PlayerInfo::HighestClearedLevelIndex()});
}

void HeroRushLog::Finished(const HeroRush& rush)
{
    const auto mine = rush.Mine();
    if (!mine || !IsNews(rush, lastEnded)) return;
    const auto& season = *rush.CurrentSeason();
    const auto& group = rush.CurrentGroup();
    LogHelper::SendCustomLog("herorush_result", {mine->rank, mine->score, season.seasonNumber, group->groupId, int(group->itemDatas.size()),
                                                 rush.GetTier(season), ItemCounts()});
}

}
