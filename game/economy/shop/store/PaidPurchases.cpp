// What a player has paid for outlives the choice between two saves: the one that stays takes over the purchases that only the other has.
// Each save has a list of its own, and a purchase is entered in the frame that books its goods. So what is in the list is in the save, and
// nothing comes twice, wherever the game is killed and whichever answer is lost.
#include "engine/core/Program.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/DataSyncTarget.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "platform/cloud_save/LustraneHelper.h"

using DataSync::TwoSaves;

/// An empty list too: by that a save tells that it keeps one.
static const DataSyncTarget keepsAList([](SyncDataContainer&)
{
    if (!Purchases::All.IsStored()) Purchases::All = {};
});

/// No sale is reported again.
static bool GiveAgain(const PaidPurchase& purchase)
{
    const auto canGive = [](const ShopItem::Package& package)
    { return RewardManager::CanGive(RewardInfo::Create(package.itemId, package.count)); };
    if (!std::ranges::all_of(purchase.goods, canGive)) return false;
    if (StoreSystem::Bought.Has(purchase.item) && !StoreSystem::Bought.Call(purchase.item, purchase.goods)) return false;
    for (const RewardInfo& goods : RewardInfo::FromPackages(purchase.goods))
        RewardManager::GiveRewardInternal(goods.type, goods.itemId, goods.count, "restore");
    StoreData::SetIsRich(true);
    if (!purchase.item.empty()) StoreSystem::onShopItemStatusChanged(purchase.item);
    return true;
}

// ---- what has no place in the save that is on this phone now: it waits for its owner to sign in here

static ValueAt<PaidPurchases> LeftBehind(std::string_view owner)
{
    return ValueAt<PaidPurchases>(fmt::format("PAID_PURCHASES_LEFT_{}", owner));
}

static void LeaveBehind(const PaidPurchase& purchase, std::string_view owner)
{
    PaidPurchases left = LeftBehind(owner)();
    left.push_back(purchase);
    LeftBehind(owner) = left;
}

static void TakeOver(const PaidPurchases& purchases)
{
    for (const PaidPurchase& purchase : purchases)
    {
        if (Purchases::Has(purchase.id)) continue;
        if (GiveAgain(purchase)) Purchases::Add(purchase);
        else LeaveBehind(purchase, TwoSaves::Owner());
    }
}

static void TakeWhatWasLeft()
{
    const ValueAt<PaidPurchases> kept = LeftBehind(TwoSaves::Owner());
    const PaidPurchases left = kept();
    if (left.empty()) return;
    kept.Forget();
    TakeOver(left);
}

// ---- when two saves meet

static const ListEntry takesPurchasesOver(TwoSaves::Joined, 10, [](const TwoSaves& saves)
{
    PaidPurchases before = Purchases::In(saves.GivenUp).value_or(PaidPurchases());
    const PaidPurchases missing = saves.MissingPurchases();
    if (!saves.Stranger.empty()) // what the cloud has heard of is in his own save there
        for (const PaidPurchase& purchase : before)
            if (Purchases::IsUnsent(purchase)) LeaveBehind(purchase, saves.Stranger);
    if (saves.Stranger.empty() && !Purchases::All.IsStored()) // an older version's save has come, which has the others
    {
        std::erase_if(before, [&](const PaidPurchase& each) { return std::ranges::count(missing, each.id, &PaidPurchase::id) > 0; });
        Purchases::All = before;
    }
    TakeOver(missing);
});

/// Something can be bought while a record is on its way, which then lacks it.
static void NoteWhatTheCloudHas(const Q7NPlatform::Lustrane::JsonDatas& records)
{
    std::vector<std::string> unsent = Purchases::Unsent();
    const std::string* record = records.Find(DataSyncMediator::DataSaveKey);
    if (unsent.empty() || !record) return;
    std::erase_if(unsent, [record](const std::string& id) { return record->find(id) != std::string::npos; });
    Purchases::Unsent = unsent;
}

static const AtStart listensToTheCloud(StartStage::CodeLoaded, []
{
    DataSyncMediator::OnDataSyncCompleted.Add(TakeWhatWasLeft);
    Q7NPlatform::Lustrane::LustraneHelper::OnSuccessUploadData.Add(NoteWhatTheCloudHas);
});
