/*
 * Buys through StoreSystem from the sandbox's app store and checks that what is paid for is given
 * once, however the sale is interrupted. An order is paid on the pay sheet, its goods are given,
 * and then it is confirmed to the store; the tests break that path by cancelling, deferring, going
 * offline, killing the game or making handlers throw. Sandbox commands also work between two Play
 * calls, so an approval can come while no game runs. The player starts with 100 coins, so a
 * balance shows what arrived. The last test checks the catalogue instead.
 */
#include "engine/scene/Template.h"
#include "engine/text/Text.h"
#include "foundation/localization/LocalizationHelper.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/data/Purchases.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/piggy_bank/PiggyBankPopup.h"
#include "game/economy/shop/store/StorePopup.h"
#include "game/rewards/RewardManager.h"
#include "platform/core/Platform.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "tests/Await.h"
#include "tests/game/economy/Owning.h"
#include "tests/game/economy/shop/Buying.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace
{

using Q7NModule::Core::ScreenLock, Sandbox::Command;

struct Buying : GameTest
{
    Buying()
    {
        Prepare([] { Own("coin", 100); });
    }

    static int Coins() { return Wallet::GetItemCount("coin"); }
    // Makes one purchase from start to end and returns its result: true when everything was given
    // at once, false when it was cancelled, declined or deferred, or when part of it failed.
    static bool Buy(const std::string& itemId, const char* button)
    {
        WaitForTheStore();
        Step(2); // the first level locks the screen while its board comes in
        WaitUntil([] { return !ScreenLock::IsLock(); });
        // The sale runs from here without being awaited, so the pay sheet comes up for the tap
        // below.
        const Engine::Task<bool> sale = StoreSystem::BuyItem(itemId, {.where = "test"});
        Tap(button);
        WaitUntil([&] { return sale.IsDone(); });
        EXPECT_FALSE(ScreenLock::IsLock());
        // This function is no coroutine, so it takes the result from the task directly, which
        // needs the task to be done.
        return sale.operator co_await().await_resume();
    }
};

TEST_F(Buying, APurchaseIsGivenAnnouncedRecordedAndConfirmed)
{
    Play([]
    {
        std::string announced;
        // Appends, so a second announcement would show as the id twice over.
        StoreSystem::onShopItemStatusChanged.Add([&](const std::string& id) { announced += id; });
        WaitForTheStore();
        EXPECT_FALSE(StoreData::IsRich());
        EXPECT_EQ(Purchases::LastTime(), Engine::DateTime());

        EXPECT_TRUE(Buy("heartbundle1", PaySheet::Buy));
        WaitFor("BuySuccessPopup");
        Step(3);
        EXPECT_EQ(Coins(), 1000);
        EXPECT_TRUE(HeartSystemHelper::IsInfinityTime());
        EXPECT_EQ(announced, "heartbundle1");
        EXPECT_TRUE(StoreData::IsRich() && StoreSystem::DidBuyToday("heartbundle1"));
        EXPECT_EQ(Command::Run({"orders"}), "meadow.heartbundle1 confirmed");
        EXPECT_TRUE(Command::Run({"purchases"}).starts_with("meadow.heartbundle1 on google"));
        PassDays(1);
        EXPECT_FALSE(StoreSystem::DidBuyToday("heartbundle1"));
    });
}

TEST_F(Buying, NothingIsGivenWhenItIsCancelledDeclinedOrOffline)
{
    Play([]
    {
        for (const char* button : {PaySheet::Cancel, PaySheet::Decline})
        {
            EXPECT_FALSE(Buy("coin1000", button));
            Tap("BuyFailPopup/Ok");
            WaitUntilGone("BuyFailPopup");
        }
        Command::Run({"offline"});
        StoreSystem::BuyItem("coin1000", {}).Start();
        // Offline, the call has already let go of the screen when it returns.
        EXPECT_FALSE(ScreenLock::IsLock());
        WaitFor("BuyFailPopup");
        EXPECT_EQ(Coins(), 100);
        EXPECT_FALSE(StoreData::IsRich());
    });
}

TEST_F(Buying, AStoreThatRefusedAtTheStartIsAskedAgainWhenHeBuysOrComesBack)
{
    Command::Run({"app-store", "closed"});
    Play([]
    {
        WaitForPage();
        Wait(1);
        Command::Run({"app-store", "open"});
        // This try still fails, but it makes the game ask the store again, so the next one reaches
        // the pay sheet.
        StoreSystem::BuyItem("coin1000", {}).Start();
        Tap("BuyFailPopup/Ok");
        WaitUntilGone("BuyFailPopup");
        EXPECT_FALSE(Buy("coin1000", PaySheet::Defer));
    });
    Command::Run({"approve"});
    Command::Run({"app-store", "closed"});
    Play([]
    {
        WaitForPage();
        Wait(1);
        Command::Run({"app-store", "open"});
        // Nothing is bought in this run. The 0.1 days that pass, about 2.4 hours, have to make the
        // game ask the store again and fetch the approved 1000 coins.
        PassDays(0.1);
        WaitUntil([] { return Coins() == 1100; });
    });
}

TEST_F(Buying, OpenScreensShowThePricesThatTheAppStoreNamesLate)
{
    Command::Run({"country", "DE"});
    Command::Run({"app-store", "closed"});
    Play([]
    {
        WaitForPage();
        Wait(1);
        PopupUtility::Show<StorePopup>();
        WaitUntil([] { return CanTap("StoreItemCoin/Buy"); });
        // The space marks the price the game shows without the store; the store's own has none, as
        // in €1.99.
        EXPECT_EQ(TextOf("StoreItemCoin/Buy"), "$ 1.99");
        PopupUtility::Show<PiggyBankPopup>();
        EXPECT_EQ(TextOf("PiggyBankPopup/Buy").substr(0, 2), "$ ");
        Command::Run({"app-store", "open"});
        PassDays(0.1);
        WaitUntil([] { return TextOf("StoreItemCoin/Buy") == "€1.99"; });
        // The euro sign takes three bytes in UTF-8, the dollar sign and its space two.
        EXPECT_EQ(TextOf("PiggyBankPopup/Buy").substr(0, 3), "€");
    });
}

TEST_F(Buying, AFailureDuringTheStartCanBeDismissed)
{
    for (const bool byKey : {false, true})
        Play([byKey]
        {
            // Waits for the store but not for the page, so the sale falls into the start of the
            // game.
            WaitUntil(Q7NPlatform::Store::Marrowby::IsInitialized);
            StoreSystem::BuyItem("coin1000", {}).Start();
            Tap(PaySheet::Cancel);
            WaitFor("BuyFailPopup");
            WaitForPage();
            Step(2); // the first level locks the screen while its board comes in
            WaitUntil([] { return CanTap("BuyFailPopup/Ok"); });
            if (byKey) PressBack();
            else Tap("BuyFailPopup/Ok");
            WaitUntilGone("BuyFailPopup");
        });
}

TEST_F(Buying, ADeferredPurchaseFreesTheScreenAndIsNotTakenForTheNextOne)
{
    Play([]
    {
        EXPECT_FALSE(Buy("coin5000", PaySheet::Defer));
        WaitFor("MessageBoxAnim");
        Wait(0.5);
        for (const Engine::Text* text : WaitFor("MessageBoxAnim").GetAllBelow<Engine::Text>()) EXPECT_FALSE(text->Overflows());
        WaitUntilGone("MessageBoxAnim");
        // Ordering the waiting item again repeats the notice instead of failing.
        StoreSystem::BuyItem("coin5000", {}).Start();
        WaitFor("MessageBoxAnim"); // it still waits
        EXPECT_FALSE(IsShown("BuyFailPopup"));

        const Engine::Task<bool> next = StoreSystem::BuyItem("coin1000", {});
        WaitFor(PaySheet::Cancel);
        // The approval of coin5000 arrives while the sheet for coin1000 is open. It brings 100 +
        // 5000 and must not finish the open sale.
        Command::Run({"approve"});
        WaitUntil([] { return Coins() == 5100; });
        EXPECT_FALSE(next.IsDone());
        Tap(PaySheet::Cancel);
        WaitFor("BuyFailPopup");
        EXPECT_EQ(Coins(), 5100);
        EXPECT_EQ(Command::Run({"orders"}), "meadow.coin5000 confirmed");
    });
}

TEST_F(Buying, WhatIsPaidForAndHasNotComeIsFetchedWhenHeBuysItAgain)
{
    Play([]
    {
        EXPECT_FALSE(Buy("coin1000", PaySheet::Defer));
        Sandbox::Database::Run("UPDATE app_orders SET state = 'paid'"); // as from another phone: this one is not told
        Wait(1);
        EXPECT_EQ(Coins(), 100);
        // No button is tapped: buying again finds the paid order and brings its 1000 coins, so the
        // balance is 1100 and not 2100.
        StoreSystem::BuyItem("coin1000", {}).Start();
        WaitUntil([] { return Coins() == 1100; });
        WaitUntil([] { return Command::Run({"orders"}) == "meadow.coin1000 confirmed"; });
    });
}

TEST_F(Buying, TheNextLobbyTellsOfAPurchaseThatHasComeLate)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        EXPECT_FALSE(Buy("coin5000", PaySheet::Defer));
    });
    // Approved between the runs, so the next start has to find the purchase and tell of it.
    Command::Run({"approve"});
    Play([]
    {
        Tap("BuySuccessPopup/Ok");
        WaitForLobby();
    });
    Play([] { WaitForLobby(); }); // once
}

TEST_F(Buying, KilledAtAnyFrameWhatWasPaidIsGivenOnceWithItsTimeAndItsHandler)
{
    // Counts in the preferences and not in a variable, since the number has to outlast the killed
    // runs.
    const Engine::ListEntry counts(StoreSystem::Bought, "heartbundle1",
                                   [](auto&) { PlayerPrefsHelper::SetInt("bought", PlayerPrefsHelper::GetInt("bought") + 1); });
    Play(WaitForTheStore);
    const int states = KillAtAnyFrame([] { Buy("heartbundle1", PaySheet::Buy), Step(5); }, []
    {
        WaitForTheStore();
        Wait(1);
        const std::string orders = Command::Run({"orders"});
        const bool wasPaid = orders != "nothing was bought";
        // A paid order may not stay unconfirmed, and the rest goes with it: 1000 coins, infinite
        // hearts, one handler call and one counted purchase, or none of them. As a number, wasPaid
        // is 1 or 0.
        EXPECT_TRUE(!wasPaid || orders == "meadow.heartbundle1 confirmed") << orders;
        EXPECT_EQ(Coins(), wasPaid ? 1000 : 100);
        EXPECT_EQ(HeartSystemHelper::IsInfinityTime(), wasPaid);
        EXPECT_EQ(PlayerPrefsHelper::GetInt("bought"), wasPaid);
        EXPECT_EQ(Vorteq::Platform::TotalPurchaseCount(), wasPaid);
    });
    EXPECT_GE(states, 3);
}

TEST_F(Buying, AConfirmationThatWasLostDoesNotGiveItTwice)
{
    PlayAndKill([]
    {
        StoreSystem::onShopItemStatusChanged.Add([](const std::string& id)
        {
            // The announcement comes before the confirmation, so going offline here loses just
            // that and the order stays paid.
            if (id == "coin1000") Command::Run({"offline"});
        });
        Buy("coin1000", PaySheet::Buy);
        Step(3);
        EXPECT_EQ(Command::Run({"orders"}), "meadow.coin1000 paid");
        Command::Run({"online"});
    });
    Play([]
    {
        WaitUntil([] { return Command::Run({"orders"}) == "meadow.coin1000 confirmed"; });
        // 100 + 1000 once: the new run confirms the order without giving it again.
        EXPECT_EQ(Coins(), 1100);
    });
}

TEST_F(Buying, TheSameAgainIsSoldOnceTheStoreHasHeardThatTheFirstWasGiven)
{
    Play([]
    {
        // The store still sells but does not take in confirmations, so the first order stays open
        // and the same item cannot be sold again yet.
        Command::Run({"app-store", "deaf"});
        EXPECT_TRUE(Buy("coin1000", PaySheet::Buy));
        Tap("BuySuccessPopup/Ok");
        StoreSystem::BuyItem("coin1000", {}).Start();
        Tap("BuyFailPopup/Ok"); // nothing waits for an approval
        EXPECT_FALSE(IsShown("MessageBoxAnim"));
        WaitUntilGone("BuyFailPopup");

        Command::Run({"app-store", "open"});
        EXPECT_TRUE(Buy("coin1000", PaySheet::Buy));
        EXPECT_EQ(Coins(), 2100);
        Tap("BuySuccessPopup/Ok");
        EXPECT_FALSE(Buy("coin1000", PaySheet::Defer));
        WaitFor("MessageBoxAnim");
        WaitUntilGone("MessageBoxAnim");
        StoreSystem::BuyItem("coin1000", {}).Start();
        WaitFor("MessageBoxAnim"); // now it does
    });
}

TEST_F(Buying, WhatComesLateHoldsWhatWasOrdered)
{
    Play([]
    {
        WaitForTheStore();
        // A copy, so the changed reward applies to this order and the catalogue keeps its own.
        ShopItem item = *Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID("coin1000");
        item.rewards = {{"coin", 4321}};
        const Engine::Task<bool> order = StoreSystem::BuyItem(item, {});
        Tap(PaySheet::Defer);
        EXPECT_FALSE(Await(order));
    });
    Command::Run({"approve"});
    // 100 + 4321. The new run can know the 4321 only from what was saved with the order; the
    // catalogue's 1000 would make 1100.
    Play([] { WaitUntil([] { return Coins() == 4421; }); });
}

TEST_F(Buying, WhatFailsOfAPurchaseComesWithTheNextStartAndTheRestAtOnce)
{
    {
        const ExpectedFailure expected[]{"no room for hammers", "the bundle is stuck"};
        const Engine::ListEntry fails(RewardManager::CountHandlers, "hammer",
                                      [](int, std::string_view) { throw std::runtime_error("no room for hammers"); });
        const Engine::ListEntry isStuck(StoreSystem::Bought, "hammerbundle",
                                        [](auto&) { throw std::runtime_error("the bundle is stuck"); });
        Play([]
        {
            EXPECT_FALSE(Buy("hammerbundle", PaySheet::Buy));
            WaitFor("BuyLatePopup");
            Wait(1);
            Shoot("shop/late");
            // 100 + 1800: the coins come at once although the hammers and the handler failed. The
            // store has its confirmation too, so the rest has to come from what the game itself
            // saved.
            EXPECT_EQ(Coins(), 1900);
            EXPECT_EQ(Command::Run({"orders"}), "meadow.hammerbundle confirmed");
        });
    }
    // The throwing entries ended with the block above, so the handlers work again from here.
    const Engine::ListEntry counts(StoreSystem::Bought, "hammerbundle",
                                   [](auto&) { PlayerPrefsHelper::SetInt("bought", PlayerPrefsHelper::GetInt("bought") + 1); });
    // The first start brings the 5 hammers and the missed handler call; the second shows that
    // neither is repeated.
    for (int start = 0; start < 2; ++start)
        Play([]
        {
            WaitForTheStore();
            Wait(1);
            EXPECT_EQ(Coins(), 1900);
            EXPECT_EQ(Wallet::GetItemCount("hammer"), 5);
            EXPECT_EQ(PlayerPrefsHelper::GetInt("bought"), 1);
        });
}

TEST_F(Buying, EveryEntryAndEveryBundleIsComplete)
{
    Play([]
    {
        WaitForTheStore();
        for (const auto& list : {StoreData::AvailableCoinItems(), StoreData::AvailableBundleItems(),
                                 StoreData::AvailableSpecialBundleItems(), StoreData::NotOnShopBundleItems()})
            for (const StoreItemInfo* entry : list)
            {
                // Compares addresses, so two entries with the same id fail here.
                EXPECT_EQ(StoreData::ShopItemInfos(entry->itemId), entry);
                const ShopItem* item = StoreData::ShopItems(entry->shopItemId);
                // Stops at a missing item, as the lines below read through the pointer.
                ASSERT_TRUE(item && item->IsSellable()) << entry->itemId;
                for (const auto& package : item->rewards) EXPECT_TRUE(package.GetItem()) << package.itemId;
                EXPECT_NE(LocalizationHelper::GetString(item->name, ""), "") << item->name << " has no text";
                if (const auto* offer = dynamic_cast<const StoreCustomBundleInfo*>(entry))
                    EXPECT_TRUE(Engine::Template::Exists(offer->BundlePrefabName())) << entry->itemId << " has no card";
            }
        for (const auto& bundle : BundleHelper::BundleControllers())
        {
            EXPECT_TRUE(BundleHelper::GetShopItem(bundle->Type())) << bundle->GetBundleName() << " has no entry";
            const std::string_view popup = bundle->GetBundlePopupName();
            // A bundle may have no popup, but one that it names has to exist.
            EXPECT_TRUE(popup.empty() || Engine::Template::Exists(popup)) << popup;
        }
    });
}

}
