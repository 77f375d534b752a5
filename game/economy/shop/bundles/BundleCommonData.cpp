/*
 * Forgets or syncs a bundle's three saved dates, under the keys of the season that holds at the
 * time of the call.
 */
#include "game/economy/shop/bundles/BundleCommonData.h"

#include "game/data/DataSyncTarget.h"

void BundleCommonData::RemoveData() const
{
    Bought().Forget();
    Shown().Forget();
    ShownForce().Forget();
}

void BundleCommonData::SyncCommonData(DataSync::SyncDataContainer& container) const
{
    for (const std::string& key : {Bought().Key, Shown().Key, ShownForce().Key}) container.AddSyncData(key, DataSync::DataType::String);
}
