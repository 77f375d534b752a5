// What a player has paid for outlives the choice between two saves: the one that stays takes over the purchases that only the other has.
// Each save has a list of its own, and a purchase is entered in the frame that books its goods. So what is in the list and not owed is in
// the save, and nothing comes twice, wherever the game is killed and whichever answer is lost.
#include "engine/core/Program.h"
#include "game/app/Director.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Purchases.h"
#include "game/economy/shop/store/BuyResultPopups.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/Prelude.h"
#include "game/rewards/RewardManager.h"
#include "platform/cloud_save/LustraneHelper.h"

using DataSync::TwoSaves;

/// An empty one too: by that a save tells that it keeps one.
static void KeepAList()
{
    if (!Purchases::All.IsStored()) Purchases::All = {};
}
static const DataSyncTarget keepsAList([](SyncDataContainer&) { KeepAList(); });

/// Tells whether the player has got anything. No sale is reported again.
static bool GiveWhatIsOwed()
{
    bool hasGiven = false;
    for (PaidPurchase purchase : Purchases::All())
    {
        if (!purchase.IsOpen()) continue;
        const auto before = std::pair(purchase.isBooked, purchase.owed.size());
        purchase.isBooked = purchase.isBooked || StoreSystem::RunBought(purchase.item, purchase.goods);
        purchase.owed = RewardManager::GivePackages(purchase.owed);
        if (std::pair(purchase.isBooked, purchase.owed.size()) == before) continue; // nothing is new to the cloud
        Purchases::Put(purchase);
        hasGiven = true;
        StoreData::SetIsRich(true);
        if (!before.first) StoreSystem::onShopItemStatusChanged(purchase.item);
    }
    return hasGiven;
}

static std::string Join(const std::string& kept, const std::string& other)
{
    return WriteJson(ToJson(Purchases::Joined(Purchases::Read(kept), Purchases::Read(other).value_or(PaidPurchases()))));
}

static const ListEntry comeAlong(TwoSaves::Parts, 0, [] { return TwoSaves::Part{Purchases::All.Key, Join}; });
static const ListEntry givesThem(TwoSaves::Joined, 0, [] { GiveWhatIsOwed(); });

static Task<> TakeWhatWaitsAtStart()
{
    if (!Director::IsDirectorInitialized) co_await Frame.Until([] { return Director::IsDirectorInitialized; });
    if (GiveWhatIsOwed()) BuySuccessPopup::Owe();
    KeepAList();
    TwoSaves::TakePhone();
}

static const AtStart triesAgain(StartStage::BeforeFirstScene, [] { TakeWhatWaitsAtStart().Start(); });

/// Something can be bought while a record is on its way, which then lacks it.
static void NoteWhatTheCloudHas(const Q7NPlatform::Lustrane::JsonDatas& records)
{
    std::vector<std::string> unsent = Purchases::Unsent();
    const std::string* record = records.Find(DataSyncMediator::DataSaveKey);
    if (unsent.empty() || !record) return;
    std::erase_if(unsent, [record](const std::string& id) { return record->find(id) != std::string::npos; });
    Purchases::Unsent = unsent;
}

static const AtStart listensToTheCloud(StartStage::CodeLoaded,
                                       [] { Q7NPlatform::Lustrane::LustraneHelper::OnSuccessUploadData.Add(NoteWhatTheCloudHas); });
