/*
 * Describes the bodies of requests and replies, and declares the converter that turns two of the
 * replies into the game's records. Q7NBandchestServerConnector sends the requests and passes
 * GetOngoingResponse and ClickBadgeResponse to the converter; its other operations expect just a
 * Response. Each record names its fields in DESCRIBE_RECORD, those inherited from Response
 * included, so a field added to a struct has to be named there too.
 */
#pragma once

#include "platform/backend/Result.h"
#include "platform/team_events/Records.h"

/// What the service of team events is sent and answers. It knows a caller by his session's key.
namespace Q7NPlatform::BandChest::Server
{

using Texts = Engine::OrderedMap<std::string, std::string>;

// Has no fields: the session key alone says who is asking.
struct GetOngoingRequest
{
    DESCRIBE_RECORD(GetOngoingRequest)
};
struct ClickBadgeRequest
{
    std::string eventId, teamId;
    DESCRIBE_RECORD(ClickBadgeRequest, eventId, teamId)
};
struct UpdatePointRequest
{
    std::string eventId, teamId;
    int point = 0;
    DESCRIBE_RECORD(UpdatePointRequest, eventId, teamId, point)
};
struct GetRewardRequest
{
    std::string eventId, teamId;
    int tier = 0;
    // The key under which the reward stands in its tier, which the converter hands out as
    // PublicReward::DBId.
    std::string reward;
    DESCRIBE_RECORD(GetRewardRequest, eventId, teamId, tier, reward)
};
struct GetContributionRewardRequest
{
    // teamId comes before eventId here and in CompleteEventRequest, the other way round than in
    // the requests above. Both are strings, so values listed in the wrong order still compile.
    std::string teamId, eventId, ranking;
    DESCRIBE_RECORD(GetContributionRewardRequest, teamId, eventId, ranking)
};
struct CompleteEventRequest
{
    std::string teamId, eventId;
    DESCRIBE_RECORD(CompleteEventRequest, teamId, eventId)
};

using Response = Talvor::Q7KXCommon::Q7KXResponse;

struct Unrewarded
{
    std::string teamId, eventId, eventType;
    Engine::DateTime createdAt;
    DESCRIBE_RECORD(Unrewarded, teamId, eventId, eventType, createdAt)
};
struct Chest
{
    std::string _id;
    Engine::DateTime startTime, endTime, updatedAt, createdAt;
    bool isAlive = false;
    int downgradeTier = 0;
    DESCRIBE_RECORD(Chest, _id, startTime, endTime, isAlive, updatedAt, createdAt, downgradeTier)
};
struct Events
{
    // Without a chest the converter leaves EventId empty, and HasData is false.
    std::optional<Chest> chest;
    DESCRIBE_RECORD(Events, chest)
};
struct GetOngoingResponse : Response
{
    std::vector<Unrewarded> unrewarded;
    Events events;
    DESCRIBE_RECORD(GetOngoingResponse, result, reason, unrewarded, events)
};

// Serves for the team's rewards and for the member's own. Of the team's the converter reads item,
// goal, opened and openedTime; whether the member has taken one comes from the entry in
// myrewardInfo with the same tier and key.
struct Reward
{
    std::string item; // "coin:100|heart_infinity:30"
    int goal = 0;
    bool opened = false, rewarded = false; // reached by the team, taken by the member
    std::optional<Engine::DateTime> openedTime, rewardedTime;
    DESCRIBE_RECORD(Reward, item, goal, opened, openedTime, rewarded, rewardedTime)
};
using RewardsByKey = Engine::OrderedMap<std::string, Reward>;
using RewardsByTier = Engine::OrderedMap<std::string, RewardsByKey>;

struct Team
{
    std::string teamId, name;
    int point = 0;
    // By tier, then by key. The first tier's key is read as the number for
    // BandChestProgress::Tier.
    RewardsByTier rewardInfo;
    Engine::OrderedMap<std::string, Texts> contributionRewardInfo; // by ranking; the text "item"
    Texts metaData; // the text "badgeIndex"
    DESCRIBE_RECORD(Team, teamId, name, point, rewardInfo, contributionRewardInfo, metaData)
};
struct Member
{
    std::string userId, name;
    int point = 0;
    Engine::DateTime pointUpdatedAt;
    DESCRIBE_RECORD(Member, userId, name, point, pointUpdatedAt)
};
struct ClickBadgeResponse : Response
{
    Team team;
    std::vector<Member> members;
    std::optional<Engine::OrderedMap<std::string, RewardsByTier>> myrewardInfo; // by team: he may have changed
    RewardsByKey myContributionRewardInfo; // by ranking
    DESCRIBE_RECORD(ClickBadgeResponse, result, reason, team, members, myrewardInfo, myContributionRewardInfo)

    std::string ToString() const { return fmt::format("MemberClickBadgeResponse[result:{}, reason:{}]", result, reason); }
};

struct Q7NBandChestDataConverter
{
    static constexpr std::string_view ChestEventType = "chest";

    static BandChestState ConvertGetOngoingResponseToBandChestState(const GetOngoingResponse& response);

    /// Throws when a part of it cannot be read: the player would lose what he is offered there.
    static BandChestProgress ConvertClickBadgeResponseToBandChestProgress(const ClickBadgeResponse& response);
};

}
