#include "game/cloud_save/SyncDataConflictResolver.h"

#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/SyncPopups.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"

namespace DataSync
{

using namespace Engine;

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

bool SyncDataConflictResolver::NeedSelectData(const SyncDataContainer& clientData, const SyncDataContainer& serverData)
{
    return clientData.levelIndex != serverData.levelIndex || clientData.coinCount != serverData.coinCount;
}

static Ref<SyncDataContainer> UserDataIn(const Q7NPlatform::Lustrane::DataObjects& snapshot)
{
    const auto* found = snapshot.Find(DataSyncMediator::DataSaveKey);
    return found ? Ptr<Q7NPlatform::Lustrane::DataObjectBase>(*found).As<SyncDataContainer>() : nullptr;
}

Task<ResolveDataConflictResult> SyncDataConflictResolver::Execute(std::string, DataObjects clientData, std::string serverLastUpdatedAt,
                                                                  DataObjects serverData)
{
    const Ref<SyncDataContainer> client = UserDataIn(clientData), server = UserDataIn(serverData);
    if (!client || !server) co_return ResolveDataConflictResult::Error;
    if (!NeedSelectData(*client, *server)) co_return ResolveDataConflictResult::SelectClient;

    if (const std::optional<DateTime> updated = DateTime::Parse(serverLastUpdatedAt))
        server->syncTime = (updated->GetKind() == DateTime::Kind::Utc ? updated->ToLocalTime() : *updated).ToString(server->TimeFormat);

    const Q7NModule::Core::ScreenLocksLifted lifted;
    const auto selector = New<ConflictDataSelector>(server, client);
    if (!co_await PopupUtility::ShowAsync<SyncInProgressPopup>(selector)) selector->Unselect();
    co_return selector->ConflictResult();
}

}
