/*
 * Keeps the registered converters and the sync settings in the device's store, and uploads changed
 * pieces of state. An upload has to pass MayUpload; then the converters make its texts, they go
 * out in one UpdateData call, and HandleUpdateDataResponse keeps the new stamp or raises
 * OnFailUploadData. A converter must be added before its key is uploaded, and a sync that was
 * allowed must have ended, since isSyncInitialized holds uploads back until then. Listeners of
 * LustraneExtern get texts made separately, whatever becomes of the upload.
 */
#include "platform/cloud_save/LustraneHelper.h"

#include "engine/core/Encoding.h"
#include "engine/core/Program.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/cloud_save/LustraneExtern.h"
#include "platform/core/PlayerPrefsUtil.h"

namespace Q7NPlatform::Lustrane
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger, Engine::Ref, Engine::Task, Talvor::TalvorHelper;

namespace
{

constexpr std::string_view deviceIdKey = "ZIV_DEVICE_ID", lastUpdatedAtKey = "LUSTRANE_LAST_UPDATED_AT",
                           alwaysSyncKey = "LUSTRANE_USE_ALWAYS_SYNC", unchosenCopyKey = "LUSTRANE_HAS_UNCHOSEN_COPY", notStored = "NONE";

const Engine::AtStart namesTheDevice(Engine::StartStage::CodeLoaded, LustraneHelper::Init);

}

void LustraneHelper::Init()
{
    // A new id is made just when the store has none, so it stays the same from one start to the
    // next. With a new one at each start the service would take this device for another and refuse
    // its uploads.
    if (DeviceId() == notStored) Engine::Store::Main().SetString(deviceIdKey, fmt::format("{0}_DEVICEID", Engine::NewGuid()));
    // The handler keeps the player's answer until ProcessLoginResult takes it.
    TalvorHelper::OnCompleteResolveDuplicateLogin.Add(OnCompleteResolveDuplicateLoginFromTalvor);
}

void LustraneHelper::AddDataConverter(Ref<DataConverterBase> dataConverter)
{
    if (!Assertion::Check(bool(dataConverter), "LustraneHelper.AddDataConverter dataConverter is null")) return;
    const std::string key = dataConverter->Key();
    if (dataConverters.Contains(key)) Q7NLogger::LogError("LustraneHelper.AddDataConverter there is a converter for {} already", key);
    else dataConverters[key] = std::move(dataConverter);
}

void LustraneHelper::SetDataConflictResolver(Ref<IDataConflictResolver> resolver)
{
    // A null is reported but still stored; the code that asks the resolver checks for it first.
    Assertion::Check(bool(resolver), "LustraneHelper.SetDataConflictResolver resolver is null");
    dataConflictResolver = std::move(resolver);
}

// ---- the device

std::string LustraneHelper::DeviceId() { return Engine::Store::Main().GetString(deviceIdKey, notStored); }
std::string LustraneHelper::LastUpdatedAt() { return Engine::Store::Main().GetString(lastUpdatedAtKey, notStored); }
bool LustraneHelper::UseAlwaysSync() { return Core::PlayerPrefsUtil::GetBool(alwaysSyncKey); }
void LustraneHelper::SetUseAlwaysSync(bool value) { Core::PlayerPrefsUtil::SetBool(alwaysSyncKey, value); }
bool LustraneHelper::HasUnchosenCopy() { return Core::PlayerPrefsUtil::GetBool(unchosenCopyKey); }
void LustraneHelper::SetHasUnchosenCopy(bool value) { Core::PlayerPrefsUtil::SetBool(unchosenCopyKey, value); }

void LustraneHelper::SetLastUpdatedAt(std::string_view value)
{
    Q7NLogger::Log("--------- Lustrane :: set LastUpdatedAt : {}", value);
    Engine::Store::Main().SetString(lastUpdatedAtKey, value);
}

bool LustraneHelper::IsAllowedDataSync()
{
    return UseAlwaysSync() || LustraneConfig.Values().useAnonymousSync || TalvorHelper::IsSocialLoggedIn();
}

bool LustraneHelper::IsDataObjectReady()
{
    // The search stops at the first converter that is not ready, so the log names that one even if
    // others are late too. With no converters at all the answer is true.
    const auto late = std::ranges::find_if(dataConverters, [](const auto& entry) { return !entry.second->IsReadyToSync(); });
    if (late != dataConverters.end()) Q7NLogger::Log("Lustrane :: {} is false", late->first);
    return late == dataConverters.end();
}

Backend::Reply<UpdateDeviceIdResult> LustraneHelper::UpdateDeviceId(std::string sessionKey)
{
    return Backend::UpdateDeviceId(std::move(sessionKey), {DeviceId()});
}

// ---- uploads

void LustraneHelper::UploadClientData(const UploadClientDataParam& param)
{
    Assertion::Check(!param.dataConverterKey.empty(), "LustraneHelper.UploadClientData dataConverterKey is null or empty");
    UploadClientDatasInternal({param}, "UploadClientDataInternal").Start();
    InvokeUploadClientData({param});
}

void LustraneHelper::UploadClientDatas(const std::vector<UploadClientDataParam>& paramArr)
{
    UploadClientDatasInternal(paramArr, "UploadClientDatasInternal").Start();
    InvokeUploadClientData(paramArr);
}

bool LustraneHelper::MayUpload(std::string_view caller)
{
    // Both flags are worked out before the test so that the log can show which one was missing.
    // The later tests are reached only when a sync has ended and the login and the converters are
    // ready.
    if (const bool isReady = IsReadyToSync(); !isSyncInitialized || !isReady)
        Q7NLogger::Log(Engine::Format("LustraneHelper :: {2} : not ready : {0} / {1}", isSyncInitialized, isReady, caller));
    else if (!IsAllowedDataSync()) Q7NLogger::Log("LustraneHelper :: if you want sync, you'll need a social login");
    else if (HasUnchosenCopy()) Q7NLogger::Log("LustraneHelper :: {} : the cloud has another copy, and nobody has chosen yet", caller);
    else return true;
    return false;
}

Task<> LustraneHelper::UploadClientDatasInternal(std::vector<UploadClientDataParam> paramArr, std::string caller)
{
    Q7NLogger::Log("LustraneHelper :: {}", caller);
    if (!MayUpload(caller)) co_return;

    // The batch goes out whole or not at all: an unknown key or an object that could not be made
    // ends the upload before anything is sent. Nothing is awaited while the texts are collected,
    // so they all show the state of one moment.
    UpdateDataParam update{.deviceId = DeviceId()};
    for (const auto& [key, index] : paramArr)
    {
        Q7NLogger::Log("LustraneHelper :: converter_key : {0} / idx : {1}", key, index);
        const Ref<DataConverterBase>* converter = dataConverters.Find(key);
        if (!Assertion::Check(converter, "LustraneHelper.UploadClientDataInternal dataConverter is null")) co_return;
        const Ref<DataObjectBase> data = (*converter)->LoadFromClientWithSetAdditionalInfo(index);
        if (!Assertion::Check(bool(data), "LustraneHelper.UploadClientDataInternal dataObject is null")) co_return;
        // Indices 0 and 1 of one converter give two keys and may go together. The same converter
        // and index twice would give one key, and the second text would replace the first.
        if (update.maps.Contains(data->Key)) co_return Q7NLogger::LogWarning("LustraneHelper :: {} : {} is named twice", caller, data->Key);
        update.maps[data->Key] = data->ToJsonStr();
    }
    HandleUpdateDataResponse(co_await Backend::UpdateData(TalvorHelper::SessionKey(), update), caller);
}

// Without a reply neither the stamp changes nor OnFailUploadData is raised. A result that is
// neither success nor failure is just logged.
void LustraneHelper::HandleUpdateDataResponse(const std::optional<UpdateDataResult>& result, std::string_view caller)
{
    if (!Assertion::Check(result.has_value(), "LustraneHelper.UploadClientDataInternal result is null")) return;
    Q7NLogger::Log("LustraneHelper :: {} : UpdateData response : {} / {}", caller, result->result, result->reason);
    // The stamp must follow the device's own upload. With the old one the next sync would find a
    // difference and take this upload for another copy.
    if (result->result == Constants::Success) SetLastUpdatedAt(result->lastUpdatedAt);
    if (result->result != Constants::Failure) return;
    const UploadFailReason reason = Constants::ReasonStrToUploadFailReason(result->reason);
    // Set before the event, so its listeners can already ask HasOpenConflict. Other reasons leave
    // an earlier conflict standing; the next sync or duplicate login clears it.
    hasOpenConflict |= reason == UploadFailReason::SessionExpired; // another device has synced since
    OnFailUploadData(reason);
}

// Unlike the upload, this passes over an unknown key or a failed object and still reports the
// rest. With no listeners it returns before any converter has to work.
void LustraneHelper::InvokeUploadClientData(const std::vector<UploadClientDataParam>& paramArr)
{
    if (!Extern::LustraneExtern::OnUploadClientData.HasListeners()) return;
    JsonDatas texts;
    for (const auto& [key, index] : paramArr)
        if (const Ref<DataConverterBase>* converter = dataConverters.Find(key))
            if (const Ref<DataObjectBase> data = (*converter)->LoadFromClientWithSetAdditionalInfo(index))
                Engine::Guard([&] { texts[data->Key] = data->ToJsonStr(); });
    Extern::LustraneExtern::OnUploadClientData(texts);
}

}
