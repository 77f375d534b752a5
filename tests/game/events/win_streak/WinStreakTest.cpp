/*
 * Checks the win streak from its reward table to the boosters, popups, shields and gifts that
 * depend on it. PrepareStreak writes a streak into the save, Play runs a session on it, and
 * PlayAndKill breaks one off so that the next start has to settle what was left open. Shields are
 * ordered on the pay sheet, where an answer either buys at once or defers the order until the
 * approve command. The tests then compare the streak and the number of shields left, because a
 * loss takes one or the other.
 */
#include "game/economy/gifts/KasbrinRewardHelper.h"
#include "game/events/win_streak/WinStreakBadges.h"
#include "game/events/win_streak/WinStreakHelper.h"
#include "game/flow/level_popups/HangingBadge.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/NextToPlay.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "game/ui/BasePopupHandler.h"
#include "match3/play/PlayGameController.h"
#include "platform/store/Wallet.h"
#include "sandbox/Command.h"
#include "tests/game/economy/shop/Buying.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;
using Q7NPlatform::Store::Wallet;

struct WinStreak : GameTest
{
    void SetUp() override { AllowEvents({"WinStreak"}); }

    /// Of a player who knows what it is about.
    static void PrepareStreak(int streak, int cleared = 43)
    {
        // With the default of 43 cleared levels the next one is 44, the level that the streak
        // tests enter.
        PrepareCleared(cleared);
        Prepare([streak]
        {
            WinStreakHelper::SetCurrentWinStreakForce(streak);
            // Marks the introduction as seen. Without it the popup could come in between, and
            // giving up would not be held up by the streak's warning.
            BasePopupHandler::SetHaveEverSeen("WinStreakPopup", true);
        });
    }
    static void LoseForGood()
    {
        LoseLevel();
        WaitFor("ContinuePopup");
        while (IsShown("ContinuePopup")) PressBack(), Step();
    }
    static void LoseAndOrderAShield(const char* answer)
    {
        // The store has to be ready before the loss, because the shield is ordered from the popup
        // that follows it.
        WaitForTheStore();
        EnterLevel(44);
        LoseForGood();
        Tap("BuyWinStreakProtectPopup/Buy");
        Tap(answer);
    }
    static void SendThreeWins()
    {
        Sandbox::Command::Run({"gift", "win_streak_add", "3"});
        // Start sets the check going without waiting for its end, so a caller that needs the wins
        // has to wait for them.
        KasbrinRewardHelper::CheckKasbrinReward().Start();
    }
    static int Streak() { return WinStreakHelper::CurrentWinStreak(); }
    static int Count(EntityIndex kind) { return CurrentGameData::PlayController()->GetEntityCount(kind); }
};

TEST_F(WinStreak, LongerStreaksBringMore)
{
    Prepare([]
    {
        PlayerInfo::SetHighestClear(31);
        // Tiers by streak: 0 gives tier 0, 1 and 2 give tier 1, 3 and 4 give tier 2, and 5 and 6
        // give tier 3. A streak of 4 thus brings 3 boosters and no moves, while 5 brings the same
        // number of boosters and 2 moves.
        const int tiers[] = {0, 1, 1, 2, 2, 3, 3};
        for (int streak = 0; streak < 7; ++streak)
        {
            WinStreakHelper::SetCurrentWinStreakForce(streak);
            const WinStreakRewardData reward = WinStreakHelper::GetCurrentReward();
            EXPECT_EQ(WinStreakHelper::CurrentRewardTier(), tiers[streak]);
            EXPECT_EQ(reward.boosterEntities.size(), size_t(std::array{0, 2, 3, 3}[size_t(tiers[streak])]));
            EXPECT_EQ(reward.moveCount, streak < 5 ? 0 : 2);
        }
        // The bonus belongs to the exact streak and not to a threshold: 20 pays 2 gifts, but 30
        // pays none, and 150 pays none although 100 and 200 do.
        const std::map<int, size_t> gifts{{9, 0}, {10, 2}, {20, 2}, {30, 0}, {50, 2}, {99, 0}, {100, 6}, {150, 0}, {200, 6}, {1000, 6}};
        for (const auto& [streak, count] : gifts) EXPECT_EQ(WinStreakHelper::BonusRewardOf(streak).size(), count) << streak;

        // The loop has left a streak of 6. Below 31 cleared levels it reads as 0 but stays stored:
        // the two calls that follow must not change it, and it is 6 again once level 31 is
        // cleared.
        PlayerInfo::SetHighestClear(30, true);
        EXPECT_EQ(Streak(), 0) << "not open yet";
        WinStreakHelper::OnClearHighestLevel();
        EXPECT_FALSE(WinStreakHelper::AddWinStreak());
        PlayerInfo::SetHighestClear(31);
        EXPECT_EQ(Streak(), 6);
    });
}

TEST_F(WinStreak, FiveWinsPutBoostersAndMovesOntoTheNextBoard)
{
    PrepareStreak(4);
    Play([]
    {
        EnterLevel(44);
        WaitForTurn();
        // A streak of 4 is still tier 2, so this board has boosters but no additional moves. The
        // win here makes it 5, which adds 2 moves to the next board.
        EXPECT_EQ(CurrentGameData::PlayController()->AllowedMove(), CurrentGameData::PlayController()->InitialAllowedMove());
        EXPECT_EQ(Count(EntityIndex::RAINBOW_PIECE), 1);
        WinLevel();
        WaitFor("WinStreakHangingBadge");
        Wait(1.6);
        EXPECT_EQ(TextOf("WinStreakHangingBadge/Count"), "5");
        Shoot("win_streak/clear");
        Tap("ClearPopup/Next");
        WaitForLobby();
        NextToPlay::ShowReadyPopupAtIcon();
        WaitFor("WinStreakHangingBadge");
        Wait(1);
        Shoot("win_streak/ready");
        Tap("ReadyPopup/Play");
        WaitFor("WinStreakEffect");
        Wait(1);
        EXPECT_EQ(TextOf("AddMoveEffect"), "+2") << "he sees all that the cone brings";
        Shoot("win_streak/cone");
        WaitForTurn();
        const auto& level = *CurrentGameData::PlayController();
        EXPECT_EQ(level.AllowedMove(), level.InitialAllowedMove() + 2);
        for (const EntityIndex kind : {EntityIndex::LINE_PIECE, EntityIndex::RAINBOW_PIECE, EntityIndex::FLY_AWAY_PIECE})
            EXPECT_EQ(Count(kind), 1) << NameOf(kind);
        Shoot("win_streak/board");
    });
    Play([]
    {
        // The session before ended in the middle of the level, so this start goes back to that
        // board. Handing the boosters out again would make two rainbow pieces.
        WaitForTurn();
        EXPECT_EQ(Count(EntityIndex::RAINBOW_PIECE), 1) << "an interrupted level has had them";
    });
}

TEST_F(WinStreak, TheConeGoesWithTheLevelThatIsLeft)
{
    PrepareStreak(5);
    Play([]
    {
        EnterLevel(44);
        WaitFor("WinStreakEffect");
        // Replays while the cone is still pouring. Its effect belongs to the board that is left,
        // so neither the text of the moves nor the cone may show up on the new one.
        CurrentGameData::PlaySceneHandler->ReplayGame();
        Wait(0.1);
        EXPECT_FALSE(IsShown("AddMoveEffect"));
        WaitForTurn();
        EXPECT_FALSE(IsShown("WinStreakEffect"));
    });
}

TEST_F(WinStreak, TheTenthWinPaysOnceThoughTheGameIsKilled)
{
    PrepareStreak(9);
    // PlayAndKill passes on what the lambda returns, so the coins from before the win can be
    // compared after the restart.
    const int coins = PlayAndKill([]
    {
        EnterLevel(44);
        const int before = Wallet::GetItemCount(ItemId::Coin);
        WinLevel();
        WaitUntil([] { return Streak() == 10; });
        Step();
        return before;
    });
    Play([coins]
    {
        WaitForLobby();
        EXPECT_EQ(Streak(), 10);
        // The integer division ignores the small change: a gain of 500 to 999 gives 1, while a
        // bonus that was paid twice would give at least 2.
        EXPECT_EQ((Wallet::GetItemCount(ItemId::Coin) - coins) / 500, 1) << "and a few for the moves that were left";
        EXPECT_TRUE(HeartSystemHelper::IsInfinityTime());
    });
}

TEST_F(WinStreak, ItsGiftIsCelebratedBeforeTheButtonsCome)
{
    PrepareStreak(9);
    Play([]
    {
        EnterLevel(44);
        WinLevel();
        WaitFor("ClearPopup");
        Wait(0.5);
        EXPECT_GT(Q7NModule::Core::ScreenMultiLock::LockCount(), 0) << "an offer could be opened before the gift";
        WaitFor("CongratWinStreakPopup");
        EXPECT_FALSE(IsShown("ClearPopup/Next"));
        Wait(2.2);
        Shoot("win_streak/bonus");
        Tap("CongratWinStreakPopup/Claim");
        WaitFor("ClearPopup/Next");
        EXPECT_EQ(TextOf("ClearPopup/Ribbon/Text"), "10 in a row!") << "as the badge says";
    });
}

TEST_F(WinStreak, ALossEndsItUnlessAShieldIsBought)
{
    PrepareStreak(7);
    Play([]
    {
        LoseAndOrderAShield(PaySheet::Buy);
        Tap("BuySuccessPopup/Ok");
        WaitFor("FailPopup");
        EXPECT_EQ(Streak(), 7);
        // The shield is used up by the very loss it was bought for, so the streak stays at 7 and
        // no shield is left over.
        EXPECT_EQ(WinStreakHelper::WinStreakProtectCount(), 0);
        Tap("FailPopup/Close");
        WaitForLobby();
        EnterLevel(44);
        LoseForGood();
        WaitFor("FailPopup");
        EXPECT_EQ(Streak(), 0) << "only one shield a day";
        Wait(2);
        Shoot("win_streak/fail");
    });
}

TEST_F(WinStreak, AShieldThatIsApprovedLaterHoldsAtTheNextLoss)
{
    PrepareStreak(7);
    Play([]
    {
        LoseAndOrderAShield(PaySheet::Defer);
        // Close cannot be tapped while the order is being handled, so the test waits until it can.
        WaitUntil([] { return CanTap("BuyWinStreakProtectPopup/Close"); });
        Tap("BuyWinStreakProtectPopup/Close");
        WaitFor("FailPopup");
        // Turning the offer down books the loss although the order is still open. The approval
        // that follows cannot bring the 7 back; it leaves one shield in stock, which then saves
        // the newly forced streak of 6.
        EXPECT_EQ(Streak(), 0);
        Sandbox::Command::Run({"approve"});
        WaitUntil([] { return WinStreakHelper::WinStreakProtectCount() == 1; });
        WinStreakHelper::SetCurrentWinStreakForce(6);
        WinStreakHelper::OnFailLevel();
        EXPECT_EQ(Streak(), 6);
    });
}

TEST_F(WinStreak, AShieldThatIsApprovedWhileItIsOfferedIsNotSoldAgain)
{
    PrepareStreak(7);
    Play([]
    {
        LoseAndOrderAShield(PaySheet::Defer);
        WaitFor("MessageBoxAnim");
        // The offer is still open when the approval comes, so the shield goes to this loss and not
        // into stock.
        Sandbox::Command::Run({"approve"});
        Tap("BuySuccessPopup/Ok");
        WaitFor("FailPopup");
        EXPECT_EQ(Streak(), 7);
        EXPECT_EQ(WinStreakHelper::WinStreakProtectCount(), 0);
    });
}

TEST_F(WinStreak, AShieldThatIsOnItsWayWhenTheGameIsKilledStillHolds)
{
    PrepareStreak(7);
    PlayAndKill([]
    {
        LoseAndOrderAShield(PaySheet::Defer);
        WaitFor("MessageBoxAnim");
        Sandbox::Command::Run({"offline"});
        // The first order is still open while this second one fails for want of a connection. The
        // failure must not spoil the first, which is approved after the restart.
        Tap("BuyWinStreakProtectPopup/Buy"); // in vain
        Tap("BuyFailPopup/Ok");
        Sandbox::Command::Run({"online"});
    });
    Play([]
    {
        WaitUntil([] { return bool(LevelPage::Instance); });
        // The page has been up for 3 seconds before the approval is sent. The loss must still be
        // undecided then, or the streak of 7 could no longer be saved.
        Wait(3);
        Sandbox::Command::Run({"approve"});
        Tap("BuySuccessPopup/Ok");
        WaitForLobby();
        EXPECT_EQ(Streak(), 7);
        EXPECT_EQ(WinStreakHelper::WinStreakProtectCount(), 0);
    });
}

TEST_F(WinStreak, AnOfferThatIsKilledIsALoss)
{
    PrepareStreak(7);
    // This counter is separate from the streak. It starts at 3 so that its reset by the loss can
    // be seen.
    Prepare([] { PlayerInfo::WinStreakWithoutContinue = 3; });
    PlayAndKill([]
    {
        EnterLevel(44);
        LoseForGood();
        WaitFor("BuyWinStreakProtectPopup");
        Step();
    });
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(Streak(), 0);
        EXPECT_EQ(PlayerInfo::WinStreakWithoutContinue(), 0);
        EXPECT_FALSE(PlayerInfo::IsFirstAttempt(44));
    });
}

TEST_F(WinStreak, WhoLeavesIsWarnedFirst)
{
    PrepareStreak(3);
    Play([]
    {
        // The round with the shield goes first because it leaves the streak at 3. The other round
        // ends it, and there would be nothing left to warn about.
        for (const bool hasShield : {true, false})
        {
            if (hasShield) WinStreakHelper::AddShield();
            EnterLevel(44);
            WaitForTurn();
            CurrentGameData::PlaySceneHandler->OnClickQuitGame();
            Wait(1);
            // The first tap on Leave merely brings the warning; the second one, further down,
            // really leaves.
            Tap("PlayExitPopup/Leave");
            WaitFor("WinStreakHangingBadge/Bubble");
            EXPECT_EQ(TextOf("WinStreakHangingBadge/Bubble"), hasShield ? "You will use up a shield!" : "Your win streak will melt away!");
            Wait(0.5);
            Shoot(hasShield ? "win_streak/warning_shield" : "win_streak/warning");
            Tap("WinStreakHangingBadge/Bubble");
            EXPECT_FALSE(IsShown("WinStreakHangingBadge/Bubble"));
            Tap("WinStreakHangingBadge/Alert");
            EXPECT_TRUE(IsShown("WinStreakHangingBadge/Bubble"));
            // Start returns at once, so the next check sees the bubble already hidden, before the
            // badge has come in again and reopened it.
            WaitFor("WinStreakHangingBadge").Get<WinStreakHangingBadge>()->AppearWithShowWarningIfCan().Start();
            EXPECT_FALSE(IsShown("WinStreakHangingBadge/Bubble")) << "it comes again, and says it then";
            Wait(1.2);
            EXPECT_TRUE(IsShown("WinStreakHangingBadge/Bubble"));
            EXPECT_EQ(Streak(), 3);
            Tap("PlayExitPopup/Leave");
            WaitForLobby();
            EXPECT_EQ(Streak(), hasShield ? 3 : 0);
        }
    });
}

TEST_F(WinStreak, ItsWarningMakesWayForALookAtTheLevel)
{
    PrepareStreak(3);
    Play([]
    {
        EnterLevel(44);
        LoseLevel();
        // Other warnings may come before the one about the streak, so Close is tapped until its
        // bubble is there. The limit of 4 ends the loop if it never comes.
        for (int press = 0; press < 4 && !IsShown("ContinuePopup/WinStreakHangingBadge/Bubble"); ++press)
        {
            Tap("ContinuePopup/Close");
            Wait(1.2);
        }
        Shoot("win_streak/continue_warning");
        // A part can be shown and still have slid off the screen, so its position is asked too: y
        // has to be under 1280.
        const auto isInSight = [](const char* part) { return IsShown(part) && OnScreen(WaitFor(part)).y < 1280; };
        EXPECT_TRUE(isInSight("WinStreakHangingBadge/Bubble/Text"));
        const auto tapBeside = [](double pause)
        {
            TapAt({360, 1270});
            Wait(pause);
        };
        tapBeside(1);
        Shoot("win_streak/continue_minimized");
        EXPECT_FALSE(isInSight("WinStreakHangingBadge/Bubble/Text") || isInSight("WinStreakHangingBadge/Badge"));
        // The popup was put down by the tap before. This tap brings it back, and the next one, 0.1
        // seconds later, sends it away while it is still moving; the badge has to follow the last
        // tap.
        tapBeside(0.1);
        tapBeside(1);
        EXPECT_FALSE(isInSight("WinStreakHangingBadge/Badge")) << "it was still coming down";
        PressBack();
        Wait(1);
        EXPECT_TRUE(isInSight("WinStreakHangingBadge/Badge")) << "the back key ends the look at the level";
        EXPECT_TRUE(IsShown("ContinuePopup"));
    });
}

TEST_F(WinStreak, WhoWasNeverToldOfItIsNotKeptByItsWarning)
{
    PrepareStreak(3);
    Play([]
    {
        EnterLevel(44);
        // Takes back what PrepareStreak has set. The streak of 3 is still at stake, but two taps
        // on Close must now be enough to give up.
        BasePopupHandler::SetHaveEverSeen("WinStreakPopup", false);
        LoseLevel();
        Tap("ContinuePopup/Close");
        Wait(1); // the offer makes way for what giving up would cost
        Tap("ContinuePopup/Close");
        WaitUntilGone("ContinuePopup");
    });
}

TEST_F(WinStreak, WinsThatAreGivenDuringALevelAreNotLostWithIt)
{
    PrepareStreak(2);
    Play([]
    {
        EnterLevel(44);
        SendThreeWins();
        LoseForGood();
        WaitFor("FailPopup");
        // The loss takes the player's own 2 wins. The 3 given ones are held back until the lobby,
        // so the streak ends at 3, not at 5 or 0.
        EXPECT_EQ(Streak(), 0);
        Tap("FailPopup/Close");
        WaitForLobby();
        EXPECT_EQ(Streak(), 3);
    });
}

TEST_F(WinStreak, WinsThatAreGivenOutlastALossThatTheNextStartBooks)
{
    PrepareStreak(7);
    PlayAndKill([]
    {
        EnterLevel(44);
        SendThreeWins();
        LoseForGood();
        WaitFor("BuyWinStreakProtectPopup");
        Step();
    });
    Play([]
    {
        WaitForLobby();
        // The start first books the loss of the 7 and then adds the gift. In the other order the 3
        // wins would be lost with the old streak.
        WaitUntil([] { return Streak() == 3; });
    });
}

TEST_F(WinStreak, ExplainsItselfOnce)
{
    PrepareCleared(30);
    Play([]
    {
        EnterLevel(31);
        WinLevel();
        Tap("ClearPopup/Next");
        Tap("WinStreakPopup/Play");
        WaitFor("ReadyPopup");
        // Winning level 31 opens the streak and is already its first win. Outside a level a gift
        // of 3 is added at once, which makes 4.
        EXPECT_EQ(Streak(), 1);
        KasbrinRewardHelper::Commands.Call("win_streak_add", 3);
        EXPECT_EQ(Streak(), 4);
        EXPECT_FALSE(WinStreakHelper::NeedShowUpdateBadge());
    });
}
