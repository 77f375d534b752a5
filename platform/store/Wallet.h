#pragma once

#include "engine/core/Event.h"
#include "platform/store/WalletInstance.h"

namespace Q7NPlatform::Store
{

/// What the player owns; WalletInstance has the rules. Nobody needs to save it. Rewards come in through RewardManager, not through Gain.
/// Until the store module has started there is none: that is logged, nothing changes, and the answer is 0, false or empty.
class Wallet
{
public:
    /// With the amount that was asked for, negative for a use; after a load, with the count.
    [[clang::no_destroy]] static inline Engine::Event<const InventoryItem&, int> itemChangedCallback;
    [[clang::no_destroy]] static inline Engine::Event<> loadingDoneCallback;

    static bool IsValid() { return wallet && wallet->loaded(); }
    static Engine::Ptr<WalletInstance> current();
    static void SetCurrent(Engine::Ref<WalletInstance> value);

    static const InventoryItem* Get(std::string_view id);
    static int GetItemCount(std::string_view id);
    static const std::deque<InventoryItem>* inventory();
    static bool hasNonConsumable();

    /// False when there is no wallet to take it.
    static bool Gain(const ShopItem& newItem, std::string_view where);
    static bool Gain(std::string_view inventoryItemId, int count, std::string_view where);
    static bool Use(std::string_view id, int count, std::string_view where);
    static bool Refund(const ShopItem& newItem);
    static void MigrationFromBalanceToInventory(std::string_view inventoryItemId);

    static bool LoadFromJson(std::string_view json, bool ignoreChangedEvent);
    static std::string ToJson();
    static bool Save();

    static void FireItemChangedEvent(const InventoryItem& item, int count);
    static void FireLoadingDoneEvent();

private:
    [[clang::no_destroy]] static inline Engine::Ref<WalletInstance> wallet;
};

}
