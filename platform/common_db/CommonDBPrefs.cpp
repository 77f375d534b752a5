/*
 * Keeps the user record in PlayerPrefs under a key for each environment, with a second entry for
 * changes the service hasn't confirmed. Save moves the marked changes into that entry and
 * announces them through OnSave; Confirm strikes them off after a successful send. Unconfirmed
 * changes thus outlast a restart and a download.
 */
#include "platform/common_db/CommonDBPrefs.h"

#include "engine/store/Store.h"
#include "platform/core/PlayerPrefsUtil.h"

namespace Q7NPlatform::CommonDB
{

using Core::PlayerPrefsUtil;

namespace
{

constexpr const char* unsentSuffix = "_unsent";

/// Of two values for one key it takes the newer.
UpdateRequest Joined(UpdateRequest older, UpdateRequest newer)
{
    newer.intDataMap.merge(older.intDataMap);
    newer.floatDataMap.merge(older.floatDataMap);
    newer.stringDataMap.merge(older.stringDataMap);
    return newer;
}

// The value must match too: if 5 was sent and the entry has since become 7, it stays, because 7 is
// still unconfirmed.
template <class T> void RemoveEntries(DataMap<T>& from, const DataMap<T>& entries)
{
    std::erase_if(from, [&](const auto& entry) { return entries.contains(entry.first) && entries.at(entry.first) == entry.second; });
}

}

std::string CommonDBPrefs::SaveKey() { return fmt::format("CommonDBPrefs_{}", Q7KXConfig::EnvironmentsString::From(environment)); }

CommonDBData& CommonDBPrefs::DataSet()
{
    if (!dataSet) Init(Q7KXConfig::ConfigManager::TargetEnvironment());
    return *dataSet;
}

bool CommonDBPrefs::Init(Q7KXConfig::Environment given)
{
    // Set first, since SaveKey is built from it.
    environment = given;
    const std::optional<CommonDBData> stored = PlayerPrefsUtil::GetObject<CommonDBData>(SaveKey());
    dataSet = stored.value_or(CommonDBData());
    // The marks are not among the record's described fields, so they are rebuilt from the unsent
    // list.
    dataSet->RestoreDirty(Unsent());
    return stored.has_value();
}

void CommonDBPrefs::Save()
{
    const UpdateRequest request = DataSet().GetUpdateRequestFromDirty();
    PlayerPrefsUtil::SetObject(SaveKey(), DataSet());
    SetUnsent(Joined(Unsent(), request));
    // Cleared before OnSave, because a handler that fails at once marks the keys again and a later
    // clear would wipe that out.
    DataSet().ClearDirty();
    OnSave(request);
}

void CommonDBPrefs::SendUnsent()
{
    const UpdateRequest unsent = Unsent();
    if (unsent.IsEmpty()) return;
    RestoreDirty(unsent);
    Save();
}

void CommonDBPrefs::ReplaceDataSet(const Common& record, const UpdateRequest& sentMeanwhile)
{
    // Priority rises from the record through sentMeanwhile and the unsent list to the marked
    // values. Record {a:1, b:1, c:1}, sentMeanwhile {a:2, b:2} and own {a:3} give a=3, b=2, c=1,
    // with only a marked.
    const UpdateRequest dirty = DataSet().GetUpdateRequestFromDirty(), own = Joined(Unsent(), dirty);
    UpdateRequest all = Joined(Joined({record.intDataMap, record.floatDataMap, record.stringDataMap}, sentMeanwhile), own);
    CommonDBData data = CommonDBData::Create(std::move(all.intDataMap), std::move(all.floatDataMap), std::move(all.stringDataMap));
    data.RestoreDirty(own);
    ReplaceDataSet(std::move(data));
}

void CommonDBPrefs::ReplaceDataSet(CommonDBData data)
{
    dataSet = std::move(data);
    OnReplaceData();
}

// ---- what the service has not confirmed

UpdateRequest CommonDBPrefs::Unsent()
{
    return PlayerPrefsUtil::GetObject<UpdateRequest>(SaveKey() + unsentSuffix).value_or(UpdateRequest());
}

void CommonDBPrefs::SetUnsent(const UpdateRequest& entries)
{
    if (entries.IsEmpty()) Engine::Store::Main().DeleteKey(SaveKey() + unsentSuffix);
    else PlayerPrefsUtil::SetObject(SaveKey() + unsentSuffix, entries);
}

void CommonDBPrefs::Confirm(const UpdateRequest& sent)
{
    UpdateRequest unsent = Unsent();
    RemoveEntries(unsent.intDataMap, sent.intDataMap);
    RemoveEntries(unsent.floatDataMap, sent.floatDataMap);
    RemoveEntries(unsent.stringDataMap, sent.stringDataMap);
    SetUnsent(unsent);
}

void CommonDBPrefs::ForgetChanges()
{
    // Both are needed, as ReplaceDataSet takes pending changes from the marks and from the stored
    // list.
    DataSet().ClearDirty();
    SetUnsent({});
}

}
