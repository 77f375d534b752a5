/*
 * Fills the shop's cards from a catalogue item and its entry. Both overrides of InitStoreItem run
 * the base first, which keeps the item and the listener and shows the price, and then cast the
 * entry to the kind they need. OnClickBuy hands the kept item to the listener, so a card has to be
 * initialised before it can be clicked.
 */
#include "game/economy/shop/store/StoreItems.h"

#include "foundation/caches/CacheHelpers.h"
#include "game/data/Extensions.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/economy/shop/store/StoreItemCount.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"

REGISTER(StoreItem)
REGISTER(StoreItemBundle)
REGISTER(StoreItemCoin)
REGISTER(StoreItemAdsFree)

template <class Info> static const Info& EntryAs(const StoreItemInfo& info)
{
    // The cast accepts derived kinds too, so a bundle card also takes a StoreCustomBundleInfo.
    const auto* entry = dynamic_cast<const Info*>(&info);
    if (!entry) throw std::invalid_argument("StoreItemInfo Type Error!! (info)");
    return *entry;
}

void StoreItem::InitStoreItem(const ShopItem& item, const StoreItemInfo&, IStoreItemListener& listener)
{
    // Only the address is kept, so the item has to outlive the card's use of it.
    shopItem = &item;
    storeItemListener = &listener;
    if (priceText) StoreSystem::ShowPrice(*priceText, item);
}

void StoreItem::OnClickBuy() { storeItemListener->Buy(*shopItem); }

void StoreItem::UpdatePictures(Ptr<Image> image, const StoreItemInfo& info)
{
    // Set before the image is checked, so a card without an image still gets its emblem.
    if (emblem) emblem->SetSprite(Q7NModule::ResourceCacheSystem::SpriteCacheHelper::Get(info.itemId));
    if (!image) return;
    image->SetSprite(GlobalDrawSpriteData::Get(info.itemId));
    Extensions::SetNativeSize(*image, 0.5f);
}

void StoreItemBundle::InitStoreItem(const ShopItem& item, const StoreItemInfo& info, IStoreItemListener& listener)
{
    StoreItem::InitStoreItem(item, info, listener);
    GetNode().SetActive(true);
    const auto& bundleInfo = EntryAs<StoreBundleInfo>(info);
    if (bundleTitleText) bundleTitleText->SetText(Localized(item.name));
    UpdatePictures(bundleImage, info);
    StoreItemCount::Show(GetNode(), item);
    UpdateLabel(bundleInfo);
}

void StoreItemBundle::UpdateLabel(const StoreBundleInfo& bundleInfo)
{
    if (!labelRoot) return;
    labelRoot->SetActive(!bundleInfo.label.empty());
    // Without a label the ribbon is hidden, and its texts keep their old words.
    if (bundleInfo.label.empty()) return;
    for (const Weak<Text>& text : {labelText, labelTextShadow})
        if (text) text->SetText(Localized(bundleInfo.label));
}

void StoreItemCoin::InitStoreItem(const ShopItem& item, const StoreItemInfo& info, IStoreItemListener& listener)
{
    StoreItem::InitStoreItem(item, info, listener);
    const auto& coinInfo = EntryAs<StoreCoinInfo>(info);
    // The coins must be the item's first reward; at throws if there is none. The field is mutable,
    // which lets the card write it into a const entry.
    coinInfo.coin = item.rewards.at(0).count;
    UpdatePictures(coinImage, info);
    coinCountText->SetText(StoreItemCount::TextFor(StoreItemCountType::COIN, coinInfo.coin));
}
