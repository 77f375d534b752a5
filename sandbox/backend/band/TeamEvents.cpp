// Runs the events in which a team fills its candy jars. The people of a team bring what they win; what players bring stands in tables.
#include "platform/team_events/Q7NBandChestDataConverter.h"
#include "platform/team_events/TeamCandyJarSwitch.h"
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Q7NPlatform::BandChest;
using Engine::DateTime, Engine::ToJson;

namespace
{

// Times are those of Bands::Now(). A team's tier is set when it is first asked for, and `filled` when its last goal was reached.
constexpr const char* eventTables = R"(
    CREATE TABLE IF NOT EXISTS team_events (id INTEGER PRIMARY KEY, starts INTEGER, ends INTEGER);
    CREATE TABLE IF NOT EXISTS team_event_teams (event INTEGER, team TEXT, tier INTEGER, filled INTEGER, PRIMARY KEY (event, team));
    CREATE TABLE IF NOT EXISTS team_event_points (event INTEGER, team TEXT, user TEXT, points INTEGER, since INTEGER, PRIMARY KEY (event, team, user));
    CREATE TABLE IF NOT EXISTS team_event_claims (event INTEGER, team TEXT, user TEXT, reward TEXT, since INTEGER, PRIMARY KEY (event, team, user, reward));
    CREATE TABLE IF NOT EXISTS team_event_left (event INTEGER, user TEXT, PRIMARY KEY (event, user)))";

// Counted from midnight, an event ends at 22:00 on its fifth day. One started at 15:00 thus runs
// for four days and seven hours.
constexpr int64_t dayLength = 86'400'000, length = 4 * dayLength + 22 * dayLength / 24; // from the midnight before: reminders come at noon
constexpr const char* switchSetting = "team-event";

/// Ten people who win five levels a day reach them after a third, two thirds and all of the time; so do stronger teams of a higher tier.
constexpr int goals[] = {80, 160, 240}, levelsOfAPlayer = 5, levelsOfATier = 10 * levelsOfAPlayer, tiers = 3;
// One entry for each goal, in the same order; the loops run over `goals` and index this list, so
// both must keep the same length.
constexpr const char* jars[] = {"coin:100|hammer:1", "coin:200|bomb:1|heart_infinity:30",
                                "coin:500|rainbow:2|minibomb:2|magic_glove:1|heart_infinity:60"};
// By rank, the best first. The length of this list also decides how many ranks get a prize.
constexpr const char* prizesOfTheBest[] = {"coin:300", "heart_infinity:60", "coin:100"};

struct TeamEvent
{
    std::string id;
    int64_t starts, ends;
    // Only the end is tested, as an event is stored with the moment of its start and never ahead
    // of time.
    bool IsOn() const { return Bands::Now() < ends; }
};

// Finds events that are over as well, which the claims made after the end rely on.
std::optional<TeamEvent> FindEvent(const std::string& id)
{
    for (const Row& row : Database::Run("SELECT id, starts, ends FROM team_events WHERE id = ?", {id}))
        return TeamEvent{row[0], std::stoll(row[1]), std::stoll(row[2])};
    return std::nullopt;
}

std::optional<TeamEvent> CurrentEvent()
{
    // The latest event whose end is still ahead. Starting one ends those before it, so there is
    // normally one at most.
    const auto id = Database::Find("SELECT id FROM team_events WHERE ends > ? ORDER BY id DESC", {Bands::Now()});
    return id ? FindEvent(*id) : std::nullopt;
}

DateTime MomentAt(int64_t when) { return DateTime(when * Engine::TimeSpan::TicksPerMillisecond, DateTime::Kind::Utc); }
// The first jar, 0, is "jar1". These keys are stored with the claims, next to the plain ranks "1"
// to "3", so they must stay as they are and differ from those.
std::string KeyOf(int jar) { return fmt::format("jar{}", jar + 1); }

/// Many members win a level a day or less, so what they win counts, and not how many they are.
int TierOf(const Bands::Team& team)
{
    double levels = 0; // in a day
    for (const std::string& id : *team.members)
    {
        // A player has no pace that could be looked up, so he counts as five levels a day.
        const People::Person* person = People::Find(id);
        levels += person ? person->LevelsPerDay() : levelsOfAPlayer;
    }
    // Rounded to the nearest tier and kept within 1 to 3: 80 levels a day make 1.6 and so tier 2,
    // while 20 make 0.4 and are raised to tier 1.
    return int(std::clamp(std::lround(levels / levelsOfATier), 1L, long(tiers)));
}

/// How a team stands in an event.
struct Standing
{
    // Works out the whole standing from the tables and the people's progress. It also writes: the
    // first look at a team fixes its tier, and the look that finds the last goal reached stores
    // that time.
    Standing(const TeamEvent& event, const Bands::Team& team);

    // For tier 2 the goals are 160, 320 and 480.
    int Goal(int jar) const { return goals[jar] * tier; }
    bool IsOpened(int jar) const { return points >= Goal(jar); }
    int RankOf(const std::string& user) const; // from 1; 0 for who has brought nothing
    // Reaching the last goal ends it for this team, even if the event still runs for others. From
    // then on the best can fetch their prizes.
    bool IsOver() const { return !event.IsOn() || filled > 0; }

    TeamEvent event;
    std::string team;
    std::vector<Server::Member> members; // the best first
    // `points` is the sum over all members, cut off at the last goal.
    int tier = 1, points = 0;
    // Stays 0 until the last goal is reached.
    int64_t filled = 0;
};

Standing::Standing(const TeamEvent& of, const Bands::Team& from) : event(of), team(from._id)
{
    Database::Run("INSERT OR IGNORE INTO team_event_teams VALUES (?, ?, ?, 0)", {event.id, team, TierOf(from)});
    // Read back because the row may be older: its tier stays even when TierOf would give another
    // one now that members have come or gone.
    for (const Row& row : Database::Run("SELECT tier, filled FROM team_event_teams WHERE event = ? AND team = ?", {event.id, team}))
    {
        tier = std::stoi(row[0]);
        filled = std::stoll(row[1]);
    }
    // People go on winning levels after the event, so their progress is counted up to here only.
    // Once the jars are full, later looks stop at the stored time and give them the same points.
    const int64_t until = std::min({Bands::Now(), event.ends, filled > 0 ? filled : Bands::Now()});
    for (const std::string& id : *from.members)
        if (const People::Person* person = People::Find(id))
        {
            // Levels cleared since the start, and one point more for every five: 10 levels bring
            // 12 points, 4 bring 4.
            const int levels = int(person->Cleared(MomentAt(until)) - person->Cleared(MomentAt(event.starts)));
            members.push_back({id, person->name, levels + levels / 5, MomentAt(until).AddMinutes(-person->number % 100)});
        }
        else if (!Database::Find("SELECT user FROM team_event_points WHERE event = ? AND team = ? AND user = ?", {event.id, team, id}))
            members.push_back({id, Bands::NameOf(id), 0, MomentAt(event.starts)});
    // Goes by the team in the row and not by the present members, so what a player brought stays
    // with the team after he has left it. Members with such a row were passed over above and are
    // not listed twice.
    for (const Row& row : Database::Run("SELECT user, points, since FROM team_event_points WHERE event = ? AND team = ?", {event.id, team}))
        members.push_back({row[0], Bands::NameOf(row[0]), std::stoi(row[1]), MomentAt(std::stoll(row[2]))});
    // Most points first; among equals, the one whose points are older.
    std::ranges::stable_sort(members, {}, [](const Server::Member& each) { return std::pair(-each.point, each.pointUpdatedAt); });

    for (const Server::Member& member : members) points += member.point;
    // What goes beyond the last goal is dropped: in tier 1 a sum of 251 becomes 240.
    points = std::min(points, Goal(int(std::size(goals)) - 1));
    if (filled > 0 || points < Goal(int(std::size(goals)) - 1)) return;
    // This is the time of the look that first finds the goal reached, or the event's end if that
    // came before. Being stored, it keeps the event over for the team even if the sum falls later.
    filled = until;
    Database::Run("UPDATE team_event_teams SET filled = ? WHERE event = ? AND team = ?", {filled, event.id, team});
}

int Standing::RankOf(const std::string& user) const
{
    // The place in the sorted list, counted from 1. A member without points is in the list but has
    // no rank, so he gets no prize when few have played.
    const auto found = std::ranges::find(members, user, &Server::Member::userId);
    return found == members.end() || found->point < 1 ? 0 : int(found - members.begin()) + 1;
}

// A claim belongs to a team as well as a user, so who played for two teams in one event can take
// the jars of both.
bool IsClaimed(const Standing& standing, const std::string& user, const std::string& reward)
{
    return Database::Find("SELECT since FROM team_event_claims WHERE event = ? AND team = ? AND user = ? AND reward = ?",
                          {standing.event.id, standing.team, user, reward})
        .has_value();
}

Server::RewardsByTier JarsOf(const Standing& standing, const std::string& user)
{
    Server::RewardsByTier rewards;
    // Whether a jar is open is the same for the whole team; whether it was taken is asked for the
    // one user.
    for (int jar = 0; jar < int(std::size(goals)); ++jar)
        rewards[std::to_string(standing.tier)][KeyOf(jar)] = {
            jars[jar], standing.Goal(jar), standing.IsOpened(jar), IsClaimed(standing, user, KeyOf(jar)), {}, {}};
    return rewards;
}

/// Throws the reply that says what is unknown.
Standing StandingFor(const Request& request)
{
    // An event that is not found is reported only after the empty fields, so a request without an
    // id is told which field is wrong.
    const auto event = FindEvent(request.Field("eventId"));
    if (request.Field("eventId").empty()) throw Reply::Failure("invalid input: eventId");
    if (request.Field("teamId").empty()) throw Reply::Failure("invalid input: teamId");
    if (!event) throw Reply::Failure("event not found");
    const auto team = Bands::Find(request.Field("teamId"));
    if (!team) throw Reply::Failure("event team not found");
    return {*event, *team};
}

// ---- what the game asks

Reply GetOngoing(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    Server::Events events;
    if (const auto event = CurrentEvent())
        events.chest = Server::Chest{
            event->id, MomentAt(event->starts), MomentAt(event->ends), MomentAt(event->starts), MomentAt(event->starts), true, 0};
    std::vector<Server::Unrewarded> unrewarded;
    // Events that are over, in which the user scored and which he has not completed yet. SQLite
    // takes the other columns from the row that holds MAX(since), so with several teams it names
    // the one he brought points to last.
    for (const Row& row : Database::Run("SELECT team, event, ends, MAX(since) FROM team_event_points JOIN team_events ON id = event "
                                        "WHERE user = ? AND points > 0 AND ends <= ? "
                                        "AND event NOT IN (SELECT event FROM team_event_left WHERE user = ?) GROUP BY event",
                                        {user, Bands::Now(), user}))
        unrewarded.push_back({row[0], row[1], "chest", MomentAt(std::stoll(row[2]))});
    return Reply::Success({{"unrewarded", ToJson(unrewarded)}, {"events", ToJson(events)}});
}

Reply ClickBadge(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const Standing standing = StandingFor(request);
    // StandingFor has already thrown if there is no such team.
    const Bands::Team band = *Bands::Find(standing.team);

    Server::Team team{standing.team, band.name, standing.points, JarsOf(standing, ""), {}, band.metaData};
    for (int rank = 1; rank <= int(std::size(prizesOfTheBest)); ++rank)
        team.contributionRewardInfo[std::to_string(rank)]["item"] = prizesOfTheBest[rank - 1];

    // Who changed teams during the event sees the jars of each team he brought points to. A team
    // that is gone is left out.
    Engine::OrderedMap<std::string, Server::RewardsByTier> mine;
    for (const Row& row : Database::Run("SELECT team FROM team_event_points WHERE event = ? AND user = ?", {standing.event.id, user}))
        if (const auto played = Bands::Find(row[0])) mine[row[0]] = JarsOf({standing.event, *played}, user);

    Server::RewardsByKey place;
    // Before the end the order can still change, so no place is given out.
    const int rank = standing.IsOver() ? standing.RankOf(user) : 0;
    if (rank >= 1 && rank <= int(std::size(prizesOfTheBest)))
        place[std::to_string(rank)] = {prizesOfTheBest[rank - 1], 0, true, IsClaimed(standing, user, std::to_string(rank)), {}, {}};
    return Reply::Success({{"team", ToJson(team)},
                           {"members", ToJson(standing.members)},
                           {"myrewardInfo", ToJson(mine)},
                           {"myContributionRewardInfo", ToJson(place)}});
}

Reply UpdatePoint(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const Standing standing = StandingFor(request);
    // Kept in a variable because `points` refers into it.
    const Engine::Json json = request.Json();
    const Engine::Json& points = Engine::Member(json, "point");
    if (!points.is_number() || points.to_number<int>() < 0) return Reply::Failure("invalid input: point");
    if (!standing.event.IsOn()) return Reply::Failure("event not found");
    if (Bands::TeamOf(user) != standing.team) return Reply::Failure("event team not found");
    // The points are added to what is there: 3 and then 2 make 5, and `since` moves to the later
    // time, which counts among equals. `standing` was built before this, so a goal reached now is
    // noticed at the next look.
    Database::Run("INSERT INTO team_event_points VALUES (?, ?, ?, ?, ?) "
                  "ON CONFLICT (event, team, user) DO UPDATE SET points = points + excluded.points, since = excluded.since",
                  {standing.event.id, standing.team, user, points.to_number<int>(), Bands::Now()});
    return Reply::Success();
}

Reply Claim(const Standing& standing, const std::string& user, const std::string& reward)
{
    // Callers must have checked that the reward is due; here only a second claim is refused. The
    // table's key would not take one either.
    if (IsClaimed(standing, user, reward)) return Reply::Failure("already rewarded");
    Database::Run("INSERT INTO team_event_claims VALUES (?, ?, ?, ?, ?)", {standing.event.id, standing.team, user, reward, Bands::Now()});
    return Reply::Success();
}

Reply GetReward(const Request& request)
{
    const std::string user = Accounts::UserOf(request), reward = request.Field("reward");
    const Standing standing = StandingFor(request);
    // Being a member is not enough: who brought nothing gets nothing from the jars.
    if (standing.RankOf(user) == 0) return Reply::Failure("event team not found");
    // A jar that is still closed gets the same reply as an unknown key. The time plays no part, so
    // opened jars can be emptied during the event and after it.
    for (int jar = 0; jar < int(std::size(goals)); ++jar)
        if (KeyOf(jar) == reward && standing.IsOpened(jar)) return Claim(standing, user, reward);
    return Reply::Failure("invalid input: reward");
}

Reply GetContributionReward(const Request& request)
{
    const std::string user = Accounts::UserOf(request), ranking = request.Field("ranking");
    const Standing standing = StandingFor(request);
    const int rank = standing.RankOf(user);
    // The game has to name the user's own rank, as text: the second best must send "2".
    if (!standing.IsOver() || rank < 1 || rank > int(std::size(prizesOfTheBest)) || ranking != std::to_string(rank))
        return Reply::Failure("invalid input: ranking");
    return Claim(standing, user, ranking);
}

Reply CompleteEvent(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const auto event = FindEvent(request.Field("eventId"));
    if (!event) return Reply::Failure("event not found"); // the team may be gone
    // From now on GetOngoing no longer lists the event for this user. A repeated call changes
    // nothing.
    Database::Run("INSERT OR IGNORE INTO team_event_left VALUES (?, ?)", {event->id, user});
    return Reply::Success();
}

const WebService teamEventService({.name = "bandchest",
                                   .tables = eventTables,
                                   .routes = {{"/events/getOngoing", GetOngoing},
                                              {"/events/member/clickBadge", ClickBadge},
                                              {"/events/member/updatePoint", UpdatePoint},
                                              {"/events/member/getReward", GetReward},
                                              {"/events/member/getContributionReward", GetContributionReward},
                                              {"/events/member/completeEvent", CompleteEvent}}});

// Team sums are added up at each look, so these points vanish from them too, while a stored
// `filled` remains. A new table with a user in it has to be added to this list.
const Engine::ListEntry forgetsThePoints(Accounts::Deleted, 10, [](const std::string& user)
{
    for (const char* table : {"team_event_points", "team_event_claims", "team_event_left"})
        Database::Run(fmt::format("DELETE FROM {} WHERE user = ?", table), {user});
});

// ---- what switches it on

void FollowTheSwitch() { IsTeamCandyJarOn = !Settings::Get(switchSetting).empty(); }

const Part switchesTheJarOn([]
{
    // Static, as it has to last as long as the listening does. The call at the end is needed
    // because the listener hears only of changes, not of the value already stored.
    static Engine::Object listener;
    Settings::OnChanged.Add(listener, [](const std::string& setting)
    {
        if (setting == switchSetting) FollowTheSwitch();
    });
    FollowTheSwitch();
});

const Command teamEventCommand("team-event", "start|end", "the teams fill their candy jars for four days", [](const Words& words)
{
    if (words[0] != "start" && words[0] != "end") throw std::invalid_argument("usage: sandbox team-event start|end");
    People::Begin();
    const int64_t now = Bands::Now();
    // Both words end what is running. It must come before the insert, or the new event would be
    // ended at once.
    Database::Run("UPDATE team_events SET ends = ? WHERE ends > ?", {now, now});
    if (words[0] == "start")
        Database::Run("INSERT INTO team_events (starts, ends) VALUES (?, ?)", {now, now / dayLength * dayLength + length});
    // Stays on after "end" as well, because players may still have rewards to fetch.
    Settings::Set(switchSetting, "on");
    return words[0] == "start" ? "the jars are out, from the next visit to the lobby on"
                               : "the event is over; what was not taken waits for the player";
});

}

}
