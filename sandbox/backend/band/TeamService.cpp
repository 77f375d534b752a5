// Keeps the players' teams, and lets them into those of the people.
#include "engine/core/Encoding.h"
#include "engine/core/Words.h"
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/backend/band/Mates.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"

namespace Sandbox
{

using namespace Q7NPlatform::Band::TeamServer;
using Rank = Bands::Rank;

namespace
{

// A waiting row stays until he is in a team; since when that is may lie ahead, when a leader of the people has made up his mind.
constexpr const char* bandTables = R"(
    CREATE TABLE IF NOT EXISTS band_teams (id TEXT PRIMARY KEY, name TEXT, country TEXT, type TEXT, description TEXT, level INTEGER, badge TEXT);
    CREATE TABLE IF NOT EXISTS band_players (user TEXT PRIMARY KEY, name TEXT, level INTEGER, crowns INTEGER, data TEXT DEFAULT '');
    CREATE TABLE IF NOT EXISTS band_members (user TEXT PRIMARY KEY, team TEXT, rank INTEGER, since INTEGER);
    CREATE TABLE IF NOT EXISTS band_waiting (user TEXT, team TEXT, since INTEGER, PRIMARY KEY (user, team));
    CREATE TABLE IF NOT EXISTS band_barred (user TEXT, team TEXT, PRIMARY KEY (user, team)))";

// Sizes are compared with four times the last two, because size() counts bytes and a letter in
// UTF-8 takes up to four. A name may thus have 120 bytes, a description 800.
constexpr size_t longestList = 50, longestName = 30, longestDescription = 200;

// Anything that is not a JSON number counts as 0, so callers cannot tell a zero from a wrong type.
int NumberField(const Request& request, std::string_view name)
{
    // Held in a local, because what Member gives is kept by reference and must not outlive the
    // value it was taken from.
    const Engine::Json json = request.Json();
    const Engine::Json& number = Engine::Member(json, name);
    return number.is_number() ? number.to_number<int>() : 0;
}

// Adds the player, or brings name, level and crowns up to date. The data column is left out on
// purpose: a known player keeps what UpdateMemberMetaData stored there, which replacing the whole
// row would wipe.
void KeepPlayer(const std::string& user, const std::string& name, int level, int crowns)
{
    Database::Run("INSERT INTO band_players (user, name, level, crowns) VALUES (?, ?, ?, ?) "
                  "ON CONFLICT (user) DO UPDATE SET name = excluded.name, level = excluded.level, crowns = excluded.crowns",
                  {user, name, level, crowns});
}

// Looks for metaData.badgeIndex and takes it only as a string. A badge sent as a number, like 7,
// becomes "0" too.
std::string BadgeField(const Request& request)
{
    const Engine::Json json = request.Json();
    const Engine::Json& badge = Engine::Member(Engine::Member(json, "metaData"), "badgeIndex");
    return badge.is_string() ? std::string(badge.get_string()) : "0";
}

bool IsTeamType(const std::string& type) { return type == "Open" || type == "Private"; }
bool IsFull(const Bands::Team& team) { return team.members->size() >= size_t(Bands::Capacity); }

// Narrows the teams by name, puts those that suit this player first and cuts the list. Cutting
// must come last, or suitable teams could be lost before they are sorted.
Reply ListTeams(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const std::string country = request.Field("country"), search = Engine::InSmallLetters(request.Field("search"));
    const int level = Bands::Read(user).score1;
    std::vector<Bands::Team> teams = Bands::All();
    if (!search.empty())
        std::erase_if(teams, [&](const Bands::Team& team) { return Engine::InSmallLetters(team.name).find(search) == std::string::npos; });
    // False sorts before true, and an earlier entry of the tuple outweighs the later ones: room,
    // then country, then a level he has reached, then no need to wait. A full team from his own
    // country therefore comes after one with room from elsewhere. Equal teams keep the order of
    // Bands::All.
    std::ranges::stable_sort(teams, {}, [&](const Bands::Team& team)
    { return std::tuple(IsFull(team), !Bands::IsFrom(team, country), team.requiredLevel > level, team.type == "Private"); });
    if (teams.size() > longestList) teams.resize(longestList);
    return Reply::Success({{"capacity", Bands::Capacity}, {"teams", Engine::ToJson(teams)}});
}

// Checks first and writes afterwards, so a refused request leaves no player or team behind. The
// founder enters as Leader.
Reply CreateTeam(const Request& request)
{
    const std::string user = Accounts::UserOf(request), name(Engine::Trim(request.Field("name"))), type = request.Field("type");
    if (name.empty() || name.size() > 4 * longestName || request.Field("description").size() > 4 * longestDescription || !IsTeamType(type))
        return Reply::Failure("Invalid input");
    // band_members has the user alone as its key, so a player can be in one team at a time.
    if (!Bands::TeamOf(user).empty()) return Reply::Failure("Error Some teams have already joined");
    const std::string id = Engine::ToHex(Engine::RandomBytes(12));
    KeepPlayer(user, request.Field("userName"), NumberField(request, "score1"), NumberField(request, "score2"));
    // No columns are named here, so the values must stay in the order in which band_teams declares
    // them.
    Database::Run("INSERT INTO band_teams VALUES (?, ?, ?, ?, ?, ?, ?)",
                  {id, name, request.Field("country"), type, request.Field("description"), NumberField(request, "requiredLevel"),
                   BadgeField(request)});
    Bands::Enter(id, user, Rank::Leader, Bands::Now());
    Mates::ComeTo(id);
    return Reply::Success({{"teamId", id}});
}

// Changes type, description, required level and badge. Name and country stay as CreateTeam set
// them.
Reply UpdateTeam(const Request& request)
{
    const std::string user = Accounts::UserOf(request), team = request.Field("teamId"), type = request.Field("type");
    if (!IsTeamType(type) || request.Field("description").size() > 4 * longestDescription) return Reply::Failure("invalid input");
    if (Bands::RankIn(team, user) == Rank::None) return Reply::Failure("team id not matched");
    // Ranks are compared by order here and below, so the values of Bands::Rank must rise with the
    // rights they give.
    if (Bands::RankIn(team, user) < Rank::CoLeader) return Reply::Failure("not authorized");
    Database::Run("UPDATE band_teams SET type = ?, description = ?, level = ?, badge = ? WHERE id = ?",
                  {type, request.Field("description"), NumberField(request, "requiredLevel"), BadgeField(request), team});
    Mates::ComeTo(team);
    return Reply::Success();
}

Reply ReadTeam(const Request& request)
{
    Accounts::UserOf(request);
    const auto team = Bands::Find(request.Field("teamId"));
    if (!team) return Reply::Failure("Team Not Found");
    std::vector<Bands::Member> members;
    for (const std::string& member : *team->members) members.push_back(Bands::Read(member));
    return Reply::Success({{"capacity", Bands::Capacity}, {"team", Engine::ToJson(*team)}, {"members", Engine::ToJson(members)}});
}

// Like ReadTeam, but under another field name and without reading the members one by one.
Reply ReadTeamByUId(const Request& request)
{
    Accounts::UserOf(request);
    const auto team = Bands::Find(request.Field("TeamUId"));
    return team ? Reply::Success({{"capacity", Bands::Capacity}, {"team", Engine::ToJson(*team)}})
                : Reply::Failure("firebase team not found");
}

// The checks run in a fixed order and the first that fails gives the answer. An open team takes
// the player at once, a private one puts him on the waiting list, and the reply is the same
// success for both.
Reply JoinTeam(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const auto team = Bands::Find(request.Field("teamId"));
    if (!team) return Reply::Failure("team not found");
    if (!Bands::TeamOf(user).empty()) return Reply::Failure("already a registered member.");
    if (std::ranges::count(team->blacklist, user) != 0) return Reply::Failure("user is included in the blacklist.");
    // The level is taken from the request, since somebody who joins for the first time may have no
    // row in band_players yet.
    if (NumberField(request, "score1") < team->requiredLevel) return Reply::Failure("user level smaller than the required level");
    if (IsFull(*team)) return Reply::Failure("There is a limit on the number of team members.");
    // Must come before he waits: UpdateMemberRank later refuses anybody for whom no name is found.
    KeepPlayer(user, request.Field("name"), NumberField(request, "score1"), NumberField(request, "score2"));
    if (team->type == "Private")
    {
        // The key is user and team, so asking the same team again only renews the time, while he
        // may wait for several teams at once.
        Database::Run("INSERT OR REPLACE INTO band_waiting VALUES (?, ?, ?)", {user, team->_id, Bands::Now()});
        Mates::Decide(team->_id, user);
    }
    else
    {
        Bands::Enter(team->_id, user, Rank::Member, Bands::Now());
        Mates::Greet(team->_id, user, Bands::Now());
    }
    return Reply::Success();
}

Reply UpdateMemberScore(const Request& request)
{
    const std::string user = Accounts::UserOf(request), team = Bands::TeamOf(user);
    if (team.empty()) return Reply::Failure("user not found");
    // The old level has to be read before KeepPlayer overwrites it, or no rise would ever be seen.
    const int before = Bands::Read(user).score1, level = NumberField(request, "score1");
    KeepPlayer(user, request.Field("userName"), level, NumberField(request, "score2"));
    // From 41 to 42 is congratulated. From 0 to 42 is not, as 0 means that no earlier level is
    // known.
    if (before > 0 && level > before) Mates::Congratulate(team, level);
    return Reply::Success();
}

// Serves two purposes: it changes the rank of a member, and it lets in somebody who waits. Which
// one is meant follows from whether the target already has a rank in the caller's team.
Reply UpdateMemberRank(const Request& request)
{
    const std::string user = Accounts::UserOf(request), target = request.Field("targetUserId"), team = Bands::TeamOf(user);
    const Rank rank = RankOf(request.Field("rank")), old = Bands::RankIn(team, target);
    // Leader is refused here. Leadership passes through ChangeTeamLeader, which also steps the old
    // leader down.
    if (rank != Rank::Member && rank != Rank::CoLeader)
        return Reply::Failure("invalid input : Only Member or Co-Leader can be entered in the rank field");
    if (team.empty() || team != request.Field("teamId")) return Reply::Failure("team not found");
    // A co-leader may let somebody in, but only the leader may change the rank of a member. Nobody
    // changes his own.
    if (user == target || Bands::RankIn(team, user) < (old == Rank::None ? Rank::CoLeader : Rank::Leader))
        return Reply::Failure("not authorized");
    if (old == Rank::None)
    {
        if (Bands::NameOf(target).empty()) return Reply::Failure("user not found");
        // He may have waited for several teams and got into another one meanwhile.
        if (!Bands::TeamOf(target).empty()) return Reply::Failure("already a registered member.");
        if (!Database::Find("SELECT user FROM band_waiting WHERE user = ? AND team = ?", {target, team}))
            return Reply::Failure("not a member of the team.");
        // Checked again although JoinTeam did so, because the places may have gone while he
        // waited.
        if (IsFull(*Bands::Find(team))) return Reply::Failure("There is a limit on the number of team members.");
        Mates::Greet(team, target, Bands::Now());
    }
    Bands::Enter(team, target, rank, Bands::Now());
    return Reply::Success();
}

// Stores the metaData part as JSON text, replacing the earlier one whole. This only updates:
// without a row in band_players nothing is written, and the reply is still a success.
Reply UpdateMemberMetaData(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const Engine::Json json = request.Json();
    Database::Run("UPDATE band_players SET data = ? WHERE user = ?", {Engine::WriteJson(Engine::Member(json, "metaData")), user});
    return Reply::Success();
}

// Covers both leaving and being kicked. The target is looked up in the caller's own team, so a
// member of another team is not found.
Reply DeleteMember(const Request& request)
{
    const std::string user = Accounts::UserOf(request), target = request.Field("targetUserId"), team = Bands::TeamOf(user);
    const Rank rank = Bands::RankIn(team, target);
    if (rank == Rank::None) return Reply::Failure("user not found.");
    const bool isKicked = request.Field("deleteType") == "Kick";
    // To kick takes at least a co-leader, and the target must rank strictly lower: a co-leader can
    // remove a member, but neither another co-leader nor himself. Without "Kick" one can only
    // remove oneself.
    if (isKicked ? Bands::RankIn(team, user) < Rank::CoLeader || rank >= Bands::RankIn(team, user) : user != target)
        return Reply::Failure("not authorized");
    if (isKicked) Database::Run("INSERT OR REPLACE INTO band_barred VALUES (?, ?)", {target, team});
    // Leave does the removing while the reply is built, so this call must stay even if the name
    // were no longer sent.
    return Reply::Success({{"newLeaderName", Bands::Leave(target)}});
}

Reply ReadMyself(const Request& request)
{
    const Bands::Member member = Bands::Read(Accounts::UserOf(request));
    // An empty rank means that he is in no team, which counts as not found even if his scores are
    // kept.
    return member.rank.empty() ? Reply::Failure("user not found.") : Reply::Success({{"member", Engine::ToJson(member)}});
}

// The team is always the caller's own, so nobody can refuse on behalf of another team.
Reply RefuseToJoin(const Request& request)
{
    const std::string user = Accounts::UserOf(request), team = Bands::TeamOf(user);
    if (Bands::RankIn(team, user) < Rank::CoLeader) return Reply::Failure("not authorized");
    // RETURNING gives back the deleted row, so one statement both removes him and tells whether he
    // was waiting at all.
    const auto refused =
        Database::Run("DELETE FROM band_waiting WHERE user = ? AND team = ? RETURNING user", {request.Field("targetUserId"), team});
    return refused.empty() ? Reply::Failure("not awaiting user") : Reply::Success();
}

Reply ChangeTeamLeader(const Request& request)
{
    const std::string user = Accounts::UserOf(request), team = Bands::TeamOf(user), next = request.Field("UserUId");
    if (Bands::RankIn(team, user) != Rank::Leader || team != request.Field("TeamUId")) return Reply::Failure("not authorized");
    if (next == user || Bands::RankIn(team, next) == Rank::None) return Reply::Failure("invalid input");
    // The new leader is entered before the old one steps down, so the team is at no point without
    // a leader.
    Bands::Enter(team, next, Rank::Leader, Bands::Now());
    Bands::Enter(team, user, Rank::CoLeader, Bands::Now());
    return Reply::Success();
}

// Ties the paths to the handlers above. A new handler is reached only once it has a row here.
const WebService teamService({.name = "band",
                              .tables = bandTables,
                              .routes = {{"/teams/list", ListTeams},
                                         {"/teams/create", CreateTeam},
                                         {"/teams/update", UpdateTeam},
                                         {"/teams/read", ReadTeam},
                                         {"/teams/getTeamByUId", ReadTeamByUId},
                                         {"/teams/changeLeader", ChangeTeamLeader},
                                         {"/teams/members/create", JoinTeam},
                                         {"/teams/members/read", ReadMyself},
                                         {"/teams/members/updateScore", UpdateMemberScore},
                                         {"/teams/members/updateRank", UpdateMemberRank},
                                         {"/teams/members/updateMetaData", UpdateMemberMetaData},
                                         {"/teams/members/delete", DeleteMember},
                                         {"/teams/members/refuseJoin", RefuseToJoin}}});

}

}
