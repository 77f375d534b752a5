/*
 * Holds the data exchanged with the leaderboard service: the records in its lists, the replies
 * that wrap them, and the requests. Each request type carries its path and its reply type, so code
 * that sends one can take both from the type alone. Lists and single records in replies are
 * optional, which keeps "not in the reply" apart from "empty".
 */
#pragma once

#include "engine/core/DateTime.h"
#include "platform/backend/Result.h"
#include "platform/common_db/PublicUser.h"

/// The leaderboard service: players, friends and teams by rank, in the world and in one country, and seasons.
namespace Q7NPlatform::Vudazadaz
{

using Talvor::Q7KXCommon::Q7KXResponse;

// ---- what stands in the lists

struct PlayerItemData : CommonDB::PublicUser
{
    // Names the base and the fields apart from their declarations, so a member added below has to
    // be added here too if it is to be described.
    DESCRIBE(PlayerItemData, CommonDB::PublicUser, name, score1, score2, country)
public:
    std::string name;
    int score1 = 0; // the highest cleared level
    int score2 = 0; // the stages cleared in the cup
    std::string country;
};

struct TeamItemData
{
    DESCRIBE_RECORD(TeamItemData, teamId, name, score, memberCount, country, metaData)
    std::string teamId, name;
    int score = 0, memberCount = 0;
    std::string country;
    // Free-form JSON, so its content can grow without a change to this record.
    Engine::Json metaData; // with the "badgeIndex"
};

struct Season
{
    DESCRIBE_RECORD(Season, seasonId, seasonNumber, startTime, endTime, isAlive, createdAt, updatedAt)
    std::string seasonId;
    int seasonNumber = 0;
    Engine::DateTime startTime, endTime;
    bool isAlive = false;
    // The clock is read once and updatedAt copies it, so a fresh record has two equal times.
    // Members are initialised in the order they are declared: createdAt must stay before
    // updatedAt.
    Engine::DateTime createdAt = Engine::DateTime::Now(), updatedAt = createdAt;
};

struct SeasonPlayer : CommonDB::PublicUser
{
    DESCRIBE(SeasonPlayer, CommonDB::PublicUser, seasonId, country, name, score, scoreUpdatedAt, createdAt, updatedAt, banned)
public:
    std::string seasonId, country, name;
    int score = 0;
    // One reading of the clock serves all three, so scoreUpdatedAt has to remain the first of
    // them.
    Engine::DateTime scoreUpdatedAt = Engine::DateTime::Now(), createdAt = scoreUpdatedAt, updatedAt = scoreUpdatedAt;
    // Null when nothing was said about a ban, which is not the same as false.
    std::optional<bool> banned;
};

// Adds the season's number to the player's result, so an entry can be shown with its season
// without looking up the seasonId.
struct SeasonTopPlayer : SeasonPlayer
{
    DESCRIBE(SeasonTopPlayer, SeasonPlayer, seasonNumber)
public:
    int seasonNumber = 0;
};

// ---- replies; the lists are in the order of rank

struct PlayersListResponse : Q7KXResponse
{
    DESCRIBE(PlayersListResponse, Q7KXResponse, global, local)
public:
    // Two separate rankings, the world's and the country's; a player may stand in both, so they
    // are not to be joined without a check for duplicates.
    std::optional<std::vector<PlayerItemData>> global, local;
};

struct PlayersFriendsResponse : Q7KXResponse
{
    DESCRIBE(PlayersFriendsResponse, Q7KXResponse, friends)
public:
    std::optional<std::vector<PlayerItemData>> friends;
};

struct TeamsListResponse : Q7KXResponse
{
    DESCRIBE(TeamsListResponse, Q7KXResponse, capacity, global, local)
public:
    int capacity = 0; // how many members a team can have
    std::optional<std::vector<TeamItemData>> global, local;
};

struct SeasonRegisterResponse : Q7KXResponse
{
    DESCRIBE(SeasonRegisterResponse, Q7KXResponse, player)
public:
    std::optional<SeasonPlayer> player;
};

// Brings both rankings and the asker's own record and ranks in one reply, so the asker's place
// does not have to be searched for in the lists.
struct SeasonGetLeaderBoardResponse : Q7KXResponse
{
    DESCRIBE(SeasonGetLeaderBoardResponse, Q7KXResponse, global, local, player, globalRank, localRank, isSeasonOver)
public:
    std::optional<std::vector<SeasonPlayer>> global, local;
    std::optional<SeasonPlayer> player; // who asks
    // Zero is also the default, so it can mean that the reply gave no rank.
    int globalRank = 0, localRank = 0;
    bool isSeasonOver = false;
};

struct SeasonGetOngoingResponse : Q7KXResponse
{
    DESCRIBE(SeasonGetOngoingResponse, Q7KXResponse, season, player, remainingTime)
public:
    std::optional<Season> season;
    std::optional<SeasonPlayer> player;
    // A length of time, not a date: it can be counted down without comparing the season's endTime
    // with the device's clock.
    int remainingTime = 0; // seconds
};

struct SeasonGetTopPlayerResponse : Q7KXResponse
{
    DESCRIBE(SeasonGetTopPlayerResponse, Q7KXResponse, topPlayers)
public:
    std::optional<std::vector<SeasonTopPlayer>> topPlayers;
};

// ---- requests: each knows its path and what answers it

struct PlayersListRequest
{
    DESCRIBE_RECORD(PlayersListRequest, country)
    using Response = PlayersListResponse;
    static constexpr const char* Path = "/players/list";
    std::string country;
};

// Carries both scores along with the name and country. The answer is a plain Q7KXResponse, so the
// sender learns whether it worked but gets no new rank.
struct PlayersUpdateRequest
{
    DESCRIBE_RECORD(PlayersUpdateRequest, userId, name, score1, score2, country, metaData)
    using Response = Q7KXResponse;
    static constexpr const char* Path = "/players/update";
    std::string userId, name;
    int score1 = 0, score2 = 0;
    std::string country;
    Engine::Json metaData;
};

// One metaData for all the listed users; different values need separate requests.
struct PlayersUpdateMetaDataRequest
{
    DESCRIBE_RECORD(PlayersUpdateMetaDataRequest, userIds, metaData)
    using Response = Q7KXResponse;
    static constexpr const char* Path = "/players/updateMetaData";
    std::vector<std::string> userIds;
    Engine::Json metaData;
};

// The caller supplies the friends' ids, and the reply holds their records in a single list,
// without the split into world and country.
struct PlayersFriendsRequest
{
    DESCRIBE_RECORD(PlayersFriendsRequest, userIds)
    using Response = PlayersFriendsResponse;
    static constexpr const char* Path = "/players/friends";
    std::vector<std::string> userIds;
};

struct TeamsListRequest
{
    DESCRIBE_RECORD(TeamsListRequest, country)
    using Response = TeamsListResponse;
    static constexpr const char* Path = "/teams/list";
    std::string country;
};

// Has the same fields as TeamItemData, so what is sent here matches what the team lists show.
struct TeamsUpdateRequest
{
    DESCRIBE_RECORD(TeamsUpdateRequest, teamId, name, score, memberCount, country, metaData)
    using Response = Q7KXResponse;
    static constexpr const char* Path = "/teams/update";
    std::string teamId, name;
    int score = 0, memberCount = 0;
    std::string country;
    Engine::Json metaData;
};

// Has no score: joining a season and reporting a result are separate requests, the latter being
// SeasonUpdateRequest. The reply brings the player's season record.
struct SeasonRegisterRequest
{
    DESCRIBE_RECORD(SeasonRegisterRequest, seasonId, country, name, metaData)
    using Response = SeasonRegisterResponse;
    static constexpr const char* Path = "/season/register";
    std::string seasonId, country, name;
    Engine::Json metaData;
};

// Names the season and the country but no user, although the reply has a record for the asker.
struct SeasonGetLeaderBoardRequest
{
    DESCRIBE_RECORD(SeasonGetLeaderBoardRequest, seasonId, country)
    using Response = SeasonGetLeaderBoardResponse;
    static constexpr const char* Path = "/season/getLeaderBoard";
    std::string seasonId, country;
};

struct SeasonGetOngoingRequest
{
    // Has no fields, since the season is what is being asked for; its seasonId in the reply is
    // what the other season requests need.
    DESCRIBE_RECORD(SeasonGetOngoingRequest)
    using Response = SeasonGetOngoingResponse;
    static constexpr const char* Path = "/season/getOngoingSeason";
};

struct SeasonGetTopPlayerRequest
{
    DESCRIBE_RECORD(SeasonGetTopPlayerRequest, count)
    using Response = SeasonGetTopPlayerResponse;
    static constexpr const char* Path = "/season/getTopPlayer";
    // The caller is to set it, as the default asks for zero.
    int count = 0;
};

// Repeats the country and name given at registration and adds the score. Only success or failure
// comes back; the new rank takes a SeasonGetLeaderBoardRequest.
struct SeasonUpdateRequest
{
    DESCRIBE_RECORD(SeasonUpdateRequest, seasonId, country, name, score, metaData)
    using Response = Q7KXResponse;
    static constexpr const char* Path = "/season/update";
    std::string seasonId, country, name;
    int score = 0;
    Engine::Json metaData;
};

}
