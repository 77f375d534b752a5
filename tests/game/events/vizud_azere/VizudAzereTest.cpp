/*
 * Plays whole sessions of the game to check the ten-win gauge and the Master it brings. A test
 * prepares a save with the wanted number of cleared levels, then drives the screens by name inside
 * Play; a further Play in the same test goes on from the progress of the one before. The streak is
 * forced close to ten so that one or two real levels are enough. Results come partly from the
 * screen and partly from the VizudAzere singleton.
 */
#include "game/events/vizud_azere/VizudAzere.h"
#include "engine/core/Calendar.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/rules/definition/CustomGlobalSettings.h"
#include "sandbox/Command.h"
#include "tests/game/analytics/Reported.h"
#include "tests/game/economy/ads/Watching.h"
#include "tests/GameTest.h"

using namespace Custom;

struct SpellBook : GameTest
{
    void SetUp() override { AllowEvents({"VizudAzere"}); }
    // Refuses with the back key until the popup is gone, since one press may merely bring up a
    // warning inside it. The Step after a press lets the game handle it before IsShown is asked
    // again.
    static void LoseForGood()
    {
        LoseLevel();
        WaitFor("ContinuePopup");
        while (IsShown("ContinuePopup")) PressBack(), Step();
    }
    static VizudAzere& Book() { return VizudAzere::Instance(); }
    static bool IsMasterPlayable() { return CharacterBoosterHelper::IsPlayable(CustomCharacterBoosterIndex::Rainbow, 120); }
};

TEST_F(SpellBook, TenWinsCallTheMasterAndALossSendsHimAway)
{
    PrepareCleared(108);
    Play([]
    {
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
        // The forced 8 and the win at 109 make 9/10; the win at 110 is the tenth.
        Book().CheatForceWinStreak(8);
        EnterLevel(109);
        WinLevel();
        Tap("ClearPopup/Close");
        WaitFor("VizudAzereIcon/Page");
        Wait(0.3);
        Shoot("spell_book/page");
        WaitForLobby();
        EXPECT_EQ(TextOf("VizudAzereIcon/Gauge"), "9/10");
        EnterLevel(110);
        EXPECT_FALSE(IsMasterPlayable());
        WinLevel();
        EXPECT_FALSE(IsMasterPlayable()) << "the icon has still to show the last page";
        Tap("ClearPopup/Close");
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
        EXPECT_TRUE(IsMasterPlayable());
        EXPECT_EQ(TextOf("VizudAzereIcon/Gauge"), "10/10");
        Shoot("spell_book/master");
    });
    Play([]
    {
        // The comma operator waits for the lobby before it asks. The inner parentheses keep the
        // macro from taking the comma as a separator of two arguments.
        EXPECT_TRUE((WaitForLobby(), IsMasterPlayable()));
        EnterLevel(111);
        LoseForGood();
        WaitFor("FailPopup");
        EXPECT_FALSE(IsMasterPlayable());
        EXPECT_EQ(Book().CurrentWinStreakCount(), 0);
    });
}

TEST_F(SpellBook, ThatTheMasterWouldLeaveIsSaidBesideAFreeVideoToo)
{
    PrepareCleared(108);
    Play([]
    {
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
        Book().CheatForceWinStreak(VizudAzere::MaxWinStreakCount);
        EnterLevel(109);
        WaitForAVideo();
        LoseLevel();
        WaitFor("ContinuePopup/Video");
        Wait(1);
        // A single press brings the warning; LoseForGood would press on past it.
        PressBack();
        WaitFor("VizudAzereMasterFailInfo");
        EXPECT_TRUE(IsShown("Warning/Video"));
    });
}

TEST_F(SpellBook, TheMasterComesBeforeInvitations)
{
    AllowEvents({"VizudAzere", "WinStreak"});
    PrepareCleared(109);
    Play([]
    {
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
        // 9 forced wins and the one at 110 make ten. The order of the taps is the check: the
        // Master's popup comes after 110, and WinStreakPopup has its turn after 111.
        Book().CheatForceWinStreak(9);
        EnterLevel(110);
        WinLevel();
        Tap("ClearPopup/Close");
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
        EnterLevel(111);
        WinLevel();
        Tap("ClearPopup/Close");
        Tap("WinStreakPopup/Close");
    });
}

TEST_F(SpellBook, TheBookAndItsMasterAreTwoNewsAndComeOnceEach)
{
    PrepareCleared(110);
    Play([]
    {
        WaitFor("VizudAzerePopup");
        // Filled while the first popup is still open, so the Master remains as news for the second
        // Play. The third reaches the lobby without closing anything.
        Book().CheatForceWinStreak(VizudAzere::MaxWinStreakCount);
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
    });
    Play([]
    {
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
    });
    Play([] { WaitForLobby(); });
}

TEST_F(SpellBook, BeforeThatALossCostsNothing)
{
    PrepareCleared(100);
    Play([]
    {
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
        Book().CheatForceWinStreak(7);
        EnterLevel(101);
        LoseForGood();
        WaitFor("FailPopup");
        EXPECT_EQ(Book().CurrentWinStreakCount(), 7);
    });
}

TEST_F(SpellBook, AMasterWhoComesDuringALevelIsNotLostWithIt)
{
    PrepareCleared(110);
    Play([]
    {
        Tap("VizudAzerePopup/Close");
        WaitForLobby();
        EnterLevel(111);
        // The gift arrives while level 111 is running, and the loss of that level must not take it
        // along.
        Sandbox::Command::Run({"gift", "master_activate", "1"});
        KasbrinRewardHelper::CheckKasbrinReward().Start();
        LoseForGood();
        Tap("FailPopup/Close");
        WaitUntil([] { return Book().IsMaster(); });
    });
}

TEST_F(SpellBook, AMasterAsAGiftWaitsForTheEvent)
{
    PrepareCleared(99);
    Play([]
    {
        WaitForLobby();
        KasbrinRewardHelper::Commands.Call("master_activate", 1);
        EXPECT_FALSE(Book().IsMaster());
        // With 99 cleared levels the gift is held back; at 100 the next entry to the level page
        // hands it out.
        PlayerInfo::SetHighestClear(100);
        Book().OnEnterLevelPage();
        EXPECT_TRUE(Book().IsMaster());
        Book().OnEnterLevelPage();
        Reported::WaitForAll();
        EXPECT_EQ(Reported::Rows("master_activate").size(), 2u);
    });
}
