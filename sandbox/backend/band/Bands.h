#pragma once

#include "platform/band/TeamProtocol.h"
#include "sandbox/backend/people/People.h"

namespace Sandbox
{

/// Who is in which team. The people's own teams are those of People; tables hold the players' teams and whoever has joined any team
/// since. A user is a player's account or one of the people. What the team service, the chat and the rankings know of teams comes
/// from here.
struct Bands
{
    using Rank = Q7NPlatform::Band::MemberRank;
    using Team = Q7NPlatform::Band::TeamServer::TeamData;
    using Member = Q7NPlatform::Band::TeamServer::TeamMemberData;
    static constexpr int Capacity = People::TeamCapacity;

    /// Milliseconds of the servers' time, by which the tables say since when something holds.
    static int64_t Now();

    static std::vector<Team> All(); // the players' first
    static std::optional<Team> Find(const std::string& team); // its members by rank
    static bool IsFrom(const Team& team, const std::string& country);
    static int64_t LevelsOf(const Team& team); // of all members together
    static Member Read(const std::string& user);
    static std::string NameOf(const std::string& user);

    static std::string TeamOf(const std::string& user); // empty: none
    static Rank RankIn(const std::string& team, const std::string& user);
    static std::vector<std::string> WaitingTeams(const std::string& user);

    /// Ends what he was in or waited for. The moment may be one to come.
    static void Enter(const std::string& team, const std::string& user, Rank rank, int64_t since);
    /// Gives the name of who has taken over from a leader. Without members a team is gone.
    static std::string Leave(const std::string& user);
};

}
