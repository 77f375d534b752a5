/*
 * Plays the weekly sundae event from start to end: when its season is open, how wins turn into
 * scoops, how scoops fill chests, and how a filled chest is paid exactly once. A typical test sets
 * the cleared level and the stored record with the Prepare calls, then runs one or more sessions
 * with Play and moves the calendar between them. Progress has to outlive a session, so a later one
 * checks what an earlier one left behind. The chests fill at 5, 13 and 22 scoops, and the numbers
 * in the tests are chosen around these marks.
 */
#include "game/events/ultimate_sundae/UltimateSundae.h"
#include "engine/interface/Button.h"
#include "engine/resources/Resources.h"
#include "game/data/CheatData.h"
#include "game/data/QualitySettingHandler.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "tests/game/economy/Owning.h"
#include "tests/GameTest.h"
#include "ui_framework/makers/FennixManager.h"

#include <fstream>

namespace
{

using namespace Engine;
using Q7NPlatform::Store::Wallet;

/// The first chest wants five scoops and holds 100 coins and a line.
struct UltimateSundaeTest : GameTest
{
    // The tests rely on this date. Noon on a Thursday lies inside a season, so PassDays(4) lands
    // on the Monday after it closed, and a shift of seven days lands inside the next one.
    UltimateSundaeTest()
    {
        AllowEvents({"UltimateSundae"});
        Calendar::FollowFrames(DateTime(2024, 6, 6, 12)); // a Thursday
    }
    // Coins come first and lines second; the tests index the result in that order. Take it before
    // a claim and compare afterwards, as the amounts are totals and not gains.
    static std::vector<int> Owned() { return {Wallet::GetItemCount("coin"), Wallet::GetItemCount("liner")}; }
    static LadderProgress& Progress() { return Sundae().Progress(); }

    /// Since Thursday so many scoops, of which the lobby has shown some; each chest is closed (0) or taken (2).
    static void PrepareRecord(int scoops, int shown, std::string_view chests)
    {
        // Doubled braces are literal ones for fmt, single ones are its arguments. The shown count
        // goes into both the icon and the popup field. Season 41 and period 2 belong to the week
        // of the fixture's date, so the record is taken as the running season's.
        constexpr const char* record = R"({{"playingSeasonNumber":41,"playingPeriodNumber":2,"totalCollectCount":{0},
            "iconTotalCollectCount":{1},"popupTotalCollectCount":{1},"hasEverSeenStartPopup":true,"rewardStatusList":{2}}})";
        Prepare([&] { PlayerPrefsHelper::SetString("ULTIMATE_SUNDAE_USER_DATA", fmt::format(record, scoops, shown, chests)); });
    }
    // Returns right after the tap on Next, so a caller that looks at the lobby has to wait for it
    // first.
    static void Win(int level)
    {
        EnterLevel(level);
        WinLevel();
        Tap("ClearPopup/Next");
    }
};

TEST_F(UltimateSundaeTest, IsOpenFromThursdayToSunday)
{
    Prepare([]
    {
        // The seasons are asked for given moments directly, so the fixture's own date plays no
        // part here. An empty DateTime stands for a moment without a season.
        const Seasons& dates = Sundae().Season.Dates;
        for (const auto& [moment, start] : {
                 // A season is found from midnight on although its start says eight o'clock: 27
                 // July at 0:00 already gives the start at 8:00 of that day. The last second of
                 // Sunday still belongs to it, and midnight on Monday does not.
                 std::pair(DateTime(2023, 7, 27), DateTime(2023, 7, 27, 8)),
                 std::pair(DateTime(2023, 8, 13, 23, 59, 59), DateTime(2023, 8, 10, 8)),
                 std::pair(DateTime(2023, 8, 14), DateTime()), // the trial was over
                 std::pair(DateTime(2023, 8, 24, 12), DateTime()),
                 std::pair(DateTime(2023, 8, 31), DateTime(2023, 8, 31, 8)),
                 std::pair(DateTime(2023, 9, 3, 23, 59, 59), DateTime(2023, 8, 31, 8)),
                 std::pair(DateTime(2023, 9, 4), DateTime()),
                 std::pair(DateTime(2023, 9, 6, 23, 59, 59), DateTime()),
                 std::pair(DateTime(2023, 9, 7), DateTime(2023, 9, 7, 8)),
             })
            EXPECT_EQ(dates.At(moment).value_or(Season()).start, start) << moment.ToString();
        EXPECT_EQ(dates.At(DateTime(2023, 9, 1))->end, DateTime(2023, 9, 4)) << "its countdown ends when it closes";
    });
}

TEST_F(UltimateSundaeTest, PromisesNothingToWhoCannotTakePart)
{
    PrepareCleared(28);
    Prepare([]
    {
        EXPECT_GT(Sundae().TimeLeft(), TimeSpan());
        BecomeTester();
        Optimization::QualitySettingHandler::SetLowMemoryTestNow(true);
        EXPECT_EQ(Sundae().TimeLeft(), TimeSpan()) << "its tile would count to a season that never opens";

        // The first obstacle is taken away and the time checked again, so that the highest level
        // alone explains the zero that follows.
        Optimization::QualitySettingHandler::SetLowMemoryTestNow(false);
        EXPECT_GT(Sundae().TimeLeft(), TimeSpan());
        Custom::PlayerInfo::SetHighestClear(LevelEpisodeData::MaxLevel());
        EXPECT_EQ(Sundae().TimeLeft(), TimeSpan()) << "no level is left that would bring a scoop";
    });
}

TEST_F(UltimateSundaeTest, BelowItsLevelItTellsWhenItOpensWhileItIsClosedToo)
{
    PrepareCleared(10);
    PassDays(4); // a Monday
    Play([]
    {
        WaitForLobby();
        Sundae().OpenStartPopup();
        WaitFor("UltimateSundaePopup/Lock");
        EXPECT_FALSE(IsShown("UltimateSundaePopup/Play") || IsShown("UltimateSundaePopup/Remaining"));
    });
}

TEST_F(UltimateSundaeTest, TheWinThatOpensItIsNotCounted)
{
    // Clearing level 20 is what unlocks the event, so this win finds it still locked and the count
    // stays at zero.
    PrepareCleared(19);
    Play([]
    {
        EnterLevel(20);
        WinLevel();
        WaitFor("ClearPopup/Next");
        EXPECT_EQ(Sundae().EarnedCount(), 0);
    });
}

TEST_F(UltimateSundaeTest, AHardLevelBringsTwoScoopsAndAFullChestThatWasNotOpenedIsPaidOnceOnMonday)
{
    PrepareCleared(28); // level 30 is a hard one
    PlayAndKill([]
    {
        Win(29);
        WaitFor("UltimateSundaeIcon/Thing");
        EXPECT_EQ(TextOf("UltimateSundaeIcon/Thing/Count"), "+1");
        Shoot("events/sundae_gain");
        Tap("UltimateSundaePopup/Close"); // introduces the season
        WaitForLobby();
        EXPECT_EQ(TextOf("UltimateSundaeIcon/Gauge/Bar"), "1/5");
        // One scoop is in and four are missing: level 30 brings two, 31 and 32 one each, which
        // makes three levels instead of four.
        EXPECT_EQ(Sundae().LevelsFor(4), 3) << "the hard one counts for two";
        Shoot("events/sundae_icon");
        Win(30);
        WaitForLobby();
        EXPECT_EQ(TextOf("UltimateSundaeIcon/Gauge/Bar"), "3/5");
        // 3 + 3 makes 6, one more than the first chest needs, so a chest waits behind the icon
        // while the surplus counts towards the second.
        Sundae().Earn(3);
        Tap("UltimateSundaeIcon");
        WaitFor("UltimateSundaeRewardPopup/Claim");
        EXPECT_EQ(TextOf("UltimateSundaeRewardPopup/Row"), "100|x1") << "coins lie among the rest";
        Wait(0.5);
        Shoot("events/sundae_chest"); // killed before the claim
    });
    PassDays(4);
    Play([]
    {
        // Nothing is tapped to get here: after the season's end the lobby offers the owed chest by
        // itself. Once it is claimed nothing is left to show, and the icon goes too.
        WaitFor("UltimateSundaeRewardPopup/Claim");
        const std::vector<int> before = Owned();
        Tap("UltimateSundaeRewardPopup/Claim");
        WaitUntilGone("UltimateSundaeRewardPopup");
        EXPECT_EQ(Owned(), (std::vector{before[0] + 100, before[1] + 1}));
        WaitForLobby();
        WaitUntilGone("UltimateSundaeIcon");
    });
    // Another session proves that the payment was stored, since a chest still marked as owed would
    // be offered again.
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("UltimateSundaeRewardPopup"));
    });
}

TEST_F(UltimateSundaeTest, AHardLevelBringsBothItsScoopsThoughOnlyOneHasRoom)
{
    PrepareCleared(29);
    Play([]
    {
        WaitForLobby();
        LadderProgress& progress = Sundae().Progress();
        // All three counts go to 21 together, so that the lobby has no older gain to show and no
        // chest to announce. The two chests up to 13 are marked as paid to match. One scoop is
        // then missing to 22: the icon announces +2, but the count stops at the full sundae.
        for (KeptNumber* const number : {&progress.Earned, &progress.Shown, &progress.Counted}) *number = 21;
        progress.PaidSteps = 2;
        Win(30);
        WaitFor("UltimateSundaeIcon/Thing");
        EXPECT_EQ(TextOf("UltimateSundaeIcon/Thing/Count"), "+2");
        EXPECT_EQ(Sundae().EarnedCount(), 22);
    });
}

TEST_F(UltimateSundaeTest, KeepsItsRecordInOneTextAndTakesUpAnOlderOne)
{
    constexpr const char* key = "ULTIMATE_SUNDAE_USER_DATA";
    PrepareCleared(40);
    Prepare([]
    {
        // Since Thursday five scoops, of which the lobby has shown three; the first chest was counted and not opened.
        PlayerPrefsHelper::SetString(key, R"({"playingSeasonNumber":41,"playingPeriodNumber":2,"hasReservedReset":false,
            "totalCollectCount":5,"deltaCollectCount":2,"iconTotalCollectCount":3,"popupTotalCollectCount":5,
            "hasEverSeenStartPopup":true,"hasEverSeenEndPopup":false,"rewardStatusList":[1,0,0]})");
    });
    Play([]
    {
        EXPECT_EQ(Sundae().Phase(), SeasonPhase::Running);
        EXPECT_EQ(Sundae().AvailableRewardCount(), 1);
        Tap("UltimateSundaeRewardPopup/Claim");
        WaitForLobby();
        // The claim opened the first chest, and the lobby has shown the five scoops by now. Two
        // more make a total of 7 with a delta of 2, the part not shown yet.
        Sundae().Earn(2);
        Step();
        const Json now = ParseJson(PlayerPrefsHelper::GetString(key));
        const auto at = [&now](const char* name) { return WriteJson(now.as_object().at(name)); };
        // Both numbers are joined as text: "41" and "2" give "412".
        EXPECT_EQ(at("playingSeasonNumber") + at("playingPeriodNumber"), "412");
        EXPECT_EQ(at("totalCollectCount"), "7");
        EXPECT_EQ(at("deltaCollectCount"), "2");
        EXPECT_EQ(at("rewardStatusList"), "[2,0,0]");
        EXPECT_EQ(at("hasReservedReset"), "false");
    });
}

TEST_F(UltimateSundaeTest, AnOlderRecordOpensItForNobodyBelowItsLevel)
{
    PrepareCleared(10);
    PrepareRecord(0, 0, "[0,0,0]");
    Prepare([]
    {
        // The record says that the start popup was seen, yet the cleared level decides: at 10 the
        // event stays locked, and the same record runs once the unlock level is cleared.
        EXPECT_EQ(Sundae().Phase(), SeasonPhase::Locked);
        Custom::PlayerInfo::SetHighestClear(Sundae().UnlockLevel);
        EXPECT_EQ(Sundae().Phase(), SeasonPhase::Running);
    });
}

TEST_F(UltimateSundaeTest, AFullChestIsNewsOnlyOnce)
{
    PrepareCleared(44);
    PrepareRecord(4, 4, "[0,0,0]");
    Play([]
    {
        // The first win fills the chest with the fifth scoop and puts the waiting sign in place of
        // the gauge. After the second win the same chest is still available, but the gauge is back
        // and only the badge reminds of it.
        for (const bool isNews : {true, false})
        {
            Win(isNews ? 45 : 46);
            WaitForLobby();
            EXPECT_EQ(Sundae().AvailableRewardCount(), 1);
            EXPECT_EQ(IsShown("UltimateSundaeIcon/Waiting"), isNews);
            EXPECT_EQ(IsShown("UltimateSundaeIcon/Gauge"), !isNews);
        }
        EXPECT_TRUE(IsShown("UltimateSundaeIcon/Badge"));
        Progress().Counted = Progress().Earned(); // as when the game dies before the chest is opened, which is offered then
        SideBarController::RedrawAll();
        WaitUntilGone("UltimateSundaeIcon/Badge");
    });
}

TEST_F(UltimateSundaeTest, ARecordThatCannotBeReadCountsAsNone)
{
    PrepareCleared(40);
    // The text breaks off inside its first key, so parsing fails. The failure is logged and the
    // season starts from zero instead of stopping the game.
    Prepare([] { PlayerPrefsHelper::SetString("ULTIMATE_SUNDAE_USER_DATA", R"({"playingSeasonNumber)"); });
    Play([]
    {
        WaitForLobby();
        EXPECT_TRUE(WasLogged("on Convert from Json: {\"playingSeasonNumber"));
        EXPECT_EQ(Sundae().Phase(), SeasonPhase::Running);
        EXPECT_EQ(Progress().Earned(), 0);
    });
}

TEST_F(UltimateSundaeTest, ARecordOfMoreThanAllScoopsFillsTheLastChestOnce)
{
    PrepareCleared(40);
    // Of the 99 scoops only 22 fit. The lobby has shown 20 and goes up to 22, and with two chests
    // taken just the third is left to claim.
    PrepareRecord(99, 20, "[2,2,0]");
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Progress().Shown(), 22);
        EXPECT_EQ(Sundae().AvailableRewardCount(), 1);
    });
}

TEST_F(UltimateSundaeTest, AChestThatCannotBeGivenStaysOwed)
{
    // The stream is a temporary that closes at the end of this statement, so the file is complete
    // before its folder is added as a source.
    std::ofstream(Ground::Folder() / "UltimateSundaeDataContainer.json") << R"({"steps": [
        {"goal": 1, "rewards": [{"itemId": "coin", "count": 5}]}, {"goal": 1, "rewards": [{"itemId": "sunshine", "type": 1, "count": 5}]},
        {"goal": 1, "rewards": [{"itemId": "coin", "count": 5}]}]})";
    Resources::Add(New<FolderSource>(Ground::Folder()), Resources::Priority::Downloaded);
    PrepareCleared(40);
    Prepare([]
    {
        Sundae().Season.Begin();
        Sundae().Earn(2);
    });
    PassDays(4);
    Prepare([]
    {
        Own("coin", 0);
        Sundae().PayTheRest();
        // Two scoops fill two chests. The first is paid; the second holds an item that cannot be
        // given, so it is not marked as received and the season goes on owing it.
        EXPECT_EQ(Sundae().RewardReceivedCount(), 1);
        EXPECT_EQ(Sundae().Phase(), SeasonPhase::Owing);
    });
}

TEST_F(UltimateSundaeTest, AWrongDateCostsNothing)
{
    PrepareCleared(40);
    Play([]
    {
        WaitForLobby();
        Sundae().Earn(4);
    });
    Sandbox::Command::Run({"offline"});
    Calendar::SetShift(TimeSpan::FromDays(7));
    Play([]
    {
        Tap("WelcomeBackPopup/Close");
        WaitForLobby();
        EXPECT_EQ(Progress().Earned(), 0) << "the next season";
        Sundae().Earn(1);
    });
    // Back online the week of the first session counts again, with its four scoops. The one earned
    // under the shifted date neither replaces them nor adds to them.
    Sandbox::Command::Run({"online"});
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Progress().Earned(), 4);
    });
}

TEST_F(UltimateSundaeTest, TheFirstWinOfANewSeasonCountsAndPaysWhatTheOldOneOwes)
{
    PrepareCleared(40);
    Play([]
    {
        WaitForLobby();
        Sundae().Earn(13); // two chests
        EnterLevel(41);
        const std::vector<int> before = Owned();
        // The level was entered in the old season and is won in the next one, which opens only
        // after the old debt is settled. Until then the phase is Owing, although it is Thursday
        // again.
        Calendar::Pass(TimeSpan::FromDays(7));
        EXPECT_EQ(Sundae().Phase(), SeasonPhase::Owing);
        WinLevel();
        EXPECT_EQ(Sundae().Phase(), SeasonPhase::Running);
        EXPECT_EQ(Progress().Earned(), 1);
        // The first chest holds 100 of these coins. At least is enough here, as the win may bring
        // coins of its own; the lines must match exactly.
        EXPECT_GE(Owned()[0], before[0] + 300);
        EXPECT_EQ(Owned()[1], before[1] + 1);
    });
}

TEST_F(UltimateSundaeTest, OpensAtMidnightInTheLobbyAndAWinAfterItsEndLeavesTheChestsToTheLobby)
{
    // Replaces the fixture's date with the Wednesday evening before; one hour later it is half
    // past midnight on Thursday.
    Calendar::FollowFrames(DateTime(2024, 6, 5, 23, 30));
    PrepareCleared(40);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("UltimateSundaeIcon"));
        Calendar::Pass(TimeSpan::FromHours(1));
        WaitUntil([] { return Sundae().Phase() == SeasonPhase::Running; });
        Sundae().Earn(5);
        EnterLevel(41);
        // Now it is Monday and no new season is open, so unlike a win in the next season this one
        // pays nothing. The chest stays owed until the lobby offers it.
        Calendar::Pass(TimeSpan::FromDays(4));
        WinLevel();
        EXPECT_EQ(Sundae().Phase(), SeasonPhase::Owing);
        Tap("ClearPopup/Next");
        Tap("UltimateSundaeRewardPopup/Claim");
    });
}

TEST_F(UltimateSundaeTest, AFullSundaeHasThreeChests)
{
    PrepareCleared(40);
    Play([]
    {
        WaitForLobby();
        Sundae().Earn(22);
        Tap("UltimateSundaeIcon");
        // One tap on the icon is enough for all three chests, as each claim is followed by the
        // next popup. The count is read only after the popup has gone.
        for (int chest = 1; chest <= 3; ++chest)
        {
            Tap("UltimateSundaeRewardPopup/Claim");
            if (chest == 2) Shoot("events/sundae_claim");
            WaitUntilGone("UltimateSundaeRewardPopup");
            EXPECT_EQ(Sundae().RewardReceivedCount(), chest);
        }
        Wait(1.5);
        Shoot("events/sundae_full");
        Tap("UltimateSundaePopup/Close");
        Wait(0.5);
        EXPECT_FALSE(IsShown("UltimateSundaeIcon")) << "until next week";
    });
}

TEST_F(UltimateSundaeTest, ATesterFillsItWithAndWithoutItsChests)
{
    PrepareCleared(40);
    Play([]
    {
        WaitForLobby();
        BecomeTester();
        PlayerPrefsHelper::SetInt("SELECTED_CUSTOM_CHEAT_GROUP", int(CheatGroup::UltimateSundae));
        Q7NModule::Fennix::FennixManager::OpenFennix();
        Step(2);
        const Node& rows = *Find("FennixObject")->FindBelow("View");
        // The slider is cut to whole scoops, so 12.7 gives 12 and stays below the second chest.
        // With the toggle on, every filled chest counts as opened. The last row goes back from
        // three opened chests to none, which leaves the first one available at 5.
        for (const auto& [isOn, moved, scoops, opened] :
             {std::tuple(false, 12.7f, 12, 0), std::tuple(true, 13.f, 13, 2), std::tuple(true, 22.f, 22, 3), std::tuple(false, 5.f, 5, 0)})
        {
            rows.GetAllBelow<Toggle>().back()->SetOn(isOn);
            rows.GetBelow<Slider>()->SetValue(moved);
            EXPECT_EQ(Sundae().EarnedCount(), scoops);
            EXPECT_EQ(Sundae().RewardReceivedCount(), opened) << scoops;
        }
        EXPECT_EQ(Sundae().AvailableRewardCount(), 1);
    });
}

TEST_F(UltimateSundaeTest, GivingUpWouldCostTheScoopsAndTheChestThatTheyFill)
{
    Sandbox::Command::Run({"ads", "no-fill"}); // a video would be advised instead
    PrepareCleared(29);
    Play([]
    {
        WaitForLobby();
        // Level 30 is a hard one worth two scoops, so 3 + 2 would just fill the first chest. That
        // is why giving up leads through two warnings, first the scoops and then the gauge at 5/5,
        // before the fail popup comes.
        Sundae().Earn(3);
        Tap("EventTab");
        Wait(0.5);
        Shoot("events/sundae_tile");
        EXPECT_TRUE(CanTap("UltimateSundaeTile/Open"));
        EnterLevel(30);
        LoseLevel();
        Tap("ContinuePopup/Close");
        EXPECT_EQ(TextOf("UltimateSundaeFailInfo/Scoops"), "2");
        Wait(1);
        Shoot("events/sundae_fail");
        Tap("ContinuePopup/Close");
        EXPECT_EQ(TextOf("UltimateSundaeFailInfoAdditional/Gauge"), "5/5");
        Wait(0.4);
        Shoot("events/sundae_fail_chest");
        Tap("ContinuePopup/Close");
        WaitFor("FailPopup");
    });
    PassDays(4);
    Play([]
    {
        WaitForLobby();
        Tap("EventTab");
        Wait(0.5);
        EXPECT_FALSE(IsShown("UltimateSundaeTile")) << "until Thursday";
    });
}

}
