/*
 * Carries the player's saved data between the device's converters, a snapshot of data objects held
 * by key, and the JSON texts that the cloud service exchanges. Upwards, each converter's indices
 * are loaded into a snapshot, turned into text and sent; downwards, texts or a held server copy
 * become objects again and are written through their converters. A snapshot that can't be read in
 * full is given up rather than passed on in part. The stamp from the service is stored only after
 * the matching step has succeeded, so a failed step leaves the old one.
 */
#include "foundation/logging/Q7NLogger.h"
#include "platform/cloud_save/LustraneHelper.h"

namespace Q7NPlatform::Lustrane
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger, Engine::Guard, Engine::Ref, Engine::Task, Talvor::TalvorHelper;

// A second object with the same key throws instead of replacing the first, which would drop data
// from the snapshot unnoticed.
static void AddToSnapshot(DataObjects& snapshot, const Ref<DataObjectBase>& data)
{
    if (snapshot.Contains(data->Key)) throw std::invalid_argument("two data objects have the key " + data->Key);
    snapshot[data->Key] = data;
}

// ---- from the device

int LustraneHelper::GetAllDataKeyCounts()
{
    // Counts indices, not converters: one converter with 3 indices and one with 1 give 4.
    // LoadDataIfNotEqual sends this sum beside the stamp.
    return Guard([]
    {
        int count = 0;
        for (const auto& [key, converter] : dataConverters) count += int(converter->GetAllClientDataIndices().size());
        return count;
    });
}

std::optional<DataObjects> LustraneHelper::GetAllClientDataObjects()
{
    return Guard([]() -> std::optional<DataObjects>
    {
        DataObjects snapshot;
        for (const auto& [key, converter] : dataConverters)
            for (const int index : converter->GetAllClientDataIndices())
            {
                const Ref<DataObjectBase> data = converter->LoadFromClientWithSetAdditionalInfo(index);
                // One object that fails to load voids the whole snapshot, since a gap would look
                // like data the player doesn't have.
                if (!data) return std::nullopt;
                AddToSnapshot(snapshot, data);
            }
        return snapshot;
    });
}

std::optional<JsonDatas> LustraneHelper::SerializeAllClientData()
{
    const std::optional<DataObjects> snapshot = GetAllClientDataObjects();
    // No value means that reading failed; a device without data gives an empty map instead.
    // Callers must keep the two apart.
    if (!snapshot) return std::nullopt;
    return Guard([&]
    {
        JsonDatas texts;
        for (const auto& [key, data] : *snapshot) texts[key] = data->ToJsonStr();
        return std::optional(texts);
    });
}

// ---- into the device

Ref<DataObjectBase> LustraneHelper::ConvertJsonDataToDataObject(const std::string& dataKey, const std::string& jsonStr)
{
    Assertion::Check(!dataKey.empty(), "LustraneHelper.ConvertJsonDataToDataObject dataKey is null or empty");
    Assertion::Check(!jsonStr.empty(), "LustraneHelper.ConvertJsonDataToDataObject jsonStr is null or empty");
    // The whole key is tried first, so a converter with a single object is found by its plain name
    // and gets OnlyIndex.
    if (const auto* converter = dataConverters.Find(dataKey))
        return (*converter)->LoadFromJsonStrWithSetAdditionalInfo(jsonStr, DataConverterBase::OnlyIndex);

    // Otherwise the name ends at the first '@' and the index at the next one or at the end:
    // "maps@3@x" gives converter "maps" and index 3. Without an '@' the name is the whole key
    // again, which was not found above, so the method returns before the index is read.
    const size_t at = dataKey.find('@');
    const auto* converter = dataConverters.Find(dataKey.substr(0, at));
    if (!converter) return nullptr;
    const std::string_view rest = std::string_view(dataKey).substr(at + 1);
    if (int index = 0; Engine::FromText(index, rest.substr(0, rest.find('@'))))
        return (*converter)->LoadFromJsonStrWithSetAdditionalInfo(jsonStr, index);
    Assertion::Check(false, fmt::format("LustraneHelper.ConvertJsonDataToDataObject exception {} has no index", dataKey));
    Q7NLogger::LogWarning("LustraneHelper : ConvertJsonDataToDataObject exception {} has no index", dataKey);
    return nullptr;
}

std::optional<DataObjects> LustraneHelper::DeserializeWithDataObjects(const std::optional<JsonDatas>& jsonDatas)
{
    if (!Assertion::Check(jsonDatas.has_value(), "LustraneHelper.ConvertJsonDataToDataObject jsonDatas is null")) return std::nullopt;
    return Guard([&]
    {
        DataObjects snapshot;
        // A key that yields no object is left out and the rest go on, unlike on the device side,
        // where one failed load voids the snapshot.
        for (const auto& [key, text] : *jsonDatas)
            if (const Ref<DataObjectBase> data = ConvertJsonDataToDataObject(key, text)) AddToSnapshot(snapshot, data);
        return std::optional(snapshot);
    });
}

bool LustraneHelper::CanSaveToClient(const DataObjects& dataObjects)
{
    // An empty map passes this part, so readiness alone decides then. Readiness is not asked for
    // when a converter is missing.
    const auto hasConverter = [](const auto& entry) { return dataConverters.Contains(entry.second->ConverterKey); };
    return Assertion::Check(std::ranges::all_of(dataObjects, hasConverter) && IsDataObjectReady(),
                            "SaveToClient :: a converter is missing or not ready");
}

bool LustraneHelper::SaveToClient(const DataObjects& dataObjects)
{
    return Guard([&]
    {
        // Everything is checked before the first change, so a missing converter can't leave the
        // device half written.
        if (!CanSaveToClient(dataObjects)) return false;
        // Each converter is called, even one with no object in the map, and all of them before the
        // first write, so that this step can't undo an object already written.
        for (const auto& [key, converter] : dataConverters) converter->ClearDataBeforeSaveToClient(dataObjects);
        // The lookup goes by ConverterKey, not by the object's own key, because several objects
        // with different indices can share one converter.
        for (const auto& [key, data] : dataObjects) dataConverters[data->ConverterKey]->SaveToClient(*data);
        return true;
    });
}

/// With the old stamp, a write that has failed is noticed at the next login.
bool LustraneHelper::TakeServerCopy(const ServerCopy& copy)
{
    // On failure both the stamp and the flag stay as they were.
    if (!SaveToClient(copy.objects)) return false;
    SetLastUpdatedAt(copy.lastUpdatedAt);
    SetHasUnchosenCopy(false);
    return true;
}

bool LustraneHelper::SaveTempServerDataToClient()
{
    // The copy is taken out before it is written, so it can be used once: a second call finds
    // nothing and returns false, even if the first write failed.
    const std::optional<ServerCopy> copy = std::exchange(tempServerDataObjects, std::nullopt);
    if (!copy) Q7NLogger::Log("SaveToClient :: dataObjects is null");
    return copy && TakeServerCopy(*copy);
}

bool LustraneHelper::SaveExternalDataToClient(const JsonDatas& requestedData)
{
    const std::optional<DataObjects> snapshot = DeserializeWithDataObjects(requestedData);
    // Goes straight to SaveToClient, not through TakeServerCopy, so the stamp and the
    // unchosen-copy flag keep their values.
    return snapshot && SaveToClient(*snapshot);
}

// ---- the service

Backend::Reply<LoadDataIfNotEqualResult> LustraneHelper::LoadDataIfNotEqual(std::string sessionKey, std::string lastUpdatedAt)
{
    Assertion::Check(!sessionKey.empty(), "LustraneHelper.LoadDataIfNotEqual sessionKey is null or empty");
    Assertion::Check(!lastUpdatedAt.empty(), "LustraneHelper.LoadDataIfNotEqual lastUpdatedAt is null or empty");
    // The stamp is moved into param here, which is why the log below reads it from there.
    const LoadDataIfNotEqualParam param{DeviceId(), std::move(lastUpdatedAt), GetAllDataKeyCounts()};
    Q7NLogger::Log("------ Lustrane :: LoadDataIfNotEqualParam : deviceId : {0} / lastUpdatedAt : {1} / keyCounts : {2}", param.deviceId,
                   param.lastUpdatedAt, param.keyCounts);
    return Backend::LoadDataIfNotEqual(std::move(sessionKey), param);
}

Task<bool> LustraneHelper::ReplaceDataIfNotEqual()
{
    Q7NLogger::Log("LustraneHelper :: ReplaceDataIfNotEqual");
    SetHasUnchosenCopy(false); // the device's is chosen: should the line fail now, the next upload carries it out
    if (!co_await WaitUntilReadyToSync())
    {
        Q7NLogger::Log("LustraneHelper :: ReplaceDataIfNotEqual Fail. IsReady is false");
        co_return false;
    }
    // Read after the wait, so the upload holds what the device has once syncing is possible, not
    // what it had at the call.
    const std::optional<JsonDatas> clientData = SerializeAllClientData();
    if (!clientData) co_return false; // sent, it would empty the cloud

    const auto reply = co_await Backend::ReplaceDataIfNotEqual(TalvorHelper::SessionKey(), {DeviceId(), LastUpdatedAt(), *clientData});
    if (!Assertion::Check(reply.has_value(), "LustraneHelper.ReplaceDataIfNotEqual replaceDataResult is null")) co_return false;
    Q7NLogger::Log("LustraneHelper :: ReplaceDataIfNotEqual : replace response : {} / {}", reply->result, reply->reason);
    // Success brings a new stamp. NoNeed also counts as done but keeps the present one; any other
    // result returns false with the stamp unchanged.
    if (reply->result == Constants::Success) SetLastUpdatedAt(reply->lastUpdatedAt);
    else if (reply->result == Constants::NoNeed) Q7NLogger::Log("LustraneHelper :: {} , {}", reply->result, reply->reason);
    else co_return false;
    co_return true;
}

}
