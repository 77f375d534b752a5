#pragma once

#include "engine/core/Event.h"
#include "platform/account/TalvorHelper.h"
#include "platform/cloud_save/Backend.h"
#include "platform/cloud_save/IDataConflictResolver.h"

namespace Q7NPlatform::Lustrane
{

NAMED_ENUM(SyncResult, Success, Fail, NotAllowed)

}

template <> struct Engine::Neutral<Q7NPlatform::Lustrane::SyncResult>
{
    static auto Value() { return Q7NPlatform::Lustrane::SyncResult::Fail; }
};

namespace Q7NPlatform::Lustrane
{

namespace Extern
{
struct LustraneExtern;
}

struct SyncOutcome
{
    SyncResult result = SyncResult::Fail;
    ResolveDataConflictResult conflict = ResolveDataConflictResult::None;

    bool operator==(const SyncOutcome&) const = default;
};

struct UploadClientDataParam
{
    std::string dataConverterKey;
    int index = DataConverterBase::OnlyIndex;
};

/// Keeps the device's state and the cloud's copy together: compares them after each login (LustraneLogin.cpp), uploads changes
/// (LustraneHelper.cpp), and moves whole snapshots (LustraneSnapshots.cpp). It tries nothing again by itself before the next login.
///
/// Uploads go on after a sync that has failed, since the service refuses those of a device that has not synced last. While the player has
/// still to choose between two copies there are none, also over a restart: they would replace the other one unseen. The cloud's data is
/// checked first, and then written in one frame with its stamp and, in a duplicate login, with the account's credentials.
class LustraneHelper
{
    using LoginResult = Talvor::LoginResult;
    using LoginType = Talvor::LoginBridge::TYPE;
    using DuplicateResult = Talvor::ResolveDuplicateLoginResult;

public:
    [[clang::no_destroy]] static inline Engine::Event<> OnSuccessDataSync;
    [[clang::no_destroy]] static inline Engine::Event<SyncResult, ResolveDataConflictResult> OnCompleteDataSync; // after that one
    [[clang::no_destroy]] static inline Engine::Event<UploadFailReason> OnFailUploadData;

    static void AddDataConverter(Engine::Ref<DataConverterBase> dataConverter); // of two with one key the first stays
    static void SetDataConflictResolver(Engine::Ref<IDataConflictResolver> resolver);

    /// A device that has synced once goes on doing so without a social login.
    static bool UseAlwaysSync();
    static void SetUseAlwaysSync(bool value);
    static bool IsAllowedDataSync();
    static bool IsReadyToSync() { return Talvor::TalvorHelper::IsReady() && IsDataObjectReady(); }
    static bool IsSyncInitialized() { return isSyncInitialized; } // a sync that was allowed has ended, however
    /// The service has another copy, and the player could not be asked in the last sync, or has gone on with another device since.
    static bool HasOpenConflict() { return hasOpenConflict; }
    /// The line broke before the last sync could tell.
    static bool WasCutOff() { return wasCutOff; }
    static inline bool WasPostponed = false; // he has closed the question, since this was set to false
    static bool HasUnchosenCopy(); // in the cloud, beside the device's; until the player has chosen

    // What comes of an upload shows in the stamp and in OnFailUploadData.
    static void UploadClientData(std::string dataConverterKey, int index) { UploadClientData({std::move(dataConverterKey), index}); }
    static void UploadClientData(const UploadClientDataParam& param);
    static void UploadClientDatas(const std::vector<UploadClientDataParam>& paramArr);

    /// From then on the service takes uploads from this device alone.
    static Backend::Reply<UpdateDeviceIdResult> UpdateDeviceId() { return UpdateDeviceId(Talvor::TalvorHelper::SessionKey()); }

    static Engine::Task<SyncResult> SyncWithInitLoginResult(LoginResult result, LoginType type);
    static Engine::Task<SyncResult> SyncWithSocialLoginResult(LoginResult result, LoginType type);
    static Engine::Task<SyncOutcome> Sync(); // raises no event

    // The player's identity belongs to another account than the device's: see DuplicateLoginResolver.
    static bool IsReadyToResolveDuplicateLogin();
    /// The device's data is another player's if it was synced, and he has come to it only by signing in just now.
    static bool IsDevicesDataHis();
    static Engine::Task<DuplicateResult> ResolveDuplicateLogin(std::string clientUserId, std::string clientSessionKey,
                                                               std::string serverUserId, std::string serverSessionKey);
    static bool SaveTempServerDataToClient();

    static void Init(); // the program's start calls it

private:
    friend Extern::LustraneExtern;
    friend class DuplicateLoginResolver;

    struct ServerCopy
    {
        DataObjects objects;
        std::string lastUpdatedAt;
    };

    static std::string DeviceId();
    static std::string LastUpdatedAt(); // the stamp of the copy that this device knows
    static void SetLastUpdatedAt(std::string_view value);
    static void SetHasUnchosenCopy(bool value);
    static bool IsDataObjectReady();
    static Backend::Reply<UpdateDeviceIdResult> UpdateDeviceId(std::string sessionKey);

    static bool MayUpload(std::string_view caller);
    static Engine::Task<> UploadClientDatasInternal(std::vector<UploadClientDataParam> paramArr, std::string caller);
    static void HandleUpdateDataResponse(const std::optional<UpdateDataResult>& result, std::string_view caller);
    static void InvokeUploadClientData(const std::vector<UploadClientDataParam>& paramArr);

    // A snapshot that cannot be made whole is absent.
    static int GetAllDataKeyCounts();
    static std::optional<DataObjects> GetAllClientDataObjects();
    static std::optional<JsonDatas> SerializeAllClientData();
    static std::optional<DataObjects> DeserializeWithDataObjects(const std::optional<JsonDatas>& jsonDatas);
    static Engine::Ref<DataObjectBase> ConvertJsonDataToDataObject(const std::string& dataKey, const std::string& jsonStr);
    static bool CanSaveToClient(const DataObjects& dataObjects);
    static bool SaveToClient(const DataObjects& dataObjects);
    static bool TakeServerCopy(const ServerCopy& copy);
    static bool SaveExternalDataToClient(const JsonDatas& requestedData);
    static Backend::Reply<LoadDataIfNotEqualResult> LoadDataIfNotEqual(std::string sessionKey, std::string lastUpdatedAt);
    static Engine::Task<bool> ReplaceDataIfNotEqual();

    static Engine::Task<SyncResult> SyncAfterLogin(LoginResult result, LoginType type, std::string name, std::string logPrefix);
    static bool CheckDataSyncAllowed();
    static Engine::Task<SyncOutcome> ProcessLoginResult(LoginResult result, LoginType type, std::string logPrefix);
    static Engine::Task<SyncOutcome> ProcessSuccessfulLogin();
    static void ProcessSyncResults(SyncOutcome outcome);
    static Engine::Task<SyncOutcome> HandleSyncConflictAsync(LoadDataIfNotEqualResult result);
    static Engine::Task<SyncOutcome> ResolveConflict(DataObjects clientData, ServerCopy server);
    static Engine::Task<bool> RegisterDevice(std::string sessionKey);
    static Engine::Task<bool> LeaveDataToItsOwner();
    static Engine::Task<bool> WaitUntilReadyToSync();
    static Engine::Task<bool> WaitUntilReadyToResolveConflict();
    static void OnCompleteResolveDuplicateLoginFromTalvor(bool isSuccess, DuplicateResult resolveResult);

    [[clang::no_destroy]] static inline Engine::OrderedMap<std::string, Engine::Ref<DataConverterBase>> dataConverters;
    [[clang::no_destroy]] static inline Engine::Ref<IDataConflictResolver> dataConflictResolver;
    [[clang::no_destroy]] static inline std::optional<ServerCopy> tempServerDataObjects; // chosen, and not yet written
    static inline DuplicateResult tempResolveDuplicateLoginResult = DuplicateResult::Error;
    static inline bool isSyncInitialized = false, hasOpenConflict = false, wasCutOff = false;
};

}
