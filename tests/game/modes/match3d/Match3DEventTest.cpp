/*
 * Tests the weekend event of the Match3D mode from the invitation to the last chest, with its
 * calendar and its payments. The helpers play it as a player does: Join accepts the invitation,
 * WinLevel goes from the road through one box and back, and CollectGoals takes the sweets. Tests
 * about dates and payments skip the playing and call OnClearLevel on the shared
 * Match3DEventController. Progress and wallet outlast each Play, so a following Play shows what a
 * restart finds. An episode has 20 levels with chests after 3, 10 and 20, and the next episode
 * goes on with the level numbers.
 */
#include "game/modes/match3d/Match3DEventController.h"

#include "engine/input/Input.h"
#include "engine/interface/ScrollView.h"
#include "game/app/CurtainHelper.h"
#include "game/app/SwitchSceneManager.h"
#include "game/economy/lives/FreeLivePopup.h"
#include "game/modes/match3d/Match3DPlayPage.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"
#include "sandbox/Settings.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

using namespace Custom;
using Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NPlatform::Store::Wallet;

namespace
{

struct Match3DEventTest : GameTest
{
    Match3DEventTest()
    {
        AllowEvents({"Match3DEvent"});
        PrepareCleared(30);
        PassDays(3); // from a Wednesday to Saturday
    }

    // Needs the invitation on the screen or on its way. With the lesson not yet seen, it comes up
    // over the road afterwards.
    static void Join()
    {
        Tap("Match3DInfoPopup/Start");
        Tap("EventStartRewardPopup/Claim");
        WaitFor("Match3DLevelPage");
    }
    // Starts and ends on the road, so it can be called again and again.
    static void WinLevel()
    {
        Tap("Match3DLevelPage/Play");
        CollectGoals();
        Tap("Match3DClearPopup/Next");
        WaitFor("Match3DLevelPage");
    }
    static void CollectGoals()
    {
        // The cast is to a reference and throws on another page, which is why the wait below asks
        // for the play page first.
        const auto level = [] { return dynamic_cast<Match3DPlayPage&>(*Q7NModule::Thimbrel::PageManager::CurrentPage()).Controller(); };
        WaitUntil([&] { return IsShown("Match3DPlayPage") && level()->GetState() == Match3D::PlayController::State::Running; });
        Wait(0.5);
        int untilTaught = 0;
        // The first level of the first episode has a lesson, which pauses the game and lasts for
        // three sweets.
        if (Match3DEventController::Instance().NextLevel() == 0)
        {
            untilTaught = 3;
            WaitFor("Match3DPlayTutorialPopup/Finger");
            EXPECT_TRUE(level()->IsPaused());
        }
        // A copy of the list, so taking sweets out of the game doesn't disturb the loop.
        std::vector sweets = level()->Sweets();
        std::ranges::reverse(sweets); // the lesson is about the last ones
        for (const Ref<Match3D::Sweet>& sweet : sweets)
        {
            // Asked again for each sweet, as the takes before it may have changed the answer.
            if (!level()->IsGoal(*sweet)) continue;
            level()->Take(*sweet);
            Wait(0.5);
            // Counts 3, 2, 1 and goes on below with the third sweet only. From then on the counter
            // is 0 and the lesson is over.
            if (untilTaught == 0 || --untilTaught > 0) continue;
            WaitFor("Match3DPlayTutorialPopup/TapToSkip");
            Wait(0.6);
            TapAt(Camera::Main()->WorldToScreen({}));
            WaitUntilGone("Match3DPlayTutorialPopup");
        }
    }
    /// What a chest tells of itself has room on the screen.
    static void LookInto(const std::string& chest)
    {
        Tap("Match3DLevelPage/" + chest);
        Wait(0.4);
        // Names the picture after the part before the slash: Chest1/Gift gives match3d/Chest1.
        Shoot("match3d/" + chest.substr(0, chest.find('/')));
        const Node &body = *Find("RewardBubble/Body"), &screen = *Find("Match3DLevelPage/Screen");
        const Rect told = body.LocalRect();
        // Two opposite corners are enough for an upright rectangle. They go through world space,
        // because the bubble and the screen have different local coordinates.
        for (const Vector2 corner : {Vector2(told.x, told.y), Vector2(told.Right(), told.Top())})
            EXPECT_TRUE(screen.LocalRect().Contains(screen.ToLocal(body.ToWorld(corner)))) << chest;
    }
};

/// The build refuses levels with a fault.
TEST(SweetBoxes, TellWhyTheyCannotBeWon)
{
    static constexpr const char *bear = "Zaf3_GummyBear_Y", *cake = "Zaf3_Cake";
    // Each level has a single fault, and its text must match exactly. The first has none: six
    // bears go up in threes, and a goal of four is allowed because only the objects must be a
    // multiple of three.
    const struct
    {
        Match3D::Level level;
        std::string fault;
    } cases[] = {
        {{.objects = {{bear, 6}, {cake, 3}}, .goals = {{bear, 4}}}, ""},
        {{.seconds = 0, .objects = {{bear, 3}}, .goals = {{bear, 3}}}, "there is no time"},
        {{.objects = {{bear, 3}}}, "there are 0 goals; 1 to 4 have room"},
        {{.objects = {{"Zaf3_Herring", 3}}, .goals = {{bear, 3}}}, "there is no Zaf3_Herring"},
        {{.objects = {{"SugarDie_R", 3}}, .goals = {{bear, 3}}}, "there is no SugarDie_R"},
        {{.objects = {{bear, 4}}, .goals = {{bear, 3}}}, "4 Zaf3_GummyBear_Y cannot all be matched in threes"},
        {{.objects = {{bear, 3}, {cake, 3}, {bear, 3}}, .goals = {{bear, 3}}}, "Zaf3_GummyBear_Y is listed twice"},
        {{.objects = {{bear, 3}}, .goals = {{bear, 4}}}, "4 Zaf3_GummyBear_Y cannot be collected"},
        {{.objects = {{bear, 3}}, .goals = {{cake, 3}}}, "3 Zaf3_Cake cannot be collected"},
    };
    for (const auto& one : cases) EXPECT_EQ(one.level.Fault(), one.fault);
}

TEST(SweetBoxes, AnEmptyOneIsNotPlayed)
{
    // A level without sweets can be written, but loading it has to throw.
    Match3D::Level().Save(0);
    EXPECT_THROW(Match3D::Level::Load(0), std::runtime_error);
}

TEST_F(Match3DEventTest, WhoLooksForATeamIsLedThere)
{
    Play([]
    {
        Join();
        WaitFor("Match3DEventTutorialPopup");
        // Shown directly, while the lesson is open. Its Join button has to lead away from the
        // event to the teams.
        PopupUtility::Show<FreeLivePopup>();
        Tap("FreeLivePopup/Join");
        WaitFor("TeamTabView/Solo");
    });
}

TEST_F(Match3DEventTest, ABoxIsWonForTheFirstChest)
{
    Play([]
    {
        // Counted before joining, so the whole way to the first chest can be measured against it.
        const int lines = Wallet::GetItemCount("liner");
        WaitFor("Match3DInfoPopup");
        Wait(1);
        Shoot("match3d/invitation");
        Join();
        Wait(0.8);
        Shoot("match3d/road");
        WaitFor("Match3DEventTutorialPopup");
        Wait(3);
        Shoot("match3d/lesson");
        // Back ends the explanation, and the finger that points the way comes next.
        PressBack();
        WaitFor("UITutorialPopup/Finger");
        Wait(0.5);
        Shoot("match3d/finger");
        // Joining gave 20 minutes of endless lives; the tolerance covers the time that has passed
        // since.
        EXPECT_NEAR(HeartSystemHelper::GetInfinityTimeSpan().TotalMinutes(), 20, 1);
        WinLevel();
        Wait(1.4);
        Shoot("match3d/trail");
        WaitUntil([] { return TextOf("Match3DLevelPage/Way/Bar") == "1/20"; });
        WinLevel();
        // Two wins are one short of the first chest, so nothing may be paid yet.
        EXPECT_EQ(Wallet::GetItemCount("liner"), lines);
        // Read at once on the return, before the marker has climbed from the level just won.
        const float wonAt = WaitFor("Match3DLevelPage/Marker").LocalPosition().y;
        Wait(4);
        EXPECT_EQ(TextOf("Match3DLevelPage/Way/Bar"), "2/20");
        EXPECT_GT(WaitFor("Match3DLevelPage/Marker").LocalPosition().y, wonAt) << "the marker waits at the next level";
        EXPECT_EQ(TextOf("Match3DLevelPage/Goal1") + " " + TextOf("Match3DLevelPage/Goal2") + " " + TextOf("Match3DLevelPage/Goal3"),
                  "3 10 20");
        Shoot("match3d/levels");
        LookInto("Chest1/Gift");
        LookInto("Chest2/Gift");
        LookInto("Chest3/LastGift"); // while the other still closes
        TapAt(Camera::Main()->WorldToScreen({}));
        WaitUntilGone("RewardBubble");
        // The third win reaches the first goal, so the chest opens on the road without a tap.
        WinLevel();
        WaitUntil([] { return CurtainHelper::IsShowing(); });
        Wait(0.3);
        Shoot("match3d/leap");
        WaitFor("Match3DEventGainItemPopup");
        Wait(0.3);
        Shoot("match3d/opening");
        EXPECT_TRUE(IsShown("Match3DEventGainItemPopup/ChestOfTwo")) << "each step has a chest of its own";
        Tap("Match3DEventGainItemPopup/Claim");
        // The prize flies to the Play button; its target has to be within 1 of the button's place.
        const Vector3 landing = WaitFor("PlayButtonitemGet").Position();
        EXPECT_LT((landing - WaitFor("Match3DLevelPage/Play").Position()).Length(), 1) << "the line lands out of sight";
        Shoot("match3d/landing");
        WaitUntilGone("Match3DEventGainItemPopup");
        EXPECT_EQ(TextOf("Match3DLevelPage/Way/Bar"), "3/20");
        // One more than before joining: the chest has paid, and paid once.
        EXPECT_EQ(Wallet::GetItemCount("liner"), lines + 1);
        Wait(1);
        Shoot("match3d/chest");
        EXPECT_FALSE(IsShown("Match3DLevelPage/Goal1")) << "he has had it";
        LookInto("Chest1/Tick"); // what was in it
        Tap("Match3DLevelPage/Back");
        WaitForLobby();
        Shoot("match3d/lobby");
        Tap("EventTab");
        Wait(0.5);
        Shoot("match3d/tile");
        EXPECT_TRUE(IsShown("Match3DEventTile"));
        Tap("HomeTab");
        Wait(0.5);
        // He has joined, so the icon leads straight to the road and not to the invitation.
        Tap("Match3DEventIcon");
        WaitFor("Match3DLevelPage");
    });
}

TEST_F(Match3DEventTest, OneFingerScrollsTheRoadAndTwoDoNot)
{
    Play([]
    {
        // Marks the lesson as seen, so it doesn't cover the road.
        Match3DEventController::Instance().CheckedTutorial = true;
        Join();
        WaitUntil([] { return CanTap("Match3DLevelPage/Play"); });
        const ScrollView& road = *WaitFor("Match3DLevelPage/Map").Get<ScrollView>();
        // Straight down from the middle: a y of 640 would become 384.
        const Vector2 middle = Camera::Main()->WorldToScreen({}), below(middle.x, middle.y * 0.6f);
        const float start = road.Share().y;
        Input::SetMultiTouchEnabled(true);
        // The second finger rests on the road while the first one drags. The same drag is then
        // made alone, to show that the road does move for one finger.
        Input::Press(middle, 1);
        Drag(middle, below);
        Input::Release(middle, 1);
        Step(2);
        EXPECT_EQ(road.Share().y, start);
        Drag(middle, below);
        EXPECT_GT(road.Share().y, start);
    });
}

TEST_F(Match3DEventTest, TheLessonMayBeLeftInItsMiddle)
{
    Play([]
    {
        Join();
        WaitFor("Match3DEventTutorialPopup");
        SwitchSceneManager::SwitchPage(PageType::Level);
        WaitForLobby();
        // Leaving halfway doesn't count as having seen the lesson.
        EXPECT_FALSE(Match3DEventController::Instance().CheckedTutorial());
    });
}

TEST_F(Match3DEventTest, ATrialFromTheEditorClearsNothing)
{
    Play([]
    {
        WaitFor("Match3DInfoPopup");
        Match3DEventController::Instance().CheckedTutorial = true;
        Join();
        // With one level cleared the next is no longer level 0, so CollectGoals doesn't wait for
        // the lesson.
        Match3DEventController::Instance().OnClearLevel();
        // The last value marks a trial. It is won like any other game, yet Cleared has to stay at
        // 1.
        SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{1, Match3D::Level::Load(1), true});
        CollectGoals();
        WaitFor("Match3DClearPopup");
        EXPECT_TRUE(Match3DEventController::Instance().HasJoined());
        EXPECT_EQ(Match3DEventController::Instance().Cleared(), 1);
    });
}

TEST_F(Match3DEventTest, ItBeginsAndEndsWhileTheLobbyIsOpen)
{
    // Half an hour before Saturday. One hour more makes it 00:30, and the icon has to appear in
    // the open lobby.
    Calendar::FollowFrames(DateTime(2026, 3, 6, 23, 30)); // a Friday
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(IsShown("Match3DEventIcon"));
        Calendar::Pass(TimeSpan::FromHours(1));
        Tap("Match3DEventIcon");
        Join();
    });
    // Sunday evening, again half an hour before midnight; on Monday the icon goes away.
    Calendar::FollowFrames(DateTime(2026, 3, 8, 23, 30));
    Play([]
    {
        WaitForLobby();
        EXPECT_TRUE(IsShown("Match3DEventIcon"));
        Calendar::Pass(TimeSpan::FromHours(1));
        WaitUntilGone("Match3DEventIcon");
        WaitForLobby();
        EXPECT_FALSE(IsShown("Match3DEventIcon"));
    });
}

TEST_F(Match3DEventTest, TheNextOneIsOfferedInALobbyThatHasStayedOpenSinceTheLast)
{
    Play([]
    {
        WaitFor("Match3DInfoPopup");
        Match3DEventController::Instance().CheckedTutorial = true;
        Join();
        Tap("Match3DLevelPage/Back");
        WaitForLobby();
        // A whole week passes without leaving the lobby, so the old episode must end and the new
        // one begin without a restart.
        Pass(TimeSpan::FromDays(7));
        WaitUntil([] { return !Match3DEventController::Instance().HasJoined(); });
        Tap("Match3DEventIcon");
        Join();
        EXPECT_EQ(Match3DEventController::Instance().FirstLevel(), Match3DEventController::MaxLevelCount) << "the second episode";
    });
}

TEST_F(Match3DEventTest, ADateAheadCostsNoEpisodeAndNothingCleared)
{
    Play([]
    {
        Join();
        for (int level = 0; level < 3; ++level) Match3DEventController::Instance().OnClearLevel();
    });
    // Used twice: once with the clock set ahead, and once after a week has really passed. Both
    // times it expects the second episode, which starts at level 20.
    const auto joinTheNext = []
    {
        Tap("WelcomeBackPopup/Close");
        Join();
        EXPECT_EQ(Match3DEventController::Instance().FirstLevel(), 20);
    };
    Sandbox::Settings::Set("offline", "yes");
    Calendar::SetShift(TimeSpan::FromDays(7));
    Play(joinTheNext);
    // Two weeks ahead is the third episode: 2 * 20 = 40.
    Calendar::SetShift(TimeSpan::FromDays(14));
    Play([]
    {
        Tap("WelcomeBackPopup/Close");
        Join();
        EXPECT_EQ(Match3DEventController::Instance().FirstLevel(), 40);
    });
    Sandbox::Settings::Set("offline", "");
    // Back on the true date, the first episode has to be as he left it, with its three cleared
    // levels.
    Calendar::SetShift({});
    Play([]
    {
        WaitForLobby();
        EXPECT_TRUE(Match3DEventController::Instance().HasJoined());
        EXPECT_EQ(Match3DEventController::Instance().FirstLevel(), 0);
        EXPECT_EQ(Match3DEventController::Instance().Cleared(), 3);
        const int lines = Wallet::GetItemCount("liner");
        // The fourth level. The chest after the third must not pay again, and the next one comes
        // after the tenth.
        Match3DEventController::Instance().OnClearLevel();
        EXPECT_EQ(Wallet::GetItemCount("liner"), lines) << "its chest was paid";
    });
    // The episodes seen with the clock ahead were not used up: this weekend gets level 20 and not
    // 60.
    PassDays(7);
    Play(joinTheNext);
}

TEST_F(Match3DEventTest, AChestThatIsStillOwedIsPaidAfterItsWeekendToo)
{
    Play(Join);
    // From Saturday to Tuesday, when the event is over.
    PassDays(3);
    const int lines = Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(Match3DEventController::Instance().HasJoined()) << "the weekend is settled";
        // Puts three wins on the record after the weekend. The wallet is read after this, so the
        // chest counted in the next Play was paid there, at the start.
        Match3DEventController::Instance().CheatForceWinStreak(3);
        return Wallet::GetItemCount("liner");
    });
    Play([lines]
    {
        WaitForLobby();
        EXPECT_EQ(Wallet::GetItemCount("liner"), lines + 1);
    });
}

TEST_F(Match3DEventTest, AChestIsPaidOnceWheneverTheGameDies)
{
    // Leaves the player one win before the first chest, and hands over what the wallet held.
    const int lines = Play([]
    {
        Join();
        Match3DEventController::Instance().OnClearLevel();
        EXPECT_FALSE(Match3DEventController::Instance().CanShowFailInfo());
        Match3DEventController::Instance().OnClearLevel();
        EXPECT_TRUE(Match3DEventController::Instance().CanShowFailInfo());
        return Wallet::GetItemCount("liner");
    });
    const auto winTheThird = []
    {
        WaitForLobby();
        Match3DEventController::Instance().OnClearLevel();
        // A few frames more, so the game can also be killed after the win.
        Step(3);
    };
    // Wherever the game is killed, the win and the payment must be found together or not at all.
    // The comparison adds 1 when the third level counts as cleared and 0 when it doesn't.
    const int states = KillAtAnyFrame(winTheThird, [lines]
    {
        WaitForLobby();
        EXPECT_EQ(Wallet::GetItemCount("liner"), lines + (Match3DEventController::Instance().Cleared() == 3));
    });
    // At least two outcomes must have come up, or the kills would not have covered both sides of
    // the win.
    EXPECT_GE(states, 2);
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Match3DEventController::Instance().Cleared(), 3);
        // Read before the rest of the episode is cleared, so the difference shows the last chest
        // alone.
        const int hammers = Wallet::GetItemCount("hammer");
        while (!Match3DEventController::Instance().IsComplete()) Match3DEventController::Instance().OnClearLevel();
        EXPECT_EQ(Wallet::GetItemCount("hammer"), hammers + 1); // from the last chest
        EXPECT_EQ(Match3DEventController::Instance().Cleared(), 20);
        EXPECT_FALSE(Match3DEventController::Instance().CanShowFailInfo());
        // With 20 cleared it stays at 19, the last level of this episode, and doesn't run into the
        // next.
        EXPECT_EQ(Match3DEventController::Instance().NextLevel(), 19);
    });
    PassDays(7);
    Play([]
    {
        Tap("WelcomeBackPopup/Close");
        Join();
        EXPECT_EQ(Match3DEventController::Instance().Cleared(), 0);
        // The new episode starts its count at 0 but goes on with the level numbers, so its first
        // level is 20.
        EXPECT_EQ(Match3DEventController::Instance().NextLevel(), 20);
        EXPECT_EQ(TextOf("Match3DLevelPage/Way/Bar"), "0/20");
    });
}

}
