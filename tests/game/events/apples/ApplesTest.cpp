/*
 * Plays one season of the event from its first popup to its last. The first run collects, saves by
 * a move and is killed; the second goes on in the same level and fills the first basket; the third
 * starts after the season's end. The hammer count is carried from the first run to the last.
 */
#include "game/rules/definition/CustomColorIndex.h"
#include "platform/store/Wallet.h"
#include "tests/game/events/apples/ApplesInTheGame.h"
#include "tests/GameTest.h"

namespace
{

using Q7NPlatform::Store::Wallet;

struct ApplesTest : GameTest
{
    ApplesTest() { AllowEvents({"Apples"}); }
    const ApplesInTheGame comesWithTheTest;
};

TEST_F(ApplesTest, FromTheInvitationToTheEnd)
{
    PrepareCleared(32);
    const int hammers = PlayAndKill([]
    {
        Tap("ApplesStartPopup/Play");
        EXPECT_EQ(TextOf("ApplesMainPopup/Gauge/Bar"), "0/20");
        Wait(1);
        Shoot("events/apples_main");
        Tap("ApplesMainPopup/Close");
        WaitForLobby();
        EnterLevel(33);
        Collect(Custom::CustomColorIndex::RED, 25);
        Wait(0.8);
        EXPECT_EQ(TextOf("ApplesCount/Count"), "+25");
        Shoot("events/apples_level");
        MakeMove(); // after which the level is saved
        WaitForTurn();
        return Wallet::GetItemCount("hammer");
    });
    Play([&]
    {
        Collect(Custom::CustomColorIndex::RED, 20); // in the same level
        const int coins = Wallet::GetItemCount("coin");
        WinLevel();
        Tap("ClearPopup/Next");
        WaitFor("ApplesIcon/Newcomer");
        Wait(0.6);
        Shoot("events/apples_gain");
        WaitForLobby();
        EXPECT_GE(Wallet::GetItemCount("coin"), coins + 100);
        // 25 saved and 20 new make 45, of which the first basket takes 20, so 25 of 40 remain.
        EXPECT_THAT(TextOf("ApplesIcon/Gauge/Bar"), testing::MatchesRegex("(2[5-9]|3[0-9])/40")) << "with those of the move";
        Shoot("events/apples_icon");
        Tap("EventTab");
        Wait(0.5);
        Shoot("events/apples_tile");
        EXPECT_TRUE(IsShown("ApplesTile"));
    });
    // A season is open for five days, so the one joined above is over whichever day it was.
    PassDays(5);
    Play([&]
    {
        EXPECT_EQ(TextOf("ApplesEndPopup/Over"), "The harvest is over.");
        Tap("ApplesEndPopup/Ok");
        WaitForLobby();
        // The hammer belongs to the second basket, which stayed short of 40.
        EXPECT_EQ(Wallet::GetItemCount("hammer"), hammers);
    });
}

}
