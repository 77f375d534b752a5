#pragma once

#include "engine/core/OrderedMap.h"
#include "platform/backend/ConfigManager.h"
#include "platform/backend/Result.h"
#include "platform/backend/ServiceConfig.h"

/// The cloud save. Its service keeps for each account some JSON texts by key, the device that may change them, and a stamp.
namespace Q7NPlatform::Lustrane
{

inline constexpr Q7KXConfig::ServiceConfig LustraneConfig{Q7KXConfig::ConfigKey::Lustrane};

using JsonDatas = Engine::OrderedMap<std::string, std::string>; // by data key

struct LoadDataParam
{
    DESCRIBE_RECORD(LoadDataParam, deviceId, lastUpdatedAt)
    std::string deviceId, lastUpdatedAt;
};

struct LoadDataIfNotEqualParam
{
    DESCRIBE_RECORD(LoadDataIfNotEqualParam, deviceId, lastUpdatedAt, keyCounts)
    std::string deviceId, lastUpdatedAt;
    int keyCounts = 0;
};

struct ReplaceDataIfNotEqualParam
{
    DESCRIBE_RECORD(ReplaceDataIfNotEqualParam, deviceId, lastUpdatedAt, clientData)
    std::string deviceId, lastUpdatedAt;
    JsonDatas clientData;
};

struct UpdateDataParam
{
    DESCRIBE_RECORD(UpdateDataParam, deviceId, maps)
    std::string deviceId;
    JsonDatas maps;
};

struct UpdateDeviceIdParam
{
    DESCRIBE_RECORD(UpdateDeviceIdParam, deviceId)
    std::string deviceId;
};

struct UpdateDeviceIdResult
{
    DESCRIBE_RECORD(UpdateDeviceIdResult, result, reason)
    std::string result, reason;

    std::string ToString() const { return fmt::format("result:{}|reason:{}", result, reason); }
};

struct UpdateDataResult
{
    DESCRIBE_RECORD(UpdateDataResult, result, reason, lastUpdatedAt)
    std::string result, reason, lastUpdatedAt;

    std::string ToString() const { return fmt::format("result:{}|reason:{}|lastUpdatedAt:{}", result, reason, lastUpdatedAt); }
};
using ReplaceDataIfNotEqualResult = UpdateDataResult;

struct LoadDataResult
{
    DESCRIBE_RECORD(LoadDataResult, result, reason, isEqual, lastUpdatedAt, serverData)
    std::string result, reason;
    bool isEqual = false; // the service has this device, its stamp and its number of keys
    std::string lastUpdatedAt;
    std::optional<JsonDatas> serverData;

    std::string ToString() const;
};
using LoadDataIfNotEqualResult = LoadDataResult;

NAMED_ENUM(UploadFailReason, SessionExpired, ServerUpdateFail, NeedUpdateClient, NeedHelpContact, Unknown)

struct Constants
{
    // The words of a reply's result.
    static constexpr std::string_view Success = "success", Failure = "failure", FirstSync = "firstSync", NoNeed = "No Need for Data Sync";

    static UploadFailReason ReasonStrToUploadFailReason(std::string_view reason);
};

/// Each call gives the service's reply, whatever that says, or nothing. What the player has saved is never logged.
struct Backend
{
    template <class T> using Reply = Engine::Task<std::optional<T>>;

    static Reply<LoadDataResult> LoadData(std::string apiKey, const LoadDataParam& param);
    static Reply<LoadDataIfNotEqualResult> LoadDataIfNotEqual(std::string apiKey, const LoadDataIfNotEqualParam& param);
    static Reply<ReplaceDataIfNotEqualResult> ReplaceDataIfNotEqual(std::string apiKey, const ReplaceDataIfNotEqualParam& param);
    static Reply<UpdateDataResult> UpdateData(std::string apiKey, const UpdateDataParam& param);
    static Reply<UpdateDeviceIdResult> UpdateDeviceId(std::string apiKey, const UpdateDeviceIdParam& param);
};

}
