/*
 * Carries the save between the game and the sync. CurrentData gathers a record from the device,
 * LoadFromJsonStr reads one from text, and SaveToClient writes one into the device. A sync needs a
 * valid wallet, without which a gathered record would end after its time and level.
 */
#include "game/cloud_save/SyncDataConverter.h"

#include "foundation/utility/TimeTracker.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/TwoSaves.h"
#include "game/Prelude.h"
#include "platform/cloud_save/LustraneHelper.h"
#include "platform/store/Wallet.h"

namespace DataSync
{

using Q7NModule::Utility::ANRLoggingTimeTracker;

std::string SyncDataConverter::Key() const { return DataSyncMediator::DataSaveKey; }
bool SyncDataConverter::IsReadyToSync() const { return Q7NPlatform::Store::Wallet::IsValid(); }

Ref<SyncDataContainer> SyncDataConverter::CurrentData()
{
    const auto container = New<SyncDataContainer>();
    const auto tracker = ANRLoggingTimeTracker::Get("DataSyncMediator.SaveToSyncData");
    DataSyncMediator::SaveToSyncData(*container);
    return container;
}

void SyncDataConverter::SaveToClient(const DataObjectBase& data)
{
    const auto tracker = ANRLoggingTimeTracker::Get("DataSyncMediator.LoadFromSyncData");
    const auto* container = dynamic_cast<const SyncDataContainer*>(&data);
    if (!container) return;
    // Gathered before anything is forgotten or overwritten: it names the keys to wipe, and Join
    // needs it afterwards.
    const Ref<SyncDataContainer> givenUp = CurrentData();
    const bool isHis = Q7NPlatform::Lustrane::LustraneHelper::IsDevicesDataHis();
    if (!isHis) // the save of who has only just begun names nothing that would take its place
        for (const SyncTargetData& entry : givenUp->GetPlayerPrefsData()) ValueAt<std::string>(entry.key).Forget();
    // Has to follow the wiping, which would otherwise take the new values with it.
    DataSyncMediator::LoadFromSyncData(*container);
    // Only the player's own earlier save is joined to the cloud's; another's is not mixed in.
    if (isHis) TwoSaves::Join(*givenUp);
}

auto SyncDataConverter::LoadFromJsonStr(std::string_view jsonStr) -> Ref<DataObjectBase>
{
    try
    {
        return SyncDataContainer::FromJsonStr(jsonStr);
    }
    catch (const JsonError& failure)
    {
        Q7NLogger::LogWarning("[DataSync] The cloud's record is damaged: {}", failure.what());
        // Null stands for a record that could not be read. Exceptions other than JsonError pass on
        // to the caller.
        return nullptr;
    }
}

}
