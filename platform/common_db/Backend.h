#pragma once

#include "engine/core/Describe.h"
#include "platform/backend/ConfigManager.h"
#include "platform/backend/ServiceConfig.h"

/// The common user record: a few values of each account that other players get to see, such as its picture.
namespace Q7NPlatform::CommonDB
{

inline constexpr Q7KXConfig::ServiceConfig CommonDBConfig{Q7KXConfig::ConfigKey::CommonDB};

template <class T> using DataMap = std::map<std::string, T>;

struct UpdateRequest
{
    DESCRIBE_RECORD(UpdateRequest, intDataMap, floatDataMap, stringDataMap)
    DataMap<int> intDataMap;
    DataMap<float> floatDataMap;
    DataMap<std::string> stringDataMap;

    bool IsEmpty() const { return intDataMap.empty() && floatDataMap.empty() && stringDataMap.empty(); }
    bool operator==(const UpdateRequest&) const = default;
};
using ReplaceRequest = UpdateRequest; // with all entries, not only those that have changed

struct Common
{
    DESCRIBE_RECORD(Common, userId, intDataMap, floatDataMap, stringDataMap)
    std::string userId;
    DataMap<int> intDataMap;
    DataMap<float> floatDataMap;
    DataMap<std::string> stringDataMap;
};

struct ReadResponse
{
    DESCRIBE_RECORD(ReadResponse, result, reason, common)
    std::string result, reason;
    std::optional<Common> common; // as it is afterwards

    bool IsSuccess() const { return result == "success"; }
};
using CreateResponse = ReadResponse;
using ReplaceResponse = ReadResponse;
using UpdateResponse = ReadResponse;

/// Each call gives the service's reply, whatever that says, or nothing.
struct Backend
{
    template <class T> using Reply = Engine::Task<std::optional<T>>;

    static Reply<CreateResponse> Create(std::string apiKey);
    static Reply<ReadResponse> Read(std::string apiKey);
    static Reply<ReplaceResponse> Replace(std::string apiKey, const ReplaceRequest& request);
    static Reply<UpdateResponse> Update(std::string apiKey, const UpdateRequest& request);
};

}
