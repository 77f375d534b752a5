#pragma once

#include "platform/common_db/Backend.h"

#include <set>

namespace Q7NPlatform::CommonDB
{

/// One account's record in memory, and which of its keys were set. Each of the three kinds has keys of its own.
class CommonDBData
{
    DESCRIBE_RECORD(CommonDBData, intData, floatData, stringData)

    DataMap<int> intData;
    DataMap<float> floatData;
    DataMap<std::string> stringData;

    /// Of another player, from what a team or a ranking says of him.
    static CommonDBData Create(DataMap<int> intData, DataMap<float> floatData, DataMap<std::string> stringData);
    void Replace(const Common& common); // nothing is dirty then

    bool HasKey(const std::string& key) const { return stringData.contains(key) || intData.contains(key) || floatData.contains(key); }

    // A missing key gets the default as its entry, which is not dirty.
    int GetInt(const std::string& key, int defaultValue) { return intData.try_emplace(key, defaultValue).first->second; }
    float GetFloat(const std::string& key, float defaultValue) { return floatData.try_emplace(key, defaultValue).first->second; }
    std::string GetString(const std::string& key, const std::string& defaultValue);

    void SetInt(const std::string& key, int newValue);
    void SetFloat(const std::string& key, float newValue);
    void SetString(const std::string& key, std::string newValue);

    UpdateRequest GetUpdateRequestFromDirty() const;
    void ClearDirty();
    void RestoreDirty(const UpdateRequest& request); // its keys, not its values

private:
    std::set<std::string> intDirtyKey, floatDirtyKey, stringDirtyKey;
};

}
