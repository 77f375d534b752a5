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
        WaitFor("Match3DPlayPage");
        auto& page = dynamic_cast<Match3DPlayPage&>(*Q7NModule::Thimbrel::PageManager::CurrentPage());
        WaitUntil([&] { return page.Controller()->GetState() == Match3D::PlayController::State::Running; });
        for (const Ref<Match3D::Sweet>& sweet : std::vector(page.Controller()->Sweets()))
        {
            if (!page.Controller()->IsGoal(*sweet)) continue;
            page.Controller()->Take(*sweet);
            Wait(0.5);
        }
        Tap("Match3DClearPopup/Next");
        WaitFor("Match3DLevelPage");
    }
};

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
        SweetWeekend::Instance().CountWin();
        WinLevel(); // the second, by its place in the box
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
        Tap("Match3DEventIcon");
        WaitFor("Match3DLevelPage");
    });
}

TEST_F(SweetWeekendTest, AChestSurvivesAKillAndIsPaidOnce)
{
    const int lines = PlayAndKill([]
    {
        Join();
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
        for (int i = 0; i < 30; ++i) SweetWeekend::Instance().CountWin();
        EXPECT_EQ(Wallet::GetItemCount("hammer"), Wallet::GetItemCount("magic_glove")); // one of each, in the last chest
        EXPECT_EQ(SweetWeekend::Instance().Cleared(), 20);
        EXPECT_EQ(SweetWeekend::Instance().NextLevel(), 19);
    });
    PassDays(7);
    Play([]
    {
        Join();
        EXPECT_EQ(SweetWeekend::Instance().Cleared(), 0);
        EXPECT_EQ(SweetWeekend::Instance().NextLevel(), 20);
    });
}

}
