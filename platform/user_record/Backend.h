#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "platform/backend/ConfigManager.h"
#include "platform/backend/ServiceConfig.h"

/// The user records: for each app and account the player's social id and the sum of his purchases.
namespace Q7NPlatform::Brindle
{

inline constexpr Q7KXConfig::ServiceConfig BrindleConfig{Q7KXConfig::ConfigKey::Brindle};

struct BrindleData
{
    DESCRIBE_RECORD(BrindleData, userId, repoId, isRich, purchaseCount, purchaseSum, lastPurchaseItem, dataMap, createdAt, updatedAt,
                    lastPurchaseAt)
    std::string userId, repoId;
    bool isRich = false;
    int purchaseCount = 0;
    float purchaseSum = 0;
    std::string lastPurchaseItem;
    Engine::Json dataMap;
    std::optional<Engine::DateTime> createdAt, updatedAt, lastPurchaseAt;
};

using GlobalData = std::map<std::string, float>; // over all records of a social id

struct ReadRequest
{
    DESCRIBE_RECORD(ReadRequest, repoId, socialId)
    std::string repoId;
    std::optional<std::string> socialId;
};
using UpdateSocialRequest = ReadRequest;

struct ReadAllRequest
{
    DESCRIBE_RECORD(ReadAllRequest, socialId)
    std::optional<std::string> socialId;
};

struct UpdatePurchaseRequest
{
    DESCRIBE_RECORD(UpdatePurchaseRequest, repoId, purchaseItem, purchaseSum)
    std::string repoId, purchaseItem, purchaseSum;
};

struct ReplaceRequest
{
    DESCRIBE_RECORD(ReplaceRequest, repoId, newData)
    std::string repoId;
    BrindleData newData;
};

struct CreateResponse
{
    DESCRIBE_RECORD(CreateResponse, result, reason, user)
    std::string result, reason;
    std::optional<BrindleData> user;
};
using ReplaceResponse = CreateResponse;
using UpdatePurchaseResponse = CreateResponse;
using UpdateSocialResponse = CreateResponse;

struct ReadResponse
{
    DESCRIBE_RECORD(ReadResponse, result, reason, user)
    std::string result, reason;
    std::optional<std::vector<BrindleData>> user; // all that share the social id
};

struct ReadAllResponse
{
    DESCRIBE_RECORD(ReadAllResponse, result, reason, response)
    std::string result, reason;
    std::optional<GlobalData> response;
};

/// Each call gives the service's reply, whatever that says, or nothing. Requests and replies hold social ids, and are not logged.
struct Backend
{
    template <class T> using Reply = Engine::Task<std::optional<T>>;

    static Reply<CreateResponse> Create(std::string apiKey);
    static Reply<ReadResponse> Read(std::string apiKey, const ReadRequest& request);
    static Reply<ReadAllResponse> ReadAll(std::string apiKey, const ReadAllRequest& request);
    static Reply<ReplaceResponse> Replace(std::string apiKey, const ReplaceRequest& request);
    static Reply<UpdatePurchaseResponse> UpdatePurchase(std::string apiKey, const UpdatePurchaseRequest& request);
    static Reply<UpdateSocialResponse> UpdateSocial(std::string apiKey, const UpdateSocialRequest& request);
};

}
