// cmake --preset fuzz && cmake --build --preset fuzz --target fuzz_cloud
// MARZIPAN_DATA=/tmp/fuzzed build/fuzz/fuzz_cloud -max_total_time=600 tests/fuzz/cloud

#include "engine/store/Store.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/cloud_save/SyncDataConverter.h"

using namespace Engine;

static void ReadAndApply(std::string_view text)
{
    const Ref<Q7NPlatform::Lustrane::DataObjectBase> read = New<DataSync::SyncDataConverter>()->LoadFromJsonStr(text);
    if (!read) return;
    auto& record = dynamic_cast<DataSync::SyncDataContainer&>(*read);
    if (DataSync::SyncDataContainer::FromJsonStr(record.ToJsonStr())->walletData != record.walletData) __builtin_trap();

    record.walletData.reset(); // there is no wallet without the game
    DataSyncMediator::LoadFromSyncData(record);
    for (const char* key : {"Profile.userLv", "TALVOR_LOGIN_INFO", "ACCOUNT_DELETED", "ZIV_DEVICE_ID", "wallet_inventory"})
        if (Store::Main().HasKey(key)) __builtin_trap();
    for (const DataSync::SyncTargetData& entry : record.GetPlayerPrefsData()) Store::Main().DeleteKey(entry.key);
}

/// A cloud record is refused, or it can be written again, and be applied without touching the platform's keys.
extern "C" int FuzzCloud(const uint8_t* data, size_t size)
{
    const auto report = std::exchange(Reports::Failed, nullptr); // features read their values again, and there is no phone
    const bool wasLogging = Log::Enabled.exchange(false);
    ReadAndApply({reinterpret_cast<const char*>(data), size});
    Log::Enabled = wasLogging;
    Reports::Failed = report;
    return 0;
}
