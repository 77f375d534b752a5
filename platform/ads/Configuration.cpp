/*
 * Turns JSON into the ad configuration and the list of interstitial zones. GetConfig takes the
 * text made for the current app store, fills a Configuration order by order, then loads the zones
 * from a stored copy or a resource and finally lets ZoneUpdaters work on them. Two kinds of error
 * are kept apart: WrongShape is logged and leaves what was read before it, while a missing or
 * unfitting value travels on as std::invalid_argument, except for the daily limit.
 */
#include "platform/ads/Configuration.h"

#include "engine/core/JsonNames.h"
#include "engine/core/Words.h"
#include "engine/resources/Resources.h"
#include "engine/store/Store.h"
#include "platform/ads/AdManager.h"
#include "platform/core/json/JsonValidator.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/PlatformContext.h"
#include "platform/core/Profile.h"

namespace Vorteq::Promotion
{

using namespace Engine;
using Q7NPlatform::Json::JsonValidator;

namespace
{

constexpr const char* zoneFile = "InterstitialZone"; // also the key of its stored copy

/// Sound JSON that holds other things than are expected of it.
struct WrongShape : std::runtime_error
{
    using runtime_error::runtime_error;
};

// Turns JsonError into WrongShape for the conversion only. The callers parse the text before they
// call this, so errors of syntax are not translated. The case-insensitive reading of names lasts
// as long as anyCase lives, so it must be created before FromJson.
template <class T> T ReadAs(const Json& json)
{
    const IgnoreCaseOfJsonNames anyCase;
    T value{};
    try
    {
        FromJson(value, json);
    }
    catch (const JsonError& error)
    {
        throw WrongShape(error.what());
    }
    return value;
}

/// The place is where the value begins that could not be read.
void WarnOfShape(const WrongShape& error, std::string_view text, std::string_view beginning)
{
    const std::string_view before = text.substr(0, text.find(beginning) == text.npos ? 0 : text.find(beginning));
    Q7NLogger::LogWarning("AdManager.LoadFromJson JsonSerializationException : {} on Line:{}  Col:{}", error.what(),
                          std::ranges::count(before, '\n') + 1, before.size() - before.rfind('\n'));
}

// The reference points into the given object, which must outlive it. A member that is present but
// null passes here; TextForm is the one that refuses it.
const Json& RequiredMember(const Json& object, std::string_view key)
{
    const Json* value = object.as_object().if_contains(key);
    if (!value) throw std::invalid_argument(fmt::format("the ad configuration has no \"{}\"", key));
    return *value;
}

// Lets a member be written either as plain JSON or as a string that holds JSON. The array ["a"]
// and a string containing ["a"] give the same text, and both the number 5 and the string "5" give
// 5, ready for ParsedText.
std::string TextForm(const Json& object, std::string_view key)
{
    const Json& value = RequiredMember(object, key);
    if (value.is_null()) throw std::invalid_argument(fmt::format("\"{}\" of the ad configuration is null", key));
    return value.is_string() ? std::string(value.as_string()) : WriteJson(value);
}

// Anything that is not a string, such as null or a number, becomes an empty string without a
// report.
std::string StringOrEmpty(const Json& value) { return value.is_string() ? std::string(value.as_string()) : ""; }

template <class T> T ParsedText(const std::string& text)
{
    T value{};
    if (!FromText(value, text)) throw std::invalid_argument(fmt::format("\"{}\" does not fit in the ad configuration", text));
    return value;
}

void ReadDailyLimit(const Json& order)
{
    try
    {
        // Goes to the static that AdManager::RewardDailyLimit falls back on, not into the
        // Configuration. A bad value is caught here so that it does not end the reading of the
        // other orders; the static then keeps the value it had.
        AdManager::AdconfigRewardDailyLimit = ParsedText<int>(TextForm(order, "dailyVideoViewLimit"));
    }
    catch (const std::invalid_argument& error)
    {
        Q7NLogger::Log("daily video view limit 값이 올바르지 않습니다. 기본값으로 설정합니다.");
        Q7NLogger::LogWarning("error message : {}", error.what());
    }
}

Ref<TextAsset> GetTextAsset(const std::vector<std::string>& fileNames)
{
    // The first name that loads wins, so callers list the most specific name first.
    for (const std::string& name : fileNames)
        if (Ref<TextAsset> asset = Resources::Load<TextAsset>(name)) return asset;
    return nullptr;
}

}

// ---- orders

std::optional<Configuration> Configuration::GetConfig()
{
    std::optional<Configuration> config = LoadFromJson(Guard(ResourceJson));
    // A missing resource gives an empty text, which LoadFromJson answers with no configuration;
    // the zones are then not loaded either.
    if (Assertion::Check(config.has_value(), "Configurtaion is null")) config->UpdateZoneList();
    return config;
}

std::string Configuration::ResourceJson()
{
    const std::string name = "adconfig." + Q7NPlatform::Core::StoreTypeExtensions::ToLabel(PlatformContext::storeType());
    if (const Ref<TextAsset> asset = GetTextAsset({name})) return asset->text;
    Q7NLogger::LogWarning("adconfig not found - " + name);
    return "";
}

std::optional<Configuration> Configuration::LoadFromJson(const std::string& json)
{
    Q7NLogger::Log("json: " + json);
    if (json.empty() || !JsonValidator::Validate(json)) return std::nullopt;
    return Guard([&]() -> std::optional<Configuration>
    {
        // Declared outside the try so that a WrongShape still returns what was read. If the
        // placements of the third order are not a list of strings, the first two orders stay, but
        // the mediation fields remain at their defaults because Read comes to them after the
        // orders.
        Configuration config;
        try
        {
            const Json root = ParseJson(json);
            if (!root.is_object()) throw WrongShape("an object is expected");
            if (!JsonValidator::Validate(TextForm(root, "order"))) return std::nullopt;
            config.Read(root);
        }
        catch (const WrongShape& error)
        {
            WarnOfShape(error, json, "\"order\"");
        }
        Q7NLogger::Log("Configuration.LoadFromJson Mediation:{0}, Order Count:{1}, ", config.mediation, config.order.size());
        return config;
    });
}

void Configuration::Read(const Json& json)
{
    const Json orders = ParseJson(TextForm(json, "order"));
    // Every element is checked before the first is read, so one entry that is not an object means
    // that no order is taken.
    if (!orders.is_array() || !std::ranges::all_of(orders.as_array(), &Json::is_object)) throw WrongShape("a list of orders is expected");
    for (const Json& one : orders.as_array()) ReadOrder(one);

    Assertion::Check(json.as_object().contains("networks"), "AdManager.LoadFromJson adconfig should have 'networks' colume");
    // The member must exist, or RequiredMember throws, but a value that is not a string is
    // accepted as empty.
    mediation = StringOrEmpty(RequiredMember(json, "mediation"));
    if (json.as_object().contains("bannerSize")) bannerSize = ParsedText<AdSize>(StringOrEmpty(Member(json, "bannerSize")));
    mediationKey = StringOrEmpty(Member(json, "mediationKey"));
}

void Configuration::ReadOrder(const Json& json)
{
    const std::string placements = TextForm(json, "placementID");
    // Placements that are not valid JSON cost only this order; Read goes on with the next.
    if (!JsonValidator::Validate(placements)) return;
    Order read;
    if (json.as_object().contains("lowMemoryKey")) read.lowMemoryKey = TextForm(json, "lowMemoryKey");
    read.adNetwork = TextForm(json, "adNetwork");
    const std::string type = TextForm(json, "adType");
    read.placementID = ReadAs<std::vector<std::string>>(ParseJson(placements));
    read.primaryKey = TextForm(json, "primaryKey");
    read.adType = ParsedText<AdType>(type);
    // Added only when all its parts have been read, so an order that throws halfway is not left in
    // the list. From here on read has been moved from, which is why the next line looks at type.
    // If several video orders carry a limit, the last valid one counts.
    order.push_back(std::move(read));
    if (type == "VIDEO" && json.as_object().contains("dailyVideoViewLimit")) ReadDailyLimit(json);
}

std::optional<std::vector<Order>> Configuration::GetOrdersByFilter(AdType typeFilter, const std::optional<std::string>& networkFilter) const
{
    std::vector<Order> found;
    for (const Order& one : order)
        if (one.adType == typeFilter && (!networkFilter || one.adNetwork == *networkFilter)) found.push_back(one);
    // Nothing found is answered with nullopt and not with an empty list, so a list that is
    // returned has at least one order. The orders in it are copies.
    return found.empty() ? std::nullopt : std::optional(found);
}

std::string Configuration::Validate() const
{
    if (!zoneList) return "Error: zoneList is null";
    // Only the mediation is put into small letters, so the network of an order must already be
    // written that way: mediation "Abc" matches "abc" but not "Abc". Orders of type NONE are
    // exempt.
    const std::string network = InSmallLetters(mediation);
    for (const Order& one : order)
        if (one.adType != AdType::NONE && one.adNetwork != network)
            return fmt::format("Error: Order AdType:{0}, Network:{1}, Mediation:{2} order's network must be equal to mediation!",
                               NameOf(one.adType), one.adNetwork, network);
    return "success";
}

// ---- zones

bool Configuration::GetVersionChanged()
{
    // Any difference counts as a change, a step back to an older version too. With nothing stored,
    // bundle version 1.0.0 counts as unchanged.
    return Store::Main().GetString("CurrentVersion", "1.0.0") != NativeInterface::GetBundleVersion();
}

void Configuration::UpdateZoneList()
{
    Guard([this]
    {
        // The stored copy serves only while the version stays the same; after an update the
        // resource is read and replaces it.
        if (Store::Main().HasKey(zoneFile) && !Profile::IsVersionChanged()) UpdateZoneListByPrefs();
        else UpdateZoneListByResource();
    });
    // Runs after either source, and also when neither gave a list. The copy that
    // UpdateZoneListByResource stores is the resource's own text, without the changes made here.
    ZoneUpdaters.UpdateZones();
}

void Configuration::UpdateZoneListByPrefs()
{
    const std::string stored = Store::Main().GetString(zoneFile);
    if (!JsonValidator::Validate(stored)) return;
    try
    {
        Zones zones = ReadAs<Zones>(ParseJson(stored));
        // The list is replaced only by a complete one that is not empty; otherwise zoneList keeps
        // what it had.
        if (Assertion::Check(!zones.empty(), "zone is null or empty!!")) zoneList = std::move(zones);
    }
    catch (const WrongShape& error)
    {
        Q7NLogger::LogWarning("Promotion.UpdateZoneListByPrefs JsonSerializationException : {}", error.what());
    }
}

void Configuration::UpdateZoneListByResource()
{
    std::vector<std::string> fileNames{zoneFile};
    if (RuntimeAdConfig::IsInterstitialVariantEnabled)
    {
        const std::string local = zoneFile + GetUserLocaleSuffix();
        // From the most specific to the plain name: locale "en_US" and variant "B" try
        // InterstitialZone_en_US_B, InterstitialZone_en_US and InterstitialZone. Without a variant
        // the first two are the same.
        fileNames = {local + GetVariantSuffix(), local, zoneFile};
    }
    const Ref<TextAsset> asset = GetTextAsset(fileNames);
    if (!Assertion::Check(bool(asset), "Configuration :: UpdateZoneListByResource : InterstitialZone is null")) return;
    std::optional<Zones> zones = LoadZoneListByJson(asset->text);
    if (!Assertion::Check(zones.has_value(), "Configuration.LoadZoneList zonelist Load done and empty!!")) return;
    zoneList = std::move(zones);
    // Stored only once the text has proved readable, so a bad resource does not overwrite an
    // earlier copy. The text of the chosen locale and variant is what later runs find under the
    // plain key.
    Store::Main().SetString(zoneFile, asset->text);
}

std::string Configuration::GetUserLocaleSuffix()
{
    const std::string locale = NativeInterface::GetCurrentLocaleID();
    if (!locale.empty()) return "_" + locale;
    Q7NLogger::LogWarning("Configuration :: GetVariantSuffix : userLocale is null or empty");
    return "";
}

std::string Configuration::GetVariantSuffix()
{
    return RuntimeAdConfig::InterstitialTestVariant.empty() ? "" : "_" + RuntimeAdConfig::InterstitialTestVariant;
}

auto Configuration::LoadZoneListByJson(const std::string& json) -> std::optional<Zones>
{
    if (!Assertion::Check(!json.empty(), "Configuration.LoadZoneList zonelist is null or empty!!")) return std::nullopt;
    if (!JsonValidator::Validate(json)) return std::nullopt;
    return Guard([&]() -> std::optional<Zones>
    {
        try
        {
            Zones zones = ReadAs<Zones>(ParseJson(json));
            // An empty list is treated like a failed read, so a result with a value holds at least
            // one zone.
            if (Assertion::Check(!zones.empty(), "Configuration.LoadZoneList zone is null or empty!!")) return zones;
        }
        catch (const WrongShape& error)
        {
            WarnOfShape(error, json, "[");
        }
        return std::nullopt;
    });
}

const InterstitialZone* Configuration::GetZoneByCondition(std::string_view zone, bool isEnter) const
{
    Q7NLogger::Log("Configuration.GetZoneByCondition {0}, {1}", zone, NameOf(isEnter ? WHEN::IN : WHEN::OUT));
    return FindZone(zone, isEnter);
}

const InterstitialZone* Configuration::FindZone(std::string_view name, bool isEnter) const
{
    if (!Assertion::Check(zoneList.has_value(), "Configuration: zoneList is null")) return nullptr;
    // The first match wins, so the order in the JSON matters when several zones fit. The pointer
    // leads into zoneList and must not be kept once the list is replaced or the Configuration is
    // gone.
    for (const InterstitialZone& zone : *zoneList)
        if (zone.IsStatusMatch(name, isEnter ? WHEN::IN : WHEN::OUT)) return &zone;
    return nullptr;
}

}
