#pragma once

#include "engine/core/Event.h"
#include "game/data/RewardInfo.h"
#include "game/economy/shop/store/StoreData.h"

/// The one road on which things are sold for money:
///     StoreSystem::BuyItem("luckybundle", {.where = "iap_LuckyBundlePopup", .callbackAfterGive = [] { … }}).Start();
/// A purchase can also arrive when its seller is long gone: after a kill, or once a parent has approved it. So the seller's callbacks
/// are for what is seen. What must last belongs into Bought, or into a listener of onShopItemStatusChanged.
class StoreSystem
{
public:
    struct Sale
    {
        std::string where; // the seller's name in the logs
        std::function<void()> callbackBeforeGive = {}, callbackAfterGive = {};
        bool showGainAnimation = true, showSuccessPopup = true;
        bool showTheRestLater = false; // what does not fly now is held back for the next flight of GainWhere::Store
        std::function<void()> callbackFail = ShowFailPopup;
    };

    /// By shop id: what buying it does besides giving its packages. It runs just before they are given; if it fails, it is tried again at
    /// the next start.
    ///     static const ListEntry emptiesTheBank(StoreSystem::Bought, "piggybank", PiggyBankHelper::TakeOut);
    using Packages = std::vector<ShopItem::Package>;
    static inline Handlers<void(const Packages&), std::string_view> Bought;
    static bool RunBought(std::string_view itemId, const Packages& packages); // false when it has failed

    /// In the frame of every grant, with the shop id; with the empty text when only the offers have changed.
    [[clang::no_destroy]] static inline Event<std::string> onShopItemStatusChanged;

    /// True once the player has it; the success popup may still be open then.
    static Task<bool> BuyItem(ShopItem shopItem, Sale sale);
    static Task<bool> BuyItem(std::string itemId, Sale sale);
    static void ShowFailPopup();

    /// Books it as bought. False when a part of it could not be given: the player's save owes it, and tries again at each start.
    static bool GiveItem(const ShopItem& shopItem, std::string_view where, std::string purchaseId = "");

    static bool DidBuyToday(std::string_view itemId);

    /// As the app store writes it. It may name its prices only now, or others than last time: then the text follows.
    static void ShowPrice(Text& text, const ShopItem& shopItem);

private:
    static void SetLastBuyTimeNow(std::string_view itemId);
    static Task<> ShowAnimationOnBuy(RewardInfos rewards, Sale sale);
};
