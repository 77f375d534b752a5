#pragma once

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"
#include "game/economy/shop/store/StoreData.h"

class IStoreItemListener
{
public:
    virtual ~IStoreItemListener() = default;
    virtual void Buy(const ShopItem& shopItem) = 0;
};

/// A card in the shop. Unless said otherwise, its template may leave out any part.
class StoreItem : public Component
{
    DESCRIBE(StoreItem, Component, priceText, emblem, OnClickBuy)

public:
    /// The item is one of the catalogue. A card that is given another card's kind of entry shows the price and throws.
    virtual void InitStoreItem(const ShopItem& item, const StoreItemInfo& info, IStoreItemListener& listener);
    void OnClickBuy();

protected:
    void UpdatePictures(Ptr<Image> image, const StoreItemInfo& info);

    const ShopItem* shopItem = nullptr;

private:
    Weak<Text> priceText;
    Weak<Image> emblem; // for an entry whose shared sprite is only a pile of coins: the picture of its own name
    Weak<IStoreItemListener> storeItemListener;
};

class StoreItemBundle : public StoreItem
{
    DESCRIBE(StoreItemBundle, StoreItem, bundleTitleText, bundleImage, labelRoot, labelText, labelTextShadow)

public:
    void InitStoreItem(const ShopItem& item, const StoreItemInfo& info, IStoreItemListener& listener) override;

private:
    void UpdateLabel(const StoreBundleInfo& bundleInfo);

    Weak<Text> bundleTitleText, labelText, labelTextShadow;
    Weak<Image> bundleImage;
    Weak<Node> labelRoot;
};

/// It needs both of its parts.
class StoreItemCoin final : public StoreItem
{
    DESCRIBE(StoreItemCoin, StoreItem, coinCountText, coinImage)

public:
    void InitStoreItem(const ShopItem& item, const StoreItemInfo& info, IStoreItemListener& listener) override;

private:
    Weak<Text> coinCountText;
    Weak<Image> coinImage;
};

class StoreItemAdsFree final : public StoreItem
{
    DESCRIBE(StoreItemAdsFree, StoreItem)
};
