#include "game/events/hero_rush/HeroRushLog.h"

#include "game/analytics/LogHelper.h"
#include "game/data/Items.h"
#include "game/levels/PlayerInfo.h"
#include "game/Prelude.h"
#include "platform/store/Wallet.h"

namespace Custom
{

static SavedValue<int> lastStarted{"HeroRushLastStartedSeason", OnPhone, -1}, lastEnded{"HeroRushLastEndedSeasonLog", OnPhone, -1};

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
        const auto* item = Wallet::Get(id);
        if (item) counts += std::to_string(item->count);
        return item != nullptr;
    };
    for (const char* id : {"coin", "liner", "bomb", "honey_brush", "honey_stick", "minibomb"}) add(id);
    if (!add("heart_infinity")) add("heart");
    return counts;
}

void HeroRushLog::Started(const HeroRush& rush)
{
    constexpr int joined = 1;
    if (!IsNews(rush, lastStarted)) return;
    const auto& season = *rush.CurrentSeason();
    LogHelper::SendCustomLog("herorush", {joined, season.seasonNumber, rush.CurrentGroup()->groupId, rush.GetTier(season),
                                          PlayerInfo::HighestClearedLevelIndex()});
}

void HeroRushLog::Finished(const HeroRush& rush)
{
    if (!IsNews(rush, lastEnded)) return;
    const auto& season = *rush.CurrentSeason();
    const auto& group = rush.CurrentGroup();
    const auto mine = rush.Mine();
    LogHelper::SendCustomLog("herorush_result", {mine ? mine->rank : 0, mine ? mine->score : 0, season.seasonNumber, group->groupId,
                                                 int(group->itemDatas.size()), rush.GetTier(season), ItemCounts()});
}

}
