/*
 * Tests the daily wheel, first its table and its stored record alone, then in played sessions with
 * free spins, videos, coins, midnights and kills. A turn goes from DailySpinIcon through
 * Free/Spin, Bonus/Buy or Bonus/Video to Claim, and the prize is in the wallet before its
 * animation has run. Two shortcuts save time: OnSpin with an empty reward uses up the free spin,
 * and a last spin time moved back by a day acts as a midnight that has passed. The wheel unlocks
 * at level 20, hence the 19 cleared levels.
 */
#include "engine/scene/Template.h"
#include "game/economy/daily_spin/DailySpinAnimators.h"
#include "game/economy/daily_spin/DailySpinHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/BasePopupHandler.h"
#include "platform/store/Wallet.h"
#include "tests/game/economy/ads/Watching.h"

using namespace Engine;
using Q7NPlatform::Store::Wallet;

class DailySpin : public GameTest
{
protected:
    static int Coins() { return Wallet::GetItemCount("coin"); }
    // Spends all there is and then gains count, so the balance is exact whatever the last spin
    // paid.
    static void SetCoins(int count) { Wallet::Use("coin", Coins(), "test"), Wallet::Gain("coin", count, "test"); }

    // Returns when the popup is ready for the next step: Bonus/Buy while spins are left,
    // Bonus/Done after the last. By then no prize may still be waiting for its animation.
    static void Claim()
    {
        Tap("DailySpinPopup/Claim");
        WaitUntil([] { return CanTap("Bonus/Buy") || CanTap("Bonus/Done"); });
        EXPECT_FALSE(GainAnimateHelper::NeedAnimate(GainWhere::Common));
    }
};

TEST(DailySpinData, SlotsAreNamedByWhatTheyPayAndDrawnByWeight)
{
    DailySpinDataContainer data;
    data.SetToDefault();
    EXPECT_EQ(DailySpinUtility::GetRewardIdentifier(data.bonusInfos[1]), 1076);
    EXPECT_EQ(DailySpinUtility::GetRewardIdentifier(data.bonusInfos[7]), 298454);

    // Weight 0 never comes up, and 1076 names the line slot, so the bomb slot with weight 5 is all
    // that remains. In fifty draws a slot of weight 90 would hardly stay hidden if it were let
    // through.
    const DailySpinTable table{{0, false, {RewardInfo::Coin(1)}}, {90, false, {RewardInfo::Line(2)}}, {5, false, {RewardInfo::Bomb(1)}}};
    for (int i = 0; i < 50; ++i) EXPECT_EQ(DailySpinUtility::GetRandomInfoExcept(table, 1076)->probability, 5);
}

TEST(DailySpinData, ADamagedRecordBeginsAnewAndStaysUntilTheNextChange)
{
    PlayerPrefsHelper::SetString("DAILY_SPIN_USER_DATA", "{oops");
    DailySpinUserData record = DailySpinUserData::LoadOrCreateData();
    // Nothing has changed since loading, so Save writes nothing and the damaged text stays. The
    // first change then replaces it with a complete record, in which the other fields have their
    // defaults.
    record.Save();
    EXPECT_EQ(PlayerPrefsHelper::GetString("DAILY_SPIN_USER_DATA"), "{oops");
    record.todayCoinSpinCount = 2;
    record.Save();
    EXPECT_EQ(PlayerPrefsHelper::GetString("DAILY_SPIN_USER_DATA"),
              R"({"lastSpinTime":"","haveEverUsedBonusSpin":false,"usedTodayFreeSpin":false,"todayCoinSpinCount":2,)"
              R"("lastGainedRewardCode":0,"hasExposedPopup":false})");
}

TEST_F(DailySpin, TheWheelIsLockedUntilLevel19AndThenShowsItselfOnce)
{
    PrepareCleared(18);
    Play([]
    {
        WaitForLobby();
        Tap("DailySpinIcon");
        EXPECT_EQ(TextOf("DailySpinPopup/Lock"), "Unlocks at level 20");
        Tap("DailySpinPopup/Close");
        WaitUntilGone("DailySpinPopup");
        // A look at the locked wheel must not count as seen, or the wheel would not show itself
        // once it is unlocked.
        EXPECT_FALSE(BasePopupHandler::HaveEverSeen("DailySpinPopup"));
        EXPECT_FALSE(DailySpinHelper::SpinAndGiveRewards(false).isSuccess);

        Custom::PlayerInfo::UpdateFirstTryObject(19, true);
        DailySpinHelper::ShowPopupIfCan().Start();
        WaitFor("Free/Spin");
        Tap("DailySpinPopup/Close");
        WaitUntilGone("DailySpinPopup");
        DailySpinHelper::ShowPopupIfCan().Start();
        Wait(1);
        // The popup has been seen by now, so the second call opens nothing.
        EXPECT_FALSE(IsShown("DailySpinPopup"));
    });
}

TEST_F(DailySpin, AFreeSpinAVideoAndCoinsUntilTheDayIsOver)
{
    PrepareCleared(19);
    Play([]
    {
        WaitForLobby();
        WaitForAVideo();
        Shoot("daily_spin/lobby");
        Tap("DailySpinIcon");
        Tap("Free/Spin");
        WaitUntil([] { return CanTap("DailySpinPopup/Claim"); });
        Shoot("daily_spin/prize");
        Claim();
        // One coin short of the first price of 500, so the tap on Buy leads to the store.
        SetCoins(499);
        Tap("Bonus/Buy");
        WaitFor("StorePopup");
        Wait(1);
        PressBack();
        Wait(1.5);
        Shoot("daily_spin/bonus");

        Tap("Bonus/Video");
        WatchVideo();
        WaitFor("Jackpot/Claim");
        Shoot("daily_spin/jackpot");
        EXPECT_NEAR(WaitFor("Bonus/Disc").Angle(), -22.5f, 20);
        Claim();
        // The video spin costs no coins and pays the jackpot of 700. It counts as the first of the
        // five bonus spins, and the video is not offered again that day.
        EXPECT_EQ(Coins(), 499 + 700);
        EXPECT_EQ(TextOf("Bonus/State"), "Today (1/5)");
        EXPECT_FALSE(IsShown("Bonus/Video"));

        // Prices of the second to the fifth bonus spin. The purse holds exactly the price each
        // time, so after the tap it contains only coins that were just won, and these must equal
        // the cached ones.
        for (const int price : {600, 700, 700, 700})
        {
            SetCoins(price);
            const int last = DailySpinHelper::UserData().lastGainedRewardCode;
            Tap("Bonus/Buy");
            EXPECT_EQ(Coins(), GainAnimateHelper::GetTotalCachedItemCount("coin"));
            // The prize of the last spin is left out of the next draw, so the same code never
            // comes twice in a row.
            EXPECT_NE(DailySpinHelper::UserData().lastGainedRewardCode, last);
            Claim();
        }
        EXPECT_EQ(DailySpinHelper::Status(), DailySpinHelper::SpinStatus::AlreadyUsedAllSpin);
        Tap("Bonus/Done");
        WaitUntilGone("DailySpinPopup");
        EXPECT_FALSE(IsShown("DailySpinIcon"));

        Pass(PlayerPrefsHelper::UntilMidnight());
        WaitFor("DailySpinIcon");
        EXPECT_EQ(DailySpinHelper::GetCurrentData().currentSpinPrice, 0);
    });
}

TEST_F(DailySpin, AfterMidnightTheFreeWheelTurnsAndNotYesterdays)
{
    PrepareCleared(19);
    Play([]
    {
        WaitForLobby();
        DailySpinHelper::Manager().OnSpin({});
        Tap("DailySpinIcon");
        WaitUntil([] { return CanTap("Bonus/Buy"); });
        // The day changes under the open popup, which still shows the bonus wheel. The tap on Buy
        // must then turn the free wheel, charge nothing and leave the new day's count at 0 of 5.
        DailySpinHelper::UserData().SetLastSpinTime(PlayerPrefsHelper::Now().AddDays(-1));
        Tap("Bonus/Buy");
        EXPECT_TRUE(IsShown("Free/Disc"));
        EXPECT_GE(Coins(), 1000);
        Claim();
        EXPECT_EQ(TextOf("Bonus/State"), "Today (0/5)");
    });
}

TEST_F(DailySpin, AVideoThatEndsAfterMidnightLeavesTheNewFreeSpin)
{
    PrepareCleared(19);
    Play([]
    {
        WaitForLobby();
        WaitForAVideo();
        DailySpinHelper::Manager().OnSpin({});
        Tap("DailySpinIcon");
        Tap("Bonus/Video");
        // Moved back while the video is running: its jackpot is still paid, but the spin must not
        // use up the free one of the new day.
        DailySpinHelper::UserData().SetLastSpinTime(PlayerPrefsHelper::Now().AddDays(-1));
        WatchVideo();
        Tap("Jackpot/Claim");
        WaitUntil([] { return CanTap("Free/Spin"); });
        EXPECT_EQ(Coins(), 1000 + 700);
        EXPECT_FALSE(DailySpinHelper::GetCurrentData().usedFreeSpin);
    });
}

TEST_F(DailySpin, MidnightMayCloseTheWheelWhileThePrizeFlies)
{
    PrepareCleared(19);
    Play([]
    {
        // Six rounds let midnight fall 0, 15, 30, 45, 60 and 75 frames after the claim. Each
        // midnight also brings the free spin that the next round needs.
        for (int frames = 0; frames < 90; frames += 15)
        {
            WaitForLobby();
            Tap("DailySpinIcon");
            Tap("Free/Spin");
            Tap("DailySpinPopup/Claim");
            Step(frames);
            Pass(PlayerPrefsHelper::UntilMidnight());
            WaitUntilGone("DailySpinPopup");
            EXPECT_FALSE(DailySpinHelper::GetCurrentData().usedFreeSpin);
        }
    });
}

TEST_F(DailySpin, AnOverlayThatFailsLeavesThePrizeAndAFreeScreen)
{
    PrepareCleared(19);
    const ExpectedFailure expected("Present");
    Play([]
    {
        WaitForLobby();
        Tap("DailySpinIcon");
        Tap("Free/Spin");
        // Destroys the drawer below the animator, so that showing the prize fails after the spin
        // has been booked. The popup must go on to the bonus wheel, with the spin used and nothing
        // left to animate.
        WaitFor("DailySpinPopup").GetBelow<DailySpinGainAnimator>(true)->GetNode().GetBelow<RewardDrawer>(true)->GetNode().Destroy();
        WaitUntil([] { return CanTap("Bonus/Buy"); });
        EXPECT_TRUE(DailySpinHelper::GetCurrentData().usedFreeSpin);
        EXPECT_FALSE(GainAnimateHelper::NeedAnimate(GainWhere::Common));
    });
}

TEST_F(DailySpin, ItsRowLeadsToTheWheelUntilTheLastSpin)
{
    PrepareCleared(19);
    Play([]
    {
        WaitForLobby();
        Template::Named("DailySpinEventItem")->Make(WaitFor("LevelPage").GetBelow<Canvas>(true)->GetNode())->Get<EventItem>()->Redraw();
        EXPECT_EQ(TextOf("DailySpinEventItem/Message"), "Spin the wheel and win a prize!");
        Shoot("daily_spin/row");
        Tap("DailySpinEventItem/Open");
        Tap("DailySpinPopup/Close");
        WaitUntilGone("DailySpinPopup");
        // The call in the condition does the spinning, and the first refusal ends the loop. The
        // row then has to change by itself, as Redraw is not called again.
        while (DailySpinHelper::SpinAndGiveRewards(true).isSuccess)
        {}
        EXPECT_EQ(TextOf("DailySpinEventItem/Message"), "Come back tomorrow for more spins!");
        EXPECT_TRUE(IsShown("DailySpinEventItem/Locked"));
        EXPECT_FALSE(IsShown("DailySpinEventItem/Timer"));
    });
}

TEST_F(DailySpin, AKillLeavesPriceAndPrizeOrNeither)
{
    PrepareCleared(19);
    const auto spin = []
    {
        WaitForLobby();
        DailySpinHelper::Manager().OnSpin({});
        Tap("DailySpinIcon");
        Tap("Bonus/Buy");
        Claim();
    };
    const int states = KillAtAnyFrame(spin, []
    {
        WaitForPage();
        const int spins = DailySpinHelper::GetCurrentData().todayCoinSpinCount;
        // A bonus spin takes 500 and pays 700 and a bomb, so the only valid balances are 1000 with
        // no bomb and 1200 with one. A price without its prize would leave 500.
        EXPECT_EQ(Coins(), 1000 + spins * (700 - 500));
        EXPECT_EQ(Wallet::GetItemCount("bomb"), spins);
    });
    // Asks for at least three different states, so that the test cannot pass with kills that all
    // fell before the spin.
    EXPECT_GE(states, 3);
}
