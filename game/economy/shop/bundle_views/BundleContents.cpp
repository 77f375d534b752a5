/*
 * Fills in the name, picture, price and reward counts of the item that a bundle offers just now,
 * and returns that item so that the caller can sell it or notice that there is none.
 */
#include "game/economy/shop/bundle_views/BundleContents.h"

#include "foundation/localization/LocalizationHelper.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/economy/shop/store/StoreItemCount.h"
#include "game/economy/shop/store/StoreSystem.h"

REGISTER(BundleContents)

const ShopItem* BundleContents::Show(BundleType bundleType)
{
    const ShopItem* shopItem = BundleHelper::GetShopItem(bundleType);
    if (!shopItem)
    {
        // Without an item only the price changes; title and picture keep what they had.
        priceText->SetText(Localized("Buy"));
        return nullptr;
    }
    StoreSystem::ShowPrice(*priceText, *shopItem);
    if (titleText) titleText->SetKey(shopItem->name);
    picture->SetSprite(GlobalDrawSpriteData::Get(BundleHelper::GetController(bundleType)->GetBundleName()));
    StoreItemCount::Show(GetNode(), *shopItem);
    return shopItem;
}
