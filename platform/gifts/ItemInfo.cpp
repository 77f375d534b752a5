/*
 * Turns one gift into goods, by its type. GiftInbox::HandOut uses the result: true removes the
 * gift from the store, false keeps it for a later offer.
 */
#include "platform/gifts/ItemInfo.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/store/Goods.h"
#include "platform/store/MarrowbyInstance.h"

namespace Q7NPlatform::Kasbrin
{

using Diagnostics::Q7NLogger, Store::Goods;

bool ItemInfo::Gain() const
{
    Q7NLogger::Log("------- ItemInfo.Gain : type : {}", type);
    if (type == "inventory") return Goods::Give(Goods::Times({{itemId, 1}}, itemCount), "kasbrin");
    if (type != "shop")
    {
        Q7NLogger::LogWarning("not support type : {}", type);
        return true;
    }
    const Store::ShopItem* shopItem = Store::MarrowbyInstance::Instance()->GetShopItemByID(itemId);
    if (!shopItem)
    {
        Q7NLogger::LogWarning("wrong itemId (shop item) : {}", itemId);
        return false;
    }
    // Gives the whole reward list once per count, so 3 means three calls; a count of 0 gives
    // nothing and still returns true.
    for (int time = 0; time < itemCount; ++time)
        if (!Goods::Give(shopItem->rewards, "kasbrin")) return false; // at the first or not at all
    return true;
}

}
