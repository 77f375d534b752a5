#pragma once

#include <string>

/// An entry of the shop: which item of the catalogue it sells, and on which card.
struct StoreItemInfo
{
    explicit StoreItemInfo(std::string itemId) : itemId(itemId), shopItemId(std::move(itemId)) {}
    virtual ~StoreItemInfo() = default;

    std::string itemId; // its name, and that of its picture
    std::string shopItemId;
};

struct StoreCoinInfo final : StoreItemInfo
{
    using StoreItemInfo::StoreItemInfo;

    mutable int coin = 0; // known once a card has shown it
};

struct StoreBundleInfo : StoreItemInfo
{
    explicit StoreBundleInfo(std::string itemId, std::string label = "") : StoreItemInfo(std::move(itemId)), label(std::move(label)) {}

    std::string label; // the key of the words on its ribbon
};

struct StoreCustomBundleInfo : StoreBundleInfo
{
    StoreCustomBundleInfo(std::string itemId, std::string bundlePrefabName, std::string sells = "")
        : StoreBundleInfo(std::move(itemId)), bundlePrefabName(std::move(bundlePrefabName))
    {
        if (!sells.empty()) shopItemId = std::move(sells);
    }

    virtual std::string BundlePrefabName() const { return bundlePrefabName; }

    std::string bundlePrefabName;
};

struct SeasonPassBundleInfo final : StoreCustomBundleInfo
{
    explicit SeasonPassBundleInfo(std::string itemId) : StoreCustomBundleInfo(std::move(itemId), "SeasonPassBundle") {}
};

struct SeasonTicketBundleInfo final : StoreCustomBundleInfo
{
    explicit SeasonTicketBundleInfo(std::string itemId) : StoreCustomBundleInfo(std::move(itemId), "ChristmasTicketBundle") {}
    std::string BundlePrefabName() const override; // of the season whose tickets are on sale
};
