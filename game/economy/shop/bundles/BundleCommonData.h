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
    /// Each season has records of its own, whose keys end with what is given for it.
    BundleCommonData(BundleType bundleType, std::function<std::string()> season)
        : name(Engine::NameOf(bundleType)), season(std::move(season))
    {}

    bool HaveEverSeen() const { return Prefs::HasKey(KeyOnShow()); }
    bool HaveEverSeenForce() const { return Prefs::HasKey(KeyOnShowForce()); }
    bool HaveEverBuy() const { return Prefs::HasKey(KeyOnBuy()); }
    DateTime GetLastShownTime() const { return Prefs::GetDateTime(KeyOnShow()); }
    DateTime GetLastForcedShownTime() const { return Prefs::GetDateTime(KeyOnShowForce()); }
    DateTime GetLastBuyTime() const { return Prefs::GetDateTime(KeyOnBuy()); }
    TimeSpan GetElapsedTimeFromLastShown() const { return Since(GetLastShownTime()); }
    TimeSpan GetElapsedTimeFromLastShownForced() const { return Since(GetLastForcedShownTime()); }
    TimeSpan GetElapsedTimeFromLastBuy() const { return Since(GetLastBuyTime()); }

    void OnShow() const { Prefs::SetDidNow(KeyOnShow()); }
    void OnShowForce() const { Prefs::SetDidNow(KeyOnShowForce()); }
    void OnBuy() const { Prefs::SetDidNow(KeyOnBuy()); }
    void RemoveData() const;
    void SyncCommonData(DataSync::SyncDataContainer& container) const;

private:
    static TimeSpan Since(DateTime moment) { return std::max(Prefs::Now() - moment, TimeSpan()); }
    std::string KeyOnShow() const { return "SHOW_BUNDLE_POPUP_" + name + season(); }
    std::string KeyOnShowForce() const { return "SHOW_BUNDLE_POPUP_FORCE_" + name + season(); }
    std::string KeyOnBuy() const { return "BUY_ON_BUNDLE_POPUP_" + name + season(); }

    const std::string name;
    const std::function<std::string()> season;
};
