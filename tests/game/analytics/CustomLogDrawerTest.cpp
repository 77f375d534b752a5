/*
 * Opens the log drawer as a player and as a tester, and checks that it stays shut for the first
 * and lists reports by tab for the second.
 */
#include "game/app/diagnostics/CustomLogDrawer.h"
#include "game/analytics/LogHelper.h"
#include "game/ui/PopupUtility.h"
#include "tests/GameTest.h"

TEST_F(GameTest, TheLogDrawerShowsTestersWhatWasReported)
{
    PrepareCleared(3);
    Play([]
    {
        WaitForLobby();
        LogHelper::SendCustomLog("unseen");
        PopupUtility::Show<CustomLogDrawer>();
        Wait(2);
        EXPECT_FALSE(IsShown("CustomLogDrawer"));

        BecomeTester();
        LogHelper::SendCustomLog("first", {1, "b"});
        LogHelper::SendUseCoinLog("shop", 90);
        LogHelper::SendCustomLog("second");
        TesterLog::Add("plain", TesterLog::Kind::All);
        PopupUtility::Show<CustomLogDrawer>();
        // Newest lines come first, so the end of the text is the oldest. "unseen", logged before
        // the player became a tester, is not kept: [1] is "first".
        EXPECT_TRUE(TextOf("CustomLogDrawer/Lines").ends_with("[2] second\n[1] first / 1 / b\n"));
        Tap("CustomLogDrawer/Marrowby");
        EXPECT_EQ(TextOf("CustomLogDrawer/Lines"), "[1] USE / shop / coin / 90\n");
        Tap("CustomLogDrawer/All");
        // Numbers run within a tab: "second" is 2 among the custom lines and 3 here, where the
        // coin line counts too.
        EXPECT_TRUE(TextOf("CustomLogDrawer/Lines")
                        .ends_with("[4] plain\n[3] (Custom) second\n[2] (Marrowby) USE / shop / coin / 90\n[1] (Custom) first / 1 / b\n"));
        Wait(0.5);
        Shoot("log_drawer");
    });
}
