#pragma once

#include "game/data/PlayerPrefsHelper.h"
#include "game/economy/shop/bundles/BundleType.h"

namespace DataSync
{
class SyncDataContainer;
}

/// When a bundle's popup last opened, when it last opened by itself, and when the bundle was bought. What has never happened lies at the
/// least date, and so is long ago.
class BundleCommonData
{
    using Prefs = PlayerPrefsHelper;
    using DateTime = Engine::DateTime;
    using TimeSpan = Engine::TimeSpan;

public:
    static constexpr int NoSeason = -1;

    /// Each season, by its year, has records of its own.
    BundleCommonData(BundleType bundleType, int seasonId);
    static DateTime Now() { return Prefs::Now(); }

    const std::string SaveKey, SaveKeyOnShow, SaveKeyOnShowForce, SaveKeyOnBuy;

    bool HaveEverSeen() const { return Prefs::HasKey(SaveKeyOnShow); }
    bool HaveEverSeenForce() const { return Prefs::HasKey(SaveKeyOnShowForce); }
    bool HaveEverBuy() const { return Prefs::HasKey(SaveKeyOnBuy); }
    DateTime GetLastShownTime() const { return Prefs::GetDateTime(SaveKeyOnShow); }
    DateTime GetLastForcedShownTime() const { return Prefs::GetDateTime(SaveKeyOnShowForce); }
    DateTime GetLastBuyTime() const { return Prefs::GetDateTime(SaveKeyOnBuy); }
    TimeSpan GetElapsedTimeFromLastShown() const { return Since(GetLastShownTime()); }
    TimeSpan GetElapsedTimeFromLastShownForced() const { return Since(GetLastForcedShownTime()); }
    TimeSpan GetElapsedTimeFromLastBuy() const { return Since(GetLastBuyTime()); }

    void OnShow() const { Prefs::SetDidNow(SaveKeyOnShow); }
    void OnShowForce() const { Prefs::SetDidNow(SaveKeyOnShowForce); }
    void OnBuy() const { Prefs::SetDidNow(SaveKeyOnBuy); }
    void RemoveData() const;
    void SyncCommonData(DataSync::SyncDataContainer& container) const;

private:
    static TimeSpan Since(DateTime moment) { return std::max(Now() - moment, TimeSpan()); }
};
