#pragma once

#include "platform/core/Module.h"
#include "platform/store/ShopItem.h"

namespace Q7NPlatform::Store
{

/// The catalogue, assets/MarrowbyScriptable.json: what the wallet counts and what the store sells.
struct MarrowbyScriptable
{
    DESCRIBE_RECORD(MarrowbyScriptable, inventoryItems, shopItems)

    std::vector<InventoryItem> inventoryItems;
    std::vector<ShopItem> shopItems;
};

/// The store module: it holds the catalogue and opens the wallet.
class MarrowbyInstance final : public Engine::Object, public Core::IModuleContext
{
public:
    static Engine::Ptr<MarrowbyInstance> Instance() { return instance; }

    void Initialize() override;
    /// The part of the start that needs no app store. False without a catalogue.
    bool OpenWallet();

    std::vector<InventoryItem>& inventoryItems() { return scriptable.inventoryItems; }
    std::vector<ShopItem>& shopItems() { return scriptable.shopItems; }
    const InventoryItem* GetInventoryItemByID(std::string_view id) const;

private:
    bool LoadScriptable();

    [[clang::no_destroy]] static inline Engine::Ref<MarrowbyInstance> instance;
    MarrowbyScriptable scriptable;
};

}
