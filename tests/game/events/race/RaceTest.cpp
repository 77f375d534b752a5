/*
 * Plays the balloon race through the game's own screens and checks what a player sees and what he
 * is paid. A test first prepares the cleared levels and then starts the game once or more; the
 * save, the wallet and the sandbox's service carry over from one start to the next. The fixture's
 * helpers join at the icon, win or lose a race and move time on. Trouble on the network is set up
 * before the call it should hit, and coins counted before a claim are compared with those after
 * it.
 */
#include "game/events/race/Race.h"
#include "engine/scene/Template.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/SyncDataConverter.h"
#include "game/data/Items.h"
#include "game/events/race/RacePopups.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/ui/PopupUtility.h"
#include "platform/account/TalvorHelper.h"
#include "platform/band/Band.h"
#include "platform/ranking/MerrikHelper.h"
#include "platform/store/Wallet.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/Await.h"
#include "tests/GameTest.h"

using namespace Engine;
using Custom::Race;
using Q7NPlatform::Merrik::MerrikHelper, Q7NPlatform::Merrik::ReceiveRewardResultType;
using Sandbox::Command, Sandbox::Reply, Sandbox::Servers, Sandbox::Trouble;

namespace
{

// JoinAtTheIcon and WinAndReturn run inside Play, whereas Win and Lose start the game themselves
// and are called from outside it. Win needs the cleared levels prepared beforehand; Lose prepares
// them on its own.
struct Races : GameTest
{
    Races() { AllowEvents({"zaffle3-race"}); }
    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Coin); }
    static void JoinAtTheIcon()
    {
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        Tap("MerrikRaceIcon");
        Tap("MerrikRaceEnterPopup/Join");
        Tap("EventStartRewardPopup/Claim");
        Tap("MerrikRaceProgressPopup/Play");
        WaitForLobby();
        // With the season's number stored, the lobby does not bring its own invitation over the
        // steps that follow.
        const int season = Race::Instance()->CurrentSeason()->seasonNumber; // as if the lobby had offered it
        PlayerPrefsHelper::SetInt("BALLOON_RACE_LAST_PLAYED_SEASON_START_TIME", season);
    }
    // Stops at the tap on Next and does not wait for the lobby, since an invitation may come up
    // first.
    static void WinAndReturn(int level)
    {
        EnterLevel(level);
        WinLevel();
        Tap("ClearPopup/Next");
    }
    /// He has won the race, and it is over. Another phone of his may have claimed the prize, and lost the answer.
    static int Win(bool isClaimedInVain = false)
    {
        // Play hands through what the lambda returns, so Win gives the coins as they were before
        // the prize is booked. Callers add the first prize of 500.
        return Play([isClaimedInVain]
        {
            WaitForLobby();
            JoinAtTheIcon();
            for (int level = 0; level < 15; ++level) Await(Race::Instance()->CountLevel());
            Command::Run({"season", "race", "next"});
            // This asks the service directly and goes past Race::Claim, so the service has given
            // the prize while the wallet here stays as it was.
            if (isClaimedInVain) EXPECT_EQ(Await(MerrikHelper::ReceiveReward(*Race::Instance()))->result, ReceiveRewardResultType::Success);
            return Coins();
        });
    }
    /// Three others have reached the top, and it is over.
    static void Lose()
    {
        PrepareCleared(30);
        Play([]
        {
            WaitForLobby();
            JoinAtTheIcon();
            // The rivals stand at 15 while he has not won a level, which leaves him without a
            // prize.
            Command::Run({"rivals", "15"});
        });
        Pass(TimeSpan::FromMinutes(10));
    }
};

// With 25 levels cleared the first lobby stays quiet, the one after level 26 brings the
// invitation, and the one after level 27 does not repeat it, although he closed it without
// joining.
TEST_F(Races, TheSecondLobbyOffersTheRaceOnceAndEachWinRaisesTheBalloon)
{
    PrepareCleared(25);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("MerrikRaceEnterPopup"));
        WinAndReturn(26);
        Tap("MerrikRaceEnterPopup/Close");
        WaitForLobby();
        WinAndReturn(27);
        WaitForLobby();
        JoinAtTheIcon();
        WinAndReturn(28);
        WaitForLobby();
        // He joined after level 27, so of the three wins just that of level 28 counts.
        EXPECT_EQ(Race::Instance()->MyRow()->Score, 1);
        EXPECT_EQ(TextOf("MerrikRaceIcon/Place"), "1");
        PopupUtility::ShowByNameAsync("MerrikRaceEnterPopup").Start();
        WaitFor("MerrikRaceProgressPopup"); // he is in it already
        Wait(2);
        Tap("MerrikRaceProgressPopup/Lines/1/Medal");
        const Node &prizes = WaitFor("RewardBubble/Body"), &screen = *Find("MerrikRaceProgressPopup/Panel");
        Wait(0.3);
        Shoot("race_bubble");
        // The bubble's left edge goes through world space into the panel's coordinates, because
        // each rect is measured in its own node's space. An edge at -300 in a panel that begins at
        // -320 passes, and one at -330 does not.
        EXPECT_GE(screen.ToLocal(prizes.ToWorld({prizes.LocalRect().x, 0, 0})).x, screen.LocalRect().x) << "they reach out of it";
        Tap("MerrikRaceProgressPopup/Lines/1/Medal");
        Wait(0.3);
        EXPECT_TRUE(IsShown("RewardBubble")) << "a second tap changes nothing";
        WaitUntilGone("RewardBubble");
        Tap("MerrikRaceProgressPopup/Play");
    });
}

TEST_F(Races, ThePrizesOfWhoIsFarUpHangUnderHisBalloon)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        JoinAtTheIcon();
        for (int level = 0; level < 8; ++level) Await(Race::Instance()->CountLevel());
        Tap("MerrikRaceIcon");
        WaitFor("MerrikRaceProgressPopup/Lines/1");
        Wait(2);
        Tap("MerrikRaceProgressPopup/Lines/1/Medal");
        const Node& prizes = WaitFor("RewardBubble/Body");
        Wait(0.3);
        Shoot("race_bubble_below");
        // y grows upwards, so the bubble hangs below when its upper edge has a smaller y than the
        // medal.
        const float top = prizes.ToWorld({0, prizes.LocalRect().Top(), 0}).y;
        EXPECT_LT(top, Find("MerrikRaceProgressPopup/Lines/1/Medal")->Position().y);
    });
}

// Twenty levels are cleared and the race asks for 25, the number the message must name. The
// refused join leaves no entry of his behind.
TEST_F(Races, WhoHasClearedTooFewLevelsIsToldWhereHeCanJoin)
{
    PrepareCleared(20);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(Await(Race::Instance()->JoinFromScreen()));
        EXPECT_THAT(TextOf("MessageBoxAnim"), testing::HasSubstr("25"));
        EXPECT_FALSE(Race::Instance()->Mine());
    });
}

TEST_F(Races, WinsWithoutANetworkArriveWhenItIsBack)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        JoinAtTheIcon();
        Command::Run({"offline"});
        WinAndReturn(31);
        WaitForLobby();
        // One win was played and two are counted directly, which makes the 3 awaited below.
        for (int level = 0; level < 2; ++level) Await(Race::Instance()->CountLevel());
        EXPECT_FALSE(IsShown("MerrikRaceIcon"));
        Command::Run({"online"});
        WaitFor("MerrikRaceIcon");
        WaitUntil([] { return Q7NPlatform::Merrik::MerrikHelper::GetMyData(*Race::Instance())->lastSubmittedScore == 3; });
        EXPECT_THAT(Command::Run({"rivals"}), testing::HasSubstr("3  Biscuit"));
        Await(Race::Instance()->Refresh());
        EXPECT_EQ(Race::Instance()->MyRow()->Score, 3);
    });
}

TEST_F(Races, WhoLooksSeesTheWinThatTheServiceDidNotHearOf)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        JoinAtTheIcon();
        // Drop keeps the request from reaching the service, unlike LoseReply, where the service
        // acts and its answer is lost. It is set before the win, because the win sends the score.
        Servers::Spoil("/ranking/Submit", Trouble::Drop);
        Await(Race::Instance()->CountLevel());
        Await(Race::Instance()->Refresh());
        EXPECT_EQ(Race::Instance()->MyRow()->Score, 1);
    });
}

TEST_F(Races, WhoseGameBeganOfflineFindsTheRaceInTheTabWhenTheNetworkIsBack)
{
    PrepareCleared(30);
    Prepare([] { Command::Run({"offline"}); });
    Play([]
    {
        WaitForLobby();
        Command::Run({"online"});
        WaitUntil([] { return Q7NPlatform::Talvor::TalvorHelper::IsReady(); });
        Tap("EventTab");
        WaitFor("RaceEventWidget/Open");
    });
}

// Three starts follow one prize. In the first the service gives it and the answer is lost; in the
// second the claim is repeated and booked, and the game is killed before he opens the chest; in
// the third the answer to the confirmation is lost. The coins rise by 500 once over the whole way.
TEST_F(Races, TheFirstPrizeIsPaidOnceWhateverIsLostOnTheWay)
{
    PrepareCleared(30);
    const int before = Win();
    PlayAndKill([] // the service has given the prize, and the game does not hear of it
    {
        Servers::Spoil("/ranking/ReceiveReward", Trouble::LoseReply);
        EXPECT_THAT(TextOf("MessageBoxAnim"), testing::HasSubstr("Balloon Race"));
        WaitForLobby();
        EXPECT_EQ(Race::Instance()->GetState(), Race::State::Finished);
    });
    PlayAndKill([&] // booked, but he has not seen it
    {
        WaitFor("MerrikRaceProgressPopup/TapToOpen");
        // The coins are there before he taps the chest, so opening it shows what has already been
        // booked.
        EXPECT_EQ(Coins(), before + 500);
    });
    Play([&] // the service has heard of it, and the game does not hear that
    {
        Servers::Spoil("/ranking/Confirm", Trouble::LoseReply);
        Tap("MerrikRaceProgressPopup/TapToOpen");
        Tap("BalloonRaceRewardPopup/Claim");
        WaitForLobby(); // he is paid, and hears of no failure
        JoinAtTheIcon();
        EXPECT_EQ(Coins(), before + 500);
        EXPECT_EQ(Race::Instance()->MyRow()->Score, 0) << "the next race";
    });
}

// A failed answer must not be taken for a race without a prize. The first start leaves the coins
// alone and keeps the claim open, and the second one pays.
TEST_F(Races, APrizeWaitsUntilTheServiceFindsTheGroupAgain)
{
    PrepareCleared(30);
    const int before = Win();
    Play([&]
    {
        Servers::Spoil("/ranking/ReceiveReward", Reply::Failure("ranking not found"));
        EXPECT_THAT(TextOf("MessageBoxAnim"), testing::HasSubstr("Balloon Race"));
        WaitForLobby();
        EXPECT_EQ(Coins(), before);
    });
    Play([&]
    {
        Tap("MerrikRaceProgressPopup/TapToOpen");
        EXPECT_EQ(Coins(), before + 500);
    });
}

TEST_F(Races, APrizeThatAnotherPhoneClaimedInVainIsPaidHere)
{
    PrepareCleared(30);
    // The service has given this prize once already, so the claim made in the next start is the
    // second for it and must still pay.
    const int before = Win(true);
    Play([&]
    {
        Tap("MerrikRaceProgressPopup/TapToOpen");
        EXPECT_EQ(Coins(), before + 500);
    });
}

TEST_F(Races, ASaveThatArrivesDuringTheClaimHasThePrizeOnce)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        JoinAtTheIcon();
        for (int level = 0; level < 15; ++level) Await(Race::Instance()->CountLevel());
        Command::Run({"season", "race", "next"});
        Await(Race::Instance()->Refresh());

        const int before = Coins();
        const auto unpaid = DataSync::SyncDataConverter::CurrentData();
        Await(Race::Instance()->Claim());
        const auto paid = DataSync::SyncDataConverter::CurrentData();
        DataSyncMediator::LoadFromSyncData(*unpaid);
        EXPECT_EQ(Coins(), before);
        // The claim is started and not yet awaited, so the paid save arrives while it is under
        // way. The save and the claim both bring the prize, and the sum must be 500 more and not
        // 1000.
        const auto claim = Race::Instance()->Claim();
        DataSyncMediator::LoadFromSyncData(*paid);
        EXPECT_TRUE(Await(claim));
        EXPECT_EQ(Coins(), before + 500);
    });
}

TEST_F(Races, ADamagedSeasonIsReportedOnceAndToldAnew)
{
    PrepareCleared(30);
    Prepare([] { PlayerPrefsHelper::SetString("MerrikRaceHelper_CachedRanking_zaffle3-race", "{\"rankingId\": "); });
    // Declared before Play and counted after it, so the 1 holds for the whole run and later
    // readings must not report the damage again.
    const ExpectedFailure damage("JsonError");
    Play([]
    {
        EXPECT_FALSE(Race::Instance()->CurrentSeason());
        EXPECT_TRUE(WasLogged("MerrikRaceHelper :: CachedRankingDocument : Get : Deserialize Exception, e:"));
        WaitForLobby();
        Await(Race::Instance()->Refresh());
        EXPECT_TRUE(Race::Instance()->CurrentSeason());
    });
    EXPECT_EQ(damage.Count(), 1);
}

TEST_F(Races, ThePrizeComesDownToTheIslandAndTheNextRaceBeginsAtOnce)
{
    PrepareCleared(30);
    Win();
    Play([]
    {
        Tap("MerrikRaceProgressPopup/TapToOpen");
        WaitFor("BalloonRaceRewardPopup/Claim");
        EXPECT_EQ(TextOf("BalloonRaceRewardPopup/Title"), "You finished 1st in the race!");
        Shoot("race_prize");
        Tap("BalloonRaceRewardPopup/Claim");
        WaitFor("BalloonRaceEndPopup/Start");
        EXPECT_THAT(TextOf("BalloonRaceEndPopup/Description"), testing::HasSubstr("1st"));
        Tap("BalloonRaceEndPopup/Start");
        Tap("MerrikRaceProgressPopup/Play"); // and no lives on top
        WaitForLobby();
    });
    Play([] // it was joined at once, so the lobby does not offer it again
    {
        WaitForLobby();
        WinAndReturn(31);
        // Reaching the lobby without having to close an invitation is the check of this second
        // start.
        WaitForLobby();
    });
}

TEST_F(Races, TheEntryWaitsWhileHeSeesOnceMoreHowItEnded)
{
    PrepareCleared(30);
    Win();
    Play([]
    {
        Tap("MerrikRaceProgressPopup/TapToOpen");
        Tap("BalloonRaceRewardPopup/Claim");
        Tap("BalloonRaceEndPopup/Medal");
        WaitUntilGone("BalloonRaceEndPopup");
        WaitFor("MerrikRaceProgressPopup");
        WaitUntilGone("MerrikRaceProgressPopup"); // by itself: the chest was opened before
        WaitForLobby();
    });
}

TEST_F(Races, WithoutAPrizeTheStandingsCloseAndTheNextRaceIsOffered)
{
    Lose();
    Play([]
    {
        WaitFor("MerrikRaceProgressPopup/Over");
        Wait(1);
        Shoot("race_over");
        WaitUntilGone("MerrikRaceProgressPopup");
        WaitFor("MerrikRaceEnterPopup/Join");
    });
}

TEST_F(Races, WhoHasNoPrizeAlsoHearsThatHisLeaveWasNotConfirmed)
{
    Lose();
    Play([]
    {
        // A winner is spared this message, since he has been paid. Without a prize the lost answer
        // is shown, and the lobby follows once he has tapped Ok.
        Servers::Spoil("/ranking/Confirm", Trouble::LoseReply);
        WaitFor("MerrikRaceProgressPopup");
        Tap("NoConnectionPopup/Ok");
        WaitForLobby();
    });
}

TEST_F(Races, TheInvitationClosesWhenItsTimeIsUp)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        Tap("MerrikRaceIcon");
        WaitFor("MerrikRaceEnterPopup/Join");
        Pass(Race::Instance()->RemainTime());
        WaitUntilGone("MerrikRaceEnterPopup/Join");
        Tap("MerrikRaceEnterPopup/Closed");
        // The service is asked directly as well, so the join is shown to be refused there and not
        // just hidden by the popup.
        EXPECT_EQ(Await(Q7NPlatform::Merrik::MerrikHelper::Join(*Race::Instance())),
                  Q7NPlatform::Merrik::JoinResultType::FailCannotRegisterToThisRanking);
        Pass(Race::Instance()->TimeUntil(&Race::Season::endTime)); // the next begins two hours later
        Race::Instance()->Open().Start();
        Tap("MerrikRaceEnterPopup/Closed");
    });
}

TEST_F(Races, ALobbyThatStaysOpenShowsTheNextOne)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        WaitFor("MerrikRaceIcon");
        const int last = Race::Instance()->CurrentSeason()->seasonNumber;
        // The gap between two seasons is two hours, so three hours lead one hour into the next.
        Pass(Race::Instance()->TimeUntil(&Race::Season::endTime) + TimeSpan::FromHours(3)); // the next began an hour ago
        WaitUntil([last] { return Race::Instance()->CurrentSeason()->seasonNumber > last && IsShown("MerrikRaceIcon"); });
    });
}

TEST_F(Races, NearTheLastLevelTheIconAloneLeadsToThePrize)
{
    PrepareCleared(285);
    const int before = Win();
    // He wins with 285 cleared, and 286 is set afterwards. From then on the lobby does not open
    // the popup for him, and the prize is not booked until he taps the icon.
    Prepare([] { Custom::PlayerInfo::SetHighestClear(286); });
    Play([&]
    {
        WaitForLobby();
        EXPECT_EQ(Coins(), before);
        Tap("MerrikRaceIcon");
        Tap("MerrikRaceProgressPopup/TapToOpen");
        EXPECT_EQ(Coins(), before + 500);
        Tap("BalloonRaceRewardPopup/Claim");
        Tap("BalloonRaceEndPopup/Medal"); // how it ended, once more
        WaitFor("MerrikRaceProgressPopup");
        WaitUntilGone("MerrikRaceProgressPopup");
    });
}

// The third argument of SetData is the score he saw last. Without one the line shows 9 at once;
// with 7 it starts there and rises to 9; with 12, more than the racer has, it still comes to rest
// at 9.
TEST_F(Races, ABalloonRisesFromWhereHeSawItAndANewOneHasItsScoreAtOnce)
{
    PrepareCleared(30);
    Play([]
    {
        WaitForLobby();
        const Ref<Node> node = Template::Named("RaceLine")->Make(LevelPage::Instance->GetNode());
        Custom::RaceLine& line = *node->Get<Custom::RaceLine>();
        const auto racer = Custom::ContestResult::Sample({{"Nougat", 9}}, 0).standings->itemDatas.front();
        line.SetData(*racer, 15, std::nullopt, false);
        EXPECT_EQ(TextOf("RaceLine/Count"), "9");
        Wait(2);
        const float height = Find("RaceLine/Balloon")->AnchoredPosition().y;
        line.SetData(*racer, 15, 7, false);
        EXPECT_EQ(TextOf("RaceLine/Count"), "7");
        EXPECT_LT(Find("RaceLine/Balloon")->AnchoredPosition().y, height);
        Wait(2);
        EXPECT_EQ(TextOf("RaceLine/Count"), "9");
        EXPECT_FLOAT_EQ(Find("RaceLine/Balloon")->AnchoredPosition().y, height);

        // Half of 15 is 7.5, so a score of 9 lies beyond it and the progress is flipped. Half of
        // 19 is 9.5, so the same 9 lies below it and the scale is positive.
        EXPECT_LT(Find("RaceLine/Progress")->Scale().y, 0) << "he is beyond the half";
        line.SetData(*racer, 19, 9, false);
        EXPECT_GT(Find("RaceLine/Progress")->Scale().y, 0);

        line.SetData(*racer, 15, 12, false);
        Wait(2);
        EXPECT_EQ(TextOf("RaceLine/Count"), "9") << "he has begun the next race on another phone";
        EXPECT_FLOAT_EQ(Find("RaceLine/Balloon")->AnchoredPosition().y, height);
    });
}

}
