#pragma once

#include "engine/core/Object.h"
#include "platform/store/ShopItem.h"

#include <deque>

namespace Q7NPlatform::Store
{

class MarrowbyInstance;

/// How many of each item the player owns. Every change goes into the player's store at once, and so reaches the disk together with all
/// else that the frame has changed. `where` names the source of a gain or the purpose of a use.
class WalletInstance final : public Engine::Object
{
public:
    static constexpr std::string_view InventoryKey = "wallet_inventory", BalanceKey = "wallet_balance";

    /// With the catalogue's consumables at their starting counts.
    explicit WalletInstance(MarrowbyInstance& cntx);

    bool loaded() const { return isLoaded; }
    bool Load();
    /// `["coin",1500,"hammer",3]`. Items that the text does not name keep their counts; a pair that cannot be read costs no other.
    bool LoadFromJson(std::string_view json, bool ignoreChangedEvent);
    std::string ToJson() const;
    bool Save() const;

    /// Records stay where they are for as long as the wallet lives.
    const std::deque<InventoryItem>& inventory() const;
    const InventoryItem* Get(std::string_view id) const;
    int GetItemCount(std::string_view id) const;
    bool hasNonConsumable() const;

    /// Only a package can make an item infinite; an amount stops at zero and just below the marker.
    void Gain(const ShopItem& newItem, std::string_view where);
    void Gain(std::string_view inventoryItemId, int count, std::string_view where);
    /// False when there is none. It does not ask whether there are enough: that leaves zero.
    bool Use(std::string_view id, int count, std::string_view where);
    void Refund(const ShopItem& newItem);

    /// Older versions kept one balance. It goes into this item, if that is empty.
    void MigrationFromBalanceToInventory(std::string_view inventoryItemId);

private:
    void loadInternal(std::string_view json, bool ignoreChangedEvent);
    void ProcessPackageGain(const ShopItem::Package& pkg, std::string_view where);
    InventoryItem* Find(std::string_view id);
    InventoryItem& FindOrAdd(std::string_view id);
    void Changed(const InventoryItem& item, int amount) const;
    void CheckLoaded() const;

    Engine::Weak<MarrowbyInstance> cntx;
    std::deque<InventoryItem> items;
    bool isLoaded = false;
};

}
