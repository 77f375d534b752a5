/*
 * Translates between the game's own band types and the records exchanged with the team server. On
 * the way out, the request constructors copy what they need from the Band, so a request shows the
 * band as it was when it was built. On the way in, ToTeam, ToTeams and ToMember turn replies into
 * Team and TeamMember, replacing unreadable numbers with defaults and leaving out damaged entries.
 * Ranks and the open or closed state travel as texts, and both directions share one spelling of
 * them.
 */
#include "platform/band/TeamProtocol.h"

#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Band::TeamServer
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;

namespace
{

// The position of a text is the number of its MemberRank, and both conversions rely on it:
// "Leader" stands at 4. A new rank needs its text at the same place as in the enum.
constexpr std::array<std::string_view, 5> rankTexts{"", "Awaiting", "Member", "Co-Leader", "Leader"};
// Stands in where a reply has no capacity; the member-list and team-list conversions overwrite it
// with the server's number.
constexpr int usualCapacity = 50;

std::string TypeText(bool isClosed) { return isClosed ? "Private" : "Open"; }

// A missing key and a text that is no number both give the fallback, so callers need not tell them
// apart.
int NumberIn(const FreeData& data, const std::string& key, int otherwise)
{
    int number = 0;
    const std::string* text = data.Find(key);
    return text && Engine::FromText(number, *text) ? number : otherwise;
}

}

TeamCreateRequest::TeamCreateRequest(const Band& band, std::string teamName, std::string teamDescription, bool isClosed, int requiredLevel,
                                     int badgeIndex)
    : userName(band.MyUserName()), country(band.CurrentLocale()), name(std::move(teamName)), description(std::move(teamDescription)),
      type(TypeText(isClosed)), requiredLevel(requiredLevel), score1(band.CurrentLevel()), score2(band.Crown), apikey(band.SessionKey()),
      metaData(band.GetTeamMetaData(badgeIndex))
{}

// Has no field for the team's name, so an edit cannot change it. The badge travels inside
// metaData.
TeamUpdateRequest::TeamUpdateRequest(const Band& band, std::string teamDescription, bool isClosed, int requiredLevel, int badgeIndex)
    : teamId(band.MyTeamId), description(std::move(teamDescription)), type(TypeText(isClosed)), requiredLevel(requiredLevel),
      apikey(band.SessionKey()), metaData(band.GetTeamMetaData(badgeIndex))
{}

// The team id is passed in, since the band does not hold this team yet.
TeamMemberCreateRequest::TeamMemberCreateRequest(const Band& band, std::string teamId)
    : teamId(std::move(teamId)), name(band.MyUserName()), score1(band.CurrentLevel()), score2(band.Crown), apikey(band.SessionKey())
{}

TeamMemberScoreUpdateRequest::TeamMemberScoreUpdateRequest(const Band& band)
    : targetUserId(band.MyUserId()), userName(band.MyUserName()), teamId(band.MyTeamId), score1(band.CurrentLevel()), score2(band.Crown),
      apikey(band.SessionKey())
{}

TeamMemberRankUpdateRequest::TeamMemberRankUpdateRequest(const Band& band, std::string targetUserId, MemberRank rank)
    : targetUserId(std::move(targetUserId)), teamId(band.MyTeamId), rank(RankText(rank)), apikey(band.SessionKey())
{}

TeamMemberMetaDataUpdateRequest::TeamMemberMetaDataUpdateRequest(const Band& band)
    : targetUserId(band.MyUserId()), teamId(band.MyTeamId), metaData(band.GetTeamMemberMetaData(band.HelpCount))
{}

TeamMemberDeleteRequest::TeamMemberDeleteRequest(const Band& band, std::string targetUserId, bool isKicked)
    : targetUserId(std::move(targetUserId)), teamId(band.MyTeamId), deleteType(isKicked ? "Kick" : "Leave"), apikey(band.SessionKey())
{}

// A number outside the table gives an empty text; a negative one becomes huge as size_t and fails
// the same test.
std::string RankText(MemberRank rank) { return size_t(rank) < rankTexts.size() ? std::string(rankTexts[size_t(rank)]) : ""; }

// The match is exact, capitals included: "Co-Leader" gives 3 as a MemberRank, while "co-leader"
// gives None.
MemberRank RankOf(std::string_view text)
{
    const auto found = std::ranges::find(rankTexts, text);
    return found == rankTexts.end() ? MemberRank::None : MemberRank(found - rankTexts.begin());
}

TeamMember ToMember(const TeamMemberData& data)
{
    return {.UserId = data.userID,
            .UserName = data.name,
            .TeamId = data.teamId,
            .Rank = RankOf(data.rank),
            .Level = data.score1,
            .Crown = data.score2,
            .HelpCount = NumberIn(data.metaData, "helpCount", 0),
            .PendingTeamList = data.waitingTeams,
            .MetaData = data.metaData,
            .Common = CommonDB::CommonDBData::Create(data.commonInt, data.commonFloat, data.commonString)};
}

Team ToTeam(const TeamData& data)
{
    // No list at all marks the record as damaged, whereas an empty list is accepted and counts 0
    // members. The empty Team returned here has no UId, which is how ToTeams recognises it.
    if (!data.members)
    {
        Q7NLogger::LogWarning("ConvertTeamDataToTeam fail, e : {} has no list of members", data.ToString());
        return {};
    }
    return {.UId = data._id,
            .Name = data.name,
            .Description = data.description,
            .Country = data.country,
            .BadgeIndex = NumberIn(data.metaData, "badgeIndex", 1),
            .MinLevel = data.requiredLevel,
            .MaxMemberCount = usualCapacity,
            .CurrentMemberCount = int(data.members->size()),
            .IsClosed = data.type == TypeText(true),
            .BlackList = data.blacklist,
            .MetaData = data.metaData};
}

// Of two members with the same id the first one stays. CurrentMemberCount comes from the ids
// inside the team record, so entries left out here do not lower it.
Team ToTeam(const TeamReadInfoResponse& response)
{
    Team team = ToTeam(response.team);
    team.MaxMemberCount = response.capacity;
    Assertion::Check(!response.members.empty(), "Q7NTeamDataStructures :: ConvertTeamInfoResponseToTeam : members is null or empty");
    for (const TeamMemberData& member : response.members) // one that is damaged must not cost the player his team
        if (!member.userID.empty() && !team.Members.Contains(member.userID)) team.Members[member.userID] = ToMember(member);
        else
            Q7NLogger::LogWarning("ConvertTeamInfoResponseToTeam : left out {}, whose id is missing or stands there twice",
                                  member.ToString());
    return team;
}

std::vector<Team> ToTeams(const TeamListResponse& response, int maxCount)
{
    std::vector<Team> teams;
    for (const TeamData& data : response.teams)
    {
        Team team = ToTeam(data);
        if (team.UId.empty()) continue; // it could not be read
        team.MaxMemberCount = response.capacity;
        teams.push_back(std::move(team));
        // Tested after adding, so even a maxCount of 0 yields one team. Damaged teams do not
        // count: with maxCount 2, one good, one damaged and two good give the first two good ones.
        if (int(teams.size()) >= maxCount) break;
    }
    return teams;
}

}
