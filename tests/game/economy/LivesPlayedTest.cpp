/*
 * Plays whole sessions to check how lives are spent, come back with time and are bought for coins.
 * Each test hands lambdas to Play or PlayAndKill, and a later session starts from what an earlier
 * one left behind. Spend puts the status bars on a sheet and then takes lives, which gives the
 * taps on Sheet/HeartBar their target.
 */
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/levels/CurrentGameData.h"
#include "tests/game/economy/BarsTest.h"

namespace
{

using namespace Engine;
using testing::MatchesRegex;

struct LivesPlayedTest : BarsTest
{
    LivesPlayedTest() { PrepareCleared(5); }
    static void Spend(int lives)
    {
        ShowSheet();
        HeartSystemHelper::UseHeart(lives);
    }
};

TEST_F(LivesPlayedTest, ALevelCostsALifeUnlessItIsClearedAndTenHoursBringAllBack)
{
    PlayAndKill([]
    {
        EnterLevel(6);
        WaitForTurn();
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 4);
        EXPECT_NEAR(HeartSystemHelper::GetRemainGainHeartTimeSpan().TotalMinutes(), 30, 0.5);
        const int coins = Wallet::GetItemCount("coin");
        WinLevel();
        WaitFor("ClearPopup");
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 5);
        EXPECT_GE(Wallet::GetItemCount("coin"), coins + 20);
        // The win gave the life back, so the replays start from five and take one each: 4, 3, 2,
        // 1, 0.
        for (int left = 4; left >= 0; --left)
        {
            Custom::CurrentGameData::PlaySceneHandler->ReplayGame();
            Step(2);
            EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), left);
        }
        WaitForTurn();
        GoToLobby(); // he gives it up: what a kill cuts short gives its life back
    });
    Play([]
    {
        ShowSheet();
        // The pattern leaves the seconds open, because the 30 minutes have already begun to run.
        EXPECT_THAT(TextOf("Sheet/HeartBar"), MatchesRegex(R"(29:..\|0)"));
    });
    Pass(TimeSpan::FromHours(10));
    Play([]
    {
        WaitUntil([] { return HeartSystemHelper::IsInitialized(); });
        // Five lives at 30 minutes each need 2.5 hours, so ten hours are more than enough and the
        // count must stop at five.
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 5) << "before he can pay for those that are due";
        ShowSheet();
        EXPECT_EQ(TextOf("Sheet/HeartBar"), "Full|5");
        Tap("Sheet/HeartBar");
        Wait(0.5);
        EXPECT_TRUE(PopupUtility::IsNoPopup());
    });
}

TEST_F(LivesPlayedTest, TheRefillCostsNineHundredCoins)
{
    Play([]
    {
        Spend(5);
        // One coin short of the price: the tap must lead to the store and take nothing.
        Own("coin", 899);
        Tap("Sheet/HeartBar");
        Tap("HeartPurchasePopup/Refill");
        Wait(1);
        EXPECT_TRUE(WasLogged("StorePopup") || IsShown("StorePopup"));
        EXPECT_EQ(Wallet::GetItemCount("coin"), 899);
        EXPECT_FALSE(HeartSystemHelper::IsAnyHeart());
        PopupUtility::CloseByName("StorePopup");

        Own("coin", 900);
        Tap("HeartPurchasePopup/Refill");
        EXPECT_EQ(std::pair(Wallet::GetItemCount("coin"), Wallet::GetItemCount("heart")), std::pair(0, 5));
        WaitFor("GainItemAnimatePopup");
        Wait(0.5);
        Shoot("lives_refill");
        // The wallet holds five already, but the bar keeps its old count until the gain has been
        // shown.
        EXPECT_EQ(TextOf("Sheet/HeartBar/Count"), "0");
        WaitUntilGone("GainItemAnimatePopup");
        EXPECT_EQ(TextOf("Sheet/HeartBar"), "Full|5");
        EXPECT_TRUE(PopupUtility::IsNoPopup());
    });
}

TEST_F(LivesPlayedTest, WhoComesBackToTheOfferDoesNotPayForLivesThatAreDue)
{
    Play([]
    {
        Spend(5);
        Own("coin", 900);
        Tap("Sheet/HeartBar");
        WaitUntil([] { return CanTap("HeartPurchasePopup/Refill"); });
        // Three hours cover the 2.5 that five lives need, so the refill has nothing left to sell
        // when it is pressed.
        Pass(TimeSpan::FromHours(3));
        WaitFor("HeartPurchasePopup/Refill").Get<Button>()->Press();
        EXPECT_EQ(Wallet::GetItemCount("coin"), 900);
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 5);
    });
}

TEST_F(LivesPlayedTest, TheOfferEndsWhenTheLastLifeComesBackAndIsNotMadeToTheFull)
{
    Play([]
    {
        Spend(1);
        Tap("Sheet/HeartBar");
        Wait(1);
        Pass(TimeSpan::FromMinutes(31));
        Wait(2.1);
        EXPECT_EQ(TextOf("HeartPurchasePopup/Timer"), "Full!");
        EXPECT_FALSE(WaitFor("HeartPurchasePopup/Refill").Get<Button>()->IsInteractable());
        PressBack();
        WaitUntil(PopupUtility::IsNoPopup);

        // With five lives the task finishes by itself, with no tap to close anything.
        const Task<Nothing> offer = PopupUtility::ShowAsync<HeartPurchasePopup>();
        Wait(1);
        EXPECT_TRUE(offer.IsDone());
    });
}

}
