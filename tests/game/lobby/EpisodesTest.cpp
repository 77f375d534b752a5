/*
 * Tests how levels are grouped into themes and episodes, and what belongs to each: names,
 * pictures, seasons and chests. The first two tests feed fixed tables and dates to plain
 * functions. The others run the game with a number of levels cleared, wait for the lobby and then
 * question LevelEpisodeData, whose answers follow from the real theme table, the player's progress
 * and the clock.
 */
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/levels/SeasonThemeHelper.h"
#include "tests/GameTest.h"

namespace
{

using namespace Custom;
using Episodes = GameTest;

TEST(ThemeTable, TellsWhereALevelStands)
{
    const ThemeInfo table =
        ThemeInfo::Read(R"({"DrawInfos": [{"DisplayName": "A", "LevelCount": 20}, {"DisplayName": "A", "LevelCount": 30},
        {"DisplayName": "B", "LevelCount": 25}, {"LevelCount": 5}, {"DisplayName": "A", "LevelCount": 10}]})");
    EXPECT_EQ(table.MaxLevel, 90);
    // The counts 20, 30, 25, 5 and 10 make the themes begin at levels 1, 21, 51, 76 and 81.
    // Neighbours with the same name share an episode, and the unnamed entry belongs to the one
    // before it, so the last "A" is episode 3. Level 95 lies past the total of 90 and stays in the
    // last theme, at 95 - 80 = 15.
    for (const auto [level, theme, position, episode] : {std::array{0, 0, 0, 1},
                                                         {20, 0, 20, 1},
                                                         {21, 1, 1, 1},
                                                         {50, 1, 30, 1},
                                                         {51, 2, 1, 2},
                                                         {76, 3, 1, 2},
                                                         {81, 4, 1, 3},
                                                         {95, 4, 15, 3}})
    {
        EXPECT_EQ(table.GetDrawInfoFromLevelIndex(level)->ZeroBasedEpisodeIndex, theme) << level;
        EXPECT_EQ(table.GetOneBasedLevelIndexInTheme(level), position) << level;
        EXPECT_EQ(table.GetEpisodeNumber(level), episode) << level;
    }
    // A total without the list of themes is no table, so reading it throws.
    EXPECT_ANY_THROW(ThemeInfo::Read(R"({"MaxLevel": 40})"));
}

TEST(Seasons, BeginAndEndOnTheirDays)
{
    using enum SeasonThemeHelper::Theme;
    // The dates sit on both sides of the season changes. 2028 is a leap year, so 29 February
    // exists and must still be Valentine.
    for (const auto& [month, day, theme] : {std::tuple{1, 31, Normal},
                                            {2, 1, Valentine},
                                            {2, 29, Valentine},
                                            {3, 1, Normal},
                                            {9, 25, Normal},
                                            {9, 26, Halloween},
                                            {10, 31, Halloween},
                                            {11, 1, Thanksgiving},
                                            {12, 1, Christmas},
                                            {12, 31, Christmas}})
        EXPECT_EQ(SeasonThemeHelper::ThemeOn(DateTime(2028, month, day)), theme) << month << "/" << day;
}

TEST_F(Episodes, EachHasANameAndEachPlaceItsPictures)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        EXPECT_GE(LevelEpisodeData::ThemeInfo().DrawInfos.back().LastLevel(), 300);
        for (const ThemeDrawInfo& episode : LevelEpisodeData::ThemeInfo().DrawInfos)
            if (episode.LevelCount > 0) EXPECT_NE(Localized(*episode.DisplayName), *episode.DisplayName);
        std::set<std::string> places;
        // Levels 200, 220, 240, 260 and 280 must lead to five different pictures.
        for (int level = 200; level < 300; level += 20)
            places.insert(LevelEpisodeData::GetBgName(LevelEpisodeData::GetCurrentEpisodeInfo(level, false).zeroBasedEpisodeIndex));
        EXPECT_EQ(places.size(), 5u) << "the road has come to know them all";
        for (int level = 20; level < 300; level += 10)
        {
            if (!LevelEpisodeData::NeedEpisodeChangeAnimation(LevelEpisodeData::GetCurrentEpisodeInfo(level, true))) continue;
            // The highest cleared level is moved to the boundary first, because the previous and
            // current pictures are worked out from it.
            PlayerInfo::SetHighestClear(level, true);
            EXPECT_NE(LevelEpisodeData::GetPrevMainBg()->Name(), LevelEpisodeData::GetCurrentMainBg()->Name()) << "after level " << level;
        }

        std::vector<std::string> names = LevelEpisodeData::BgNames();
        ASSERT_EQ(names.size(), 56u);
        // Indexes outside the list still get a picture: -1 gives the first one, and 99 gives
        // bg_014 although there are just 56 names.
        for (const auto& [episode, name] :
             {std::pair{-1, "bg_001"}, {1, "bg_001"}, {2, "bg_002"}, {10, "bg_007"}, {27, "bg_010"}, {41, "bg_013"}, {99, "bg_014"}})
            EXPECT_EQ(LevelEpisodeData::GetBgName(episode), name);
        // The seasonal pictures join the 56 names, and each of the 61 must exist in three forms:
        // main, its "_lq" variant and play.
        names.insert(names.end(), {"bg_splash_christmas", "bg_halloween", "bg_thanksgiving", "bg_valentine", "bg_month_01"});
        for (const std::string& name : names)
            for (const std::string& path : {"MainBG/" + name, "MainBG/" + name + "_lq", "PlayBG/" + name})
                EXPECT_TRUE(Sprite::Exists(path)) << path;
    });
}

TEST_F(Episodes, TheirChestsGrowAlongTheRoad)
{
    PrepareCleared(1100);
    Play([]
    {
        using Info = LevelEpisodeData::CurrentEpisodeInfo;
        WaitForLobby();
        // The flag decides to which side a boundary level belongs. With true, level 10 completes
        // episode 0 at 10 of 10; with false, it opens episode 1 with nothing done.
        EXPECT_EQ(LevelEpisodeData::GetCurrentEpisodeInfo(10, true), (Info{0, 10, 10}));
        EXPECT_EQ(LevelEpisodeData::GetCurrentEpisodeInfo(10, false), (Info{1, 10, 0}));
        // With 1100 levels cleared the index is one past the last entry, so it must not be used to
        // look into DrawInfos unchecked.
        EXPECT_EQ(LevelEpisodeData::GetCurrentEpisodeInfo(false), (Info{int(LevelEpisodeData::ThemeInfo().DrawInfos.size()), 20, 0}));
        for (const auto [level, count] : {std::array{10, 3}, {80, 3}, {100, 5}, {980, 5}, {990, 3}, {1000, 7}})
        {
            const RewardInfos chest = LevelEpisodeData::GetEpisodeRewards(level);
            // A set is used because the expected number is of different kinds, not of rewards;
            // coins close the chest.
            std::set<std::string> kinds;
            for (const RewardInfo& reward : chest) kinds.insert(reward.itemId);
            EXPECT_EQ(int(kinds.size()), count) << level;
            EXPECT_EQ(chest.back(), RewardInfo::Coin(300));
        }
        EXPECT_EQ(LevelEpisodeData::GetEpisodeRewards(10)[1], RewardInfo::Hammer(1));
        EXPECT_EQ(LevelEpisodeData::GetEpisodeRewards(20)[1], RewardInfo::HoneyStick(1));
        EXPECT_EQ(LevelEpisodeData::GetRandomBoosterReward(5, 0).size(), 3u);
        EXPECT_EQ(LevelEpisodeData::GetMilestoneRewards().size(), 4u); // no lives after the last level

        // Moving the clock by the difference to a fixed date makes the result independent of the
        // day the test runs. The picture may follow some frames later, hence the wait.
        Pass(DateTime(2027, 1, 5) - DateTime::Now());
        WaitUntil([] { return LevelEpisodeData::GetMainBgName() == "bg_month_01"; });
    });
}

}
