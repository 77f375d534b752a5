/*
 * Builds the shop's fixed lists of entries and the maps that find entries and catalogue items by
 * id. Each list is made on the first call of its function, and later calls return the same one.
 * Initialize, registered with the Director, indexes all four lists by itemId and the platform's
 * items by their own id. An entry leads to what it sells through its shopItemId, which several
 * entries may share.
 */
#include "game/economy/shop/store/StoreData.h"

#include "game/app/Director.h"
#include "game/economy/shop/bundles/BundleHelper.h"
#include "game/lobby/settings/AccountHelper.h"
#include "platform/help/Help.h"
#include "platform/store/Marrowby.h"
#include "platform/store/MarrowbyInstance.h"

static const ListEntry fillsTheShop(Director::WithPlatform, Director::Late::StoreData, StoreData::Initialize);

static const ListEntry tellsTheHelpDesk(AccountHelper::BeforeHelp, 10,
                                        [] { Q7NPlatform::Help::SetCustomMetaData("brindle_pu", StoreData::IsRich() ? "true" : "false"); });

/// Each list is kept for good.
template <class... Infos> static const StoreData::Entries& NewEntries(Infos... infos)
{
    // Each entry becomes a heap object of its own type, so the dynamic_casts that later choose and
    // fill a card still see what kind it is.
    return *new StoreData::Entries{new Infos(std::move(infos))...};
}

const StoreData::Entries& StoreData::AvailableCoinItems()
{
    using Coins = StoreCoinInfo;
    static const Entries& entries =
        NewEntries(Coins("coin1000"), Coins("coin5000"), Coins("coin10000"), Coins("coin25000"), Coins("coin50000"), Coins("coin100000"));
    return entries;
}

const StoreData::Entries& StoreData::AvailableBundleItems()
{
    // The second argument depends on the type: for StoreBundleInfo it is the ribbon's key, for
    // StoreCustomBundleInfo the card's prefab.
    static const Entries& entries =
        NewEntries(StoreCustomBundleInfo("sugarbundle", "StoreBundleWithOnlyReadyBooster"),
                   StoreCustomBundleInfo("honeybundle", "StoreBundleWithNoHeart"), StoreBundleInfo("jellybundle"),
                   StoreBundleInfo("candybundle", "Most Popular"), StoreBundleInfo("zafflebundle"), StoreBundleInfo("marshmallowbundle"));
    return entries;
}

const StoreData::Entries& StoreData::AvailableSpecialBundleItems()
{
    using Offer = StoreCustomBundleInfo;
    // A third argument replaces only the shopItemId: the three dummy entries keep their own
    // itemId, and with it their own picture and map key, but all sell seasonbundle.
    static const Entries& entries =
        NewEntries(Offer("beginnerbundle", "BeginnerBundle"), Offer("dummy_halloween", "HalloweenBundle", "seasonbundle"),
                   Offer("dummy_christmas", "ChristmasBundle", "seasonbundle"), Offer("dummy_valentine", "ValentineBundle", "seasonbundle"),
                   Offer("weekendbundle", "WeekendBundle"), SeasonPassBundleInfo("newgoldenpass2"), Offer("luckybundle", "LuckyBundle"),
                   Offer("bombbundle", "BombBundle"), Offer("hammerbundle", "HammerBundle"), Offer("limitedbundle", "LimitedBundle"),
                   SeasonTicketBundleInfo("continueticketbundle1"), SeasonTicketBundleInfo("continueticketbundle2"),
                   Offer("santa'sgift", "SantaGiftBundle"), Offer("cupidsecret", "CupidSecretBundle"));
    return entries;
}

const StoreData::Entries& StoreData::NotOnShopBundleItems()
{
    using Bundle = StoreBundleInfo;
    static const Entries& entries =
        NewEntries(Bundle("superhardlevelbundle"), Bundle("hardlevelbundle"), Bundle("rescuebundle1"), Bundle("rescuebundle2"),
                   Bundle("heartbundle1"), Bundle("heartbundle2"), Bundle("protectstreak"));
    return entries;
}

std::string SeasonTicketBundleInfo::BundlePrefabName() const
{
    // Christmas wins while both are on sale. With neither on sale, the prefab name from the
    // constructor stays.
    const bool isValentine = !BundleHelper::CanBuy(BundleType::Christmas2023) && BundleHelper::CanBuy(BundleType::ValentineTicketBundle);
    return isValentine ? "ValentineTicketBundle" : bundlePrefabName;
}

void StoreData::Initialize()
{
    // A repeated itemId would replace the earlier entry in the map, so ids have to differ across
    // all four lists.
    for (const Entries* list : {&AvailableCoinItems(), &AvailableBundleItems(), &AvailableSpecialBundleItems(), &NotOnShopBundleItems()})
        for (const StoreItemInfo* entry : *list) shopItemInfos[entry->itemId] = entry;
    // The map keeps addresses, not copies, so the items must stay where they are for as long as it
    // is used.
    for (ShopItem& item : Q7NPlatform::Store::MarrowbyInstance::Instance()->shopItems()) shopItems[item.id] = &item;
}

const StoreItemInfo* StoreData::ShopItemInfos(std::string_view itemId)
{
    // The map compares with std::less<>, so the string_view is looked up without building a
    // string.
    const auto found = shopItemInfos.find(itemId);
    return found == shopItemInfos.end() ? nullptr : found->second;
}

ShopItem* StoreData::ShopItems(std::string_view shopItemId)
{
    const auto found = shopItems.find(shopItemId);
    return found == shopItems.end() ? nullptr : found->second;
}

// Either source is enough: SetIsRich(false) does not make this false while the platform's own
// answer is true.
bool StoreData::IsRich() { return isRich() || Q7NPlatform::Store::Marrowby::IsRich(); }
