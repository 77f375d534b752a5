#pragma once

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "game/economy/shop/piggy_bank/PiggyBankController.h"
#include "game/economy/shop/store/StoreData.h"

/// The game's door to the piggy bank, which levels fill and a purchase empties.
class PiggyBankHelper
{
    using Controller = PiggyBankController;
    using Data = PiggyBankData;

public:
    static constexpr std::string_view ShopItemId = "piggybank";
    static constexpr int CanBuyCoinCount = Data::CanBuyCoinCount;
    [[clang::no_destroy]] static inline Event<> RedrawAll; // the coins in the bank have changed

    static bool IsAvailable() { return Controller::IsAvailable(); }
    static int GetCoinCount() { return Data::CoinCount(); }
    static int MaxCoinCount() { return Data::MaxCoinCount(); }
    static bool CanBuy() { return Controller::CanBuy(); }
    static bool IsCoinFull() { return GetCoinCount() >= MaxCoinCount(); }
    static bool IsMaxCoinExpanded() { return MaxCoinCount() > Data::NormalMaxCoinCount; }

    static void CacheCoin(int count) { Controller::CacheCoin(count); }
    static int GetCachedCoinCount() { return Controller::CachedCoin(); }
    static bool CanShowIconAnim() { return GetCachedCoinCount() > 0; }
    /// The pending coins are in the bank when the icon has shown them.
    static Task<> GainCachedCoin(bool withoutAnimation);

    static bool CanShowPopupForce() { return Controller::CanShowPopupForce(); }
    static Task<> ShowPopupIfCan();
    static void OnShowTutorial() { Data::HaveEverSeenTutorial = true; }
    static std::string GetDescriptionText();

    /// The catalogue's item, holding what the bank does. Throws when there is none. It is a copy: the catalogue's own is what an order of
    /// another phone brings.
    static ShopItem GetShopItem();
    /// The rest stays: a purchase that comes late holds what the bank did when he ordered it.
    static void TakeOut(const std::vector<ShopItem::Package>& bought);
    static void Reset();

private:
    static void GainCachedCoinInternal();
};
