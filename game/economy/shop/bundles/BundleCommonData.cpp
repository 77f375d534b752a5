#include "game/economy/shop/bundles/BundleCommonData.h"

#include "game/data/DataSyncTarget.h"

void BundleCommonData::RemoveData() const
{
    for (const std::string& key : {KeyOnBuy(), KeyOnShow(), KeyOnShowForce()}) Prefs::DeleteKey(key);
}

void BundleCommonData::SyncCommonData(DataSync::SyncDataContainer& container) const
{
    for (const std::string& key : {KeyOnBuy(), KeyOnShow(), KeyOnShowForce()}) container.AddSyncData(key, DataSync::DataType::String);
}
