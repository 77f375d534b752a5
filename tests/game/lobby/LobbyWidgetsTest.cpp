/*
 * Checks what surrounds the lobby's main button: settings, account deletion, the exit question,
 * the gift for a long absence, and the news of an update. Many of these tests turn on what
 * outlives a run, so they use several Play calls on one save and change the days or the app
 * version in between. A closing WaitForLobby is often a check in itself, since a popup that nobody
 * closes would keep the lobby from being reached.
 */
#include "engine/core/Program.h"
#include "engine/input/Input.h"
#include "game/data/SettingsHandler.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/notices/UpdateNotices.h"
#include "game/lobby/settings/SettingPopup.h"
#include "game/lobby/welcome_back/WelcomeBackHelper.h"
#include "platform/account/TalvorHelper.h"
#include "platform/store/Wallet.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Settings.h"
#include "tests/GameTest.h"

namespace
{

class LobbyWidgets : public GameTest
{
protected:
    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Coin); }
};

TEST_F(LobbyWidgets, TheSettingsAreSwitchedBehindTheGearAndLast)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        Tap("Settings");
        Tap("SettingPopup/Music/Button");
        Tap("SettingPopup/Hint/Button");
        Tap("SettingPopup/Copy");
        // Needed beside the next check, which would also hold if clipboard and id were both blank.
        EXPECT_NE(Sandbox::Settings::Get("clipboard"), "");
        EXPECT_EQ(Sandbox::Settings::Get("clipboard"), Q7NPlatform::Talvor::TalvorHelper::UserId());
        EXPECT_FALSE(IsShown("SettingPopup/Debug"));
        EXPECT_FALSE(IsShown("SettingPopup/Report"));
    });
    Play([]
    {
        WaitForLobby();
        Tap("Settings");
        WaitFor("SettingPopup/Music/Off");
        // Sound was not touched, so it shows that a switch changes its own setting and not its
        // neighbours.
        EXPECT_TRUE(IsShown("SettingPopup/Sound/On"));
        EXPECT_FALSE(SettingsHandler::IsHintOn());
    });
}

TEST_F(LobbyWidgets, TheStartAfterADeletedAccountIsThatOfAFirstInstall)
{
    PrepareCleared(5);
    PlayAndKill([]
    {
        WaitForLobby();
        Tap("Settings");
        Tap("SettingPopup/Delete");
        Tap("Data/Tick");
        Tap("Subscriptions/Tick");
        Tap("AccountDeletionConsent/Agree");
        Tap("AccountDeletionConfirm_Input");
        Engine::Input::Type("CONFIRM");
        Tap("AccountDeletionConfirm(Clone)/Agree");
        WaitFor("AccountDeletionComplete");
    });
    PlayAndKill([]
    {
        // One frame into the next start the progress must already read as none, before anything in
        // the lobby could have reset it.
        Step();
        EXPECT_EQ(Custom::PlayerInfo::HighestClearedLevelIndex(), 0);
    });
}

TEST_F(LobbyWidgets, WhatOpensUnaskedTakesNoTapThatWasMeantForSomethingElse)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        Tap("Settings");
        Wait(0.35);
        EXPECT_TRUE(CanTap("SettingPopup/Close")) << "this one was asked for";
        PressBack();
        WaitUntilGone("SettingPopup");
        // Puts a second between the last key press and the Show, so that the popup opens unasked.
        // After the same 0.35 seconds that were enough above, its button must not take a tap yet;
        // the last Tap shows that it does later.
        Wait(1);
        PopupUtility::Show<SettingPopup>();
        Wait(0.35);
        EXPECT_TRUE(IsShown("SettingPopup/Close"));
        EXPECT_FALSE(CanTap("SettingPopup/Close"));
        Tap("SettingPopup/Close");
    });
}

TEST_F(LobbyWidgets, APressOnPlayCountsWhileTheLobbyStillShowsWhatTheLevelHasEarned)
{
    PrepareCleared(14);
    Play([]
    {
        EnterLevel(15);
        WinLevel();
        Tap("ClearPopup/Next");
        // Instance is tested first because the lobby page may not exist yet while the level is
        // being left.
        WaitUntil([] { return LevelPage::Instance && IsShown("GainItemAnimatePopup"); });
        // Presses the button's place at once, while the popup with the earnings is still shown;
        // the press must not be lost.
        TapAt(OnScreen(*Find("Start/Play")));
        WaitFor("ReadyPopup");
    });
}

TEST_F(LobbyWidgets, TheBackKeyAsksBeforeTheGameIsLeft)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        PressBack();
        // Mind the answers: Yes stays in the game and No leaves it.
        Tap("ExitPopup/Yes");
        WaitUntilGone("ExitPopup");
        WaitForLobby();
        PressBack();
        Tap("ExitPopup/No");
        WaitUntil(&Engine::Program::IsQuitting);
    });
}

TEST_F(LobbyWidgets, TheGiftAfterTenDaysComesOnceEvenWhenTheGameIsKilledAtItsPopup)
{
    PrepareCleared(5);
    const int before = Play([] { return WaitForLobby(), Coins(); });
    // Six days are too few for the gift. The start that follows counts as a visit, so the ten days
    // further down are counted from there.
    PassDays(6);
    EXPECT_EQ(Play([] { return WaitForLobby(), Coins(); }), before);
    PassDays(10);
    // Killed two frames after the popup appears, with nothing claimed. The next start must still
    // end with the 1000 coins, and with no popup left to close.
    PlayAndKill([] { WaitFor("WelcomeBackPopup"), Step(2); });
    EXPECT_EQ(Play([] { return WaitForLobby(), Coins(); }), before + 1000);
}

TEST_F(LobbyWidgets, TheGiftsMovesAreAddedToTheNextLevel)
{
    PrepareCleared(5);
    const int usual = Play([]
    {
        WaitForLobby();
        EnterLevel(3);
        WaitForTurn();
        const int moves = std::stoi(TextOf("Moves/Left"));
        GoToLobby();
        return moves;
    });
    // The gift is claimed in one run and used in the next, so the five moves have to be saved.
    // Level 3 is played both times to make the counts comparable, and entering it uses the gift
    // up.
    PassDays(10);
    Play([&]
    {
        EXPECT_EQ(TextOf("WelcomeBackPopup/Moves"), "+5");
        EXPECT_EQ(TextOf("WelcomeBackPopup/Lives"), "1h");
        Tap("WelcomeBackPopup/Claim");
        WaitForLobby();
    });
    Play([&]
    {
        EnterLevel(3);
        WaitForTurn();
        EXPECT_EQ(std::stoi(TextOf("Moves/Left")), usual + 5);
        EXPECT_FALSE(WelcomeBackHelper::CanAddMove());
    });
}

TEST_F(LobbyWidgets, AnUpdateTellsOfItsNewLevelsOnce)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(StageUpdatePopup::LastMaxLevel(), LevelEpisodeData::MaxLevel());
        // Sets the remembered number back by 12, so that the next start, under a new version,
        // finds twelve levels to tell of.
        StageUpdatePopup::SetLastMaxLevel(LevelEpisodeData::MaxLevel() - 12);
        Sandbox::Settings::Set("app-version", "27.0101.00");
    });
    Play([]
    {
        EXPECT_EQ(TextOf("StageUpdatePopup/Desc"), "12 of them are waiting for you!");
        Tap("StageUpdatePopup/Ok");
        WaitForLobby();
        // Another new version, but no new levels since the last notice, so the final start has to
        // reach the lobby without a popup.
        Sandbox::Settings::Set("app-version", "27.0201.00");
    });
    Play([] { WaitForLobby(); });
}

TEST_F(LobbyWidgets, TheLetterIsMarkedUntilThisVersionsNotesWereRead)
{
    PrepareCleared(5);
    // Both rounds play on the same save: the first finds the mark and opens the notes, the second
    // must find it gone.
    for (const bool isUnread : {true, false})
        Play([&]
        {
            WaitForLobby();
            Tap("EventTab");
            Wait(1);
            EXPECT_EQ(IsShown("WhatsNewWidget/Alert"), isUnread);
            if (isUnread) Shoot("lobby/letter");
            Tap("WhatsNewWidget/Card");
            EXPECT_TRUE(TextOf("WhatsNewPopup/Notes").find("40 new levels added") != std::string::npos);
        });
}

}
