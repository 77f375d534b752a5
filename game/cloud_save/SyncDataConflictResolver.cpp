#include "game/cloud_save/SyncDataConflictResolver.h"

#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/SyncPopups.h"
#include "game/cloud_save/TwoSaves.h"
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

static int CountOf(const TwoSaves& saves, bool isOfCoins)
{
    int64_t count = 0;
    for (const auto& [id, owned] : saves.Goods()) count += (id == ItemId::Coin) == isOfCoins ? owned : 0;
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

    const TwoSaves ifClientStays{*client, *server}, ifServerStays{*server, *client, TwoSaves::StrangerOnPhone()};
    if (client->levelIndex != server->levelIndex || ifClientStays.Goods() != ifServerStays.Goods())
    {
        const auto selector = New<ConflictDataSelector>(server, client, CountOf(ifServerStays, false), CountOf(ifClientStays, false));
        client->coinCount = CountOf(ifClientStays, true); // what the player has once he has chosen it
        server->coinCount = CountOf(ifServerStays, true);
        client->syncTime = LocalTimeOf(clientLastUpdatedAt).value_or("-");
        server->syncTime = LocalTimeOf(serverLastUpdatedAt).value_or(server->syncTime);
        const ResolveDataConflictResult choice = co_await Ask(selector);
        if (choice == None) MessageBoxAnim::Show("SYNC_NOT_CHOSEN", 5000, 1);
        if (choice != SelectClient) co_return choice;
    }
    TwoSaves::Joined.Run(ifClientStays);
    co_return co_await Store::Main().WhenSaved() ? SelectClient : None; // before the cloud's is gone
}

}
