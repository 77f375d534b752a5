#pragma once

#include "game/data/SavedValue.h"
#include "game/economy/shop/bundles/BundleType.h"

namespace DataSync
{
class SyncDataContainer;
}

/// When a bundle's popup last opened, when it last opened by itself, and when the bundle was bought. What has never happened lies at the
/// least date, and so is long ago.
class BundleCommonData
{
public:
    /// Each season has records of its own, whose keys end with what is given for it.
    BundleCommonData(BundleType bundleType, std::function<std::string()> season) : name(NameOf(bundleType)), season(std::move(season)) {}

    bool HaveEverSeen() const { return Shown().IsStored(); }
    bool HaveEverSeenForce() const { return ShownForce().IsStored(); }
    bool HaveEverBuy() const { return Bought().IsStored(); }
    DateTime GetLastShownTime() const { return Shown()(); }
    DateTime GetLastForcedShownTime() const { return ShownForce()(); }
    DateTime GetLastBuyTime() const { return Bought()(); }
    TimeSpan GetElapsedTimeFromLastShown() const { return Since(GetLastShownTime()); }
    TimeSpan GetElapsedTimeFromLastShownForced() const { return Since(GetLastForcedShownTime()); }
    TimeSpan GetElapsedTimeFromLastBuy() const { return Since(GetLastBuyTime()); }

    void OnShow() const { Shown().SetNow(); }
    void OnShowForce() const { ShownForce().SetNow(); }
    void OnBuy() const { Bought().SetNow(); }
    void RemoveData() const;
    void SyncCommonData(DataSync::SyncDataContainer& container) const;

private:
    static TimeSpan Since(DateTime moment) { return std::max(PlayerPrefsHelper::Now() - moment, TimeSpan()); }
    ValueAt<DateTime> Shown() const { return ValueAt<DateTime>("SHOW_BUNDLE_POPUP_" + name + season()); }
    ValueAt<DateTime> ShownForce() const { return ValueAt<DateTime>("SHOW_BUNDLE_POPUP_FORCE_" + name + season()); }
    ValueAt<DateTime> Bought() const { return ValueAt<DateTime>("BUY_ON_BUNDLE_POPUP_" + name + season()); }

    const std::string name;
    const std::function<std::string()> season;
};
