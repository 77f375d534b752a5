#include "game/cloud_save/SyncDataConflictResolver.h"

#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/SyncDataConverter.h"
#include "game/cloud_save/SyncPopups.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/data/Items.h"
#include "game/data/Purchases.h"
#include "game/data/RewardInfo.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"

namespace DataSync
{

ResolveDataConflictResult ConflictDataSelector::ConflictResult() const
{
    switch (option)
    {
    case SelectOption::None: return ResolveDataConflictResult::None;
    case SelectOption::Server: return ResolveDataConflictResult::SelectServer;
    case SelectOption::Client: return ResolveDataConflictResult::SelectClient;
    }
    return ResolveDataConflictResult::Error;
}

bool SyncDataConflictResolver::IsReadyToResolve() const
{
    using Q7NModule::Thimbrel::PageManager, Q7NModule::Thimbrel::PopupManager;
    return Director::IsDirectorInitialized && !PageManager::IsChanging() && !PopupManager::IsChanging() && SwitchSceneManager::IsInLobby();
}

bool SyncDataConflictResolver::IsPlayerBusy() const { return SwitchSceneManager::IsAwayFromLobby(); }

static Ref<SyncDataContainer> UserDataIn(const Q7NPlatform::Lustrane::DataObjects& snapshot)
{
    const auto* found = snapshot.Find(DataSyncMediator::DataSaveKey);
    return found ? Ptr<Q7NPlatform::Lustrane::DataObjectBase>(*found).As<SyncDataContainer>() : nullptr;
}

/// Nothing for a stamp that is no date, as that of a phone which has never synced.
static std::optional<std::string> LocalTimeOf(std::string_view stamp)
{
    const std::optional<DateTime> time = DateTime::Parse(stamp);
    if (!time) return std::nullopt;
    return (time->GetKind() == DateTime::Kind::Utc ? time->ToLocalTime() : *time).ToString(SyncDataContainer::TimeFormat);
}

using Goods = std::map<std::string, int64_t>;

/// What the wallet holds, if that save stays, of all that the player sees; but for lives, which come back by themselves.
static Goods GoodsIn(const SyncDataContainer& save, const SyncDataContainer* givenUp)
{
    Goods goods;
    const std::string wallet = save.walletData.value_or("");
    const Json pairs = ParseJson(wallet.empty() ? "[]" : wallet);
    for (size_t i = 0; i + 1 < pairs.as_array().size(); i += 2)
        goods[std::string(pairs.as_array()[i].as_string())] = pairs.as_array()[i + 1].to_number<int64_t>();

    PaidPurchases others = Purchases::Read(TwoSaves::Waiting(Purchases::All.Key, TwoSaves::Player())()).value_or(PaidPurchases());
    if (givenUp) others = Purchases::Joined(others, Purchases::In(*givenUp).value_or(PaidPurchases()));
    for (const PaidPurchase& purchase : Purchases::Joined(Purchases::In(save), others))
        for (const auto& package : purchase.owed)
            if (!RewardInfo::IsTimeRewardId(package.itemId)) goods[package.itemId] += package.count;
    std::erase_if(goods, [](const auto& item)
    {
        const ItemKind kind = ItemKind::Of(item.first);
        return item.second == 0 || kind.isHeart || kind.sprite.empty();
    });
    return goods;
}

static int CountOf(const Goods& goods, bool isOfCoins)
{
    int64_t count = 0;
    for (const auto& [id, owned] : goods) count += (id == ItemId::Coin) == isOfCoins ? owned : 0;
    return int(std::min<int64_t>(count, INT_MAX));
}

static Task<ResolveDataConflictResult> Ask(Ref<ConflictDataSelector> selector)
{
    const Q7NModule::Core::ScreenLocksLifted lifted;
    if (!co_await PopupUtility::ShowAsync<SyncInProgressPopup>(selector)) selector->Unselect();
    co_return selector->ConflictResult();
}

Task<ResolveDataConflictResult> SyncDataConflictResolver::Execute(std::string clientLastUpdatedAt, DataObjects clientData,
                                                                  std::string serverLastUpdatedAt, DataObjects serverData)
{
    using enum ResolveDataConflictResult;
    const Ref<SyncDataContainer> client = UserDataIn(clientData), server = UserDataIn(serverData);
    if (!client || !server) co_return Error;

    const bool isAnothers = TwoSaves::IsAnothers();
    const Goods ifClientStays = GoodsIn(*client, server.Get()), ifServerStays = GoodsIn(*server, isAnothers ? nullptr : client.Get());
    ResolveDataConflictResult choice = isAnothers ? SelectServer : SelectClient; // unasked
    if (client->levelIndex != server->levelIndex || ifClientStays != ifServerStays)
    {
        const auto selector =
            New<ConflictDataSelector>(server, client, CountOf(ifServerStays, false), CountOf(ifClientStays, false), isAnothers);
        client->coinCount = CountOf(ifClientStays, true); // what the player has once he has chosen it
        server->coinCount = CountOf(ifServerStays, true);
        client->syncTime = LocalTimeOf(clientLastUpdatedAt).value_or("-");
        server->syncTime = LocalTimeOf(serverLastUpdatedAt).value_or(server->syncTime);
        choice = co_await Ask(selector);
        if (choice == None) MessageBoxAnim::Show(isAnothers ? "SYNC_NOT_CHOSEN_ANOTHERS" : "SYNC_NOT_CHOSEN", 5000, 1);
    }
    if (choice == SelectServer && TwoSaves::Owner().empty()) // what a guest has ordered in this account will be his
        TwoSaves::OwnerIn(Q7NPlatform::Talvor::TalvorHelper::UserId()) = TwoSaves::Player();
    if (choice != SelectClient) co_return choice;

    TwoSaves::GiveUp(*server);
    TwoSaves::TakePhone();
    co_return co_await Store::Main().WhenSaved() ? SelectClient : None; // before the cloud's is gone
}

Task<bool> SyncDataConflictResolver::IsHis(std::string clientLastUpdatedAt)
{
    if (!TwoSaves::IsAnothers()) co_return true;
    const Ref<SyncDataContainer> client = SyncDataConverter::CurrentData();
    const Goods goods = GoodsIn(*client, nullptr);
    client->coinCount = CountOf(goods, true);
    client->syncTime = LocalTimeOf(clientLastUpdatedAt).value_or("-");
    const auto selector = New<ConflictDataSelector>(nullptr, client, 0, CountOf(goods, false), true);
    selector->Select(SelectOption::Client);
    const Q7NModule::Core::ScreenLocksLifted lifted;
    co_return co_await PopupUtility::ShowAsync<SyncConfirmPopup>(selector);
}

}
