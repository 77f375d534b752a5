// What a player has paid for outlives the choice between two saves: the one that stays takes over the purchases that only the other has.
// Each save has a list of its own, and a purchase is entered in the frame that books its goods. So what is in the list is in the save, and
// nothing comes twice, wherever the game is killed and whichever answer is lost.
#include "engine/core/Program.h"
#include "game/app/Director.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/DataSyncTarget.h"
#include "game/economy/shop/store/BuyResultPopups.h"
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
    const RewardInfos goods = RewardInfo::FromPackages(purchase.goods);
    if (!std::ranges::all_of(goods, RewardManager::CanGive)) return false;
    if (StoreSystem::Bought.Has(purchase.item) && !StoreSystem::Bought.Call(purchase.item, purchase.goods)) return false;
    const PaidPurchase::Goods missing = RewardManager::GivePackages(purchase.goods);
    if (purchase.item.empty() && missing.size() == purchase.goods.size()) return false; // the rest of one, of which nothing came again
    Purchases::Add(purchase, missing, TwoSaves::Owner());
    StoreData::SetIsRich(true);
    if (!purchase.item.empty()) StoreSystem::onShopItemStatusChanged(purchase.item);
    return true;
}

/// Tells whether there was anything to give, and it could be given.
static bool TakeOver(const PaidPurchases& purchases)
{
    bool hasGiven = false;
    for (const PaidPurchase& purchase : purchases)
    {
        const std::optional<PaidPurchase> missing = Purchases::MissingIn(Purchases::All(), purchase);
        if (!missing) continue;
        if (GiveAgain(*missing)) hasGiven = true;
        else Purchases::LetWait(purchase, TwoSaves::Owner());
    }
    return hasGiven;
}

/// What a guest has bought belongs to who signs in.
static bool TakeWhatWaits()
{
    PaidPurchases waiting;
    for (const std::string& owner : {std::string(), TwoSaves::Owner()})
    {
        const ValueAt<PaidPurchases> his = Purchases::Waiting(owner);
        std::ranges::move(his(), std::back_inserter(waiting));
        his.Forget();
    }
    return TakeOver(waiting);
}

static Task<> TakeWhatWaitsAtStart()
{
    if (!Director::IsDirectorInitialized) co_await Frame.Until([] { return Director::IsDirectorInitialized; });
    if (TakeWhatWaits()) BuySuccessPopup::Owe();
}

static const AtStart triesAgain(StartStage::BeforeFirstScene, [] { TakeWhatWaitsAtStart().Start(); });

// ---- when two saves meet

static const ListEntry takesPurchasesOver(TwoSaves::Joined, 10, [](const TwoSaves& saves)
{
    PaidPurchases before = Purchases::In(saves.GivenUp).value_or(PaidPurchases());
    const PaidPurchases missing = saves.MissingPurchases();
    if (!saves.Stranger.empty()) // what the cloud has heard of is in his own save there
        for (const PaidPurchase& purchase : before)
            if (Purchases::IsUnsent(purchase)) Purchases::LetWait(purchase, saves.Stranger);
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
    DataSyncMediator::OnDataSyncCompleted.Add([] { TakeWhatWaits(); });
    Q7NPlatform::Lustrane::LustraneHelper::OnSuccessUploadData.Add(NoteWhatTheCloudHas);
});
