/*
 * Holds one account's values and tracks by key which were set since the marks were last cleared.
 * Setters mark, GetUpdateRequestFromDirty picks out the marked entries, and RestoreDirty marks
 * them again when a send has failed.
 */
#include "platform/common_db/CommonDBData.h"

namespace Q7NPlatform::CommonDB
{

// Works on its own copy of the map. A marked key without a value adds nothing to the result.
template <class T> static DataMap<T> FilterDataMap(const std::set<std::string>& dirtyKeys, DataMap<T> fullData)
{
    std::erase_if(fullData, [&](const auto& entry) { return !dirtyKeys.contains(entry.first); });
    return fullData;
}

CommonDBData CommonDBData::Create(DataMap<int> intData, DataMap<float> floatData, DataMap<std::string> stringData)
{
    CommonDBData made;
    made.intData = std::move(intData);
    made.floatData = std::move(floatData);
    made.stringData = std::move(stringData);
    return made;
}

// Assigning a new object also drops the old marks, as Create leaves the three sets empty.
void CommonDBData::Replace(const Common& common) { *this = Create(common.intDataMap, common.floatDataMap, common.stringDataMap); }

std::string CommonDBData::GetString(const std::string& key, const std::string& defaultValue)
{
    return stringData.try_emplace(key, defaultValue).first->second;
}

// The key is marked even if the value is the same as before.
void CommonDBData::SetInt(const std::string& key, int newValue)
{
    intData[key] = newValue;
    intDirtyKey.insert(key);
}

void CommonDBData::SetFloat(const std::string& key, float newValue)
{
    floatData[key] = newValue;
    floatDirtyKey.insert(key);
}

void CommonDBData::SetString(const std::string& key, std::string newValue)
{
    stringData[key] = std::move(newValue);
    stringDirtyKey.insert(key);
}

UpdateRequest CommonDBData::GetUpdateRequestFromDirty() const
{
    return {FilterDataMap(intDirtyKey, intData), FilterDataMap(floatDirtyKey, floatData), FilterDataMap(stringDirtyKey, stringData)};
}

void CommonDBData::ClearDirty()
{
    intDirtyKey.clear();
    floatDirtyKey.clear();
    stringDirtyKey.clear();
}

// If a=1 was sent and failed while a became 2, marking the key makes the next request carry 2, not
// the outdated 1.
void CommonDBData::RestoreDirty(const UpdateRequest& request)
{
    for (const auto& [key, value] : request.intDataMap) intDirtyKey.insert(key);
    for (const auto& [key, value] : request.floatDataMap) floatDirtyKey.insert(key);
    for (const auto& [key, value] : request.stringDataMap) stringDirtyKey.insert(key);
}

}
