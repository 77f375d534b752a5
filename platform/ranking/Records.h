/*
 * Describes what is exchanged with the ranking service: seasons, groups, replies and requests. A
 * request type carries its path and the type of its reply, so code that sends one can take both
 * from the type alone. The replies about a group share GroupResponse and add the members under a
 * name of their own. A group and its season are tied by the ranking id and the season number,
 * which UniqueId joins into one text. The DESCRIBE lists name the members of each type, so a new
 * member has to be entered there as well.
 */
#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/OrderedMap.h"
#include "platform/backend/Result.h"
#include "platform/common_db/PublicUser.h"

/// The ranking service puts those who join a season into small groups, which compete for rewards.
namespace Q7NPlatform::Merrik
{

using Talvor::Q7KXCommon::Q7KXResponse;
// Sorted by the text of the key, so "10" comes before "2"; do not take the order of iteration for
// the order of tiers.
template <class T> using Map = std::map<std::string, T>;

/// One member of a group.
struct LeaderboardValue : CommonDB::PublicUser
{
    DESCRIBE(LeaderboardValue, CommonDB::PublicUser, score)
public:
    int score = 0;
};

/// By "name|whatever", in the order of rank.
using Members = Engine::OrderedMap<std::string, LeaderboardValue>;
using Reward = Engine::OrderedMap<std::string, int>; // how many of each item
using RewardsByRank = Engine::OrderedMap<std::string, Reward>; // "1", "2", …

// Both documents build their key here, so a group and its season give equal texts when id and
// number agree: "cup" and 3 make "cup-3".
inline std::string UniqueId(const std::string& rankingId, int seasonNumber) { return fmt::format("{}-{}", rankingId, seasonNumber); }

/// A season.
struct RankingDocument
{
    // Holds less than a race document has: the dummies' entry time, scores and counts and the
    // scheduler have no member here.
    DESCRIBE_RECORD(RankingDocument, rankingId, seasonNumber, rankingType, rewardInfo, groupSizeInfo, tierClassificationInfo, tierGroupMap,
                    tierGroupCapacityMap, startTime, endTime, lastTimeToJoin, lastTimeToCreateTable, metaData, isAlive, isJoinable)
    std::string rankingId;
    int seasonNumber = 0;
    std::string rankingType; // "rush", "race"
    RewardsByRank rewardInfo;
    Map<int> groupSizeInfo; // by tier
    // One fewer than the tiers: 60, 100, 150 and 300 part five of them.
    std::vector<int> tierClassificationInfo; // the levels that part the tiers, the lowest first
    Map<std::string> tierGroupMap;
    Map<int> tierGroupCapacityMap;
    Engine::DateTime startTime, endTime, lastTimeToJoin, lastTimeToCreateTable;
    // Left as raw JSON, so whoever reads it must know the form. A race puts its goal, the dummies'
    // step sizes and the level needed for the reward in it.
    Engine::Json metaData;
    bool isAlive = false, isJoinable = false;

    std::string rankingUniqueId() const { return UniqueId(rankingId, seasonNumber); }
};

struct GroupDocument
{
    DESCRIBE_RECORD(GroupDocument, _id, rankingId, seasonNumber, groupSize, leaderboard, nameInfo, tier, rewardInfo, createdAt, updatedAt,
                    isOver, remainingTime)
    std::string _id, rankingId;
    int seasonNumber = 0, groupSize = 0;
    // Absent and empty are different states here, so test for presence before reading it.
    std::optional<Members> leaderboard;
    Map<std::string> nameInfo;
    // A number here, while RegisterParam sends the tier as text and the maps of a season use text
    // keys.
    int tier = 0;
    RewardsByRank rewardInfo;
    Engine::DateTime createdAt, updatedAt;
    bool isOver = false;
    int remainingTime = 0; // seconds

    std::string rankingUniqueId() const { return UniqueId(rankingId, seasonNumber); }
};

// ---- replies

/// The members have a name of its own in each reply.
struct GroupResponse : Q7KXResponse
{
    // The remaining time and the end stand here as well as in the group, so they can be read even
    // when no group is given.
    DESCRIBE(GroupResponse, Q7KXResponse, group, remainingTime, isOver)
public:
    std::optional<GroupDocument> group;
    int remainingTime = 0; // seconds
    bool isOver = false;
};

/// What stands as the reason when a refusal gives none, or null. An empty one means that the service itself has failed.
constexpr const char* NoReason = "none";

struct RegisterResult : GroupResponse
{
    DESCRIBE(RegisterResult, GroupResponse, rankingGroup)
public:
    // Set in the body because the member belongs to a base. It gives a fresh result the reason
    // "none", which keeps it apart from the empty reason of a failed service.
    RegisterResult() { reason = NoReason; }
    std::optional<Members> rankingGroup;
};

struct GetMyGroupResult : GroupResponse
{
    DESCRIBE(GetMyGroupResult, GroupResponse, ranking)
public:
    std::optional<Members> ranking;
};

struct SubmitResult : GroupResponse
{
    DESCRIBE(SubmitResult, GroupResponse, rankings)
public:
    // The members of one group, although GetRankingsResult uses the same name for a list of
    // seasons.
    std::optional<Members> rankings;
};

struct GetRankingsResult : Q7KXResponse
{
    DESCRIBE(GetRankingsResult, Q7KXResponse, rankings)
public:
    std::optional<std::vector<RankingDocument>> rankings;
};

struct ReceiveRewardResponse : Q7KXResponse
{
    DESCRIBE(ReceiveRewardResponse, Q7KXResponse, reward)
public:
    // The same start as in RegisterResult, so a refusal to pay out without a reason also reads
    // "none".
    ReceiveRewardResponse() { reason = NoReason; }
    std::optional<Reward> reward;
};

/// The seasons in which the player has a group.
struct GetRankingDocumentsResult : Q7KXResponse
{
    DESCRIBE(GetRankingDocumentsResult, Q7KXResponse, rankings, groups, serverTime)
public:
    std::optional<std::vector<RankingDocument>> rankings;
    // Nothing here promises the same order as in the seasons; rankingUniqueId() finds the season
    // of a group.
    std::optional<std::vector<GroupDocument>> groups;
    Engine::DateTime serverTime;
};

struct GetRewardResult : Q7KXResponse
{
    DESCRIBE(GetRewardResult, Q7KXResponse, reward, rankingIds)
public:
    // Raw JSON, unlike the typed reward of ReceiveRewardResponse, so its form must be checked
    // before use.
    Engine::Json reward;
    std::vector<std::string> rankingIds;
};

struct GetMaxLevelResponse : Q7KXResponse
{
    DESCRIBE(GetMaxLevelResponse, Q7KXResponse, maxLevel)
public:
    int maxLevel = 0;
};

// ---- requests: each knows its path and what answers it

struct RegisterParam
{
    DESCRIBE_RECORD(RegisterParam, deviceId, rankingId, tier, name)
    using Response = RegisterResult;
    static constexpr const char* Path = "/Register";
    // The ranking and the tier are chosen by the caller and both go out as text.
    std::string deviceId, rankingId, tier, name;
};

struct GetMyGroupParam
{
    DESCRIBE_RECORD(GetMyGroupParam, deviceId, rankingId)
    using Response = GetMyGroupResult;
    static constexpr const char* Path = "/GetMyGroup";
    std::string deviceId, rankingId;
};

// Asks by store platform and level and names no device, so the request itself does not say which
// player asks.
struct GetRankingParam
{
    DESCRIBE_RECORD(GetRankingParam, platform, userLevel)
    using Response = GetRankingsResult;
    static constexpr const char* Path = "/GetRankings";
    std::string platform;
    int userLevel = 0;
};

struct SubmitParam
{
    DESCRIBE_RECORD(SubmitParam, deviceId, rankingId, name, score)
    using Response = SubmitResult;
    static constexpr const char* Path = "/Submit";
    std::string deviceId, rankingId, name;
    // A player who goes from 7 to 9 sends 9, not 2.
    int score = 0; // all of it
};

struct ReceiveRewardRequest
{
    DESCRIBE_RECORD(ReceiveRewardRequest, deviceId, rankingId)
    using Response = ReceiveRewardResponse;
    static constexpr const char* Path = "/ReceiveReward";
    std::string deviceId, rankingId;
};

struct GetRankingDocumentsParam
{
    DESCRIBE_RECORD(GetRankingDocumentsParam, deviceId)
    using Response = GetRankingDocumentsResult;
    static constexpr const char* Path = "/GetRankingDocuments";
    std::string deviceId;
};

// Names no ranking, unlike ReceiveRewardRequest; the reply lists the rankings in rankingIds.
struct GetRewardParam
{
    DESCRIBE_RECORD(GetRewardParam, deviceId)
    using Response = GetRewardResult;
    static constexpr const char* Path = "/GetReward";
    std::string deviceId;
};

// The reply is the bare base type, so it brings a verdict and no data of its own.
struct ConfirmRequest
{
    DESCRIBE_RECORD(ConfirmRequest, deviceId, rankingId)
    using Response = Q7KXResponse;
    static constexpr const char* Path = "/Confirm";
    std::string deviceId, rankingId;
};

struct UpdateDeviceIdRequest
{
    DESCRIBE_RECORD(UpdateDeviceIdRequest, deviceId)
    using Response = Q7KXResponse;
    static constexpr const char* Path = "/UpdateDeviceId";
    std::string deviceId;
};

struct GetMaxLevelParam
{
    DESCRIBE_RECORD(GetMaxLevelParam, platform, rankingType)
    using Response = GetMaxLevelResponse;
    static constexpr const char* Path = "/GetMaxLevel";
    // The type is a text such as the rankingType of a season, "race" for instance.
    std::string platform, rankingType;
};

}
