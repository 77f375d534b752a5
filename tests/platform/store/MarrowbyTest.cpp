/*
 * Plays purchases, restores, prices and receipts through the static Marrowby calls against a
 * sandboxed store, servers and database. SetUp opens a wallet and extends the catalogue before a
 * test runs, and Connect then initializes purchasing. A purchase is a task that waits for a button
 * on the store's sheet, so Buy starts it, steps the program, taps and only then awaits. Tests that
 * need another store, country or network state set it first, then compare the returned reason with
 * what the wallet, the order table and the recorded requests show.
 */
#include "platform/store/Marrowby.h"

#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/analytics/core/IAnalyticsSender.h"
#include "platform/core/PlatformContext.h"
#include "platform/core/Profile.h"
#include "platform/store/MarrowbyInstance.h"
#include "platform/store/purchasing/IAPHelper.h"
#include "platform/store/purchasing/IapUtils.h"
#include "platform/store/purchasing/Payer.h"
#include "platform/store/purchasing/Receipts.h"
#include "platform/store/Wallet.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "tests/Await.h"
#include "tests/platform/core/PhoneTest.h"

namespace
{

using namespace Q7NPlatform::Store;
using Q7NPlatform::Core::StoreType, Sandbox::Command, Sandbox::Servers;
using testing::AllOf, testing::HasSubstr, testing::Not;

struct MarrowbyTest : PhoneTest
{
    void SetUp() override
    {
        PhoneTest::SetUp();
        catalogue->OpenWallet();
        catalogue->inventoryItems().push_back({.id = "no_ads"});
        catalogue->inventoryItems().push_back({.id = "club"});
        catalogue->shopItems().push_back({.id = "no_ads",
                                          .productType = ProductType::NonConsumable,
                                          .rewards = {{"no_ads", 1}},
                                          .price = "2.5",
                                          .productId = "p.no_ads"});
        catalogue->shopItems().push_back(
            {.id = "club", .productType = ProductType::Subscription, .rewards = {{"club", 1}}, .price = "3.5", .productId = "p.club"});
    }

    // The table is handed out as const, so the cast is what lets a test choose its store. Call it
    // before Connect, so that initialization already sees the choice.
    static void BuildFor(StoreType store) { const_cast<StoreType&>(Vorteq::PlatformContext::ConfigurationTable().storeType) = store; }
    // ASSERT_TRUE needs a function returning void, and a failure leaves Connect but not the
    // calling test.
    static void Connect() { ASSERT_TRUE(Await(Marrowby::Initialize()).ok); }
    static PurchaseOutput Buy(std::string productId, std::string_view button = "SheetPositive")
    {
        // Not awaited yet: the task cannot finish before the tap below.
        const Engine::Task<PurchaseOutput> purchase = Marrowby::Purchase(std::move(productId));
        Engine::Program::Steps(30);
        Tap(OnSheet(button));
        const PurchaseOutput output = Await(purchase);
        // Refused outputs are passed here too, so ConfirmGranted has to cope with a purchase that
        // granted nothing.
        Marrowby::ConfirmGranted(output);
        Engine::Program::Steps(3);
        return output;
    }
    // Dereferences the lookup directly, so the id must exist. Ids such as coin1000 come with the
    // catalogue, not from SetUp.
    ShopItem& Item(std::string_view id) { return *catalogue->GetShopItemByID(id); }

    Engine::Ref<MarrowbyInstance> catalogue = Engine::New<MarrowbyInstance>();
};

TEST_F(MarrowbyTest, EachRefusalHasItsReason)
{
    EXPECT_EQ(Await(Marrowby::Purchase("meadow.coin1000")).reason, Reason::Uninitialized);
    EXPECT_EQ(Await(Marrowby::Restore()).reason, Reason::Uninitialized);
    // An attempt that fails on a closed store does not count as initialized: Connect still
    // succeeds afterwards, and just the call after that is told AlreadyInitialized.
    Command::Run({"app-store", "closed"});
    EXPECT_EQ(Await(Marrowby::Initialize()).reason, Reason::PurchasingUnavailable);
    Command::Run({"app-store", "open"});
    Connect();
    EXPECT_EQ(Await(Marrowby::Initialize()).reason, Reason::AlreadyInitialized);
    // Purchase takes product ids; this is the item id of meadow.coin1000.
    EXPECT_EQ(Await(Marrowby::Purchase("coin1000")).reason, Reason::InvalidProductId);
    EXPECT_EQ(Buy("meadow.coin1000", "SheetNegative").reason, Reason::UserCancelled);
    EXPECT_EQ(Buy("meadow.coin1000", "SheetChoice0").reason, Reason::PaymentDeclined);
    EXPECT_FALSE(Marrowby::IsRich());

    const Engine::Task<PurchaseOutput> first = Marrowby::Purchase("meadow.coin1000");
    // The first purchase is left open on purpose. The second is turned away at once, and the first
    // can still be paid for and gets its order number.
    EXPECT_EQ(Await(Marrowby::Purchase("meadow.coin5000")).reason, Reason::AlreadyOnProcess);
    Engine::Program::Steps(30);
    Tap(OnSheet("SheetPositive"));
    EXPECT_EQ(Await(first).transactionId, "ORDER-1");

    Command::Run({"offline"});
    EXPECT_EQ(Await(Marrowby::Purchase("meadow.coin1000")).reason, Reason::NetworkNotReachable);
    EXPECT_EQ(IapUtils::Str2Reason("usercancelled"), Reason(18));
    // Text that is no reason's name ends as Reason(8). Digits are not read as a value either, so
    // "14" does not become Reason(14).
    for (const char* text : {"Declined", "14"}) EXPECT_EQ(IapUtils::Str2Reason(text), Reason(8));
}

TEST_F(MarrowbyTest, PricesComeInThePhonesCurrencyAndAreKept)
{
    EXPECT_EQ(Item("coin1000").GetPriceString(), "$ 1.99");
    Item("coin5000").price = "5.00";
    Item("coin10000").price = "5.55";
    // The country has to be set before Connect for the store to quote francs. The expected prices
    // fit a rate of 0.9: 1.99 gives 1.79, and 5.55 gives 4.995, rounded to 5.00 and shown without
    // its zeros, while 4.50 keeps its own.
    Command::Run({"country", "CH"});
    Connect();
    EXPECT_TRUE(Marrowby::UpdateServerPrices());
    EXPECT_EQ(Item("coin1000").GetPriceString(), "CHF 1.79");
    EXPECT_EQ(Item("coin5000").GetPriceString(), "CHF 4.50");
    EXPECT_EQ(Item("coin10000").GetPriceString(), "CHF 5");
    // A new item with the same id finds the price as well, so prices are kept by id and not in the
    // item; a blank serverPrice counts as none.
    EXPECT_EQ((ShopItem{.id = "coin1000", .serverPrice = " "}.GetPriceString()), "CHF 1.79");
}

TEST_F(MarrowbyTest, TheRecordHasTheTokenAndTheLogHasNot)
{
    // Without the local log, the check that the token is absent would pass on an empty text.
    Q7NPlatform::Diagnostics::Q7NLogger::SetEnableLocalLog(true);
    Connect();
    // A failing record server must not undo a paid purchase. It also forces the error entry that
    // quotes the request, which is where the token could slip into the log.
    Servers::Spoil("/purchase-record", Sandbox::Reply::Text("down", 500));
    EXPECT_TRUE(Buy("meadow.coin1000").ok);
    const Sandbox::Request record = Servers::Requests("/purchase-record/v1/receipts").at(0);
    const std::string token = Sandbox::Database::Find("SELECT token FROM app_orders").value();
    EXPECT_EQ(record.Field("purchaseToken"), token);
    EXPECT_EQ(record.Field("vId"), Engine::Phone::Get().DeviceUniqueIdentifier());
    EXPECT_FALSE(record.Json().as_object().contains("amazonUserId"));
    EXPECT_NE(said.find("HTTP 에러: 500"), said.npos);
    EXPECT_NE(said.find("RequestData"), said.npos);
    EXPECT_EQ(said.find(token), said.npos);
}

TEST_F(MarrowbyTest, WhatANewPlayerBeganWithIsStoredWhenTheGamePauses)
{
    // False comes first because the key stays once a pause has stored it.
    for (const bool paused : {false, true})
    {
        catalogue->OnApplicationPause(paused);
        EXPECT_EQ(Engine::Store::Main().HasKey(WalletInstance::InventoryKey), paused);
    }
}

struct EventList final : Q7NPlatform::AnalyticsBase::IAnalyticsSender
{
    using TYPE = Q7NPlatform::AnalyticsBase::ANALYTICS_TYPE;
    TYPE AnalyticsType() const override { return TYPE::STRANNIC; }
    // The line break keeps two neighbouring names from forming a false match in the substring
    // checks.
    void SendLog(const std::string& eventName, Q7NPlatform::AnalyticsBase::EventParameters, TYPE) override { names += eventName + '\n'; }
    std::string names;
};

TEST_F(MarrowbyTest, WhatIsOwnedComesBackOnceAndASubscriptionRunsOut)
{
    Connect();
    Buy("p.no_ads");
    Buy("p.club");
    // Halves round to the even number, so 2.5 counts as 2 and 3.5 as 4. Rounding halves up would
    // give 7, cutting them off 5.
    EXPECT_EQ(Vorteq::Platform::TotalPurchaseAmount(), 2 + 4);
    // The second round shows that restoring sets what is owned and does not add to it.
    for (int time = 0; time < 2; ++time)
    {
        EXPECT_TRUE(Await(Marrowby::Restore()).ok);
        EXPECT_EQ(Wallet::GetItemCount("no_ads"), 1);
        EXPECT_EQ(Wallet::GetItemCount("club"), 1);
    }
    EXPECT_FALSE(Item("no_ads").IsSellable());
    EXPECT_EQ(Marrowby::GetSubscriptionInfoList().size(), 1u);

    const Engine::Task<PurchaseOutput> again = Marrowby::Purchase("p.no_ads");
    Engine::Program::Steps(5);
    // Delivers the product while the sheet is still unanswered. IsDone is checked instead of
    // awaiting, since a task that missed the delivery would not end.
    IAPHelper::Instance().ProcessPurchase(IAPHelper::ProductOf("no_ads"));
    Engine::Program::Steps(5);
    EXPECT_TRUE(again.IsDone()) << "or he would wait behind the curtain";

    const auto events = Engine::New<EventList>();
    // Added this late so that the list holds events of the last restore and none of the purchases.
    Q7NPlatform::AnalyticsBase::AnalyticsHelper::AddSender(*events);
    Engine::Calendar::Pass(Engine::TimeSpan::FromDays(31));
    Await(Marrowby::Restore());
    EXPECT_EQ(Wallet::GetItemCount("club"), 0);
    EXPECT_THAT(events->names, AllOf(HasSubstr("Marrowby_Restore"), Not(HasSubstr("Marrowby_Use")))); // it was taken back, not spent
}

TEST_F(MarrowbyTest, APayerIsOneOfLongStandingFromTheStartADayLater)
{
    Payer::SetIsRich(true);
    // Hours add up over the rounds: 23, then 24. Repeating SetIsRich must not restart the count,
    // and the answer changes only when InitIsRich runs, so the second round still reads false just
    // before it.
    for (const auto& [hours, isOver] : {std::pair(23, false), std::pair(1, true)})
    {
        Engine::Calendar::Pass(Engine::TimeSpan::FromHours(hours));
        Payer::SetIsRich(true);
        EXPECT_FALSE(Marrowby::IsRichOver24Hours());
        Payer::InitIsRich();
        EXPECT_EQ(Marrowby::IsRichOver24Hours(), isOver);
    }
}

TEST_F(MarrowbyTest, AmazonSellsASubscriptionThroughItsOnlyChild)
{
    BuildFor(StoreType::AmazonStore);
    // Through parentId the club item takes its price and its order from this child: it shows 7
    // instead of its own 3.5, and buying p.club orders p.month.
    catalogue->shopItems().push_back({.id = "month", .rewards = {{"club", 1}}, .price = "7", .productId = "p.month", .parentId = "club"});
    Connect();
    Marrowby::UpdateServerPrices();
    EXPECT_EQ(Item("club").GetPriceString(), "$7.00");
    EXPECT_TRUE(Buy("p.club").ok);
    EXPECT_EQ(Command::Run({"orders"}), "p.month confirmed");
    const Sandbox::Request record = Servers::Requests("/purchase-record").at(0);
    EXPECT_EQ(record.Field("platform"), "amazon");
    EXPECT_FALSE(record.Json().as_object().contains("purchaseToken"));
    EXPECT_EQ(Await(Marrowby::Restore()).reason, Reason::UnsupportedStoreType);

    // With two children the choice is no longer clear and the purchase fails. It must also clear
    // the purchasing state, or later attempts would be refused as AlreadyOnProcess.
    Item("no_ads").parentId = "club";
    EXPECT_FALSE(Await(Marrowby::Purchase("p.club")).ok);
    EXPECT_FALSE(Marrowby::IsPurchasing());
}

TEST_F(MarrowbyTest, WithoutAStoreAPurchaseIsOnlyPlayed)
{
    BuildFor(StoreType::None);
    Connect();
    // No sheet appears, so no tap is needed. The player counts as rich, yet the purchase total
    // stays at zero.
    EXPECT_EQ(Await(Marrowby::Purchase("meadow.coin1000")).reason, Reason::Mock);
    EXPECT_TRUE(Marrowby::IsRich());
    EXPECT_EQ(Vorteq::Platform::TotalPurchaseCount(), 0);
}

TEST_F(MarrowbyTest, OnlyATesterCanBeSetToBuyWithoutAStore)
{
    using Vorteq::Profile;
    // The dummy bit has no effect alone; it needs ENABLE_CHEAT beside it.
    Profile::SetUserLv(Profile::DUMMY_IAP);
    EXPECT_FALSE(Profile::IsDummyIAP());
    Profile::SetUserLv(Profile::DUMMY_IAP | Profile::ENABLE_CHEAT);
    Connect();
    EXPECT_EQ(Await(Marrowby::Purchase("meadow.coin1000")).reason, Reason::Mock);
}

TEST_F(MarrowbyTest, AKeywordCannotChangeTheLink)
{
    EXPECT_FALSE(Marrowby::SearchStore(""));
    // Unescaped, the ampersand would end q and start another parameter c.
    EXPECT_TRUE(Marrowby::SearchStore("a&c=books"));
    Engine::Program::Steps(3);
    EXPECT_EQ(Sandbox::Sheet::Front()->caption, "market://search?c=apps&q=a%26c%3Dbooks");
}

TEST_F(MarrowbyTest, ActionsAndMalformedReceiptsAreReadAsFarAsTheyGo)
{
    const ShopItem action{.type = ItemType::Action2Item, .productId = "B.x@T.M"};
    // The M after the last dot turns up in none of the three joined parts.
    EXPECT_EQ(action.GetBuyButtonName() + action.GetActionTarget() + action.GetActionMethod(), "B.xT");
    EXPECT_EQ(Item("coin1000").GetActionMethod(), "buy");

    // The numeric TransactionID is read as text, and the missing payload yields an empty token
    // instead of an exception.
    const GoogleReceipt receipt({}, R"({"Store":"S","TransactionID":7})");
    EXPECT_EQ(receipt.store + receipt.transactionId, "S7");
    EXPECT_FALSE(receipt.GetPurchaseToken());
    // A length that divides evenly leaves an empty last part: ten characters by five give three
    // parts.
    EXPECT_EQ(AppleReceipt::SplitStrByPartLen("0123456789", 5), (std::vector<std::string>{"01234", "56789", ""}));
}

}
