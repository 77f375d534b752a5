/*
 * Drives the shop, as a popup and as a lobby tab, and checks what it lists, in what order and with
 * which texts. Listed waits for the list, compares the number of cards with the number of items
 * and joins the ids, so a test checks the whole order as one string. The last test needs no shop
 * and asks the text function directly.
 */
#include "game/economy/shop/store/StorePopup.h"

#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/economy/shop/store/StoreItemCount.h"
#include "tests/game/economy/Owning.h"
#include "tests/game/economy/shop/Buying.h"

#include <fmt/ranges.h>

namespace
{

struct Shop : GameTest
{
    Shop()
    {
        PrepareCleared(3);
        // One short of the 900 that the refill costs: 899 + 1000 bought - 900 leaves the 999
        // checked at the end.
        Prepare([] { Own("coin", 899); });
    }

    static void OpenInALevel()
    {
        WaitForTheStore();
        EnterLevel(4); // at midnight the lobby closes all popups
        WaitForTurn();
        PopupUtility::Show<StorePopup>();
    }
    static StorePopup& View() { return *WaitFor("StorePopup").Get<StorePopup>(); }
    static std::string Listed()
    {
        WaitFor("StorePopup/List");
        Wait(0.5);
        std::vector<std::string> names;
        for (const StoreItemInfo* info : View().DisplayedItems()) names.push_back(info->itemId);
        // Counts the cards as well, so one left over from an earlier list fails here.
        EXPECT_EQ(View().GetNode().GetAllBelow<StoreItem>().size(), names.size());
        return fmt::format("{}", fmt::join(names, " "));
    }
};

TEST_F(Shop, WithACoinTooFewTheRefillLeadsThroughTheShop)
{
    Play([]
    {
        WaitForTheStore();
        WaitForPage();
        HeartSystemHelper::UseHeart(5);
        PopupUtility::Show<HeartPurchasePopup>();
        Tap("HeartPurchasePopup/Refill");
        EXPECT_EQ(Listed(), "beginnerbundle honeybundle coin1000");
        EXPECT_EQ(TextOf("StoreItemCoin"), "1000|$1.99");
        EXPECT_EQ(TextOf("StoreBundleWithNoHeart/Glove"), "x1|Lv23"); // which he can use there
        EXPECT_FALSE(IsShown("BeginnerBundle/Lives/Lock"));
        Tap("StoreItemCoin/Buy");
        WaitFor(PaySheet::Buy);
        Wait(0.5);
        Shoot("shop_pay_sheet");
        Tap(PaySheet::Buy);
        Tap("BuySuccessPopup/Close");
        WaitUntilGone("BuySuccessPopup");
        // The popup is still open: the sale itself has changed which bundles are offered.
        EXPECT_EQ(Listed(), "marshmallowbundle zafflebundle coin1000");
        EXPECT_EQ(TextOf("StorePopup/CoinBar/Count").back(), '9');

        // Back uncovers the heart popup beneath, whose refill now finds enough coins.
        PressBack();
        Tap("HeartPurchasePopup/Refill");
        EXPECT_EQ(HeartSystemHelper::GetCurrentHeartCount(), 5);
        EXPECT_EQ(Wallet::GetItemCount("coin"), 999);
    });
}

TEST_F(Shop, InTheLobbysTabWhatIsBoughtFliesAndTheListBeginsShortAgain)
{
    Play([]
    {
        WaitForTheStore();
        WaitForLobby();
        Tap("TopBar/CoinBar");
        Wait(1);
        Shoot("shop_tab");
        Tap("BeginnerBundle/Buy");
        Tap(PaySheet::Buy);
        Tap("BuySuccessPopup/Close");
        WaitFor("GainItemAnimatePopup");
        WaitUntilGone("GainItemAnimatePopup");
        // 899 + 2500 from the bundle, read once the flight is over.
        EXPECT_EQ(Wallet::GetItemCount("coin"), 3399);
        EXPECT_EQ(Wallet::GetItemCount("rainbow"), 1);

        Tap("ShopTab"); // the flight has led home
        Tap("MoreOffers");
        WaitUntilGone("MoreOffers");
        // Leaving the tab drops the full list, so coming back shows MoreOffers again.
        Tap("HomeTab");
        Wait(1);
        Tap("ShopTab");
        WaitFor("MoreOffers");
    });
}

TEST_F(Shop, OffersComeFirstAndTheFullListLastsUntilTheDayChanges)
{
    // Puts the special bundles in as offers for this test only; the entry ends with its scope.
    const Engine::ListEntry offers(StoreData::Offers, 1, [] { return StoreData::AvailableSpecialBundleItems(); });
    Play([]
    {
        OpenInALevel();
        EXPECT_EQ(Listed(), "beginnerbundle dummy_halloween coin1000");
        Tap("MoreOffers");
        // Makes the open shop list its items anew, which must not fold the full list again.
        StoreSystem::onShopItemStatusChanged("");
        // Only the end is compared, so further offers may stand before it.
        EXPECT_TRUE(Listed().ends_with("cupidsecret beginnerbundle honeybundle jellybundle candybundle zafflebundle marshmallowbundle "
                                       "coin1000 coin5000 coin10000 coin25000 coin50000 coin100000"));
        EXPECT_FALSE(IsShown("MoreOffers"));
        for (const Engine::Text* text : View().GetNode().GetAllBelow<Engine::Text>()) EXPECT_FALSE(text->Overflows()) << text->GetText();
        // Without SCREENS the loop does not run at all; with it, each of the eight pictures is
        // scrolled 1044 further than the last.
        for (int page = 0; std::getenv("SCREENS") && page < 8; ++page)
        {
            WaitFor("StorePopup/Content").SetAnchoredPosition({0, float(page) * 1044, 0});
            Wait(1);
            Shoot(fmt::format("shop_{}", page));
        }

        PassDays(1);
        WaitFor("MoreOffers");
        EXPECT_EQ(Listed(), "beginnerbundle dummy_halloween coin1000");
    });
}

TEST_F(Shop, AmountsAreWrittenByTheirKind)
{
    Play([]
    {
        using Type = StoreItemCountType;
        WaitForPage();
        // Infinite items count minutes, so 90 becomes 1h30m, and 0 gives no text. Coins get a
        // no-break space between thousands from 10000 on, while 9999 stays whole, and hammers get
        // an x.
        const std::tuple<Type, int, const char*> cases[]{{Type::HEART_INFINITE, 90, "1h30m"},
                                                         {Type::LINE_INFINITY, 60, "1h"},
                                                         {Type::BOMB_INFINITY, 45, "45m"},
                                                         {Type::RAINBOW_INFINITY, 0, ""},
                                                         {Type::COIN, 9999, "9999"},
                                                         {Type::COIN, 10000, "10\u00a0000"},
                                                         {Type::COIN, 1234567, "1\u00a0234\u00a0567"},
                                                         {Type::HAMMER, 3, "x3"}};
        for (const auto& [type, count, text] : cases) EXPECT_EQ(StoreItemCount::TextFor(type, count), text);
    });
}

}
