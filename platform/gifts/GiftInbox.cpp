/*
 * Keeps a JSON list of gifts in the main store under one key, each with a flag for whether the
 * server has let it go. Acknowledge writes gifts unflagged, waits for the save, tells the server
 * and then sets the flag. Load sets the same flag on stored gifts that the server no longer lists,
 * and HandOut offers only flagged ones.
 */
#include "platform/gifts/GiftInbox.h"

#include "engine/store/Store.h"
#include "platform/core/json/JsonConverter.h"
#include "platform/gifts/KasbrinHelper.h"

namespace Q7NPlatform::Kasbrin
{

using Engine::Task, Q7KXConfig::JsonConverter;

namespace
{

struct StoredGift
{
    DESCRIBE_RECORD(StoredGift, item, isAcknowledged)

    ItemInfo item;
    bool isAcknowledged = false;
};

std::vector<StoredGift> StoredGifts()
{
    return JsonConverter::Deserialize<std::vector<StoredGift>>(Engine::Store::Main().GetString(GiftInbox::Key, "[]"))
        .value_or(std::vector<StoredGift>());
}

void StoreGifts(const std::vector<StoredGift>& gifts)
{
    if (gifts.empty()) Engine::Store::Main().DeleteKey(GiftInbox::Key);
    else Engine::Store::Main().SetString(GiftInbox::Key, JsonConverter::Serialize(gifts));
}

bool IsAmong(const ItemInfos& items, const StoredGift& gift) { return std::ranges::count(items, gift.item._id, &ItemInfo::_id) > 0; }

void MarkAcknowledged(const std::function<bool(const StoredGift&)>& isMeant)
{
    std::vector<StoredGift> gifts = StoredGifts();
    // The flag is only ever raised here: a gift acknowledged earlier stays so when isMeant is
    // false for it.
    for (StoredGift& gift : gifts) gift.isAcknowledged |= isMeant(gift);
    if (!gifts.empty()) StoreGifts(gifts);
}

}

Task<std::optional<ItemInfos>> GiftInbox::Load()
{
    const std::optional<ItemInfos> items = co_await KasbrinHelper::LoadItems();
    // A failed load must not pass for an empty list, which would flag every stored gift.
    if (items) MarkAcknowledged([&](const StoredGift& gift) { return !IsAmong(*items, gift); });
    co_return items;
}

Task<bool> GiftInbox::Acknowledge(ItemInfos items)
{
    std::vector<StoredGift> gifts = StoredGifts();
    // Replaces entries with the same _id instead of doubling them: with A and B stored,
    // acknowledging B and C leaves A, B, C, the last two unflagged.
    std::erase_if(gifts, [&](const StoredGift& gift) { return IsAmong(items, gift); });
    for (const ItemInfo& item : items) gifts.push_back({item});
    StoreGifts(gifts);

    if (!co_await Engine::Store::Main().WhenSaved()) co_return false;
    if (!co_await KasbrinHelper::ReceiveMultipleItems(items)) co_return false;
    MarkAcknowledged([&](const StoredGift& gift) { return IsAmong(items, gift); });
    co_return true;
}

ItemInfos GiftInbox::HandOut(const std::function<bool(const ItemInfo&)>& take)
{
    ItemInfos taken;
    std::vector<StoredGift> left;
    for (const StoredGift& gift : StoredGifts())
    {
        if (gift.isAcknowledged && Engine::Guard([&] { return take(gift.item); })) taken.push_back(gift.item);
        else left.push_back(gift);
    }
    if (!taken.empty()) StoreGifts(left);
    return taken;
}

}
