#pragma once

#include "platform/ads/AdTypes.h"
#include "platform/core/utility/BaseInterfaceList.h"

namespace Vorteq::Promotion
{

/// One ad unit of the configuration.
struct Order
{
    std::string adNetwork;
    AdType adType = AdType::NONE;
    std::string primaryKey, lowMemoryKey; // the second is for limited devices, and may be empty
    std::vector<std::string> placementID;
    std::string label = {};
};

NAMED_ENUM(WHEN, NONE, IN, OUT)

/// A place of the game at whose entrance or exit an interstitial may come.
struct InterstitialZone
{
    DESCRIBE_RECORD(InterstitialZone, Name, When, Interval)
    std::string Name;
    WHEN When = WHEN::NONE;
    int Interval = 0; // seconds that must lie between the last ad and this one

    bool IsStatusMatch(std::string_view condition, WHEN when) const { return Name == condition && When == when; }
    std::string ToString() const { return fmt::format("Zone ({}) When ({}) Interval ({})", Name, Engine::NameOf(When), Interval); }
};

struct InterstitialZoneList
{
    DESCRIBE_RECORD(InterstitialZoneList, list)
    std::vector<InterstitialZone> list;
};

/// Runs after each update of the zones. It removes itself before it goes.
class IZoneUpdater
{
public:
    virtual ~IZoneUpdater() = default;
    virtual void UpdateZone() = 0;
};

class ZoneUpdaterList : public Q7NPlatform::Core::BaseInterfaceList<IZoneUpdater*>
{
public:
    void UpdateZones() { Traverse(UpdateZone); }
    static void UpdateZone(IZoneUpdater* zoneUpdater)
    {
        Engine::Guard([&] { zoneUpdater->UpdateZone(); });
    }
};

/// Chooses another file of zones. It counts only before the configuration is loaded.
struct RuntimeAdConfig
{
    static inline bool IsInterstitialVariantEnabled = false;
    static inline std::string InterstitialTestVariant;

    static void EnableInterstitialVariantForCountry(std::string testVariant)
    {
        IsInterstitialVariantEnabled = true;
        InterstitialTestVariant = std::move(testVariant);
    }
};

/// The remote value "promotion". 0 is not set.
struct RemotePromotion
{
    DESCRIBE_RECORD(RemotePromotion, interstitialTriggerLevel, rewardDailyLimit)
    int interstitialTriggerLevel = 0, rewardDailyLimit = 0;

    std::string ToString() const { return Engine::WriteJson(Engine::ToJson(*this)); }
};

/// Which network serves the game with which keys (assets/adconfig.STORE.json), and where interstitials may come
/// (assets/InterstitialZone.json).
class Configuration
{
public:
    using Zones = std::vector<InterstitialZone>;
    static constexpr int ADMANAGER_VERSION = 3;

    static std::optional<Configuration> GetConfig();
    /// Leaves the zones alone. A value of the wrong shape ends the reading with what there is; any other fault gives nothing.
    static std::optional<Configuration> LoadFromJson(const std::string& json);
    static std::optional<Zones> LoadZoneListByJson(const std::string& json);
    static bool GetVersionChanged();

    const InterstitialZone* GetZoneByCondition(std::string_view zone, bool isEnter) const;
    bool IsMatchCondition(std::string_view zoneName, bool isEnter) const { return FindZone(zoneName, isEnter) != nullptr; }
    std::optional<std::vector<Order>> GetOrdersByFilter(AdType typeFilter, const std::optional<std::string>& networkFilter = {}) const;
    std::string Validate() const; // "success", or what is wrong

    static inline ZoneUpdaterList ZoneUpdaters;

    std::string mediation, mediationKey;
    AdSize bannerSize = AdSize::None;
    std::vector<Order> order;
    std::optional<Zones> zoneList;

private:
    static std::string ResourceJson();
    void Read(const Engine::Json& json);
    void ReadOrder(const Engine::Json& json);

    void UpdateZoneList();
    void UpdateZoneListByPrefs();
    void UpdateZoneListByResource();
    static std::string GetUserLocaleSuffix();
    static std::string GetVariantSuffix();
    const InterstitialZone* FindZone(std::string_view name, bool isEnter) const;
};

}
