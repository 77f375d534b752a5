/*
 * Plays a weekend event of sweet-collecting levels through its popups and pages, and checks what
 * its chests put into the wallet. The fixture brings the player to a Saturday; a script then joins
 * and wins levels, either on the screen through WinLevel or directly through CountWin. Item counts
 * are compared before and after, and a kill and a passed week show what is kept.
 */
#include "game/modes/match3d/SweetWeekend.h"

#include "game/modes/match3d/Match3DPlayPage.h"
#include "platform/store/Wallet.h"
#include "tests/GameTest.h"
#include "ui_framework/pages/PageManager.h"

using namespace Custom;
using Q7NPlatform::Store::Wallet;

namespace
{

struct SweetWeekendTest : GameTest
{
    SweetWeekendTest()
    {
        AllowEvents({"Match3DEvent"});
        PrepareCleared(30);
        PassDays(3); // from a Wednesday to Saturday
    }

    static void Join()
    {
        Tap("Match3DInfoPopup/Start");
        Tap("EventStartRewardPopup/Claim");
        WaitFor("Match3DLevelPage");
    }
    static void WinLevel()
    {
        Tap("Match3DLevelPage/Play");
        // The controller is fetched anew at each call, and a dynamic_cast to a reference throws on
        // another page. So IsShown must stay to the left of the && below, where it holds the call
        // back until the play page is there.
        const auto level = [] { return dynamic_cast<Match3DPlayPage&>(*Q7NModule::Thimbrel::PageManager::CurrentPage()).Controller(); };
        WaitUntil([&] { return IsShown("Match3DPlayPage") && level()->GetState() == Match3D::PlayController::State::Running; });
        Wait(0.5);
        int untilTaught = 0;
        if (SweetWeekend::Instance().NextLevel() == 0)
        {
            untilTaught = 3;
            WaitFor("Match3DPlayTutorialPopup/Finger");
            EXPECT_TRUE(level()->IsPaused());
        }
        // Goes through a copy of the list, so that the loop does not depend on what Take does to
        // the level's own. In the first level untilTaught falls from 3 to 0 with the third goal
        // sweet, and then the closing hint is awaited; in later levels it is 0 from the start.
        for (const Ref<Match3D::Sweet>& sweet : std::vector(level()->Sweets()))
        {
            if (!level()->IsGoal(*sweet)) continue;
            level()->Take(*sweet);
            Wait(0.5);
            if (untilTaught == 0 || --untilTaught > 0) continue;
            WaitFor("Match3DPlayTutorialPopup/TapToSkip");
            Wait(0.6);
            TapAt(Camera::Main()->WorldToScreen({}));
            WaitUntilGone("Match3DPlayTutorialPopup");
        }
        Tap("Match3DClearPopup/Next");
        WaitFor("Match3DLevelPage");
    }
};

TEST(SweetBoxes, CanAllBeWon)
{
    for (int index = 0; index < Match3D::Level::Count; ++index)
        EXPECT_EQ(Match3D::Level::Load(index).Fault(), "") << "assets/sweets/" << index + 1 << ".json";
}

TEST_F(SweetWeekendTest, ABoxIsWonForTheFirstChest)
{
    Play([]
    {
        const int lines = Wallet::GetItemCount("liner");
        WaitFor("Match3DInfoPopup");
        Wait(1);
        Shoot("match3d/invitation");
        Join();
        WaitFor("Match3DEventTutorialPopup");
        Wait(3);
        Shoot("match3d/lesson");
        PressBack();
        WaitUntilGone("Match3DEventTutorialPopup");
        WinLevel();
        Wait(1.4);
        Shoot("match3d/trail");
        WinLevel();
        EXPECT_EQ(Wallet::GetItemCount("liner"), lines);
        Wait(4);
        EXPECT_EQ(TextOf("Match3DLevelPage/Way/Bar"), "2/20");
        Shoot("match3d/levels");
        WinLevel();
        Tap("EventStartRewardPopup/Claim");
        WaitUntilGone("EventStartRewardPopup");
        EXPECT_EQ(TextOf("Match3DLevelPage/Way/Bar"), "3/20");
        EXPECT_EQ(Wallet::GetItemCount("liner"), lines + 1);
        Wait(1);
        Shoot("match3d/chest");
        Tap("Match3DLevelPage/Back");
        WaitForLobby();
        Shoot("match3d/lobby");
        Tap("EventTab");
        Wait(0.5);
        Shoot("match3d/tile");
        EXPECT_TRUE(IsShown("Match3DEventTile"));
        Tap("HomeTab");
        Wait(0.5);
        Tap("Match3DEventIcon");
        WaitFor("Match3DLevelPage");
    });
}

TEST_F(SweetWeekendTest, AChestSurvivesAKillAndIsPaidOnce)
{
    const int lines = PlayAndKill([]
    {
        Join();
        // Counted after Join, so that whatever the start popup pays is not taken for the chest's.
        const int before = Wallet::GetItemCount("liner");
        for (int i = 0; i < 3; ++i) SweetWeekend::Instance().CountWin();
        Step();
        return before;
    });
    Play([&]
    {
        WaitForLobby();
        EXPECT_EQ(Wallet::GetItemCount("liner"), lines + 1);
        EXPECT_EQ(SweetWeekend::Instance().Cleared(), 3);
        const int hammers = Wallet::GetItemCount("hammer");
        // With 3 wins booked, 17 of these 30 fill the event up to 20 and the rest change nothing.
        for (int i = 0; i < 30; ++i) SweetWeekend::Instance().CountWin();
        EXPECT_EQ(Wallet::GetItemCount("hammer"), hammers + 1); // from the last chest
        EXPECT_EQ(SweetWeekend::Instance().Cleared(), 20);
        EXPECT_EQ(SweetWeekend::Instance().NextLevel(), 19);
    });
    // Seven days lead to a Saturday again. The wins start over at 0, but the levels go on at 20.
    PassDays(7);
    Play([]
    {
        Tap("WelcomeBackPopup/Close");
        Join();
        EXPECT_EQ(SweetWeekend::Instance().Cleared(), 0);
        EXPECT_EQ(SweetWeekend::Instance().NextLevel(), 20);
    });
}

}
