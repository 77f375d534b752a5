#pragma once

#include "game/Prelude.h"
#include "platform/notifications/PushBase.h"

/// What a notification says. The texts are in Localization/Pushes.json.
NAMED_ENUM(PushMessageKey, UltimateSundaeStart, UltimateSundaeEnd, DailyReward1, DailyReward2, DailyReward3, DailySpin1, DailySpin2,
           DailySpin3, ZurIvoreStarted, ZurIvorePlaying, ZurIvoreEndSoon, HeartFull1, HeartFull2, HeartFull3, HeartAdded, Comeback3,
           Comeback4, Comeback5, Comeback6, Comeback7, Comeback10, Comeback14, Comeback21, Comeback28, InstallPush1, InstallPush2,
           DailyTrick1, DailyTrick2, SeasonPassStart, SeasonPassEndSoon1, SeasonPassEndSoon2, SeasonPassEndSoon3, SeasonPassEndSoon4,
           EndlessTreasureStartSoon, EndlessTreasureEndSoon, BalloonRaceNotJoined, BalloonRaceEndSoon, HeroRushEndSoon, ChristmasBundle1,
           ChristmasBundle2, ChristmasBundle3, TeamCandyJarHasTeam, TeamCandyJarNotJoined, TeamCandyJarCollectCandies1,
           TeamCandyJarAllCleared, TeamCandyJarCollectCandies2, DailyDiceQuest)

/// Puts a notification into the player's language. One without a text is reported, and gets a time that is long past.
class PushInfoFactory
{
public:
    using PushInfo = Q7NModule::PushCenter::PushInfo;
    using Replacements = std::vector<std::pair<std::string, std::string>>; // made in title and text, one after the other

    static PushInfo Create(const std::string& key, DateTime time, const Replacements& replaceTextDic = {});
    static PushInfo Create(PushMessageKey key, DateTime time, const Replacements& replaceTextDic = {});
    static PushInfo CreateAnyOf(std::initializer_list<PushMessageKey> keys, DateTime time);

    static std::string GetTitleKey(std::string_view key) { return fmt::format("Custom_Push_{0}_Title", key); }
    static std::string GetDescriptionKey(std::string_view key) { return fmt::format("Custom_Push_{0}_Description", key); }

private:
    static PushInfo CreateInternal(const std::string& key, std::string title, std::string desc, DateTime dateTime);
};
