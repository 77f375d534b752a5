/*
 * Plays the people in a player's team by writing chat entries, memberships and lives whose times
 * lie a little ahead, and then returning. Each deed picks its moment first, then looks for people
 * who are awake at that moment, and then lets one of them say a line that was not said today.
 * Delays and choices come from one random source per thread. The commands in the middle do the
 * same deeds on demand for the player's team, through the same helpers, and work even while people
 * are quiet.
 */
#include "sandbox/backend/band/Mates.h"

#include "engine/core/Words.h"
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/backend/band/ChatBoard.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"
#include "sandbox/WorldTime.h"

#include <random>

namespace Sandbox
{

using Occasion = ChatLines::Occasion;
using Rank = Bands::Rank;

namespace
{

// In milliseconds, like Bands::Now().
constexpr int64_t aSecond = 1000, aMinute = 60 * aSecond, anHour = 60 * aMinute, oneDay = 24 * anHour;
constexpr int newcomersOfAWeek = 14, linesOfADay = 9, roundLevels = 10;

/// From one moment to the next the same people have other moods.
std::mt19937& Moods()
{
    // Seeded anew only when Bands::Now() has moved on. Calls within one millisecond go on in the
    // same sequence, so several draws for one deed still differ. The moment and the order of the
    // draws settle the outcome, so a new draw in between shifts those after it.
    static thread_local std::mt19937 moods;
    static thread_local int64_t moment = 0;
    const int64_t now = Bands::Now();
    if (std::exchange(moment, now) != now) moods.seed(uint32_t(now));
    return moods;
}
// Both ends can come up, and `from` must not lie above `to`.
int64_t Between(int64_t from, int64_t to) { return std::uniform_int_distribution(from, to)(Moods()); }

Engine::DateTime MomentOf(int64_t when)
{
    return Engine::DateTime(when * Engine::TimeSpan::TicksPerMillisecond, Engine::DateTime::Kind::Utc);
}

/// The people of a team who are awake then, in any order.
std::vector<const People::Person*> AwakeMates(const std::string& team, int64_t when)
{
    // Players drop out here, since People::Find knows none of them, so no words are put in their
    // mouths. Being awake is judged at `when`, the time the row comes due, and not now. Callers
    // take the first of the shuffled list as a random mate.
    std::vector<const People::Person*> mates;
    if (const auto found = Bands::Find(team))
        for (const std::string& member : *found->members)
            if (const People::Person* person = People::Find(member); person && person->IsAwake(MomentOf(when))) mates.push_back(person);
    std::ranges::shuffle(mates, Moods());
    return mates;
}

/// Who has nothing to say that was not said today is silent.
void Speak(const std::string& team, const People::Person& speaker, Occasion occasion, int64_t when, int level = 0)
{
    // The lines are tried in the order given and the first unused one is posted, so repeated
    // occasions work their way down the list.
    for (const std::string& line : ChatLines::For(occasion, speaker.temper, speaker.language, level))
        if (!ChatBoard::WasSaid(team, line)) return void(ChatBoard::Post({team, "n", "", speaker.id, speaker.name, line}, when));
}

// If nobody is awake at that time the occasion passes; it is not put off until morning.
void SpeakOne(const std::string& team, Occasion occasion, int64_t when, int level = 0)
{
    if (const auto mates = AwakeMates(team, when); !mates.empty()) Speak(team, *mates[0], occasion, when, level);
}

// A mate's request is gone a day after it was made, while a player's, posted by the chat service,
// has no such end.
std::string AskForLives(const std::string& team, const People::Person& asker, int64_t when)
{
    return ChatBoard::Post({team, "h", "", asker.id, asker.name, asker.name + " asking for lives!"}, when, when + oneDay);
}

/// People without a team, from near there, who may come into this one.
std::vector<const People::Person*> Teamless(const Bands::Team& team)
{
    // Read once into a set, which spares a query for each person. It includes people whose
    // membership starts later, so nobody on his way into one team is offered to another.
    std::set<std::string> taken;
    for (const Row& row : Database::Run("SELECT user FROM band_members")) taken.insert(row[0]);
    std::vector<const People::Person*> found;
    for (const People::Person& person : People::All())
        if (person.team < 0 && person.IsFrom(team.country) && person.Level(WorldTime()) >= team.requiredLevel && !taken.contains(person.id))
            found.push_back(&person);
    std::ranges::shuffle(found, Moods());
    return found;
}

void Join(const std::string& team, const People::Person& person, int64_t when)
{
    Bands::Enter(team, person.id, Rank::Member, when);
    ChatBoard::Post({team, "s", "join", person.id, person.name, person.name + " has joined the team!"}, when);
    Speak(team, person, Occasion::Newcomer, when + 20 * aSecond);
}

void Leave(const std::string& team, const People::Person& person)
{
    const auto tell = [&](const std::string& notice)
    { ChatBoard::Post({team, "s", "leave", person.id, person.name, notice}, Bands::Now()); };
    // Leaving comes first because it tells who leads from now on; the result is empty when the
    // lead did not change. The requests for lives are then deleted until none is found, so that
    // mates do not give to somebody who has gone.
    const std::string next = Bands::Leave(person.id);
    for (std::string request; !(request = ChatBoard::RequestOf(team, person.id)).empty();) ChatBoard::Delete(team, request);
    tell(person.name + " has left the team!");
    if (next.empty()) return;
    tell("Team leader left the team!");
    tell(next + " became a team leader!");
}

void Apply(const std::string& team, const People::Person& person, int64_t when)
{
    Database::Run("INSERT OR REPLACE INTO band_waiting VALUES (?, ?, ?)", {person.id, team, when});
    ChatBoard::Post({team, "j", "", person.id, person.name, person.name + " wants to join the team!"}, when);
}

// ---- commands, which act for the player who logged in last

std::string PlayersTeam()
{
    const std::string team = Bands::TeamOf(Accounts::Named({}, 0));
    if (team.empty()) throw std::invalid_argument("the player has no team");
    return team;
}

// The team must exist, as PlayersTeam has made sure for its callers. The list is copied because
// the team found is a temporary that ends with this statement.
std::vector<std::string> MembersOf(const std::string& team) { return Bands::Find(team)->members.value(); }

const People::Person& MateNamed(const std::string& team, const std::string& name)
{
    std::vector<std::string> names;
    for (const std::string& member : MembersOf(team))
        if (const People::Person* person = People::Find(member))
        {
            if (Engine::IsSameWord(person->name, name)) return *person;
            names.push_back(person->name);
        }
    throw std::invalid_argument(fmt::format("the player's mates are {}", fmt::join(names, ", ")));
}

// Posts directly and not through Speak, so a mate can be made to say anything, even twice or at
// night.
const Command sayCommand("say", "NAME TEXT", "a team mate says something", [](const Words& words)
{
    const std::string team = PlayersTeam();
    const People::Person& mate = MateNamed(team, words[0]);
    ChatBoard::Post({team, "n", "", mate.id, mate.name, words[1]}, Bands::Now());
    return fmt::format("{}: {}", mate.name, words[1]);
});

const Command askLivesCommand("ask-lives", "NAME", "a team mate asks for lives", [](const Words& words)
{
    const std::string team = PlayersTeam();
    const People::Person& mate = MateNamed(team, words[0]);
    AskForLives(team, mate, Bands::Now());
    return mate.name + " asks for lives";
});

const Command giveLivesCommand("give-lives", "COUNT", "team mates answer the player's request for lives", [](const Words& words)
{
    const std::string team = PlayersTeam(), request = ChatBoard::RequestOf(team, Accounts::Named({}, 0));
    if (request.empty()) throw std::invalid_argument("the player has asked for none");
    int given = 0;
    // Only lives that were accepted count, so mates who have given already are passed over. With
    // COUNT 5 and a request that has 3 of its 5 lives, 2 more are given at most.
    for (const std::string& member : MembersOf(team))
        if (given < Command::Number(words[0]) && People::Find(member) && ChatBoard::GiveLife(team, request, member, Bands::Now())) ++given;
    return fmt::format("{} lives were given", given);
});

/// Any of the people without a team, or of that name.
const People::Person& Newcomer(const std::string& team, const std::string& name)
{
    // The list is shuffled, so without a name the first is a random choice. A name is found only
    // if that person also fits the team's country and level.
    for (const People::Person* person : Teamless(*Bands::Find(team)))
        if (name.empty() || Engine::IsSameWord(person->name, name)) return *person;
    throw std::invalid_argument("nobody of that name is without a team");
}

const Command applyCommand("apply", "[NAME]", "somebody wants to join the player's team", [](const Words& words)
{
    const std::string team = PlayersTeam();
    const People::Person& person = Newcomer(team, words.empty() ? "" : words[0]);
    Apply(team, person, Bands::Now());
    return person.name + " waits for an answer";
});

const Command mateCommand("mate", "NAME says|asks|helps|joins|leaves [TEXT]", "a team mate does that; who joins is none yet",
                          [](const Words& words)
{
    const std::string team = PlayersTeam(), &name = words[0], &deed = words[1];
    if (deed == "says") return Command::Run({"say", name, words.size() > 2 ? words[2] : "Hi!"});
    if (deed == "asks") return Command::Run({"ask-lives", name});
    // Who joins is sought among people without a team, the others among the mates. Help is given
    // inside the last condition, so that a refusal becomes an error.
    if (deed == "joins") Join(team, Newcomer(team, name), Bands::Now());
    else if (deed == "leaves") Leave(team, MateNamed(team, name));
    else if (deed != "helps") throw std::invalid_argument("a mate says, asks, helps, joins or leaves");
    else if (!ChatBoard::GiveLife(team, ChatBoard::RequestOf(team, Accounts::Named({}, 0)), MateNamed(team, name).id, Bands::Now()))
        throw std::invalid_argument("the player has asked for none, or has had this one");
    return fmt::format("{} {}", name, deed);
});

const Command kickCommand("kick", "", "sends the player away from his team", [](const Words&)
{
    // Both must be known before Bands::Leave, after which the player has no team to look up. The
    // news names the user as well as the team, because he no longer gets what is meant for the
    // team alone.
    const std::string team = PlayersTeam(), user = Accounts::Named({}, 0);
    Bands::Leave(user);
    ChatBoard::Tell(team, user, "kick", {{"userId", user}}, Bands::Now());
    return "the player has no team any more";
});

const Command peopleCommand("people", "quiet|lively", "whether team mates and rivals do anything by themselves", [](const Words& words)
{
    if (words[0] != "quiet" && words[0] != "lively") throw std::invalid_argument("people are quiet or lively");
    Settings::Set("people", words[0]);
    return "people are " + words[0];
});

}

// Anything but "quiet" counts as lively, also a setting that was never made.
bool Mates::AreQuiet() { return Settings::Get("people") == "quiet"; }

void Mates::ComeTo(const std::string& id)
{
    const auto team = Bands::Find(id);
    if (AreQuiet() || !team || People::FindTeam(id)) return;
    // Removes what was planned but has not come due, so that a second call makes a new plan
    // instead of adding to the old one. Members and entries whose time has come stay.
    Database::Run("DELETE FROM band_members WHERE team = ? AND since > ?", {id, Bands::Now()}); // the team has changed its mind
    Database::Run("DELETE FROM band_chat WHERE team = ? AND due > ?", {id, Bands::Now()});
    Database::Run("DELETE FROM band_news WHERE team = ? AND due > ?", {id, Bands::Now()});
    int64_t when = Bands::Now() + Between(aMinute, 3 * aMinute);
    // At most 14 come, or as many as there are places left; those who only apply count too. The
    // first comes after one to three minutes, each next one 20 minutes to 20 hours later. That is
    // about ten hours on average, so 14 people are spread over five or six days.
    int left = std::min(newcomersOfAWeek, Bands::Capacity - int(team->members->size()));
    for (const People::Person* person : Teamless(*team))
    {
        if (left-- <= 0) return;
        if (team->type == "Private") Apply(id, *person, when);
        else Join(id, *person, when);
        when += Between(20 * aMinute, 20 * anHour);
    }
}

void Mates::Decide(const std::string& team, const std::string& applicant)
{
    const auto band = Bands::Find(team);
    const People::Person* leader = band && !band->members->empty() ? People::Find(band->members->front()) : nullptr;
    // Only a leader from among the people decides here; the first member is taken for the leader.
    // An applicant who is in any team, or already accepted with a later start, is left as he is.
    if (AreQuiet() || !leader || Database::Find("SELECT user FROM band_members WHERE user = ?", {applicant})) return;
    const int64_t when = Bands::Now() + Between(25 * aSecond, 100 * aSecond);
    const std::string name = Bands::NameOf(applicant);
    // The membership is written now but begins at `when`. WhenDecided reads that time, and the
    // notice and the greetings are timed by it.
    Bands::Enter(team, applicant, Rank::Member, when);
    ChatBoard::Post({team, "s", "accept", applicant, name, fmt::format("{} was accepted to the team by {}!", name, leader->name)}, when);
    Greet(team, applicant, when);
}

int64_t Mates::WhenDecided(const std::string& team, const std::string& applicant)
{
    // Finds the coming start only once Decide has run. For a member of long standing it is a time
    // in the past.
    const auto when = Database::Find("SELECT since FROM band_members WHERE user = ? AND team = ?", {applicant, team});
    return when ? std::stoll(*when) : ChatBoard::Forever;
}

void Mates::Greet(const std::string& team, const std::string& newcomer, int64_t when)
{
    if (AreQuiet()) return;
    if (const People::Person* person = People::Find(newcomer)) Speak(team, *person, Occasion::Newcomer, when + Between(5, 30) * aSecond);
    // Each welcome draws its speaker anew, so the same mate may speak twice.
    SpeakOne(team, Occasion::Welcome, when + Between(8, 25) * aSecond);
    SpeakOne(team, Occasion::Welcome, when + Between(40, 150) * aSecond);
}

void Mates::Answer(const std::string& team, const std::string& user, const std::string& text)
{
    const int64_t now = Bands::Now();
    // One answer on its way is enough: it comes within 45 seconds, so a player who writes three
    // lines in a row finds it in this window and gets no second one. His own line is due no later
    // than `now` and does not count.
    const bool isTalking =
        Database::Find("SELECT id FROM band_chat WHERE team = ? AND type = 'n' AND due > ? AND due < ?", {team, now, now + aMinute})
            .has_value();
    if (AreQuiet() || isTalking) return;
    static constexpr std::array greetings{"hi",     "hello", "hey",      "good morning", "hola",    "buenos",
                                          "buenas", "안녕",  "こんにち", "おはよう",     "こんばん"};
    const std::string said = Engine::InSmallLetters(text);
    const bool isGreeting = std::ranges::any_of(greetings, [&](const char* word) { return said.starts_with(word); });
    const bool isQuestion = said.find('?') != said.npos || said.find("？") != said.npos;
    // A greeting goes before a question: "Hello, anyone there?" is answered with a hello. Only the
    // start of the text is compared, in small letters.
    SpeakOne(team,
             isGreeting   ? Occasion::Hello
             : isQuestion ? Occasion::AnswerToQuestion
                          : Occasion::Answer,
             now + Between(6, 45) * aSecond);
}

void Mates::Congratulate(const std::string& team, int level)
{
    if (!AreQuiet() && level % roundLevels == 0) SpeakOne(team, Occasion::Congratulation, Bands::Now() + Between(20, 200) * aSecond, level);
}

void Mates::GiveLives(const std::string& team, const std::string& request)
{
    if (AreQuiet()) return;
    int64_t when = Bands::Now() + Between(12, 50) * aSecond;
    for (size_t count = 0; count < ChatBoard::LivesForARequest; ++count)
    {
        const auto mates = AwakeMates(team, when);
        // The test itself gives the life, and the search stops at the first mate whose gift is
        // accepted, so each round gives one. Those who gave before are refused and passed over.
        // When nobody awake can give, or the request is full, the rest of the lives are not given.
        const auto giver =
            std::ranges::find_if(mates, [&](const People::Person* mate) { return ChatBoard::GiveLife(team, request, mate->id, when); });
        if (giver == mates.end()) return;
        if (count == 0) Speak(team, **giver, Occasion::GivesLife, when + 5 * aSecond);
        // With the longest waits the fifth life comes 50 seconds and 200 minutes after the
        // request.
        when += Between(2 * aMinute, 50 * aMinute);
    }
}

void Mates::Thank(const std::string& team, const std::string& receiver)
{
    const int64_t when = Bands::Now() + Between(6, 40) * aSecond;
    const People::Person* person = People::Find(receiver);
    if (person && !AreQuiet() && person->IsAwake(MomentOf(when))) Speak(team, *person, Occasion::ThanksForLife, when);
}

/// Written once a day, from the morning on: so a player who comes at noon finds what was said before.
void Mates::PassTheDay(const std::string& team)
{
    const int64_t day = Bands::Now() / oneDay, midnight = day * oneDay;
    // The insert returns a row only for the first call of the day, so it tests and marks in one
    // step. Quiet is asked first, so a quiet day is not marked and can still be filled later.
    if (AreQuiet() || !Database::Run("INSERT OR IGNORE INTO band_days VALUES (?, ?) RETURNING day", {team, day}).size()) return;
    static constexpr std::array talk{Occasion::Morning, Occasion::OwnProgress, Occasion::OwnProgress, Occasion::Evening};
    for (int line = 0; line < linesOfADay; ++line)
    {
        const int64_t when = midnight + line * oneDay / linesOfADay + Between(0, oneDay / linesOfADay - 1);
        const auto mates = AwakeMates(team, when);
        if (mates.empty()) continue;
        const People::Person& speaker = *mates[0];
        if (line % 3 != 1) Speak(team, speaker, talk[size_t(line * int(talk.size()) / linesOfADay)], when, speaker.Level(MomentOf(when)));
        else
        {
            const std::string request = AskForLives(team, speaker, when);
            Speak(team, speaker, Occasion::AsksForLives, when + 10 * aSecond);
            // Starts at 1 because mates[0] is the one who asks, and takes three givers at most.
            // The wait grows with the number: the first gives after 10 to 90 minutes, the third
            // after 30 to 270.
            for (size_t mate = 1; mate < std::min<size_t>(4, mates.size()); ++mate)
                ChatBoard::GiveLife(team, request, mates[mate]->id, when + int64_t(mate) * Between(10 * aMinute, 90 * aMinute));
        }
    }
}

}
