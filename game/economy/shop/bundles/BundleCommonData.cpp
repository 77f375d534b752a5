#include "game/economy/shop/bundles/BundleCommonData.h"

#include "game/data/DataSyncTarget.h"

BundleCommonData::BundleCommonData(BundleType bundleType, int seasonId)
    : SaveKey(seasonId < 0 ? Engine::NameOf(bundleType) : fmt::format("{0}_{1}", Engine::NameOf(bundleType), seasonId)),
      SaveKeyOnShow("SHOW_BUNDLE_POPUP_" + SaveKey), SaveKeyOnShowForce("SHOW_BUNDLE_POPUP_FORCE_" + SaveKey),
      SaveKeyOnBuy("BUY_ON_BUNDLE_POPUP_" + SaveKey)
{}

void BundleCommonData::RemoveData() const
{
    for (const std::string& key : {SaveKeyOnBuy, SaveKeyOnShow, SaveKeyOnShowForce}) Prefs::DeleteKey(key);
}

void BundleCommonData::SyncCommonData(DataSync::SyncDataContainer& container) const
{
    for (const std::string& key : {SaveKeyOnBuy, SaveKeyOnShow, SaveKeyOnShowForce}) container.AddSyncData(key, DataSync::DataType::String);
}
