/*
 * Declares the records for the team server's requests and replies, and the functions that turn
 * replies into the game's Team and TeamMember. Requests that need the player's own data have a
 * constructor taking the Band; the others are plain aggregates filled by position. Replies extend
 * a common Response, whose result and reason they list along with their own fields.
 * DESCRIBE_RECORD names the fields of each record, so a field added to a struct has to be added
 * there too.
 */
#pragma once

#include "platform/backend/Result.h"
#include "platform/band/Band.h"

/// What the team server is sent and answers. It knows a caller by his session's key.
namespace Q7NPlatform::Band::TeamServer
{

struct TeamData
{
    std::string _id, name, country, type, description; // the type is "Open" or "Private"
    int requiredLevel = 0;
    // Optional, so that a reply without the list can be told from a team with an empty one; ToTeam
    // refuses the former.
    std::optional<std::vector<std::string>> members; // their ids
    std::vector<std::string> blacklist;
    FreeData metaData;
    DESCRIBE_RECORD(TeamData, _id, name, country, requiredLevel, type, members, blacklist, metaData, description)

    std::string ToString() const { return fmt::format("Team[_id:{}, name:{}]", _id, name); }
};

// One player as the server describes him. The rank is a text for RankOf, and waitingTeams becomes
// PendingTeamList, where JoinTeamAsync looks for a request still waiting.
struct TeamMemberData
{
    std::string teamId, userID, name, rank;
    int score1 = 0, score2 = 0; // the level and the crowns
    FreeData metaData;
    CommonDB::DataMap<int> commonInt;
    CommonDB::DataMap<float> commonFloat;
    CommonDB::DataMap<std::string> commonString;
    std::vector<std::string> waitingTeams;
    DESCRIBE_RECORD(TeamMemberData, teamId, userID, name, rank, score1, score2, metaData, commonInt, commonFloat, commonString,
                    waitingTeams)

    std::string ToString() const { return fmt::format("TeamMember[name:{}, rank:{}, teamId:{}]", name, rank, teamId); }
};

// SearchTeamAsync fills this by position, the country first and the searched name second. Both are
// strings, so swapping the fields would still compile and search for the wrong thing.
struct TeamListRequest
{
    std::string country, search;
    DESCRIBE_RECORD(TeamListRequest, country, search)
};

struct TeamCreateRequest
{
    // The level comes before the badge, the reverse of CreateMyTeamAsync. Both are int, so the
    // compiler does not notice when they are swapped.
    TeamCreateRequest(const Band& band, std::string teamName, std::string teamDescription, bool isClosed, int requiredLevel,
                      int badgeIndex);
    std::string userName, country, name, description, type;
    int requiredLevel, score1, score2;
    std::string apikey;
    FreeData metaData;
    DESCRIBE_RECORD(TeamCreateRequest, userName, country, name, description, type, requiredLevel, score1, score2, apikey, metaData)
};

struct TeamUpdateRequest
{
    TeamUpdateRequest(const Band& band, std::string teamDescription, bool isClosed, int requiredLevel, int badgeIndex);
    std::string teamId, description, type;
    int requiredLevel;
    std::string apikey;
    FreeData metaData;
    DESCRIBE_RECORD(TeamUpdateRequest, teamId, description, type, requiredLevel, apikey, metaData)
};

struct TeamReadInfoRequest
{
    std::string teamId;
    DESCRIBE_RECORD(TeamReadInfoRequest, teamId)
};

// score1 is the player's level and score2 his crowns, as in TeamMemberData.
struct TeamMemberCreateRequest
{
    TeamMemberCreateRequest(const Band& band, std::string teamId);
    std::string teamId, name;
    int score1, score2;
    std::string apikey;
    DESCRIBE_RECORD(TeamMemberCreateRequest, teamId, name, score1, score2, apikey)
};

// Also the way a changed user name reaches the server: ChangeNameAsync sends it for that alone.
struct TeamMemberScoreUpdateRequest
{
    explicit TeamMemberScoreUpdateRequest(const Band& band);
    std::string targetUserId, userName, teamId;
    int score1, score2;
    std::string apikey;
    DESCRIBE_RECORD(TeamMemberScoreUpdateRequest, targetUserId, userName, teamId, score1, score2, apikey)
};

// The rank is kept as the text from RankText, not as a number.
struct TeamMemberRankUpdateRequest
{
    TeamMemberRankUpdateRequest(const Band& band, std::string targetUserId, MemberRank rank);
    std::string targetUserId, teamId, rank, apikey;
    DESCRIBE_RECORD(TeamMemberRankUpdateRequest, targetUserId, teamId, rank, apikey)
};

struct TeamMemberMetaDataUpdateRequest
{
    explicit TeamMemberMetaDataUpdateRequest(const Band& band);
    std::string targetUserId, teamId;
    FreeData metaData;
    DESCRIBE_RECORD(TeamMemberMetaDataUpdateRequest, targetUserId, teamId, metaData)
};

// The deleteType tells "Kick" from "Leave"; a player who leaves by himself is sent with his own id
// and isKicked false.
struct TeamMemberDeleteRequest
{
    TeamMemberDeleteRequest(const Band& band, std::string targetUserId, bool isKicked);
    std::string targetUserId, teamId, deleteType, apikey;
    DESCRIBE_RECORD(TeamMemberDeleteRequest, targetUserId, teamId, deleteType, apikey)
};

struct RefuseJoinRequest
{
    std::string targetUserId, teamId;
    DESCRIBE_RECORD(RefuseJoinRequest, targetUserId, teamId)
};

struct GetTeamByUIdRequest
{
    std::string TeamUId;
    DESCRIBE_RECORD(GetTeamByUIdRequest, TeamUId)
};

// Filled by position as well: the team comes first, then the user who is to lead it.
struct TeamChangeLeaderRequest
{
    std::string TeamUId, UserUId;
    DESCRIBE_RECORD(TeamChangeLeaderRequest, TeamUId, UserUId)
};

using Response = Talvor::Q7KXCommon::Q7KXResponse;

// CreateMyTeamAsync goes by the error alone and finds its team by refreshing the player's data.
struct TeamCreateResponse : Response
{
    std::string teamId;
    DESCRIBE_RECORD(TeamCreateResponse, result, reason, teamId)

    std::string ToString() const { return fmt::format("TeamCreateResponse[result:{}, reason:{}, teamID:{}]", result, reason, teamId); }
};
// One capacity holds for the whole list, and ToTeams writes it into each team it returns.
struct TeamListResponse : Response
{
    int capacity = 0;
    std::vector<TeamData> teams;
    DESCRIBE_RECORD(TeamListResponse, result, reason, capacity, teams)
};
// The team record lists its members only by id; their full records stand beside it in members, and
// ToTeam joins the two.
struct TeamReadInfoResponse : Response
{
    int capacity = 0;
    TeamData team;
    std::vector<TeamMemberData> members;
    DESCRIBE_RECORD(TeamReadInfoResponse, result, reason, capacity, team, members)
};
// Brings no capacity, so a team converted from its record alone gets the usual 50.
struct TeamResponse : Response
{
    TeamData team;
    DESCRIBE_RECORD(TeamResponse, result, reason, team)
};
struct TeamMemberReadInfoResponse : Response
{
    TeamMemberData member;
    DESCRIBE_RECORD(TeamMemberReadInfoResponse, result, reason, member)
};
struct TeamMemberDeleteResponse : Response
{
    // May be empty; LeaveTeamAsync then announces no successor.
    std::string newLeaderName; // who has taken over
    DESCRIBE_RECORD(TeamMemberDeleteResponse, result, reason, newLeaderName)

    void Check() const
    {
        // A reply without a result counts as unreadable and is reported by an exception, not taken
        // for an answer with empty fields.
        if (result.empty()) throw Engine::JsonError("result missing");
    }
    std::string ToString() const
    {
        return fmt::format("TeamMemberDeleteResponse[result:{}, reason:{}, newLeaderName:{}]", result, reason, newLeaderName);
    }
};

/// "Leader", "Co-Leader", "Member", "Awaiting"; None is the empty text, and so is what reads as none.
std::string RankText(MemberRank rank);
MemberRank RankOf(std::string_view text);

Team ToTeam(const TeamData& data);
Team ToTeam(const TeamReadInfoResponse& response); // with its members
TeamMember ToMember(const TeamMemberData& data);
std::vector<Team> ToTeams(const TeamListResponse& response, int maxCount); // one at least, when there are any

}
