#pragma once

#include "platform/store/InventoryItem.h"

namespace Q7NPlatform::Store
{

enum class ItemType { Cash2Item, Action2Item };
DESCRIBE_ENUM(ItemType, Cash2Item, Action2Item)

enum class ProductType { Consumable, NonConsumable, Subscription };
DESCRIBE_ENUM(ProductType, Consumable, NonConsumable, Subscription)

/// One thing that the store sells or grants.
struct ShopItem
{
    DESCRIBE_RECORD(ShopItem, id, type, icon, productType, name, description, enabled, rewards, price, serverPrice, productId, parentId)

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
    std::string price, serverPrice, productId, parentId;
};

}
