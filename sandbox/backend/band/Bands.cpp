/*
 * Works out who is in which team by laying rows of band_members over the fixed teams of People. A
 * row whose moment has come decides; without one, a person belongs where People puts him. PlaceOf
 * answers this for a user, FoundersIn and AddNewcomers for a team, and the public methods build on
 * these. Enter and Leave write the rows, and a row with a later moment has no effect until Now
 * reaches it.
 */
#include "sandbox/backend/band/Bands.h"

#include "sandbox/backend/Accounts.h"
#include "sandbox/Database.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

using Q7NPlatform::Band::TeamServer::RankText;

namespace
{

// As it is by default, an empty team with Rank::None, it stands for a user without a team.
struct Place
{
    std::string team;
    Bands::Rank rank = Bands::Rank::None;
};

/// Whom the team has had from the beginning, without those who have left it since: the leader first, then two who help him.
std::vector<std::string> FoundersIn(const People::Team& team)
{
    // Holds everyone whose current row names something other than this team. The empty team that
    // Leave writes counts as well, so those who left without joining another are dropped too.
    std::set<std::string> others;
    for (const Row& row : Database::Run("SELECT user FROM band_members WHERE team != ? AND since <= ?", {team.id, Bands::Now()}))
        others.insert(row[0]);
    std::vector<std::string> founders;
    // Keeps the order of People, on which the ranks rest: when the first one leaves, the second
    // moves up to his place.
    for (const int member : team.members)
        if (const std::string& id = People::All().at(size_t(member)).id; !others.contains(id)) founders.push_back(id);
    return founders;
}

/// Who has joined a team since the people's were made comes first, also when he came from one of those. Who has left such a team has a
/// row without any.
Place PlaceOf(const std::string& user)
{
    // A user has at most one row, so the first one decides. A person whose row is still to come
    // passes this loop and keeps his old place until then.
    for (const Row& row : Database::Run("SELECT team, rank FROM band_members WHERE user = ? AND since <= ?", {user, Bands::Now()}))
        return {row[0], Bands::Rank(std::stoi(row[1]))};
    const People::Person* person = People::Find(user);
    if (!person || person->team < 0) return {};
    const People::Team& team = People::Teams().at(size_t(person->team));
    const std::vector<std::string> founders = FoundersIn(team);
    const auto place = std::ranges::find(founders, user) - founders.begin();
    // The rank follows from the position among the founders who remain: 0 leads, 1 and 2 help, 3
    // and above are members. If the first two have left, the third one stands at 0 and leads
    // without any row being written.
    return {team.id, place == 0 ? Bands::Rank::Leader : place <= 2 ? Bands::Rank::CoLeader : Bands::Rank::Member};
}

Bands::Team ReadPeoplesTeam(const People::Team& team)
{
    Bands::Team data{._id = team.id,
                     .name = team.name,
                     .country = team.country,
                     .type = team.isPrivate ? "Private" : "Open",
                     .description = team.description,
                     .requiredLevel = team.requiredLevel,
                     .members = FoundersIn(team)};
    data.metaData["badgeIndex"] = std::to_string(team.badge);
    return data;
}

// An empty id matches every row, because the condition compares it with '' as well; any other id
// matches only its own team. The member list is set to an empty vector, not left unset, since
// AddNewcomers and LevelsOf dereference it.
std::vector<Bands::Team> ReadPlayersTeams(const std::string& id = "")
{
    std::vector<Bands::Team> teams;
    for (const Row& row :
         Database::Run("SELECT id, name, country, type, description, level, badge FROM band_teams WHERE ? IN (id, '')", {id}))
    {
        Bands::Team& team = teams.emplace_back(Bands::Team{._id = row[0],
                                                           .name = row[1],
                                                           .country = row[2],
                                                           .type = row[3],
                                                           .description = row[4],
                                                           .requiredLevel = std::stoi(row[5]),
                                                           .members = std::vector<std::string>()});
        team.metaData["badgeIndex"] = row[6];
    }
    return teams;
}

// Appends after the founders those who joined by a row, the higher rank value first and, within a
// rank, the longest there first. Leave depends on this order, as it takes the front member for the
// next leader.
void AddNewcomers(Bands::Team& team)
{
    for (const Row& row :
         Database::Run("SELECT user FROM band_members WHERE team = ? AND since <= ? ORDER BY rank DESC, since", {team._id, Bands::Now()}))
        team.members->push_back(row[0]);
    for (const Row& row : Database::Run("SELECT user FROM band_barred WHERE team = ?", {team._id})) team.blacklist.push_back(row[0]);
}

// Leave comes first, while the rows still tell his team: it hands the lead on or removes a team
// that has become empty.
const Engine::ListEntry forgetsTheMember(Accounts::Deleted, 0, [](const std::string& user)
{
    Bands::Leave(user);
    for (const char* table : {"band_players", "band_waiting", "band_barred"})
        Database::Run(fmt::format("DELETE FROM {} WHERE user = ?", table), {user});
});

}

int64_t Bands::Now() { return WorldTime().Ticks() / Engine::TimeSpan::TicksPerMillisecond; }

std::vector<Bands::Team> Bands::All()
{
    std::vector<Team> teams = ReadPlayersTeams();
    for (const People::Team& team : People::Teams()) teams.push_back(ReadPeoplesTeam(team));
    for (Team& team : teams) AddNewcomers(team);
    return teams;
}

std::optional<Bands::Team> Bands::Find(const std::string& id)
{
    // ReadPlayersTeams would take an empty id as a wish for all teams, and the first of them would
    // come back.
    if (id.empty()) return std::nullopt;
    std::vector<Team> found = ReadPlayersTeams(id);
    if (const People::Team* team = People::FindTeam(id)) found.push_back(ReadPeoplesTeam(*team));
    if (found.empty()) return std::nullopt;
    AddNewcomers(found[0]);
    return found[0];
}

bool Bands::IsFrom(const Team& team, const std::string& country)
{
    const People::Team* peoples = People::FindTeam(team._id);
    // A team of the people decides by its own rule; a team of the players needs exactly the same
    // country.
    return peoples ? peoples->IsFrom(country) : team.country == country;
}

int64_t Bands::LevelsOf(const Team& team)
{
    int64_t levels = 0;
    for (const std::string& member : *team.members)
    {
        const People::Person* person = People::Find(member);
        // A member with no entry in band_players adds 0.
        levels += person ? person->Level(WorldTime())
                         : std::stoi(Database::Find("SELECT level FROM band_players WHERE user = ?", {member}).value_or("0"));
    }
    return levels;
}

Bands::Member Bands::Read(const std::string& user)
{
    const auto [team, rank] = PlaceOf(user);
    Member member{.teamId = team, .userID = user, .rank = RankText(rank)};
    if (const People::Person* person = People::Find(user))
    {
        const Engine::DateTime now = WorldTime();
        member.name = person->name;
        member.score1 = person->Level(now);
        member.score2 = person->Crowns(now);
        member.metaData["helpCount"] = std::to_string(person->Helps(now));
        member.commonInt = person->CommonInt();
        // For one of the people everything comes from People, so the tables for players and
        // waiting are not asked.
        return member;
    }
    for (const Row& row : Database::Run("SELECT name, level, crowns, data FROM band_players WHERE user = ?", {user}))
    {
        member.name = row[0];
        member.score1 = std::stoi(row[1]);
        member.score2 = std::stoi(row[2]);
        // An empty data column holds no JSON, so the map is left as it is.
        if (!row[3].empty()) Engine::FromJson(member.metaData, Engine::ParseJson(row[3]));
    }
    if (const auto record = Database::Find("SELECT record FROM common_records WHERE user = ?", {user}))
    {
        const Engine::Json common = Engine::ParseJson(*record);
        Engine::FromJson(member.commonInt, Engine::Member(common, "intDataMap"));
        Engine::FromJson(member.commonString, Engine::Member(common, "stringDataMap"));
    }
    // Awaiting is shown only to one without a team, and only in this reply: PlaceOf and RankIn
    // still give None for him.
    if (rank == Rank::None)
    {
        member.waitingTeams = WaitingTeams(user);
        if (!member.waitingTeams.empty()) member.rank = RankText(Rank::Awaiting);
    }
    return member;
}

std::string Bands::NameOf(const std::string& user)
{
    const People::Person* person = People::Find(user);
    return person ? person->name : Database::Find("SELECT name FROM band_players WHERE user = ?", {user}).value_or("");
}

std::string Bands::TeamOf(const std::string& user) { return PlaceOf(user).team; }

Bands::Rank Bands::RankIn(const std::string& team, const std::string& user)
{
    const Place place = PlaceOf(user);
    // Without the check for an empty team, anyone without a team would count as being in the team
    // "".
    return !team.empty() && place.team == team ? place.rank : Rank::None;
}

std::vector<std::string> Bands::WaitingTeams(const std::string& user)
{
    std::vector<std::string> teams;
    for (const Row& row : Database::Run("SELECT team FROM band_waiting WHERE user = ? ORDER BY since", {user})) teams.push_back(row[0]);
    return teams;
}

// Each user has one row, so entering a team replaces his former one. The expressions in the update
// see the old row, so IIF still compares with the former team. One who has been in a team since
// 500 and gets a new rank at 900 keeps 500, and with it his seniority; moving to another team at
// 900 sets 900.
void Bands::Enter(const std::string& team, const std::string& user, Rank rank, int64_t since)
{
    Database::Run("INSERT INTO band_members VALUES (?, ?, ?, ?) ON CONFLICT (user) DO UPDATE SET rank = excluded.rank, "
                  "since = IIF(team = excluded.team, MIN(since, excluded.since), excluded.since), team = excluded.team",
                  {user, team, int(rank), since});
    // A move planned for later leaves his requests in place, so until then Read can still show him
    // as awaiting.
    if (since <= Now()) Database::Run("DELETE FROM band_waiting WHERE user = ?", {user});
}

std::string Bands::Leave(const std::string& user)
{
    // Must be read before the rows go, as they tell which team he leaves and whether he led it.
    const auto [team, rank] = PlaceOf(user);
    for (const char* table : {"band_members", "band_waiting"}) Database::Run(fmt::format("DELETE FROM {} WHERE user = ?", table), {user});
    // One of the people needs a row with an empty team, or PlaceOf would fall back to the team
    // People gives him.
    if (const People::Person* person = People::Find(user); person && person->team >= 0) Enter("", user, Rank::None, Now());
    // Looked up after the removal, so the member list no longer holds him.
    const auto left = Find(team);
    if (!left) return "";
    // Find counts only those whose moment has come. Rows of people due to join later may remain,
    // and they go along with the team.
    if (left->members->empty())
    {
        Database::Run("DELETE FROM band_teams WHERE id = ?", {team});
        for (const char* table : {"band_members", "band_waiting"})
            Database::Run(fmt::format("DELETE FROM {} WHERE team = ?", table), {team});
        return "";
    }
    if (rank != Rank::Leader) return "";
    // If the next in line is a founder without a row, this changes nothing and needs not: PlaceOf
    // makes the first remaining founder leader. The row matters for a newcomer.
    Database::Run("UPDATE band_members SET rank = ? WHERE user = ?", {int(Rank::Leader), left->members->front()});
    return NameOf(left->members->front());
}

}
