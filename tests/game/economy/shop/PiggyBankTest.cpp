/*
 * Plays the piggy bank from its introduction to its sale: a win adds eight times the level's
 * bonus, it can be bought from 2000 coins, and it is full at 4000 unless a pass enlarges it.
 * Holding stores a bank of known content and an empty wallet before Play runs the script, so
 * Coins() then tells what a sale brought. Orders go through the pay sheet, and sandbox commands
 * approve them or cut the connection, also between two runs.
 */
#include "game/data/CheatData.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/economy/shop/piggy_bank/PiggyBankPopup.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/ToastMessageAnim.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "tests/game/economy/shop/Offers.h"

namespace
{

struct PiggyBank : OffersTest
{
    using Bank = PiggyBankHelper;

    static void Holding(int coins)
    {
        Begin(13);
        Prepare([coins]
        {
            StoreData::SetIsRich(true);
            PiggyBankData::CoinCount = coins;
            PiggyBankController::OnOpenPopupForce();
        });
    }

    /// Then it waits for approval.
    static void OrderIt()
    {
        WaitForTheStore();
        Tap("PiggyBankIcon");
        Tap("PiggyBankPopup/Buy");
        // Deferring leaves the order unpaid and PiggyBankPopup open, so a caller that needs the
        // lobby has to dismiss it or let the approval close it.
        Tap(PaySheet::Defer);
        WaitFor("MessageBoxAnim");
    }

    /// Tells the level's bonus coins.
    static int Win(int level)
    {
        const int before = Coins();
        EnterLevel(level);
        WinLevel();
        WaitFor("ClearPopup");
        // Read while ClearPopup is up, when the bonus is already in the wallet. The way back to
        // the lobby has only begun when this returns, so the caller waits for what follows.
        const int bonus = Coins() - before;
        Tap("ClearPopup/Close");
        return bonus;
    }
};

TEST_F(PiggyBank, FromLevelTwelveToItsPurchase)
{
    // Not Holding, which would mark the tutorial as seen.
    PrepareCleared(11);
    Prepare([] { StoreData::SetIsRich(true); });
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        EXPECT_FALSE(IsShown("PiggyBankIcon"));
        Win(12);
        WaitFor("PiggyBankTutorialPopup");
        Wait(1.5);
        Look("PiggyBankTutorialPopup");
        Tap("PiggyBankTutorialPopup/Curtain");
        WaitUntilGone("PiggyBankTutorialPopup");
        EXPECT_EQ(TextOf("PiggyBankPopup/Desc"), "Beat levels to put coins in the Piggy bank!\nCollect at least 2000 Coins to buy it!");
        Tap("PiggyBankPopup/Buy");
        Tap("PiggyBankPopup/Buy");
        EXPECT_EQ(WaitFor("PiggyBankPopup").GetAllBelow<ToastMessageAnim>().size(), 1u);
        Look("PiggyBankPopup");
        Dismiss("PiggyBankPopup");
        WaitForLobby();

        // The initialisers run from left to right, so first is read before the win adds to the
        // bank.
        const int first = Bank::GetCoinCount(), bonus = Win(13);
        Look("PiggyBankIcon/Arrival/Coin");
        WaitForLobby();
        WaitUntil([] { return !Bank::CanShowIconAnim(); });
        Step(2);
        ASSERT_GT(bonus, 0);
        EXPECT_EQ(TextOf("PiggyBankIcon"), std::to_string(first + 8 * bonus));

        PiggyBankData::CoinCount = 1999;
        // One coin short of the price, so the win makes it buyable and the popup opens by itself:
        // a bonus of 20 gives 1999 + 160 = 2159. Here before is read after the win and includes
        // its bonus.
        const int saved = 1999 + 8 * Win(14), before = Coins();
        EXPECT_EQ(TextOf("PiggyBankPopup/Panel/Count"), std::to_string(saved));
        Tap("PiggyBankPopup/Buy");
        Tap(PaySheet::Cancel);
        Dismiss("BuyFailPopup");
        EXPECT_EQ(Bank::GetCoinCount(), saved);
        BuyIn("PiggyBankPopup");
        Dismiss("BuySuccessPopup");
        WaitForLobby();
        EXPECT_EQ(Coins(), before + saved);
        EXPECT_EQ(TextOf("PiggyBankIcon"), "0");
    });
}

TEST_F(PiggyBank, OpensByItselfOnceWhenItCanBeBoughtAndOnceWhenItIsFull)
{
    Holding(1950);
    Play([]
    {
        // Asks while the coins are still cached, so the answer has to count them: with 1999 in the
        // bank and 1 cached it is already yes. The controller is told of an opening only after the
        // coins are in.
        const auto opensAfter = [](int coins)
        {
            Bank::CacheCoin(coins);
            const bool opens = Bank::CanShowPopupForce();
            Bank::GainCachedCoin(true).Start();
            if (opens) PiggyBankController::OnOpenPopupForce();
            return opens;
        };
        WaitForLobby();
        // 1950 + 49 = 1999 is too little, and one more opens it. 3990 lies in between and stays
        // quiet, the next 50 are cut at 4000 and open it again, and INT_MAX must neither overflow
        // nor open it once more.
        EXPECT_FALSE(opensAfter(49) || Bank::CanBuy());
        EXPECT_TRUE(opensAfter(1) && Bank::CanBuy());
        EXPECT_FALSE(opensAfter(1990));
        EXPECT_TRUE(opensAfter(50));
        EXPECT_FALSE(opensAfter(INT_MAX));
        EXPECT_EQ(Bank::GetCoinCount(), 4000);

        Bank::CacheCoin(120);
        // Kept in a variable, so the script can look at the label in mid-animation and then wait
        // for the end.
        const Engine::Task<> bounces = Bank::GainCachedCoin(false);
        EXPECT_EQ(TextOf("PiggyBankIcon/Arrival/Coin"), "+120");
        Look("PiggyBankIcon");
        WaitUntil([&] { return bounces.IsDone(); });
        EXPECT_EQ(TextOf("PiggyBankIcon"), "Full");

        Tap("PiggyBankIcon");
        WaitFor("PiggyBankPopup").Get<PiggyBankPopup>()->ResetAll();
        EXPECT_TRUE(Bank::IsCoinFull() && !IsShown("Add200")) << "he is no tester";
        Bank::Reset();
        EXPECT_TRUE(opensAfter(2000));
    });
}

TEST_F(PiggyBank, IsIntroducedOnceToAnAccountWhosePhoneKnowsItsTutorial)
{
    Holding(640);
    Prepare([] { PiggyBankData::HaveEverSeenTutorial = false; }); // as after signing in to one that has not met it
    Play([]
    {
        Dismiss("PiggyBankPopup");
        WaitForLobby();
        EXPECT_FALSE(Bank::CanShowPopupForce());
    });
}

TEST_F(PiggyBank, ATesterHasItFromTheStartAndBuysItWithACoin)
{
    Prepare([]
    {
        CheatData::AlwaysShowPiggyBank.Set(true);
        CheatData::AlwaysBuyPiggyBank.Set(true);
        EXPECT_FALSE(Bank::IsAvailable()) << "he is no tester";
        BecomeTester();
        EXPECT_TRUE(Bank::IsAvailable());
        EXPECT_FALSE(Bank::CanBuy()) << "it is empty";
        PiggyBankData::CoinCount = 1;
        EXPECT_TRUE(Bank::CanBuy());
    });
}

TEST_F(PiggyBank, HoldsMoreWhileThePassMakesItLarge)
{
    Holding(3990);
    Play([]
    {
        WaitForLobby();
        {
            // The entry makes the bank large for as long as it lives. When the block ends the
            // limit is 4000 again, and the 4600 read as 4000 with no call in between.
            const Engine::ListEntry pass(PiggyBankData::IsLarge, 0, [] { return true; });
            Bank::CacheCoin(610);
            Bank::GainCachedCoin(true).Start();
            EXPECT_EQ(Bank::GetCoinCount(), 4600);
            EXPECT_FALSE(Bank::IsCoinFull());
        }
        EXPECT_EQ(Bank::GetCoinCount(), 4000);
        EXPECT_TRUE(Bank::IsCoinFull() && Bank::CanBuy());
    });
}

TEST_F(PiggyBank, IsPutAwayWhenItIsApprovedBeforeHisEyes)
{
    Holding(2500);
    Play([]
    {
        OrderIt();
        Sandbox::Command::Run({"approve"});
        // Only the success popup is tapped; the bank's own popup has to go by itself.
        Tap("BuySuccessPopup/Ok");
        WaitForLobby();
        EXPECT_EQ(Coins(), 2500);
    });
}

TEST_F(PiggyBank, BringsWhatWasPaidForThoughItShrinksBeforeTheApproval)
{
    Holding(4000);
    Play([]
    {
        const Engine::ListEntry pass(PiggyBankData::IsLarge, 0, [] { return true; });
        PiggyBankData::CoinCount = 4600;
        OrderIt();
        Sandbox::Command::Run({"offline"});
        // A failed second try must not drop the amount noted for the waiting order, or the
        // approval would bring a full bank of 4000 instead of 4600.
        Tap("PiggyBankPopup/Buy");
        Tap("BuyFailPopup/Ok");
        Sandbox::Command::Run({"online"});
    });
    // The pass ended with the first script, so the limit is back at 4000 when the sale arrives.
    Sandbox::Command::Run({"approve"});
    Play([]
    {
        WaitUntil([] { return Coins() > 0; });
        EXPECT_EQ(Coins(), 4600);
        EXPECT_EQ(Bank::GetCoinCount(), 0);
    });
}

/// The game has its screen back after five.
TEST_F(PiggyBank, BringsWhatItHeldThoughHeTakesSixMinutesToPay)
{
    Holding(4000);
    Play([]
    {
        const Engine::ListEntry pass(PiggyBankData::IsLarge, 0, [] { return true; });
        PiggyBankData::CoinCount = 5000;
        const auto answerLate = [](const char* button)
        {
            Tap("PiggyBankIcon");
            Tap("PiggyBankPopup/Buy");
            WaitFor(button);
            Wait(6 * 60);
            Tap(button);
        };
        WaitForTheStore();
        answerLate(PaySheet::Buy);
        Tap("BuySuccessPopup/Ok");
        WaitForLobby();
        EXPECT_EQ(Coins(), 5000);
        EXPECT_EQ(Bank::GetCoinCount(), 0);

        PiggyBankData::CoinCount = 3000;
        answerLate(PaySheet::Cancel);
        Dismiss("PiggyBankPopup");
        // Copies the first sale as a paid order of another phone. No amount is noted for it, so it
        // brings 4000 on top of the 5000, and neither the bank's 3000 nor another 5000.
        Sandbox::Database::Run("INSERT INTO app_orders SELECT NULL, 'other', product, phone, isOwned, 'paid', time FROM app_orders");
        Sandbox::Command::Run({"approve"});
        Tap("BuySuccessPopup/Ok");
        EXPECT_EQ(Coins(), 9000) << "an order of another phone brings a full bank, and not what he has not bought";
    });
}

TEST_F(PiggyBank, IsFullWhereNobodyKnowsWhatItHeld)
{
    Holding(2500);
    Play([]
    {
        OrderIt();
        Dismiss("PiggyBankPopup");
        Engine::Store::Main().DeleteKey("STORE_ITEM_ORDERED_piggybank"); // as on another phone
        // Empties the bank, so the coins that come cannot be its content.
        Bank::Reset();
        Tap("PiggyBankIcon");
        WaitFor("PiggyBankPopup");
        Sandbox::Command::Run({"approve"});
        Tap("BuySuccessPopup/Ok");
        EXPECT_EQ(Coins(), 4000) << "a full bank, as in the catalogue";
    });
}

TEST_F(PiggyBank, KilledAtAnyFrameItsCoinsAreInTheBankOrInTheWallet)
{
    Holding(2345);
    Play(WaitForTheStore);
    const auto buy = []
    {
        WaitForTheStore();
        Tap("PiggyBankIcon");
        BuyIn("PiggyBankPopup");
    };
    KillAtAnyFrame(buy, []
    {
        WaitForTheStore();
        Wait(1);
        const bool wasPaid = Sandbox::Command::Run({"orders"}) != "nothing was bought";
        EXPECT_EQ(Coins(), wasPaid ? 2345 : 0);
        EXPECT_EQ(Bank::GetCoinCount(), wasPaid ? 0 : 2345);
    });
}

TEST_F(PiggyBank, AWinThatIsCutShortFillsItEightfoldAllTheSame)
{
    for (const char* moment : {"PlayPage/Skip", "ClearPopup", "PiggyBankIcon/Arrival/Coin"})
    {
        SCOPED_TRACE(moment);
        // Each moment gets a phone of its own, so coins from the last round do not count in this
        // one.
        UsePhone(moment);
        Holding(100);
        PlayAndKill([moment]
        {
            EnterLevel(14);
            WinLevel();
            WaitFor("PlayPage/Skip");
            Wait(1);
            // Returning here ends the script, and the game is killed with this node on screen.
            if (IsShown(moment)) return;
            WaitFor("ClearPopup");
            if (IsShown(moment)) return;
            Tap("ClearPopup/Close");
            WaitFor(moment);
        });
        Play([]
        {
            WaitForLobby();
            WaitUntil([] { return !Bank::CanShowIconAnim(); });
            EXPECT_GE(Coins(), 20);
            // The wallet began at 0, so Coins() is the bonus: 20 coins make 100 + 160 = 260.
            EXPECT_EQ(Bank::GetCoinCount(), 100 + 8 * Coins());
        });
    }
}

TEST_F(PiggyBank, AGiftOutlivesTheRunAndWaitsForTheBank)
{
    Begin(5);
    Play([] { WaitForLobby(), Sandbox::Command::Run({"gift", "piggybank_coin", "300"}); });
    PlayAndKill([]
    {
        WaitUntil([] { return Sandbox::Command::Run({"gifts"}) == "no gift waits"; });
        WaitForLobby();
        Bank::CacheCoin(200);
        // The gift is claimed but the bank has not begun, so neither the 300 nor the 200 may show
        // up here.
        EXPECT_EQ(Bank::GetCoinCount() + Bank::GetCachedCoinCount(), 0);
    });
    PrepareCleared(12);
    Play([] { WaitUntil([] { return Bank::GetCoinCount() == 300; }); });
    // A further start must not add the 300 again.
    EXPECT_EQ(Play([] { return WaitForLobby(), Wait(2), Bank::GetCoinCount(); }), 300);
}

}
