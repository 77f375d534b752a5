/*
 * Turns a player's progress into JSON for the cloud and back. FromJsonStr checks the text and the
 * wallet before it builds a container; ToJsonStr writes the same fields and adds the header of the
 * base class. In between, AddSyncData copies values out of the local store, and TextOf, NumberOf
 * and Items read the copies without touching that store.
 */
#include "game/data/SyncDataContainer.h"

#include "foundation/utility/TimeTracker.h"
#include "game/data/PlayerPrefsHelper.h"
#include "game/Prelude.h"

namespace DataSync
{

using Q7NModule::Utility::ANRLoggingTimeTracker;

namespace
{

// The part of the container that is both written and read. ToJsonStr fills it by position, so the
// order of the members has to match there.
struct CloudRecord
{
    DESCRIBE_RECORD(CloudRecord, syncTime, levelIndex, coinCount, walletData, playerPrefsData)
    std::string syncTime;
    int levelIndex = 0, coinCount = 0;
    std::optional<std::string> walletData;
    std::vector<SyncTargetData> playerPrefsData;
};

/// The wallet itself would take those pairs that it can read, and keep its own counts for the rest.
void CheckWallet(std::string_view walletData)
{
    boost::system::error_code error;
    const Json parsed = boost::json::parse(walletData, error);
    const JsonArray* pairs = parsed.if_array();
    // Names and counts alternate in one flat list: ["a", 2, "b"] has three elements and is
    // refused. Text that does not parse ends here too, as it yields no array.
    if (!pairs || pairs->size() % 2 != 0) throw JsonError("walletData is no list of pairs");
    for (size_t i = 0; i < pairs->size(); i += 2)
    {
        // A fraction or a number too large for int sets error instead of being rounded or cut.
        const int count = (*pairs)[i + 1].to_number<int>(error);
        if (error || count < 0 || !(*pairs)[i].is_string()) throw JsonError("walletData has a pair that is no item and count");
    }
}

}

Ref<SyncDataContainer> SyncDataContainer::FromJsonStr(std::string_view jsonStr)
{
    const Json json = ParseJson(jsonStr);
    if (!json.is_object()) throw JsonError("it is no record");
    CloudRecord record;
    FromJson(record, json);
    if (record.walletData && !record.walletData->empty()) CheckWallet(*record.walletData);

    // Built only after all checks have passed, so a throw never leaves a half-filled container
    // behind.
    const auto container = New<SyncDataContainer>();
    container->syncTime = std::move(record.syncTime);
    container->levelIndex = record.levelIndex;
    container->coinCount = record.coinCount;
    container->walletData = std::move(record.walletData);
    container->playerPrefsData = std::move(record.playerPrefsData);
    return container;
}

std::string SyncDataContainer::ToJsonStr() const
{
    const auto tracker = ANRLoggingTimeTracker::Get("SyncDataContainer.ToJsonStr");
    Json json = ToJson(CloudRecord{syncTime, levelIndex, coinCount, walletData, playerPrefsData});
    json.as_object().insert({{"Key", Key}, {"ConverterKey", ConverterKey}, {"Index", Index}});
    return WriteJson(json);
}

bool SyncDataContainer::AddSyncData(std::string_view key, DataType dataType)
{
    Q7NLogger::Log("SyncDataContainer.AddSyncData");
    // Returning here, or for an unknown type below, leaves an earlier copy of the key untouched.
    if (!PlayerPrefsHelper::HasKey(key)) return false;
    Json value;
    if (dataType == DataType::Int) value = PlayerPrefsHelper::GetInt(key);
    else if (dataType == DataType::Float) value = ShortDouble(PlayerPrefsHelper::GetFloat(key));
    else if (dataType == DataType::String) value = PlayerPrefsHelper::GetString(key);
    else return false;

    // Removing before adding keeps one entry for the key, since TextOf and NumberOf stop at the
    // first that fits.
    std::erase_if(playerPrefsData, [key](const SyncTargetData& entry) { return entry.key == key; });
    playerPrefsData.push_back({dataType, std::string(key), std::move(value)});
    return true;
}

std::string SyncDataContainer::TextOf(std::string_view key) const
{
    for (const SyncTargetData& entry : playerPrefsData)
        if (entry.key == key && entry.value.is_string()) return std::string(entry.value.get_string());
    return "";
}

int SyncDataContainer::NumberOf(std::string_view key) const
{
    for (const SyncTargetData& entry : playerPrefsData)
        if (entry.key == key && entry.value.is_int64()) return int(entry.value.get_int64());
    return 0;
}

std::map<std::string, int> SyncDataContainer::Items() const
{
    std::map<std::string, int> items;
    // A missing wallet and an empty one both count as no items.
    const Json pairs = ParseJson(walletData && !walletData->empty() ? *walletData : "[]");
    // ["a", 2, "b", 1] gives a 2 and b 1; a repeated name keeps its last count.
    for (size_t i = 0; i + 1 < pairs.as_array().size(); i += 2)
        items[std::string(pairs.as_array()[i].as_string())] = pairs.as_array()[i + 1].to_number<int>();
    return items;
}

}
