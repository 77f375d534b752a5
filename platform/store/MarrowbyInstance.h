#pragma once

#include "engine/core/Task.h"
#include "platform/core/ApplicationEventHelper.h"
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

/// The store module: it holds the catalogue, opens the wallet, and connects to the app store as soon as there is a network.
class MarrowbyInstance final : public Engine::Object, public Core::IModuleContext, public Base::IApplicationEventListener
{
public:
    static Engine::Ptr<MarrowbyInstance> Instance() { return instance; }

    void Initialize() override;
    /// The part of the start that needs no app store. False without a catalogue.
    bool OpenWallet();
    /// Does nothing while it is connected, or tries to be. A store that refused at the start is asked again when the player comes back to
    /// the game, or wants to buy: what he has paid for may be waiting there.
    void Connect();

    std::vector<InventoryItem>& inventoryItems() { return scriptable.inventoryItems; }
    std::vector<ShopItem>& shopItems() { return scriptable.shopItems; }

    // The first that matches, or null. The records stay where they are.
    const InventoryItem* GetInventoryItemByID(std::string_view id) const;
    ShopItem* GetShopItemByID(std::string_view id);
    ShopItem* GetShopItemByProductID(std::string_view id);
    ShopItem* GetShopItemByPriceID(std::string_view id);
    /// Throws when the catalogue has no such parent.
    std::vector<std::string> GetChildProductIDs(std::string_view parentProductId);

    void OnApplicationPause(bool paused) override;
    void OnApplicationQuit() override { SaveWallet(); }

private:
    bool LoadScriptable();
    static void SaveWallet();
    static Engine::Task<> InitMarrowby();
    ShopItem* FindShopItem(std::string_view value, std::string ShopItem::* member, std::string_view caller);

    [[clang::no_destroy]] static inline Engine::Ref<MarrowbyInstance> instance;
    MarrowbyScriptable scriptable;
    Engine::Task<> connecting = Engine::Task<>::Done();
};

}
