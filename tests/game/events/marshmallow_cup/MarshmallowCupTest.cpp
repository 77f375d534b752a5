/*
 * Plays a cup for those who have cleared the map: they play stages again, the yellow candies
 * collected there are trophies, and trophies buy the prizes of a ladder one after another. Cup()
 * holds the state and keeps it as a JSON record in the store, so it lasts through kills, restarts
 * and a change of phone. A won stage is recorded first and shown by the lobby afterwards, which is
 * why earned and shown trophies are counted apart. Some tests go through the popups, others call
 * Cup() directly to get to the state they need.
 */
#include "game/events/marshmallow_cup/MarshmallowCup.h"

#include "engine/scene/Template.h"
#include "game/app/LevelRoad.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/EventStanding.h"
#include "game/events/common/LadderGauge.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/LevelPage.h"
#include "game/play/PlayPage.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/ui/BasePopupHandler.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

namespace
{

using namespace Engine;
using Q7NPlatform::Store::Wallet;

// Steps count from 0. The goal of a step is its own price, not the sum up to it; a step past the
// end throws.
const RewardLadder::Step& Prize(int step) { return Cup().Ladder().steps.at(size_t(step)); }

/// A player who has cleared the whole map.
struct MarshmallowCupTest : GameTest
{
    MarshmallowCupTest()
    {
        // The win streak is let in as well, because its badge is checked after a won stage.
        AllowEvents({"MarshmallowCup", "WinStreak"});
        PrepareAllCleared();
    }

    // Follows the order in which the game leads a newcomer: invitation, gift, then a lesson that
    // has him tap the banner. Ends in a free lobby.
    static void Join()
    {
        Tap("MarshmallowCupStartPopup/Join");
        Tap("MarshmallowCupRewardedPopup/Claim");
        WaitFor("UITutorialPopup");
        Tap("MarshmallowCupBanner");
        Tap("MarshmallowCupMainPopup/Close");
        WaitForLobby();
    }

    // Works only while a stage is on the screen, as the page is taken for a PlayPage.
    static Custom::CustomPlayGameController& Board()
    {
        return *Q7NModule::Thimbrel::PageManager::CurrentPage().As<Custom::PlayPage>()->Controller();
    }

    // Begins in the lobby and ends when the board waits for a move.
    static void EnterStage()
    {
        Tap("Start/Play");
        Tap("MarshmallowCupReadyPopup/Play");
        WaitFor("MarshmallowCupRoot/Arrival"); // and not again the feast of the last win
        WaitForTurn();
    }

    static void Hit(int yellowCandies) { Collect(Custom::CustomColorIndex::YELLOW, yellowCandies); }

    // Ends while the lobby celebrates the win. Prizes that it has brought are still to be claimed
    // by the caller.
    static void WinStageWith(int trophies)
    {
        EnterStage();
        Hit(trophies);
        WinLevel();
        Tap("MarshmallowCupClearPopup/Next");
        WaitFor("MarshmallowCupRoot/Win");
    }
};

TEST_F(MarshmallowCupTest, WhoHasClearedTheMapPlaysItAgainForTrophies)
{
    PlayAndKill([]
    {
        // Otherwise the first popup of the win streak could come between the steps below.
        BasePopupHandler::SetHaveEverSeen("WinStreakPopup", true);
        WaitFor("MarshmallowCupStartPopup");
        Wait(0.6);
        Shoot("events/cup_start");
        Tap("MarshmallowCupStartPopup/Join");
        Wait(3.2);
        Shoot("events/cup_arrival");
        EXPECT_FALSE(CanTap("Start/Play")) << "it is out of the way";
        WaitFor("MarshmallowCupRewardedPopup/Claim");
        Wait(0.5);
        Shoot("events/cup_gift");
        Tap("MarshmallowCupRewardedPopup/Claim");
        WaitFor("UITutorialPopup");
        Wait(0.6);
        Shoot("events/cup_lesson");
        Tap("MarshmallowCupBanner");
        Wait(0.6);
        Shoot("events/cup_prizes");
        Tap("MarshmallowCupMainPopup/Close");
        WaitForLobby();
        Shoot("events/cup_lobby");
        Tap("MarshmallowCupBanner/Single");
        WaitFor("RewardBubble");
        Wait(0.4);
        Shoot("events/cup_next_prize");
        Tap("MarshmallowCupBanner/Single");
        Wait(0.4);
        EXPECT_TRUE(IsShown("RewardBubble")) << "it opens anew";

        EXPECT_EQ(TextOf("Start/Play"), "Level 1");
        Tap("Start/Play");
        WaitFor("MarshmallowCupReadyPopup/Play");
        Wait(0.5);
        Shoot("events/cup_ready");
        // The button shows the number of the stage in the cup, while the stage itself is a level
        // of the map, known by NextLevelID.
        EXPECT_EQ(Custom::PlayerInfo::LastOpenedLevelIndexOnReadyPopup(), Cup().NextLevelID()) << "offers for hard levels go by it";
        // Kept as text to compare with the board later: the popup must promise the moves that he
        // really gets.
        const std::string promisedMoves = TextOf("MarshmallowCupReadyPopup/Goals/Moves/Text");
        Tap("MarshmallowCupReadyPopup/Play");
        Step(10);
        Shoot("events/cup_way");
        WaitForTurn();
        EXPECT_EQ(Custom::CurrentGameData::LevelIndex(), Cup().NextLevelID());
        EXPECT_EQ(std::to_string(Board().AllowedMove()), promisedMoves);
        // A stage gives two moves fewer than the level, but 20 stay: 30 becomes 28, 22 becomes 20,
        // and 21 becomes 20 and not 19.
        for (const auto& [moves, left] : {std::pair{30, 28}, {22, 20}, {21, 20}})
            EXPECT_EQ(Custom::CurrentGameData::Kind().Moves(moves), left);
        Hit(7);
        Wait(0.8);
        Shoot("events/cup_level");
        WinLevel();
        WaitFor("MarshmallowCupClearPopup/Next");
        Wait(0.5);
        Shoot("events/cup_clear");
        EXPECT_EQ(TextOf("MarshmallowCupClearPopup/Title"), "Level 1");
        EXPECT_EQ(TextOf("WinStreakHangingBadge/Count"), "1");
    }); // and the game is killed before the lobby has shown them
    // The 7 trophies were recorded before the kill, so this start still has them to show.
    Play([]
    {
        WaitFor("MarshmallowCupBanner/Newcomer");
        Wait(0.6);
        Shoot("events/cup_gain");
        WaitForLobby();
        EXPECT_EQ(TextOf("MarshmallowCupBanner/Gauge/Bar"), fmt::format("7/{}", Prize(0).goal));
        EXPECT_EQ(Cup().TotalStageClearCount(), 1);
        EXPECT_EQ(TextOf("Start/Play"), "Level 2");

        const int coins = Wallet::GetItemCount("coin");
        // He has 7 already, so adding the whole price of the first prize buys it and leaves 7
        // again. The same sum returns after each purchase below.
        WinStageWith(Prize(0).goal);
        WaitFor("MarshmallowCupRewardedPopup/Claim");
        Wait(0.3);
        Shoot("events/cup_prize");
        Tap("MarshmallowCupRewardedPopup/Claim");
        WaitForLobby();
        // At least this many, which leaves room for coins that come from elsewhere.
        EXPECT_GE(Wallet::GetItemCount("coin"), coins + Prize(0).rewards[0].count);
        EXPECT_EQ(TextOf("MarshmallowCupBanner/Gauge/Bar"), fmt::format("7/{}", Prize(1).goal));

        // Three prizes at once take two claims: the single ones go with the first, the chest has
        // the second to itself.
        WinStageWith(Prize(1).goal + Prize(2).goal + Prize(3).goal); // two single prizes, then a chest
        Tap("MarshmallowCupRewardedPopup/Claim");
        WaitFor("MarshmallowCupRewardedPopup/Claim");
        EXPECT_TRUE(IsShown("MarshmallowCupRewardedPopup/ChestOfTwo"));
        EXPECT_FALSE(CanTap("HomeTab/Play")) << "the curtain is up, but not this popup";
        EXPECT_EQ(TextOf("MarshmallowCupRewardedPopup/Row"), fmt::format("{}|x1", Prize(3).rewards[0].count)) << "coins lie among the rest";
        Shoot("events/cup_chest");
        Tap("MarshmallowCupRewardedPopup/Claim");
        WaitForLobby();
        EXPECT_EQ(TextOf("MarshmallowCupBanner/Gauge/Bar"), fmt::format("7/{}", Prize(4).goal));

        Tap("MarshmallowCupSwitchIcon");
        // Switching off pauses the cup: the lobby goes back to its usual button, but the progress
        // stays and the tile brings it back.
        WaitUntil([] { return !Cup().NowPlaying(); });
        WaitForLobby();
        EXPECT_EQ(TextOf("Start/Play"), "Continue");
        EXPECT_FALSE(IsShown("MarshmallowCupBanner"));
        EXPECT_FALSE(EventStanding::HasTrophies);
        Shoot("events/cup_off");
        Tap("EventTab");
        Wait(0.5);
        Shoot("events/cup_tile");
        Tap("MarshmallowCupTile/Open");
        WaitUntil([] { return Cup().NowPlaying(); });
        WaitForLobby();
    });
    // A little more than a fortnight, so that the cup is surely over at the next start.
    PassDays(14.1);
    Play([]
    {
        Tap("WelcomeBackPopup/Close");
        WaitFor("MarshmallowCupFinishPopup");
        Wait(0.5);
        Shoot("events/cup_over");
        Tap("MarshmallowCupFinishPopup/Ok");
        WaitUntil([] { return !Cup().HasQualification(); });
        WaitForLobby();
        EXPECT_FALSE(IsShown("MarshmallowCupSwitchIcon"));
        EXPECT_FALSE(Cup().CanStart()) << "until the map grows";
        // The number of stages won outlives the cup: one with 7 trophies and two that bought
        // prizes.
        EXPECT_EQ(Cup().TotalStageClearCount(), 3);
    });
}

TEST_F(MarshmallowCupTest, ALostStageCostsItsTrophiesAndNothingElse)
{
    Prepare([]
    {
        Sandbox::Command::Run({"ads", "no-fill"}); // which would be offered first
        Cup().StartEvent();
        // One stage won with 7 trophies, so the next is Level 2 and there is something that must
        // not be lost.
        Cup().ClearStage(7);
    });
    Play([]
    {
        WaitForLobby();
        const int stage = Cup().NextLevelID();
        EnterStage();
        Hit(3);
        LoseLevel();
        // The first Close does not give up yet but warns of the 3 trophies at stake; the second
        // one does.
        Tap("ContinuePopup/Close");
        EXPECT_EQ(TextOf("MarshmallowCupFailInfo/Count"), "3");
        Wait(1);
        Shoot("events/cup_warning");
        Tap("ContinuePopup/Close");
        EXPECT_EQ(TextOf("FailPopup/Panel/Title"), "Level 2");
        Tap("FailPopup/Close");
        WaitForLobby();
        EXPECT_EQ(Cup().EarnedCount(), 7);
        // The same stage has to be played again, as a loss does not move on to another.
        EXPECT_EQ(Cup().NextLevelID(), stage);
    });
}

TEST_F(MarshmallowCupTest, WhoPlaysFromAnEventsInvitationIsLedToItOnce)
{
    AllowEvents({"MarshmallowCup", "UltimateSundae"});
    Calendar::FollowFrames(DateTime(2024, 6, 6, 12)); // the sundae's first day
    Play([]
    {
        Join();
        EnterStage();
        WinLevel();
        Tap("MarshmallowCupClearPopup/Next");
        // The other event's invitation leads straight to the cup's next stage. Once that popup is
        // closed, the request is used up and must not open it again in the lobby.
        Tap("UltimateSundaePopup/Play");
        Tap("MarshmallowCupReadyPopup/Close");
        WaitForLobby();
        Wait(1);
        EXPECT_FALSE(IsShown("MarshmallowCupReadyPopup"));
    });
}

TEST_F(MarshmallowCupTest, ItsEndComesToALobbyThatStandsOpen)
{
    Prepare([] { Cup().StartEvent(); });
    Play([]
    {
        WaitForLobby();
        // The days pass while the lobby is open, so the end has to be noticed without a new start.
        PassDays(14.1);
        Tap("MarshmallowCupFinishPopup/Ok");
        WaitUntil([] { return !Cup().HasQualification(); });
        WaitForLobby();

        Cup().ClearUserData();
        EXPECT_TRUE(Cup().CanStart());
        LevelPage::Instance->Redraw();
        // The count is taken when the lambda is made, so the wait ends as soon as the redrawn
        // lobby has been entered once more.
        WaitUntil([entries = LevelPage::EnterCount] { return LevelPage::EnterCount > entries; });
        WaitForLobby(); // the next one begins only when he comes in
    });
}

TEST_F(MarshmallowCupTest, ACupThatTheCloudBringsMeanwhileGoesOn)
{
    Play([]
    {
        WaitFor("MarshmallowCupStartPopup");
        // Starts the cup behind the open invitation. Join must then keep the 7 trophies and not
        // begin anew.
        Cup().StartEvent(); // on another phone
        Cup().ClearStage(7);
        Tap("MarshmallowCupStartPopup/Join");
        WaitForLobby();
        EXPECT_EQ(Cup().EarnedCount(), 7);
    });
}

TEST_F(MarshmallowCupTest, TrophiesFollowThePlayerToHisOtherPhone)
{
    // The login is started without waiting, since it needs taps to finish. It may end at once or
    // first ask which save to keep; then the server's is chosen, which is how the second phone
    // gets the cup.
    const auto signIn = []
    {
        const auto login = DataSyncMediator::SocialLoginAsync(Q7NPlatform::Talvor::LoginBridge::TYPE::FACEBOOK);
        Tap("SheetChoice0");
        WaitUntil([&] { return login.IsDone() || IsShown("SyncInProgressPopup"); });
        if (!login.IsDone())
        {
            Tap("SyncInProgressPopup/UseServer");
            Tap("SyncConfirmPopup/Confirm");
        }
        WaitUntil([&] { return login.IsDone(); });
    };
    Play([&]
    {
        Join();
        signIn();
        Cup().ClearStage(7);
        // Sends the save with the 7 trophies to the server, and the second after it leaves time
        // for that before the phone changes.
        DataSyncMediator::UpdateData(true);
        Wait(1);
    });
    UsePhone("another");
    // This phone has cleared just three levels, so a cup seen here must have come with the other
    // save.
    PrepareCleared(3);
    Play([&]
    {
        WaitForLobby();
        signIn();
        EXPECT_EQ(Cup().EarnedCount(), 7);
        EXPECT_EQ(Cup().ClearedCount(), 1);
        EXPECT_TRUE(EventStanding::HasTrophies);
        WaitForLobby();
        WaitUntil([] { return TextOf("MarshmallowCupBanner/Gauge/Bar").starts_with("7/"); });
    });
}

TEST_F(MarshmallowCupTest, TrophiesThatHaveBoughtNothingYetDoSoInTheLobby)
{
    const auto record = [] { return ParseJson(Store::Main().GetString("MarshmallowCupUserData")).as_object(); };
    Prepare([&]
    {
        Cup().StartEvent();
        JsonObject unpaid = record();
        // Enough for the first prize and 7 more, written straight into the record, so that no
        // purchase has taken place.
        unpaid["TrophyCount"] = Prize(0).goal + 7;
        Store::Main().SetString("MarshmallowCupUserData", WriteJson(unpaid));
    });
    Play([&]
    {
        Tap("MarshmallowCupRewardedPopup/Claim");
        WaitForLobby();
        EXPECT_EQ(record().at("LastRewardedID"), Json(0));
        // The record keeps what is left after paying: goal + 7 - goal = 7.
        EXPECT_EQ(record().at("TrophyCount"), Json(7));
        EXPECT_EQ(TextOf("MarshmallowCupBanner/Gauge/Bar"), fmt::format("7/{}", Prize(1).goal));
    });
}

TEST_F(MarshmallowCupTest, APrizeWithNothingInItIsASmallChest)
{
    Play([]
    {
        // With an empty list there is no first reward to draw, so the small chest has to stand in.
        Template::Named("CupPrize")->Make(WaitFor("LevelPage"))->Get<StepPrize>()->Draw(RewardInfos{}, false);
        EXPECT_TRUE(IsShown("CupPrize/Small"));
    });
}

TEST(MarshmallowCupRecord, KeepsItsBeginningInThePhonesZone)
{
    const DateTime beginning(2026, 12, 26, 20, 30, 5, DateTime::Kind::Utc);
    // 20:30:05 plus 9 hours is 05:30:05 on the next day; minus 3:30 it is 17:00:05 on the same
    // day. Read back, both texts must give the same moment in UTC.
    for (const auto& [zone, text] :
         {std::pair{TimeSpan(9, 0, 0), "2026-12-27T05:30:05+09:00"}, {-TimeSpan(3, 30, 0), "2026-12-26T17:00:05-03:30"}})
    {
        Calendar::SetZone(zone);
        EXPECT_EQ(ToJson(ZonedMoment{beginning}), Json(text));
        ZonedMoment read;
        FromJson(read, Json(text));
        EXPECT_EQ(read.time, beginning);
    }
}

TEST_F(MarshmallowCupTest, ItsRules)
{
    Play([]
    {
        WaitFor("MarshmallowCupStartPopup");
        EXPECT_TRUE(Cup().CanStart());
        Cup().StartEvent();
        EXPECT_TRUE(Cup().NowPlaying() && !Cup().CanStart() && !Cup().NeedFinish());

        // each prize costs its own trophies, and the rest stays
        const int first = Prize(0).goal, second = Prize(1).goal;
        // One trophy short of the second prize, so just one step is reached until another trophy
        // comes.
        Cup().ClearStage(first + second - 1);
        EXPECT_EQ(Cup().Ladder().StepAt(Cup().EarnedCount()), 1);
        EXPECT_EQ(Cup().ShownCount(), 0);
        Cup().MarkShown(first + 3);
        EXPECT_EQ(Cup().ShownCount(), first + 3);
        Cup().ClearStage(1);
        EXPECT_EQ(Cup().Ladder().StepAt(Cup().EarnedCount()), 2);
        // Earning does not touch what has been shown; MarkShown is what moves it.
        EXPECT_EQ(Cup().ShownCount(), first + 3);

        // no level comes twice until a difficulty is used up
        std::set<int> played;
        // ClearedCount falls back to 0 when the stages of a difficulty are used up, which ends the
        // loop. A stage that came twice would make insert report false.
        while (Cup().ClearedCount() > 0)
        {
            EXPECT_TRUE(played.insert(Cup().NextLevelID()).second);
            Cup().ClearStage(0);
        }
        EXPECT_GE(played.size(), 70U) << "a fortnight is long";
        // Two stages were won before the loop and are not in the set, hence the 2.
        EXPECT_EQ(Cup().WonNumber(), int(played.size()) + 2) << "the last one keeps its number";

        // off, nothing counts
        Cup().SetActivePlaying(false);
        const int cleared = Cup().TotalStageClearCount();
        Cup().ClearStage(5);
        EXPECT_EQ(Cup().TotalStageClearCount(), cleared);
        Cup().SetActivePlaying(true);

        Cup().AddTrophyByCheat(3);
        Cup().MarkShown(Cup().EarnedCount());
        Cup().AddTrophyByCheat(-2);
        // Taking away 2 trophies lowers the earned ones but not the shown ones, so those are now 2
        // ahead.
        EXPECT_EQ(Cup().ShownCount(), Cup().EarnedCount() + 2) << "the lobby has shown them, and waits for more";

        Cup().AddTrophyByCheat(Cup().Ladder().TotalGoal());
        EXPECT_TRUE(Cup().IsReceivedAllRewards() && Cup().NeedFinish());
        // He had trophies before the whole ladder was added, and the surplus is cut off at its
        // top.
        EXPECT_EQ(Cup().EarnedCount(), Cup().Ladder().TotalGoal());
        Cup().FinishEvent();
        EXPECT_FALSE(Cup().CanStart() || Cup().NowPlaying());
        Store::Main().SetString("MarshmallowCupUserData", [] // the last one was on a smaller map
        {
            JsonObject record = ParseJson(Store::Main().GetString("MarshmallowCupUserData")).as_object();
            // A finished cup waits for a map larger than the one it was played on. Lowering the
            // stored size has the same effect as new levels.
            record["LastMaxLevel"] = 290;
            return WriteJson(record);
        }());
        EXPECT_TRUE(Cup().CanStart());
        Cup().StartEvent();
        EXPECT_EQ(Cup().TotalStageClearCount(), cleared);
        // A new cup begins without trophies, while the number of stages won in his life goes on.
        EXPECT_EQ(Cup().EarnedCount(), 0);
    });
}

}
