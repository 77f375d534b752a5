// The ranking service: whoever joins a season comes into a small group, whose other members join within minutes and keep their own
// pace. It knows a player by his account, whatever device he plays on. A group is his until he has confirmed its end.
#include "platform/ranking/RaceSeason.h"
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/people/People.h"
#include "sandbox/backend/rankings/PublicRecord.h"
#include "sandbox/backend/rankings/Seasons.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"
#include "sandbox/WorldTime.h"

namespace Sandbox
{

using Engine::DateTime, Engine::JsonArray, Engine::JsonObject;
using Q7NPlatform::Merrik::MerrikRaceDataCreateParam, Q7NPlatform::Merrik::MerrikRaceServerData;
using Kind = RankingSeason::Kind;

namespace
{

// One row of ranking_members stands for one real player in one group; the rivals are not stored
// but worked out again from the group's id and its beginning. ranking_leads has no key, so several
// leads may be given to a group and add up. Group reads ranking_groups by position, so the order
// of its columns matters. AUTOINCREMENT keeps an id from being used twice, and so a new group
// cannot inherit the leads of an old one.
constexpr const char* groupTables = R"(
    CREATE TABLE IF NOT EXISTS ranking_groups (id INTEGER PRIMARY KEY AUTOINCREMENT, kind TEXT, ranking TEXT, season INTEGER, tier INTEGER,
                                               began INTEGER, ends INTEGER);
    CREATE TABLE IF NOT EXISTS ranking_leads (grp INTEGER, since INTEGER, levels INTEGER);
    CREATE TABLE IF NOT EXISTS ranking_members (grp INTEGER, user TEXT, name TEXT, score INTEGER, scored REAL, claimed INTEGER DEFAULT 0,
                                                confirmed INTEGER DEFAULT 0, PRIMARY KEY (grp, user)))";

// Standings looks at the racer in this place: once he is at the goal, the race is decided, even
// hours before its season ends.
constexpr int winners = 3; // end a race
// The rivals' joining is spread evenly over these minutes by their place among the rivals: in a
// group of 20, rival 10 comes 4 * 10 / 20 = 2 minutes after the beginning.
constexpr double minutesToFill = 4;

/// All race seasons are the usual one, at another time.
const MerrikRaceDataCreateParam& UsualRace()
{
    // Made once, at the first call, and shared from then on by reference. Whoever needs other
    // dates takes a copy, as SeasonDocument does.
    static const MerrikRaceDataCreateParam usual = MerrikRaceDataCreateParam::CreateZaffle3Default();
    return usual;
}
int RaceGoal() { return UsualRace().goalLevelCount; }

/// How long a rival in a race takes to the goal: he climbs by his mean step at each update. The fastest comes first.
double HoursToGoal(size_t rival)
{
    // The list of dummies is read from its end, so rival 0 gets the last one. The rival's number
    // must be below the number of dummies, since the subtraction is unsigned and would wrap
    // around.
    const size_t dummy = UsualRace().dummyMinSteps.size() - 1 - rival;
    // Progress comes in whole updates, hence the rounding up. With a goal of 30, a mean step of
    // 0.7 and ten minutes between updates, it takes 43 updates, which is 43 * 600,000 / 3,600,000,
    // or about 7.2 hours.
    const double step = (UsualRace().dummyMinSteps[dummy] + UsualRace().dummyMaxSteps[dummy]) / 2.0;
    return std::ceil(RaceGoal() / step) * UsualRace().intervalUpgradeDummyMillisecond / 3'600'000;
}

// A row of ranking_groups as it was when read, together with the leads of its rivals. It does not
// follow later changes in the database, so a request that changes a lead must read the group again
// to see it.
struct Group
{
    int id;
    Kind kind;
    std::string ranking;
    int season, tier;
    DateTime began, ends;
    std::map<int64_t, int> leads; // levels that the rivals were given by command, and since when

    // The row must hold the columns in the order of the table, as SELECT * and SELECT
    // ranking_groups.* give them. Whatever is not "rush" is taken for a race.
    explicit Group(const Row& row)
        : id(std::stoi(row[0])), kind(row[1] == "rush" ? Kind::Rush : Kind::Race), ranking(row[2]), season(std::stoi(row[3])),
          tier(std::stoi(row[4])), began(DateTime::FromUnixSeconds(std::stod(row[5]))), ends(DateTime::FromUnixSeconds(std::stod(row[6])))
    {
        // Added up rather than assigned, because two leads given within the same second share one
        // key.
        for (const Row& lead : Database::Run("SELECT since, levels FROM ranking_leads WHERE grp = ?", {id}))
            leads[std::stoll(lead[0])] += std::stoi(lead[1]);
    }

    // A lead counts from the second in which it was given, so earlier moments keep their scores,
    // and WhenCameTo can find when the lead lifted a rival. With 5 levels given at second 100 and
    // 3 at second 200, the sum is 0 at 99, 5 at 150 and 8 at 200.
    int LeadAt(const DateTime& when) const
    {
        int levels = 0;
        for (const auto& [since, given] : leads)
            if (double(since) <= when.UnixSeconds()) levels += given;
        return levels;
    }
};

// The lowest levels of the second tier and of those after it: so many limits make one tier more
// than there are limits. Register and SeasonDocument count on that.
const std::vector<int>& TierLevels(Kind kind)
{
    static const std::vector<int> rush{50, 120, 200};
    return kind == Kind::Rush ? rush : *UsualRace().tierSeparateLevels;
}

// Tiers begin at 1, and a level equal to a limit already belongs to the higher tier. In a rush,
// level 49 gives tier 1, level 120 passes two limits and gives tier 3, and level 200 gives tier 4.
int TierOf(Kind kind, int level)
{
    return 1 + int(std::ranges::count_if(TierLevels(kind), [&](int limit) { return level >= limit; }));
}
// Players and rivals together. A race has one size whatever the tier; in a rush, the third tier
// and those above it share the size of 20.
size_t SizeOf(Kind kind, int tier) { return kind == Kind::Race ? size_t(UsualRace().groupSize) : tier == 1 ? 40 : tier == 2 ? 25 : 20; }

/// A rush goes on for six days, and a race is over within hours: each place is worth more in a rush.
JsonObject RewardsOf(Kind kind)
{
    if (kind == Kind::Rush)
        return {{"1",
                 {{"coin", 1000},
                  {"heart_infinity", 120},
                  {"liner", 2},
                  {"bomb", 2},
                  {"rainbow", 2},
                  {"hammer", 1},
                  {"honey_stick", 1},
                  {"honey_brush", 1},
                  {"minibomb", 1}}},
                {"2", {{"coin", 500}, {"heart_infinity", 60}, {"liner", 1}, {"bomb", 1}, {"rainbow", 1}}},
                {"3", {{"coin", 200}, {"heart_infinity", 30}, {"hammer", 1}}}};
    JsonObject byPlace;
    // The size is read before the subscript adds its key, so the keys run "1", "2", "3" in the
    // order of the rewards. PrizeOf looks them up by the rank written as text.
    for (const auto& reward : *UsualRace().rewardInfos) byPlace[std::to_string(byPlace.size() + 1)] = Engine::ToJson(reward);
    return byPlace;
}

// ---- who is where

struct Racer
{
    std::string user, name;
    int score;
    double scored; // when he came to it

    // The smaller racer is the better one: the higher score goes first, and among equals whoever
    // came to it earlier. Someone with 30 since second 500 stands before another with 30 since
    // second 600, and both stand before a 29.
    bool operator<(const Racer& other) const { return std::pair(-score, scored) < std::pair(-other.score, other.scored); }
};

/// A person in a group. In a rush he plays as always; a race is worth a few hours.
struct Rival
{
    const People::Person* person;
    DateTime joined;
    // Borrowed: the group must outlive its rivals.
    const Group* group;
    double racingHours; // to the goal; 0 in a rush

    // Asked only for moments after he joined; Standings leaves out those who have yet to come. In
    // a race he climbs evenly: with 5 hours to a goal of 30, he has 2 / 5 * 30 = 12 after two
    // hours, 16 with a lead of 4, and stops at 30. In a rush it is what he has cleared since he
    // joined, with no upper limit.
    int Score(const DateTime& when) const
    {
        const int lead = group->LeadAt(when);
        if (racingHours > 0) return std::min(lead + int((when - joined).TotalHours() / racingHours * RaceGoal()), RaceGoal());
        return lead + int(person->Cleared(when) - person->Cleared(joined));
    }
    // Nothing records when a rival won a level, so the moment is searched for by halving the time
    // between his joining and now. This relies on a score that does not fall as time goes on, and
    // on his having reached it by now. Forty halvings bring even the six days of a rush below a
    // millionth of a second.
    double WhenCameTo(int score, const DateTime& now) const
    {
        double early = joined.UnixSeconds(), late = now.UnixSeconds();
        for (int halving = 0; halving < 40; ++halving)
        {
            const double middle = (early + late) / 2;
            (Score(DateTime::FromUnixSeconds(middle)) >= score ? late : early) = middle;
        }
        // The later bound, since the score had been reached there, while at the earlier one it may
        // still have been missing. Standings asks for the scores at this very moment again and
        // needs the third racer to be at the goal in it.
        return late;
    }
};

/// As many as the players leave room for: those of the tier who play enough, beginning anywhere, and then others who do.
std::vector<Rival> RivalsIn(const Group& group, size_t players)
{
    constexpr double livelyPace = 2.5; // half of them win more than five levels a day
    const std::vector<People::Person>& people = People::All();
    // Limited to the size before subtracting, as an unsigned difference below zero would ask for a
    // huge number of rivals.
    const size_t size = SizeOf(group.kind, group.tier), wanted = size - std::min(players, size);
    std::vector<Rival> rivals;
    // The first pass takes people of the group's tier, the second those of other tiers, if there
    // is still room. As a person fits just one of the two, nobody is taken twice.
    for (const bool isPicky : {true, false})
        for (size_t i = 0; i < people.size() && rivals.size() < wanted; ++i)
        {
            // The start depends on the group's id, so that groups differ while one group finds the
            // same rivals at each call. A step of 7 has no factor in common with 1,200 people, so
            // one pass meets each of them once. Group 2 begins at 778, goes on to 785, and after
            // passing the end comes to place 5.
            const People::Person& person = people[(size_t(group.id) * 389 + i * 7) % people.size()];
            // The level at the group's beginning, not the present one: otherwise a rival who rises
            // into another tier would vanish from the group in the middle of a season.
            const bool isOfTier = TierOf(group.kind, person.Level(group.began)) == group.tier;
            if (person.LevelsPerDay() < livelyPace || isOfTier != isPicky) continue;
            // Divided by the full size, not by the number wanted. When another player joins, the
            // last rival drops out, and those before him keep their places and their times of
            // joining.
            const double minutes = minutesToFill * double(rivals.size()) / double(size);
            // The person's number shifts his time by up to 8 percent either way, so that groups do
            // not all run alike. A remainder of 2 leaves it as it is, and one of 4 turns 5 hours
            // into 5.4.
            const double hours = group.kind == Kind::Race ? HoursToGoal(rivals.size()) * (0.92 + 0.04 * (person.number % 5)) : 0;
            rivals.push_back({&person, group.began.AddMinutes(minutes), &group, hours});
        }
    return rivals;
}

// The ranking at one moment, worked out in the constructor from the stored players and the
// computed rivals. To see a score that has just been written, make a new one.
struct Standings
{
    std::vector<Racer> racers; // by rank
    bool isOver;

    explicit Standings(const Group& group)
    {
        // Time stops at the end of the group, so whoever asks days later finds the rivals with the
        // scores they had then.
        DateTime now = std::min(WorldTime(), group.ends);
        isOver = now == group.ends;
        racers = At(group, now);
        // A race may be decided before its time is up. The size is tested first, because there may
        // be fewer than three racers while the group still fills.
        if (group.kind != Kind::Race || racers.size() < winners || racers[winners - 1].score < RaceGoal()) return;
        isOver = true;
        // Rivals are set back to that moment, so the ranks stay the same however much later
        // someone asks. Players come with their stored scores at any moment; it is Submit that
        // stops those from rising further.
        racers = At(group, DateTime::FromUnixSeconds(racers[winners - 1].scored)); // where they stood when it was decided
    }

    // Counted from 1. Somebody who is not in the group gets one more than the number of racers,
    // for which PrizeOf finds no entry and throws.
    int RankOf(const std::string& user) const { return int(std::ranges::find(racers, user, &Racer::user) - racers.begin()) + 1; }

private:
    // Players go in before rivals, and the sort is stable, so a player stays ahead of a rival with
    // the same score and time. Members who have confirmed are read as well: they keep their places
    // for the others.
    static std::vector<Racer> At(const Group& group, const DateTime& now)
    {
        std::vector<Racer> racers;
        for (const Row& row : Database::Run("SELECT user, name, score, scored FROM ranking_members WHERE grp = ?", {group.id}))
            racers.push_back({row[0], row[1], std::stoi(row[2]), std::stod(row[3])});
        for (const Rival& rival : RivalsIn(group, racers.size()))
        {
            // This is how a new group is seen to fill up: it shows those who have joined by the
            // given moment.
            if (rival.joined > now) continue;
            const int score = rival.Score(now);
            racers.push_back({rival.person->id, rival.person->name, score, rival.WhenCameTo(score, now)});
        }
        std::ranges::stable_sort(racers, std::less());
        return racers;
    }
};

// ---- documents

/// What does not depend on the hour. A race's is made as its operators make it.
JsonObject SeasonDocument(Kind kind, const std::string& ranking, int season, const DateTime& start)
{
    if (kind == Kind::Race)
    {
        MerrikRaceDataCreateParam race = UsualRace();
        // Taken before the loop below, which moves the start as well. All four moments shift by
        // the same span, so the distances between them remain those of the usual race.
        const Engine::TimeSpan later = start - *race.startTime;
        race.seasonNumber = season;
        for (auto* moment : {&race.startTime, &race.endTime, &race.lastJoinTime, &race.lastTableCreateTime}) **moment = **moment + later;
        return Engine::ToJson(MerrikRaceServerData::CreateData(race).value()).as_object();
    }
    JsonObject sizes;
    // One tier more than there are limits: a rush lists 40, 25, 20 and 20 for the tiers 1 to 4.
    for (int tier = 1; tier <= int(TierLevels(kind).size()) + 1; ++tier) sizes[std::to_string(tier)] = SizeOf(kind, tier);
    return {{"rankingId", ranking},
            {"seasonNumber", season},
            {"rankingType", "rush"},
            {"rewardInfo", RewardsOf(kind)},
            {"groupSizeInfo", sizes},
            {"tierClassificationInfo", Engine::ToJson(TierLevels(kind))},
            {"startTime", Engine::ToJson(start)},
            {"metaData", JsonObject()}};
}

/// A command may have ended it early.
JsonObject DocumentOf(Kind kind, const std::string& ranking, int season, const DateTime& start, const DateTime& end)
{
    // The clock is read once, so that both flags speak of the same moment. The dates set below
    // replace those that a race's document already carries from the usual race.
    const DateTime now = WorldTime(), lastJoin = RankingSeason::LastTimeToJoin(end);
    JsonObject document = SeasonDocument(kind, ranking, season, start);
    document["endTime"] = Engine::ToJson(end);
    document["lastTimeToJoin"] = Engine::ToJson(lastJoin);
    document["lastTimeToCreateTable"] = Engine::ToJson(end.AddHours(-30));
    document["isAlive"] = now < end;
    document["isJoinable"] = now < lastJoin;
    return document;
}

// A group does not store when its season started. While that season is the current one, its start
// is known; afterwards the beginning of the group stands in for it. The end is the group's own in
// both cases.
JsonObject DocumentOf(const Group& group)
{
    const RankingSeason season = RankingSeason::Now(group.kind);
    return DocumentOf(group.kind, group.ranking, group.season, season.number == group.season ? season.start : group.began, group.ends);
}

JsonObject MembersOf(const Standings& standings)
{
    JsonObject members;
    for (const Racer& racer : standings.racers)
    {
        // The public record comes first, so that the user and the score of this group win over
        // entries of the same name. The key holds the user too, and so two members with equal
        // names do not overwrite each other.
        JsonObject member = PublicRecordOf(racer.user);
        member["userId"] = racer.user;
        member["score"] = racer.score;
        members[racer.name + "|" + racer.user] = member;
    }
    return members;
}

// Counts to the end of the group, even when a race has been decided sooner: two hours before the
// end it still tells 7200, next to an isOver that is true. After the end it stays at 0.
int SecondsLeft(const Group& group) { return std::max(int((group.ends - WorldTime()).TotalSeconds()), 0); }

JsonObject GroupDocumentOf(const Group& group, const Standings& standings)
{
    return {{"_id", fmt::format("group{}", group.id)},
            {"rankingId", group.ranking},
            {"seasonNumber", group.season},
            {"groupSize", SizeOf(group.kind, group.tier)},
            {"leaderboard", MembersOf(standings)},
            {"tier", group.tier},
            {"rewardInfo", RewardsOf(group.kind)},
            {"createdAt", Engine::ToJson(group.began)},
            {"updatedAt", Engine::ToJson(WorldTime())},
            {"isOver", standings.isOver},
            {"remainingTime", SecondsLeft(group)}};
}

// The leaderboard goes out twice, within the group and at the top under the key that the route's
// caller expects: "rankingGroup", "ranking" or "rankings". Both come from one Standings and
// therefore agree.
Reply ReplyWith(const Group& group, const char* members, std::string_view result = "success")
{
    const Standings standings(group);
    const JsonObject document = GroupDocumentOf(group, standings);
    return Reply::Of(JsonObject{{"result", result},
                                {"reason", ""},
                                {members, document.at("leaderboard")},
                                {"group", document},
                                {"remainingTime", SecondsLeft(group)},
                                {"isOver", standings.isOver}});
}

// ---- requests

/// Those whose end he has not confirmed, the oldest first.
std::vector<Group> GroupsOf(const std::string& user, const std::string& ranking = "")
{
    // An empty ranking stands for any, which is why it is bound twice. Ids grow with time, so
    // sorting by them puts the oldest group first.
    std::vector<Group> groups;
    for (const Row& row : Database::Run("SELECT ranking_groups.* FROM ranking_groups JOIN ranking_members ON grp = id "
                                        "WHERE user = ? AND NOT confirmed AND (ranking = ? OR ? = '') ORDER BY id",
                                        {user, ranking, ranking}))
        groups.emplace_back(row);
    return groups;
}

// The oldest unconfirmed group of the ranking that the request names. Once Confirm has marked it,
// it is not found here any more, and the requests that rest on this answer as if he had no group.
std::optional<Group> GroupOf(const Request& request, const std::string& user)
{
    const std::vector<Group> groups = GroupsOf(user, request.Field("rankingId"));
    return groups.empty() ? std::nullopt : std::optional(groups.front());
}

/// One that began just now and has room, so that the players of one sandbox meet; else a new one, however late it is.
int GroupToJoin(const RankingSeason& season, int tier)
{
    // A race takes newcomers for an hour and a rush for a day, so that nobody joins players who
    // are far ahead.
    const int64_t now = int64_t(WorldTime().UnixSeconds()), justNow = now - (season.kind == Kind::Race ? 3600 : 86400);
    // Only real players are counted, as rivals give way to them. At least one must be there, which
    // passes over groups whose players have all deleted their accounts, and one place must be
    // free: 1 to 39 in a group of 40.
    for (const Row& row : Database::Run("SELECT * FROM ranking_groups WHERE ranking = ? AND tier = ? AND began > ? AND "
                                        "(SELECT COUNT(*) FROM ranking_members WHERE grp = id) BETWEEN 1 AND ?",
                                        {season.RankingId(), tier, justNow, SizeOf(season.kind, tier) - 1}))
        if (!Standings(Group(row)).isOver) return std::stoi(row[0]);
    // The group takes over the end of its season, in whole seconds, and is judged by its own end
    // from then on. It is still empty here; Register adds the player.
    return std::stoi(*Database::Find(
        "INSERT INTO ranking_groups (kind, ranking, season, tier, began, ends) VALUES (?, ?, ?, ?, ?, ?) RETURNING id",
        {season.kind == Kind::Rush ? "rush" : "race", season.RankingId(), season.number, tier, now, int64_t(season.end.UnixSeconds())}));
}

/// The members' keys are "name|user".
std::string NameIn(const Request& request)
{
    // A name made of nothing but bars ends up empty. Register refuses it, and Submit takes it to
    // mean that the name stays.
    std::string name = request.Field("name");
    std::erase(name, '|');
    return name;
}

Reply Register(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const std::string name = NameIn(request);
    int tier = 0;
    if (name.empty() || !Engine::FromText(tier, request.Field("tier")) || tier < 1) return Reply::Failure("invalid input");
    // Asked before anything about the season, so a repeated request leads back to the same group,
    // even when the season no longer lets anyone join.
    if (const auto group = GroupOf(request, user)) return ReplyWith(*group, "rankingGroup", "In a group");
    for (const Kind kind : {Kind::Rush, Kind::Race})
    {
        const RankingSeason season = RankingSeason::Now(kind);
        if (season.RankingId() != request.Field("rankingId")) continue;
        if (!season.IsJoinable()) return Reply::Failure("Cannot register to this ranking");
        // The tier is what the game tells; one too high counts as the highest. For a rush with
        // three limits, 9 becomes 4.
        const int id = GroupToJoin(season, std::min(tier, int(TierLevels(kind).size()) + 1));
        Database::Run("INSERT INTO ranking_members (grp, user, name, score, scored) VALUES (?, ?, ?, 0, ?)",
                      {id, user, name, int64_t(WorldTime().UnixSeconds())});
        // Read back from the database, where the row just written guarantees that there is one.
        return ReplyWith(GroupOf(request, user).value(), "rankingGroup");
    }
    return Reply::Failure("No Ranking Available");
}

Reply GetMyGroup(const Request& request)
{
    const auto group = GroupOf(request, Accounts::UserOf(request));
    return group ? ReplyWith(*group, "ranking") : Reply::Failure("not in a group");
}

/// First the seasons that he has not confirmed, so that he settles them before he joins another.
Reply GetRankings(const Request& request)
{
    JsonArray rankings;
    std::set<std::string> listed;
    // Several groups may belong to one ranking; the set lets the first, which is the oldest, speak
    // for it.
    for (const Group& group : GroupsOf(Accounts::UserOf(request)))
        if (listed.insert(group.ranking).second) rankings.push_back(DocumentOf(group));
    // The current seasons follow, unless one of his groups has already brought that ranking into
    // the list. IsAlive is tested before the insertion, so a dead season is not noted as listed.
    for (const Kind kind : {Kind::Rush, Kind::Race})
        if (const RankingSeason season = RankingSeason::Now(kind); season.IsAlive() && listed.insert(season.RankingId()).second)
            rankings.push_back(DocumentOf(kind, season.RankingId(), season.number, season.start, season.end));
    return Reply::Success({{"rankings", rankings}});
}

Reply GetRankingDocuments(const Request& request)
{
    JsonArray rankings, groups;
    // Both arrays get one entry per group, so equal places belong together. Unlike in GetRankings,
    // a ranking may come up more than once.
    for (const Group& group : GroupsOf(Accounts::UserOf(request)))
    {
        rankings.push_back(DocumentOf(group));
        groups.push_back(GroupDocumentOf(group, Standings(group)));
    }
    return Reply::Success({{"rankings", rankings}, {"groups", groups}, {"serverTime", Engine::ToJson(WorldTime())}});
}

/// A score only ever rises, in a race up to its goal, and no more once all is decided.
Reply Submit(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const auto group = GroupOf(request, user);
    const Engine::Json json = request.Json();
    if (!group || !Engine::Member(json, "score").is_int64()) return Reply::Failure(group ? "invalid input" : "not in a group");
    // With a goal of 30, a told 34 is kept as 30, so nobody in a race can pass those who are at
    // the goal.
    const int64_t told = json.at("score").get_int64(), score = group->kind == Kind::Race ? std::min<int64_t>(told, RaceGoal()) : told;
    // A new name is taken even when the group is over; a request without one keeps the old name.
    if (const std::string name = NameIn(request); !name.empty())
        Database::Run("UPDATE ranking_members SET name = ? WHERE grp = ? AND user = ?", {name, group->id, user});
    // The condition on the score also guards the time: telling the same score again leaves the
    // moment at which he came to it, and with it his place among equals. When nothing is written,
    // the answer is still a success with the present standings.
    if (!Standings(*group).isOver)
        Database::Run("UPDATE ranking_members SET score = ?, scored = ? WHERE grp = ? AND user = ? AND score < ?",
                      {score, int64_t(WorldTime().UnixSeconds()), group->id, user, score});
    return ReplyWith(*group, "rankings");
}

/// Empty without one.
JsonObject PrizeOf(const Group& group, const std::string& user)
{
    const Standings standings(group);
    const int rank = standings.RankOf(user);
    const JsonObject rewards = RewardsOf(group.kind);
    const int score = standings.racers.at(size_t(rank) - 1).score;
    // A good rank is not enough. A race asks for the goal, so a third place with 20 of 30 when
    // time runs out earns nothing; a rush asks for at least one level. Ranks without a reward give
    // none either.
    const Engine::Json* prize = score >= (group.kind == Kind::Race ? RaceGoal() : 1) ? rewards.if_contains(std::to_string(rank)) : nullptr;
    return prize ? prize->as_object() : JsonObject();
}

/// Whoever asks again is refused, but told once more what it was: his game may have been closed before it gave it.
Reply ReceiveReward(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const auto group = GroupOf(request, user);
    if (!group) return Reply::Failure("ranking not found");
    if (!Standings(*group).isOver) return Reply::Failure("Ranking is still ongoing");
    // Worked out before anything is marked, so that a player without a prize leaves claimed as it
    // was.
    const JsonObject prize = PrizeOf(*group, user);
    if (prize.empty()) return Reply::Success({{"reason", "not ranked"}, {"reward", prize}});
    // Testing and marking happen in one statement. Of two requests at the same time, just one gets
    // a row back, and with it the success.
    if (!Database::Run("UPDATE ranking_members SET claimed = 1 WHERE grp = ? AND user = ? AND NOT claimed RETURNING 1", {group->id, user})
             .empty())
        return Reply::Success({{"reason", ""}, {"reward", prize}});
    // Put together by hand, because this refusal has to carry the reward.
    return Reply::Of(JsonObject{{"result", "failure"}, {"reason", "rewards have been claimed by the user"}, {"reward", prize}});
}

// Tells of prizes without handing them out: nothing is marked, and those already claimed are
// listed too, until he confirms the group.
Reply GetReward(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    JsonObject rewards;
    JsonArray ids;
    for (const Group& group : GroupsOf(user))
        if (Standings(group).isOver && !PrizeOf(group, user).empty())
        {
            rewards[group.ranking] = PrizeOf(group, user);
            ids.emplace_back(group.ranking);
        }
    return Reply::Success({{"reward", rewards}, {"rankingIds", ids}});
}

/// Also when it has been confirmed before, since that answer may have been lost.
Reply Confirm(const Request& request)
{
    const std::string user = Accounts::UserOf(request);
    const auto group = GroupOf(request, user);
    // Without a group there is nothing left to settle, which counts as success. Confirming a
    // running one is refused, as it would cut him off from his own group. The row stays in the
    // table, so the others still see him, and no rival takes his place.
    if (group && !Standings(*group).isOver) return Reply::Failure("Ranking is still ongoing");
    if (group) Database::Run("UPDATE ranking_members SET confirmed = 1 WHERE grp = ? AND user = ?", {group->id, user});
    return Reply::Success();
}

Reply UpdateDeviceId(const Request& request)
{
    // No device is stored, since the tables name players by account. The request's account is
    // looked up all the same.
    Accounts::UserOf(request);
    return Reply::Success();
}

Reply GetMaxLevel(const Request&) { return Reply::Success({{"maxLevel", People::LastLevel}}); }

// The handlers keep nothing about players in memory from one request to the next: groups, scores
// and claims are read from the tables, and the standings are worked out anew.
const WebService groupService({.name = "ranking",
                               .tables = groupTables,
                               .routes = {{"/Register", Register},
                                          {"/GetMyGroup", GetMyGroup},
                                          {"/GetRankings", GetRankings},
                                          {"/Submit", Submit},
                                          {"/ReceiveReward", ReceiveReward},
                                          {"/GetRankingDocuments", GetRankingDocuments},
                                          {"/GetReward", GetReward},
                                          {"/Confirm", Confirm},
                                          {"/UpdateDeviceId", UpdateDeviceId},
                                          {"/GetMaxLevel", GetMaxLevel}}});

// The groups themselves stay. The next rival in line fills the free place, as if he had been there
// since his time of joining.
const Engine::ListEntry leavesTheGroups(Accounts::Deleted, 0, [](const std::string& user)
{ Database::Run("DELETE FROM ranking_members WHERE user = ?", {user}); });

// Hours are rounded down, so the last 59 minutes read as 0 hours left.
std::string Describe(const Group& group)
{
    const Standings standings(group);
    const std::string state = standings.isOver ? "over" : fmt::format("{} hours left", SecondsLeft(group) / 3600);
    std::string text = fmt::format("{} ({})", group.ranking, state);
    for (const Racer& racer : standings.racers) text += fmt::format("\n  {:>3}  {}", racer.score, racer.name);
    return text;
}

const Command rivalsCommand("rivals", "[LEVELS]", "shows whom the player competes with; with a number, they win so many levels at once",
                            [](const Words& words)
{
    const std::string user = Accounts::Named({}, 0);
    // One lead for each group that he has not confirmed; without any, nothing is written. It lifts
    // all rivals of the group, also in the eyes of other players there, though in a race not
    // beyond the goal. The time is cut to whole seconds and thus not after now, so the list below
    // already shows the gain.
    if (!words.empty())
        Database::Run("INSERT INTO ranking_leads SELECT grp, ?, ? FROM ranking_members WHERE user = ? AND NOT confirmed",
                      {int64_t(WorldTime().UnixSeconds()), Command::Number(words[0]), user});
    std::vector<std::string> groups;
    for (const Group& group : GroupsOf(user)) groups.push_back(Describe(group));
    return groups.empty() ? "he has joined no season" : fmt::format("{}", fmt::join(groups, "\n"));
});

}

}
