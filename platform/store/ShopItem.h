#pragma once

#include "engine/sdk/AppStore.h"
#include "platform/store/InventoryItem.h"

namespace Q7NPlatform::Store
{

NAMED_ENUM(ItemType, Cash2Item, Action2Item)

enum class PriceType { Cash, Action };

using Engine::Purchasing::ProductType;

/// One thing that the store sells or grants.
struct ShopItem
{
    DESCRIBE_RECORD(ShopItem, id, type, icon, productType, name, description, enabled, rewards, price, serverPrice, productId, parentId)

    enum class Category { Item, Reward };

    struct Package
    {
        DESCRIBE_RECORD(Package, itemId, count)

        std::string itemId;
        int count = 0;

        bool IsInfinite() const { return IsInfiniteCount(count); }
        const InventoryItem* GetItem() const; // the wallet's record, if it has one
    };

    std::string id;
    ItemType type = ItemType::Cash2Item;
    std::string icon;
    ProductType productType = ProductType::Consumable;
    std::string name, description;
    bool enabled = true;
    std::vector<Package> rewards;
    std::string price; // a plain number, in dollars
    mutable std::string serverPrice; // as the app store writes it for this player
    std::string productId; // the app store's id; for an action "Button@Object.Message"
    std::string parentId; // of the subscription that this is a term of, on the Amazon store

    bool consumable() const { return productType == ProductType::Consumable; }
    bool IsCashPrice() const { return type == ItemType::Cash2Item; }
    bool IsActionPrice() const { return type == ItemType::Action2Item; }
    bool IsTangibleItem() const { return IsCashPrice(); }
    PriceType GetPriceType() const { return IsCashPrice() ? PriceType::Cash : PriceType::Action; }
    const std::string& GetProductID() const { return productId; }
    const std::string& GetPriceID() const { return productId; }
    const std::string& GetParentID() const { return parentId; }
    const std::string& GetPrice() const { return price; }

    // Both go by the first package.
    bool IsSellable() const;
    bool IsInfinite() const;

    /// What the player is shown: the store's price, that of an earlier run, or the one in dollars.
    std::string GetPriceString() const;
    void SetServerPrice(std::string sPrice);
    std::string ServerPriceKey() const { return "Q7N_SISP_" + id; }

    // The three names of an action; "buy" for what is sold for money.
    std::string GetBuyButtonName() const;
    std::string GetActionTarget() const;
    std::string GetActionMethod() const;
};

}
