/*
 * Checks how item counts are loaded from a stored JSON list, changed and written back. The static
 * Wallet calls act on the instance given to SetCurrent, and that instance stores nothing until
 * Load has run. Open does these steps in order, while the callbacks note changes in heard for
 * comparison.
 */
#include "platform/store/Wallet.h"

#include "engine/store/Store.h"
#include "platform/store/MarrowbyInstance.h"
#include "tests/Ground.h"

namespace Q7NPlatform::Store
{

namespace
{

using namespace Engine;
using testing::ElementsAre;

struct WalletTest : testing::Test
{
    WalletTest()
    {
        // The third value is the starting count. The -1 of air means endless and is stored as
        // 2147483647.
        catalogue->inventoryItems() = {{"coin", "", 3, true}, {"air", "", -1, true}, {"no_ads", "", 0, false}};
        Wallet::itemChangedCallback.Add(*catalogue, [this](const InventoryItem& item, int amount)
        { heard.push_back(fmt::format("{} {}", item.id, amount)); });
        Wallet::loadingDoneCallback.Add(*catalogue, [this] { heard.push_back("loaded"); });
    }
    void Open(std::string_view stored = "")
    {
        Wallet::SetCurrent(New<WalletInstance>(*catalogue));
        Engine::Store::Main().SetString("wallet_inventory", stored);
        // Cleared right before Load, so the list starts with what loading reports.
        heard.clear();
        Wallet::current()->Load();
    }
    static std::string Stored() { return Engine::Store::Main().GetString("wallet_inventory"); }
    static ShopItem Goods(std::vector<ShopItem::Package> packages) { return {.rewards = std::move(packages)}; }

    Ref<MarrowbyInstance> catalogue = New<MarrowbyInstance>();
    std::vector<std::string> heard;
};

TEST_F(WalletTest, WithoutOneNothingIsOwnedAndAnUnloadedOneOverwritesNothing)
{
    EXPECT_FALSE(Wallet::Gain("coin", 5, "") || Wallet::Use("coin", 1, "") || Wallet::Get("coin") || Wallet::GetItemCount("coin"));
    Engine::Store::Main().SetString("wallet_inventory", R"(["coin",70])");
    Wallet::SetCurrent(New<WalletInstance>(*catalogue));
    // Gained before Load, so it must not reach the store; saving here would replace the 70.
    Wallet::Gain("coin", 5, "");
    EXPECT_FALSE(Wallet::Save());
    EXPECT_EQ(Stored(), R"(["coin",70])");
}

TEST_F(WalletTest, LoadsWhatCanBeRead)
{
    // The list alternates id and count. Broken JSON leaves the starting counts. Unknown ids, ids
    // that are not text, counts that are no number or too large, and a last id without a count are
    // skipped, while the readable pairs around them still load.
    const std::pair<const char*, const char*> cases[] = {
        {"", R"(["coin",3,"air",2147483647])"},
        {"[\"coin\",9", R"(["coin",3,"air",2147483647])"},
        {R"(["no_ads",1,"gone",4,7,7,"coin",-1])", R"(["coin",-1,"air",2147483647,"no_ads",1])"},
        {R"(["air","lots","no_ads",1e99,"coin",40,"air"])", R"(["coin",40,"air",2147483647])"},
    };
    for (const auto& [stored, loaded] : cases)
    {
        Open(stored);
        EXPECT_EQ(Wallet::ToJson(), loaded) << stored;
        EXPECT_EQ(heard.back(), "loaded");
    }
    EXPECT_THAT(heard, ElementsAre("coin 40", "loaded"));
}

TEST_F(WalletTest, SpendsDownToZeroAndStoresEachChange)
{
    Open();
    // Asking for 5 of 3 succeeds and stops at zero, though listeners hear the full -5. At zero the
    // next use is refused.
    EXPECT_TRUE(Wallet::Use("coin", 5, ""));
    EXPECT_FALSE(Wallet::Use("coin", 1, "") || Wallet::Use("no_ads", 1, ""));
    // Using an endless item succeeds without a change, so no listener hears of it.
    EXPECT_TRUE(Wallet::Use("air", 1, ""));
    EXPECT_EQ(Stored(), R"(["coin",0,"air",2147483647])");
    Wallet::Gain("air", 2, "");
    EXPECT_THAT(heard, ElementsAre("loaded", "coin -5", "air 2"));
}

TEST_F(WalletTest, OnlyAPackageMakesAnItemEndless)
{
    Open();
    // 3 - 10 must stop at 0, because a count of -1 would mean endless.
    Wallet::Gain("coin", -10, "");
    EXPECT_EQ(Wallet::GetItemCount("coin"), 0);
    // Plain gains stop one below InfiniteCount. Neither the further 100 nor a negative use may
    // push the count past that into endless.
    Wallet::Gain("coin", InfiniteCount, "");
    Wallet::Gain(Goods({{"coin", 100}}), "iap");
    Wallet::Use("coin", -100, "");
    EXPECT_EQ(Wallet::GetItemCount("coin"), InfiniteCount - 1);

    const ShopItem endless = Goods({{"coin", -1}, {"no_ads", 1}});
    Wallet::Gain(endless, "iap");
    Wallet::Gain(Goods({{"coin", 100}}), "iap");
    EXPECT_EQ(Wallet::GetItemCount("coin"), -1);
    EXPECT_TRUE(Wallet::hasNonConsumable());
    // A refund ends endlessness by returning coin to its starting 3, and takes no_ads from 1 to 0.
    Wallet::Refund(endless);
    EXPECT_EQ(Stored(), R"(["coin",3,"air",2147483647,"no_ads",0])");
    EXPECT_FALSE(Wallet::hasNonConsumable());
}

TEST_F(WalletTest, TheOldBalanceGoesOnlyIntoAnEmptyItem)
{
    Engine::Store::Main().SetInt("wallet_balance", 250);
    // The stored 0 is needed, as coin would otherwise start with 3 and not be empty. The repeated
    // migration must not make 500.
    Open(R"(["coin",0])");
    Wallet::MigrationFromBalanceToInventory("coin");
    Wallet::MigrationFromBalanceToInventory("coin");
    EXPECT_EQ(Wallet::GetItemCount("coin"), 250);
}

}

}
