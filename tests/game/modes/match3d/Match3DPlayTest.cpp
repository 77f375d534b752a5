/*
 * Plays the Match3D mode through its real page, with fingers, popups, hearts and coins. Each test
 * clears its way with PrepareCleared, enters the lobby inside Play and opens a Match3DPlayPage,
 * mostly through PlayLevel with a level from LevelOf. TapSweet then finds a spot on the screen
 * where a sweet can be hit, and where timing matters more than aim a test calls the page's
 * PlayController itself. Waits let flights, popups and the countdown go on between the checks, so
 * their lengths and order are part of what is tested.
 */
#include "engine/drawing/Image.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/sound/AudioSource.h"
#include "game/app/SwitchSceneManager.h"
#include "game/modes/match3d/Ability.h"
#include "game/modes/match3d/Match3DPlayPage.h"
#include "game/play/SettingPlaySceneHandler.h"
#include "game/ui/PopupUtility.h"
#include "platform/lives/HeartSystemHelper.h"
#include "platform/store/Wallet.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

using namespace Custom;
using namespace Match3D;
using Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NPlatform::Store::Wallet;
using Sweet = Match3D::Sweet;

namespace
{

// Throws std::bad_cast if another page is the current one, so wait until Match3DPlayPage is shown
// before calling it.
Match3DPlayPage& Page() { return dynamic_cast<Match3DPlayPage&>(*Q7NModule::Thimbrel::PageManager::CurrentPage()); }

// Returns only when the sweets can be played, so a test may tap at once. Tests that need the time
// before that switch the page themselves.
void PlayLevel(const Match3D::Level& level, int index = 1)
{
    SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{index, level});
    // IsShown has to stand first: until the page is there, Page() would cast whatever page is
    // current, and throw.
    GameTest::WaitUntil([]
    { return GameTest::IsShown("Match3DPlayPage") && Page().Controller()->GetState() == PlayController::State::Running; });
}

// The first kind is the only goal, and three of it are wanted. Two kinds with ofEach 6 give 12
// objects, 3 of which win the level. The list must not be empty, since its first entry is read.
Match3D::Level LevelOf(std::initializer_list<const char*> kinds, int ofEach, float seconds = 60)
{
    Match3D::Level level{.seconds = seconds};
    for (const char* kind : kinds) level.objects.push_back({kind, ofEach});
    level.goals = {{*kinds.begin(), 3}};
    return level;
}

bool IsMusicPlaying()
{
    // The clip is looked at only for a source that plays, so a silent one is passed over before
    // its clip matters.
    for (const AudioSource* source : Scenes::Kept().Root().GetAllBelow<AudioSource>())
        if (source->IsPlaying() && source->Clip()->Name() == "bgm_play") return true;
    return false;
}

/// Where a finger reaches one.
Vector2 PlaceOf(std::string_view kind)
{
    MeshScene& scene = *GameTest::Find("Match3DPlayPage")->GetBelow<MeshScene>();
    Heap& heap = *GameTest::Find("Match3DPlayPage")->GetBelow<Heap>();
    for (const Ref<HeapObject>& object : heap.Objects())
    {
        // Sweets with an inactive body are passed over, even if the kind matches.
        if (object->GetNode().Name() != kind || !object->Body().IsActive()) continue;
        const float aside = object->Radius() * 0.6f; // the middle of a doughnut is a hole
        // The centre is tried first, then four points around it. A radius of 0.5 puts them 0.3 to
        // the right, left, top and bottom.
        for (const Vector3 from : {Vector3(), Vector3(aside, 0), Vector3(-aside, 0), Vector3(0, aside), Vector3(0, -aside)})
        {
            const Vector2 screen = Camera::Main()->WorldToScreen(scene.SeenAt(object->GetNode().Position() + from));
            // Another sweet may lie in front, so a point counts only if the heap finds this very
            // object there. Otherwise the next point is tried, then the next sweet of the kind.
            if (heap.At(scene, screen) == object.Get()) return screen;
        }
    }
    // The test is marked as failed but runs on, and the caller gets a default point to tap.
    ADD_FAILURE() << "no " << kind << " can be reached";
    return {};
}

// Looks for the spot anew at each call, because the sweets may have moved since the last tap.
// Which one of the kind is hit is left open.
void TapSweet(std::string_view kind) { GameTest::TapAt(PlaceOf(kind)); }

// Three bears meet the goal; the doughnut tapped between them only takes up room in the tray. The
// heart that the level costs at its start is back once it is won.
TEST_F(GameTest, ABoxOfSweetsIsWonWithTheFinger)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        const int hearts = HeartSystemHelper::GetCurrentHeartCount();
        PlayLevel(LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G", "Zaf3_Bonbon_B", "Zaf3_Strawberry", "Zaf3_Pretzel",
                           "Zaf3_Lollipop_R", "Zaf3_Cupcake_B", "Zaf3_Cake"},
                          12));
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), hearts - 1);
        Wait(0.5);
        Shoot("Match3DLevel");
        TapSweet("Zaf3_GummyBear_Y");
        // Short enough to catch the bear on its way to the tray.
        Wait(0.2);
        Shoot("Match3DFlight");
        TapSweet("Zaf3_Donut_P");
        TapSweet("Zaf3_GummyBear_Y");
        Wait(1);
        Shoot("Match3DTray");
        TapSweet("Zaf3_GummyBear_Y");
        WaitUntil([] { return Page().Controller()->GetState() == PlayController::State::Won; });
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), hearts);
        WaitFor("Match3DClearPopup");
        Wait(1);
        Shoot("Match3DClear");
        Tap("Match3DClearPopup/Next");
        WaitForPage();
    });
}

// One bear meets the first goal, and the doughnuts' goal slides to the front of the row. A
// doughnut counted during that slide must not stop it halfway.
TEST_F(GameTest, AGoalThatIsCountedOnItsWayAlongTheRowArrives)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        Match3D::Level level = LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P"}, 6);
        level.goals = {{"Zaf3_GummyBear_Y", 1}, {"Zaf3_Donut_P", 3}};
        PlayLevel(level);
        const Node &first = *Find("Match3DPlayPage/First"), &donuts = *Find("Match3DPlayPage/Goal2");
        const float before = donuts.LocalPosition().x;
        TapSweet("Zaf3_GummyBear_Y");
        // Waits for the first step to the left, so that the next sweet is counted while the goal
        // is still moving.
        WaitUntil([&] { return donuts.LocalPosition().x < before; });
        // The doughnuts were added to the level last, so the last sweet is one of them. Asking the
        // controller loses no time on a search for a reachable spot.
        Page().Controller()->Take(*Page().Controller()->Sweets().back());
        Wait(0.5);
        EXPECT_FLOAT_EQ(donuts.LocalPosition().x, first.LocalPosition().x);
        Shoot("Match3DOneGoalLeft");
    });
}

// The goal of three macarons stays open, so the level isn't won and nothing but the two small
// goals sets off the effect.
TEST_F(GameTest, GoalsThatAreMetTogetherShineOneAfterTheOther)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        Match3D::Level level = LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G"}, 3);
        level.goals = {{"Zaf3_GummyBear_Y", 1}, {"Zaf3_Donut_P", 1}, {"Zaf3_Macaron_G", 3}};
        PlayLevel(level);
        // With three sweets of each kind, 0 is the first bear and 3 the first doughnut. Both are
        // taken in the same frame, which meets both goals at once.
        for (const size_t sweet : {0, 3}) Page().Controller()->Take(*Page().Controller()->Sweets()[sweet]);
        WaitFor("Match3DMissionViewEffect");
        Wait(1.2); // it has ended by now
        EXPECT_TRUE(IsShown("Match3DMissionViewEffect")) << "the second goal's";
    });
}

// Seven different kinds fill the tray without a match, four times over. Each continue costs its
// price and empties the tray, and the goal gets back what it had counted.
TEST_F(GameTest, AFullTrayIsEmptiedForCoins)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        // Covers all four continues, which cost 2200 together.
        Wallet::Gain("coin", 3000, "");
        const int coins = Wallet::GetItemCount("coin");
        const std::vector kinds{"Zaf3_Donut_P", "Zaf3_Macaron_G", "Zaf3_Bonbon_B",   "Zaf3_Strawberry",
                                "Zaf3_Pretzel", "Zaf3_Waffle",    "Zaf3_GummyBear_Y"};
        PlayLevel(LevelOf(
            {"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G", "Zaf3_Bonbon_B", "Zaf3_Strawberry", "Zaf3_Pretzel", "Zaf3_Waffle"}, 3));
        int paid = 0;
        for (const int price : {300, 500, 700, 700})
        {
            for (const char* kind : kinds)
            {
                TapSweet(kind);
                Wait(0.1);
            }
            WaitFor("Match3DContinuePopup");
            // This tap and the one 0.6 seconds later hit the button too early, as a player still
            // busy with the sweets might. Neither may buy anything.
            TapAt(OnScreen(WaitFor("Match3DContinuePopup/PlayOn")));
            Wait(0.6);
            TapAt(OnScreen(WaitFor("Match3DContinuePopup/PlayOn")));
            // paid holds only the earlier rounds here: 0, 300, 800 and 1500.
            EXPECT_EQ(Wallet::GetItemCount("coin"), coins - paid) << "he was still tapping sweets";
            if (price == 300) Shoot("Match3DContinue");
            Tap("Match3DContinuePopup/PlayOn");
            paid += price;
            WaitUntilGone("Match3DContinuePopup");
            Wait(0.7);
            if (price == 300) Shoot("Match3DThrownBack");
            // An empty tray isn't enough, as the controller may still be busy with the sweets that
            // go back.
            WaitUntil([] { return Page().Controller()->GetTray().All().empty() && !Page().Controller()->IsBusy(); });
            EXPECT_EQ(Wallet::GetItemCount("coin"), coins - paid);
            // The bear tapped in this round had brought the goal down to 2.
            EXPECT_EQ(Page().Controller()->Goals()[0].count, 3);
            Wait(2);
        }
        Tap("Settings/Gear");
        Tap("Settings/Quit");
        Tap("Match3DQuitPopup/Leave");
        WaitForPage();
    });
}

TEST_F(GameTest, ABoxOfSweetsThatIsLeftWhileTheyFallCostsNoLife)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        const int hearts = HeartSystemHelper::GetCurrentHeartCount();
        // The first round leaves the level, the second stays in it and goes on below the loop.
        for (const char* answer : {"Match3DQuitPopup/Leave", "Match3DQuitPopup/PlayOn"})
        {
            // PlayLevel would wait until the level runs, but here the player has to ask for the
            // way out before that.
            SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{1, LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P"}, 3)});
            WaitUntil([] { return IsShown("Match3DPlayPage"); });
            Page().OnClickQuitGame();
            EXPECT_EQ(TextOf("Match3DQuitPopup/Loss"), "You won't lose a life.");
            Wait(6); // they lie by then
            EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), hearts) << "he has not answered yet";
            Tap(answer);
            // Compared as text, since comparing two char pointers would only compare addresses.
            if (answer != std::string_view("Match3DQuitPopup/Leave")) continue;
            WaitForLobby();
            EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), hearts);
        }
        // The heart is taken only now that the player has chosen to stay and the level runs.
        WaitUntil([] { return Page().Controller()->GetState() == PlayController::State::Running; });
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), hearts - 1) << "who stays pays";
        Page().OnClickQuitGame();
        EXPECT_EQ(TextOf("Match3DQuitPopup/Loss"), "You will lose a life.");
    });
}

TEST_F(GameTest, TheFirstBoxOfSweetsTeachesTapsAndGoals)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        const auto former = New<PlayPageParam>();
        // Leaves another mode as the current one, so the page has to bring its own music in spite
        // of it.
        former->LevelPlayMode = LevelPlayMode::MiniGame2; // which has music of its own
        CurrentGameData::Begin(former);
        SwitchSceneManager::SwitchPage<Match3DPlayPage>(Match3DPlayParam{0, Match3D::Level::Load(0)});
        WaitUntil([] { return IsShown("Match3DPlayPage"); });
        EXPECT_TRUE(IsMusicPlaying()) << "it waits for no sweet to fall";
        auto& menu = *Find("Match3DPlayPage/Settings")->Get<SettingPlaySceneHandler>();
        // Opens the menu just before the lesson comes; the lesson has to win, with the menu
        // closed.
        menu.OnClickSettingButton();
        WaitFor("Match3DPlayTutorialPopup");
        EXPECT_FALSE(menu.IsSettingOn());
        Wait(1);
        Shoot("Match3DLessonTaps");
        // The three bears complete a match, and the picture after the second shows two of them in
        // the tray.
        for (int i = 0; i < 3; ++i)
        {
            TapSweet("Zaf3_GummyBear_Y");
            Wait(0.3);
            if (i == 1) Shoot("Match3DLessonTray");
        }
        WaitFor("Match3DPlayTutorialPopup/TapToSkip");
        Wait(1);
        Shoot("Match3DLessonGoals");
        // Exactly the full time, because the countdown stands still during the lesson. It starts
        // after the tap that ends it.
        EXPECT_EQ(Page().Controller()->TimeLeft(), Match3D::Level::Load(0).seconds);
        TapAt(Camera::Main()->WorldToScreen({}));
        EXPECT_EQ(Find("Match3DPlayTutorialPopup/Curtain")->Get<Image>()->GetColor().r, 0) << "it lifts, and does not flash";
        WaitUntil([] { return Page().Controller()->TimeLeft() < Match3D::Level::Load(0).seconds; });
    });
}

// Pays for more time twice: the first clock arrives, the second is abandoned on its way and paid
// back.
TEST_F(GameTest, WhoPaysForTimeGetsAClock)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        Wallet::Gain("coin", 300, "");
        const int coins = Wallet::GetItemCount("coin");
        PlayLevel(LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G", "Zaf3_Bonbon_B"}, 12, 8.5f));
        // Leaves about 1.2 of the 8.5 seconds, when the hint should be seen.
        Wait(7.3);
        Shoot("Match3DHint");
        WaitFor("Match3DContinuePopup");
        Wait(0.6);
        // The first close only brings up a warning, from which the player can still go on.
        Tap("Match3DContinuePopup/Panel/Close");
        Wait(0.8);
        Shoot("Match3DContinueWarning");
        Tap("Match3DContinuePopup/PlayOn");
        WaitFor("Match3DPlayPage/Clock");
        Wait(0.7);
        Shoot("Match3DClock");
        EXPECT_TRUE(Page().Controller()->CanTake(*Page().Controller()->Sweets().back())) << "he need not wait for it to arrive";
        // The time stays at 0 until the clock arrives with its 30 seconds, so the next check sees
        // a little less than 30.
        WaitUntil([] { return Page().Controller()->TimeLeft() > 0; });
        EXPECT_GT(Page().Controller()->TimeLeft(), 29);
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins - 300);
        Wait(0.2);
        Shoot("Match3DMoreTime");

        // who leaves while the clock is on its way has his coins again
        Wallet::Gain("coin", 500, "");
        // Takes away more than can be left, which ends the time at once.
        Page().Controller()->AddTime(-30);
        WaitFor("Match3DContinuePopup");
        Tap("Match3DContinuePopup/PlayOn");
        WaitFor("Match3DPlayPage/Clock");
        // The second continue costs 500, just what was gained for it, so the balance is again 300
        // below the start.
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins - 300);
        Scenes::Pause(true);
        Step(3);
        Scenes::Pause(false);
        EXPECT_TRUE(IsShown("Settings/Quit")) << "what was paid for must not run out behind his back";
        Page().GoToLevelPageForce();
        WaitForPage();
        // The 500 have come back: coins - 300 + 500.
        EXPECT_EQ(Wallet::GetItemCount("coin"), coins + 200);
    });
}

TEST_F(GameTest, AClockThatIsOnItsWayGoesWithItsAttempt)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        PlayLevel(LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P"}, 6));
        // Start lets the ability run on its own, so the test can replay the level while the clock
        // still flies.
        Page().Controller()->UseAbility(New<AddTimerAbility>(30)).Start();
        WaitFor("Match3DPlayPage/Clock");
        Page().ReplayGame();
        EXPECT_FALSE(IsShown("Match3DPlayPage/Clock"));
        Wait(1.8); // when it would have arrived
        // Both are texts of the same width, so their order is that of the times. A clock that
        // still arrived would show about 01:28.
        EXPECT_LE(TextOf("Match3DPlayPage/Time"), "01:00");
    });
}

// The time runs out while the deciding sweet is in the air. Neither the end of the countdown nor a
// pause at that moment may keep the win from coming.
TEST_F(GameTest, ACallWhileTheLastSweetFliesStopsNothing)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        Match3D::Level level = LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G"}, 3, 2);
        level.goals[0].count = 1;
        PlayLevel(level);
        // A press that is cancelled instead of released takes no sweet.
        Input::Press(PlaceOf("Zaf3_Donut_P"));
        Step(2);
        Input::CancelTouches();
        Step(2);
        EXPECT_TRUE(Page().Controller()->GetTray().All().empty()) << "the call has ended the touch, not the player";
        // Leaves less time than a flight takes, so the sweet is still on its way when the
        // countdown reaches 0.
        WaitUntil([] { return Page().Controller()->TimeLeft() < 0.2; });
        TapSweet("Zaf3_GummyBear_Y");
        WaitUntil([] { return Page().Controller()->TimeLeft() == 0; });
        EXPECT_TRUE(Page().Controller()->IsBusy());
        Scenes::Pause(true);
        Step(3);
        Scenes::Pause(false);
        WaitFor("Match3DClearPopup");
    });
}

// One bear of three can't win, so the level ends by time while the player is asking to leave. The
// popup for going on must then stand alone, not beside the one for quitting.
TEST_F(GameTest, WhoAsksToLeaveWhileTheLastSweetFliesGetsTheEnd)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        PlayLevel(LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G"}, 3, 2));
        WaitUntil([] { return Page().Controller()->TimeLeft() < 0.1; });
        TapSweet("Zaf3_GummyBear_Y");
        Page().OnClickQuitGame();
        Page().Controller()->AddTime(-1);
        WaitFor("Match3DContinuePopup");
        EXPECT_EQ(PopupUtility::CurrentPopupCount(), 1);
        // Closing it once brings the warning, closing it again gives the level up and leads to the
        // fail popup.
        Tap("Match3DContinuePopup/Panel/Close");
        Wait(0.8);
        Tap("Match3DContinuePopup/Panel/Close");
        Tap("Match3DFailPopup/Retry");
        WaitUntil([] { return Page().Controller()->GetState() == PlayController::State::Running; });
        EXPECT_TRUE(IsMusicPlaying());
        Page().OnClickQuitGame();
        Tap("Match3DQuitPopup/Leave");
        WaitUntilGone("Match3DPlayPage");
    });
}

TEST_F(GameTest, TheEndOfABoxWaitsUntilTheMenuIsClosed)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        PlayLevel(LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G"}, 3));
        Tap("Settings/Gear");
        // Uses up all 60 seconds while the menu is open; the end has to wait behind it.
        Page().Controller()->AddTime(-60);
        Wait(0.5);
        EXPECT_TRUE(IsShown("Settings/Quit"));
        EXPECT_EQ(PopupUtility::CurrentPopupCount(), 0);
        Tap("Settings/Gear");
        WaitFor("Match3DContinuePopup");
    });
}

// The pause opens the menu while the sweet flies. The win is still counted behind the menu, but
// its popup comes only when the menu is closed.
TEST_F(GameTest, AWinCountsThoughACallOpensTheMenuBeforeTheLastSweetLands)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        Match3D::Level level = LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G"}, 3);
        level.goals[0].count = 1;
        PlayLevel(level);
        TapSweet("Zaf3_GummyBear_Y");
        Scenes::Pause(true);
        Step(3);
        Scenes::Pause(false);
        EXPECT_TRUE(IsShown("Settings/Quit"));
        WaitUntil([] { return Page().Controller()->GetState() == PlayController::State::Won; });
        Tap("Settings/Gear");
        WaitFor("Match3DClearPopup");
    });
}

TEST_F(GameTest, BoostersHelpInTheBoxOfSweets)
{
    PrepareCleared(30);
    Play([]
    {
        GoToLobby();
        PlayLevel(LevelOf({"Zaf3_GummyBear_Y", "Zaf3_Donut_P", "Zaf3_Macaron_G", "Zaf3_Bonbon_B", "Zaf3_Strawberry"}, 12));
        // Keeps hold of the controller, so the test needn't ask the page for it each time.
        const Ref<PlayController> level(&*Page().Controller());
        // Takes a picture partway through the ability, until seconds after its start, then waits
        // for its end. The next ability thus never begins before the last one is done.
        const auto use = [&](const Ref<Match3D::Ability>& ability, double until, const char* picture)
        {
            const Task<> end = level->UseAbility(ability);
            Wait(until);
            Shoot(picture);
            WaitUntil([&] { return end.IsDone(); });
        };
        use(New<ShuffleAbility>(), 0.4, "match3d/shuffle");
        use(New<TimerForceStopFrozenAbility>(), 0.2, "match3d/frozen");
        // Read while the countdown is frozen; it must be exactly the same after the tap and the
        // next ability.
        const double left = level->TimeLeft();
        TapSweet("Zaf3_GummyBear_Y");
        Wait(1);
        // The goal asks for three bears, one was tapped, and the ability collects the rest, which
        // wins.
        use(New<RemoveMissionsAbility>(), 0.3, "match3d/collected");
        EXPECT_EQ(level->TimeLeft(), left);
        EXPECT_EQ(level->GetState(), PlayController::State::Won);
        level->AddSpecial("Zaf3_Honey", New<ClearAllAbility>(3));
        Wait(0.2);
        EXPECT_EQ(Find("Heap")->GetAllBelow<HeapObject>().back()->GetNode().Name(), "Zaf3_Honey");
    });
}

}
