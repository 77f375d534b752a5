// The leaderboard service: players and teams by rank, in the world and in a country, and monthly seasons.
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/backend/rankings/PublicRecord.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

using Engine::DateTime, Engine::Json, Engine::JsonArray, Engine::JsonObject, Engine::Member;

namespace
{

// Rows of season_players are written and read by position further down, so a change in the order
// of its columns has to be followed there. A player has one row in ranked_players, and one per
// season in the other table. The people are in neither; they are added when a list is made.
constexpr const char* leaderboardTables = R"(
    CREATE TABLE IF NOT EXISTS ranked_players (user TEXT PRIMARY KEY, name TEXT, score1 INTEGER, score2 INTEGER, country TEXT);
    CREATE TABLE IF NOT EXISTS season_players (season TEXT, user TEXT, name TEXT, score INTEGER, country TEXT, scored INTEGER,
                                               PRIMARY KEY (season, user)))";

// Holds for each list by itself: a player too low for the world's may still be in his country's.
constexpr size_t longestList = 1000;

// ---- players

struct RankedPlayer
{
    std::string user, name, country;
    int64_t score1, score2;
    // Set for one of the people, null for a real player. It decides how IsFrom judges the country.
    const People::Person* person = nullptr;

    // The first score decides, and the second only among equals. For the people these are level
    // and crowns, so level 300 with 4 crowns beats level 300 with none, and both beat level 299.
    auto Strength() const { return std::pair(score1, score2); }
    // A person may be lent to a country that has no people of its own, so the question goes to
    // him; a player belongs just to the country he told.
    bool IsFrom(std::string_view anyCountry) const { return person ? person->IsFrom(anyCountry) : country == anyCountry; }
    Json ToJson() const
    {
        JsonObject item = PublicRecordOf(user);
        item.insert({{"userId", user}, {"name", name}, {"score1", score1}, {"score2", score2}, {"country", country}});
        return item;
    }
};

std::vector<RankedPlayer> RankedPlayers()
{
    std::vector<RankedPlayer> players;
    for (const Row& row : Database::Run("SELECT user, name, country, score1, score2 FROM ranked_players"))
        players.push_back({row[0], row[1], row[2], std::stoll(row[3]), std::stoll(row[4])});
    const DateTime now = WorldTime();
    // What they have reached is taken at one moment for all of them, so that the list is
    // consistent in itself.
    for (const People::Person& person : People::All())
        players.push_back({person.id, person.name, person.country, person.Level(now), person.Crowns(now), &person});
    // Players were put in before the people, and a stable sort keeps it so: at equal strength the
    // player stands first.
    std::ranges::stable_sort(players, std::greater(), &RankedPlayer::Strength);
    return players;
}

/// The first of a list that belong there.
template <class Item, class Belongs> JsonArray Top(const std::vector<Item>& ranked, Belongs belongs)
{
    // Expects a sorted list and keeps its order, so a place in the result is a rank among those
    // who belong.
    JsonArray top;
    for (const Item& item : ranked)
        if (top.size() < longestList && belongs(item)) top.push_back(item.ToJson());
    return top;
}

// Both lists come from the same ranking, so whoever is in both stands in the same order to others.
// The caller may hand in a reply with fields of its own, as ListTeams does with the capacity.
template <class Item> Reply ListsOf(const std::vector<Item>& ranked, const Request& request, JsonObject reply = {})
{
    Accounts::UserOf(request);
    reply["global"] = Top(ranked, [](const Item&) { return true; });
    reply["local"] = Top(ranked, [country = request.Field("country")](const Item& item) { return item.IsFrom(country); });
    return Reply::Success(reply);
}

Reply ListPlayers(const Request& request) { return ListsOf(RankedPlayers(), request); }

Reply UpdatePlayer(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const Json json = request.Json();
    // The whole row is replaced, so the last report counts even if it is lower. The scores of a
    // season behave differently and keep the highest.
    Database::Run(
        "INSERT OR REPLACE INTO ranked_players VALUES (?, ?, ?, ?, ?)",
        {user, request.Field("name"), json.at("score1").to_number<int>(), json.at("score2").to_number<int>(), request.Field("country")});
    return Reply::Success();
}

/// The player himself. Once he has signed in, also whoever did so with the same provider, where all are friends of each other, and some of
/// the people.
Reply ListFriends(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    // He is in it from the start, so that he finds himself among his friends even before he signs
    // in.
    std::set<std::string> friends{user};
    // For someone without an identity the inner query is empty, and so nobody is added. His own
    // row comes back as well, which the set absorbs.
    for (const Row& row : Database::Run("SELECT user FROM identities WHERE type IN (SELECT type FROM identities WHERE user = ?)", {user}))
        friends.insert(row[0]);
    const bool hasSignedIn = bool(Database::Find("SELECT 1 FROM identities WHERE user = ?", {user}));
    // The same ones for everybody: numbers 0, 97, 194 and so on, which makes 13 of 1,200.
    for (const People::Person& person : People::All())
        if (hasSignedIn && person.number % 97 == 0) friends.insert(person.id);
    // Chosen out of the full ranking, so friends come sorted by strength. A friend who has not yet
    // reported a score is missing from it.
    return Reply::Success({{"friends", Top(RankedPlayers(), [&](const RankedPlayer& player) { return friends.contains(player.user); })}});
}

// ---- teams

struct RankedTeam
{
    Bands::Team team;
    int64_t score; // the levels of all members

    bool IsFrom(const std::string& country) const { return Bands::IsFrom(team, country); }
    Json ToJson() const
    {
        return {{"teamId", team._id},      {"name", team.name},
                {"score", score},          {"memberCount", team.members->size()},
                {"country", team.country}, {"metaData", Engine::ToJson(team.metaData)}};
    }
};

Reply ListTeams(const Request& request)
{
    std::vector<RankedTeam> teams;
    for (Bands::Team& team : Bands::All())
    {
        // Must be worked out before the next line moves the team away.
        const int64_t score = Bands::LevelsOf(team);
        teams.push_back({std::move(team), score});
    }
    // Teams with equal scores keep the order in which Bands::All gave them.
    std::ranges::stable_sort(teams, std::greater(), &RankedTeam::score);
    return ListsOf(teams, request, {{"capacity", Bands::Capacity}});
}

/// Teams and free data are known without being told.
Reply TakeNote(const Request& request)
{
    Accounts::UserOf(request);
    return Reply::Success();
}

// ---- seasons: who wins the most levels in a month

struct MonthlySeason
{
    // The end is the first moment of the next month and no longer belongs to this one. Both are in
    // UTC.
    DateTime start, end;
    // March 2024 is 24 * 12 + 2 = 290, with the id "month290".
    int number; // months since the year 2000
    std::string id;

    // Turns the number back into dates: 290 / 12 gives 2024, and 290 % 12 + 1 gives March. The end
    // is computed from the next number, which carries December over: 299 starts in December 2024
    // and ends where 300 starts, in January 2025. The number must not be negative, as division and
    // remainder would then give no proper month.
    explicit MonthlySeason(int number)
        : start(2000 + number / 12, number % 12 + 1, 1, 0, 0, 0, DateTime::Kind::Utc),
          end(2000 + (number + 1) / 12, (number + 1) % 12 + 1, 1, 0, 0, 0, DateTime::Kind::Utc), number(number),
          id(fmt::format("month{}", number))
    {}
    static MonthlySeason Now() { return MonthlySeason((WorldTime().Year() - 2000) * 12 + WorldTime().Month() - 1); }
    // Accepts the present month and those before it. A month to come is refused, so EntriesOf is
    // not asked for a season that has yet to start.
    static std::optional<MonthlySeason> Named(const std::string& id)
    {
        int number = 0;
        const bool isOne = id.starts_with("month") && Engine::FromText(number, std::string_view(id).substr(5)) && number >= 0;
        return isOne && number <= Now().number ? std::optional(MonthlySeason(number)) : std::nullopt;
    }
    bool IsOver() const { return end <= WorldTime(); }
};

struct SeasonEntry
{
    std::string season, user, name, country;
    int64_t score, scored;
    // Set for one of the people, null for a real player, as in RankedPlayer.
    const People::Person* person = nullptr;

    bool IsFrom(std::string_view anyCountry) const { return person ? person->IsFrom(anyCountry) : country == anyCountry; }
    Json ToJson() const
    {
        const Json when = Engine::ToJson(DateTime::FromUnixSeconds(double(scored)));
        JsonObject entry = PublicRecordOf(user);
        entry.insert({{"userId", user},
                      {"seasonId", season},
                      {"country", country},
                      {"name", name},
                      {"score", score},
                      {"scoreUpdatedAt", when},
                      {"createdAt", when},
                      {"updatedAt", when},
                      {"banned", nullptr}});
        return entry;
    }
};

std::vector<SeasonEntry> EntriesOf(const MonthlySeason& season)
{
    std::vector<SeasonEntry> entries;
    // The table has the score before the country, hence the order of the places here.
    for (const Row& row : Database::Run("SELECT * FROM season_players WHERE season = ?", {season.id}))
        entries.push_back({row[0], row[1], row[2], row[4], std::stoll(row[3]), std::stoll(row[5])});
    // Stops at the end of the season, so the people's scores in a past month no longer change.
    const DateTime now = std::min(WorldTime(), season.end);
    // A person's score is what he won since the start of the month: with 412 levels cleared then
    // and 431 now, it is 19. People need no registration, so a list has them from the first day.
    for (const People::Person& person : People::All())
        entries.push_back({season.id, person.id, person.name, person.country, person.Cleared(now) - person.Cleared(season.start),
                           int64_t(now.UnixSeconds()), &person});
    // Equal scores leave players before people, as they were put in.
    std::ranges::stable_sort(entries, std::greater(), &SeasonEntry::score);
    return entries;
}

/// His place in such a list; 0 when he is not in it.
int RankIn(const JsonArray& list, const std::string& user)
{
    // The place within the list that is handed in, so the same player may be 40th in the world and
    // 2nd in his country. Lists are cut at their longest length, so 0 may also mean that he stands
    // too low.
    const auto found = std::ranges::find_if(list, [&](const Json& entry) { return Member(entry, "userId") == Json(user); });
    return found == list.end() ? 0 : int(found - list.begin()) + 1;
}

Json EntryOf(const std::string& season, const std::string& user)
{
    const auto rows = Database::Run("SELECT * FROM season_players WHERE season = ? AND user = ?", {season, user});
    // Gives a null in the document, by which the game can tell that he has not registered.
    if (rows.empty()) return nullptr;
    return SeasonEntry{season, user, rows[0][2], rows[0][4], std::stoll(rows[0][3]), std::stoll(rows[0][5])}.ToJson();
}

// Shared by registering, which tells a score of 0, and by updating. An update also registers
// whoever has not done so.
Reply KeepSeasonScore(const Request& request, int64_t score)
{
    const std::string user = Accounts::UserOf(request), id = request.Field("seasonId");
    const auto season = MonthlySeason::Named(id);
    if (!season || season->IsOver()) return Reply::Failure(season ? "the season is over" : "no such season");
    // The higher score stays: with 40 stored, a told 35 or the 0 of a repeated registration leaves
    // 40. Name and time are renewed in any case, while the country remains the one first told.
    Database::Run("INSERT INTO season_players VALUES (?, ?, ?, ?, ?, ?) ON CONFLICT (season, user) DO UPDATE SET name = excluded.name, "
                  "score = MAX(score, excluded.score), scored = excluded.scored",
                  {id, user, request.Field("name"), score, request.Field("country"), int64_t(WorldTime().UnixSeconds())});
    return Reply::Success({{"player", EntryOf(id, user)}});
}

Reply RegisterForSeason(const Request& request) { return KeepSeasonScore(request, 0); }
Reply UpdateSeasonScore(const Request& request) { return KeepSeasonScore(request, request.Json().at("score").to_number<int>()); }

Reply ListSeason(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const auto season = MonthlySeason::Named(request.Field("seasonId"));
    if (!season) return Reply::Failure("no such season");
    const std::vector<SeasonEntry> entries = EntriesOf(*season);
    // The ranks are looked up in these cut lists, but his own entry comes from the table. So he
    // may get his score together with a rank of 0.
    const JsonArray global = Top(entries, [](const SeasonEntry&) { return true; }),
                    local = Top(entries, [&](const SeasonEntry& entry) { return entry.IsFrom(request.Field("country")); });
    return Reply::Success({{"global", global},
                           {"local", local},
                           {"player", EntryOf(season->id, user)},
                           {"globalRank", RankIn(global, user)},
                           {"localRank", RankIn(local, user)},
                           {"isSeasonOver", season->IsOver()}});
}

Reply TellOngoingSeason(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    // The month in which the present moment lies, which is why isAlive can be a constant below and
    // the remaining time is not negative.
    const MonthlySeason season = MonthlySeason::Now();
    const Json start = Engine::ToJson(season.start);
    return Reply::Success({{"season", JsonObject{{"seasonId", season.id},
                                                 {"seasonNumber", season.number},
                                                 {"startTime", start},
                                                 {"endTime", Engine::ToJson(season.end)},
                                                 {"isAlive", true},
                                                 {"createdAt", start},
                                                 {"updatedAt", start}}},
                           {"player", EntryOf(season.id, user)},
                           {"remainingTime", int64_t((season.end - WorldTime()).TotalSeconds())}});
}

/// The best of the month before.
Reply ListTopPlayers(const Request& request)
{
    Accounts::UserOf(request);
    // That month is over, so its list is settled: the people are counted up to its end, and
    // KeepSeasonScore refuses further scores.
    const MonthlySeason season(MonthlySeason::Now().number - 1);
    std::vector<SeasonEntry> entries = EntriesOf(season);
    // Cut after sorting, so the best remain. A negative count gives an empty list, and one beyond
    // the number of entries gives them all, up to the longest list that Top allows.
    entries.resize(std::min(entries.size(), size_t(std::max(request.Json().at("count").to_number<int>(), 0))));
    JsonArray top = Top(entries, [](const SeasonEntry&) { return true; });
    // An entry itself carries the id of the season but not its number, so it is added here.
    for (Json& entry : top) entry.as_object()["seasonNumber"] = season.number;
    return Reply::Success({{"topPlayers", top}});
}

const WebService leaderboardService({.name = "leaderboard",
                                     .tables = leaderboardTables,
                                     .routes = {{"/players/list", ListPlayers},
                                                {"/players/update", UpdatePlayer},
                                                {"/players/updateMetaData", TakeNote},
                                                {"/players/friends", ListFriends},
                                                {"/teams/list", ListTeams},
                                                {"/teams/update", TakeNote},
                                                {"/season/register", RegisterForSeason},
                                                {"/season/getLeaderBoard", ListSeason},
                                                {"/season/getOngoingSeason", TellOngoingSeason},
                                                {"/season/getTopPlayer", ListTopPlayers},
                                                {"/season/update", UpdateSeasonScore}}});

// Past seasons lose him too, and whoever stood below him moves up.
const Engine::ListEntry leavesTheRankings(Accounts::Deleted, 0, [](const std::string& user)
{
    Database::Run("DELETE FROM ranked_players WHERE user = ?", {user});
    Database::Run("DELETE FROM season_players WHERE user = ?", {user});
});

}

}
