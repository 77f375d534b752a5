// The team chat. A game is known by the session's key that it connects with; what it says of itself counts for nothing.
#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/backend/band/ChatBoard.h"
#include "sandbox/backend/band/Mates.h"
#include "sandbox/backend/LiveService.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using Rank = Bands::Rank;

namespace
{

// SQLite never gives the id of a deleted row to a new one under AUTOINCREMENT. Guests remember by
// id which news they have told, and planned news can be deleted again, so a reused id would be
// passed over.
constexpr const char* chatTables = R"(
    CREATE TABLE IF NOT EXISTS band_chat (id INTEGER PRIMARY KEY AUTOINCREMENT, team TEXT, due INTEGER, gone INTEGER, type TEXT,
                                          sub_type TEXT, user TEXT, name TEXT, text TEXT);
    CREATE INDEX IF NOT EXISTS band_chat_of_team ON band_chat (team, due);
    CREATE TABLE IF NOT EXISTS band_days (team TEXT, day INTEGER, PRIMARY KEY (team, day));
    CREATE TABLE IF NOT EXISTS band_lives (id INTEGER PRIMARY KEY AUTOINCREMENT, request INTEGER, user TEXT, giver TEXT, due INTEGER,
                                           taken INTEGER);
    CREATE TABLE IF NOT EXISTS band_news (id INTEGER PRIMARY KEY AUTOINCREMENT, due INTEGER, team TEXT, user TEXT, event TEXT, argument TEXT,
                                          life INTEGER);
    CREATE INDEX IF NOT EXISTS band_news_by_time ON band_news (due))";

constexpr size_t longestText = 600; // bytes
constexpr int64_t lateNews = 60'000; // a row may be written a little after its time

// One connected game. Hear answers what the game sends, and Look hands on news whose time has
// come; `rooms`, filled by the first, decides what the second tells of a team.
class ChatGuest final : public LiveService::Guest
{
public:
    explicit ChatGuest(std::string user) : user(std::move(user)) {}

    void Begin() override { Tell("requestInfo", Engine::JsonObject{{"cid", user}}); }

    // The order of the branches decides who may do what: those above the test for Rank::None also
    // work for people outside the team, those below are for members. The rank is looked up anew
    // for each event, so a change counts at once.
    void Hear(const std::string& event, const Engine::Json& argument) override
    {
        const auto text = [&](std::string_view name)
        {
            const Engine::Json& value = Engine::Member(argument, name);
            return value.is_string() ? std::string(value.get_string()).substr(0, longestText) : "";
        };
        const std::string team = text("teamId");
        const Rank rank = Bands::RankIn(team, user);
        if (event == "enterTeamChat")
        {
            const bool mayEnter = rank != Rank::None || std::ranges::count(Bands::WaitingTeams(user), team) != 0;
            if (mayEnter) rooms.insert(team);
            Tell("enterTeamResult", Engine::JsonObject{{"result", mayEnter}});
        }
        else if (event == "leaveTeamChat") Tell("leaveTeamResult", Engine::JsonObject{{"result", rooms.erase(team) != 0}});
        else if (event == "checkHeartMessage") Tell("heartMessage", ChatBoard::WaitingLives(user));
        else if (event == "heartMessageReceive") ForgetLives(Engine::Member(argument, "ids"));
        else if (event == "chat") Say(team, text("type"), text("subType"), text("userId"), text("message"));
        else if (event == "deleteChat") DeleteEntry(team, text("chatId"), rank); // who has left the team takes his request for lives back
        else if (rank == Rank::None) return;
        else if (event == "chatlog")
        {
            // Comes before the reading, so that talk written by this very call is already in the
            // history.
            Mates::PassTheDay(team);
            Tell("chatlog", ChatBoard::Read(team));
        }
        else if (event == "requestHeart") AskForLives(team, text("message"));
        else if (event == "sendHeart")
        {
            // Thanks follow only a life that was really given. When the asker is a player,
            // Mates::Thank stays silent.
            const std::string asker = text("requestUserId");
            if (ChatBoard::GiveLife(team, ChatBoard::RequestOf(team, asker), user, Bands::Now())) Mates::Thank(team, asker);
        }
        else if (event == "kick" && rank >= Rank::CoLeader && Bands::RankIn(team, text("userId")) == Rank::None)
            ChatBoard::Tell(team, text("userId"), "kick", {{"userId", text("userId")}}, Bands::Now());
    }

    void Look() override
    {
        // The setting is a count, and a guest keeps the value he began with. Any other value sends
        // him away, while one who connects afterwards starts from the new value and stays.
        if (Settings::GetNumber("chat-ended") != endings) return Leave();
        const int64_t now = Bands::Now();
        const std::string team = Bands::TeamOf(user);
        // The window reaches a minute behind the last look, for rows written after their due time,
        // and `told` holds back those met twice. With lastLook at 100'000, now at 101'000 and an
        // earlier `begin`, a row due at 99'900 but written at 100'500 is still told. News of a
        // team comes only to a guest who has entered the room of the team he is in now.
        for (const Row& row :
             Database::Run("SELECT id, event, argument FROM band_news WHERE due > ? AND due <= ? AND (user = ? OR (team = ? AND "
                           "team != '')) ORDER BY due, id",
                           {std::max(begin, lastLook - lateNews), now, user, rooms.contains(team) ? team : ""}))
            if (told.insert(row[0]).second) Tell(row[1], Engine::ParseJson(row[2]));
        lastLook = now;
    }

private:
    /// He speaks for himself. Only the notice that somebody was let in bears the newcomer's name.
    void Say(const std::string& team, const std::string& type, const std::string& subType, const std::string& about,
             const std::string& text)
    {
        // Without a rank two kinds of entry are still taken: the notice of leaving, while the game
        // is in the room, and the wish to join, from one who is waiting. The rest is dropped
        // without an answer.
        const Rank rank = Bands::RankIn(team, user);
        const bool isWelcome = type == "s" && subType == "accept" && rank >= Rank::CoLeader && Bands::RankIn(team, about) == Rank::Member;
        const bool hasJustLeft = type == "s" && subType == "leave" && rooms.contains(team);
        const bool isAsking = type == "j" && std::ranges::count(Bands::WaitingTeams(user), team) != 0;
        if (text.empty() || (rank == Rank::None && !hasJustLeft && !isAsking)) return;
        const std::string author = isWelcome ? about : user;
        // A request to join goes away when the membership begins. If Mates::Decide has let the
        // applicant in from a minute ahead, the entry stands for that minute.
        const int64_t now = Bands::Now(), decided = type == "j" ? Mates::WhenDecided(team, user) : ChatBoard::Forever;
        ChatBoard::Post({team, type, subType, author, Bands::NameOf(author), text}, now, decided);
        if (type == "n") Mates::Answer(team, user, text);
    }

    void AskForLives(const std::string& team, const std::string& text)
    {
        // The old request goes first, so that a member has one open at a time and the mates answer
        // the new one.
        if (const std::string open = ChatBoard::RequestOf(team, user); !open.empty()) ChatBoard::Delete(team, open);
        const std::string request = ChatBoard::Post({team, "h", "", user, Bands::NameOf(user), text}, Bands::Now());
        Mates::GiveLives(team, request);
    }

    void DeleteEntry(const std::string& team, const std::string& id, Rank rank)
    {
        // The entry must belong to the named team, because `rank` was looked up there: a co-leader
        // has a say over his own team's entries only.
        const auto author = Database::Find("SELECT user FROM band_chat WHERE id = ? AND team = ?", {id, team});
        if (author && (*author == user || rank >= Rank::CoLeader)) ChatBoard::Delete(team, id);
    }

    /// A client that does not say which has taken all.
    void ForgetLives(const Engine::Json& ids)
    {
        // Lives still on their way have a later due time and stay untaken.
        if (!ids.is_array()) Database::Run("UPDATE band_lives SET taken = 1 WHERE user = ? AND due <= ?", {user, Bands::Now()});
        else
            for (const Engine::Json& id : ids.get_array())
                Database::Run("UPDATE band_lives SET taken = 1 WHERE user = ? AND id = ?", {user, std::string_view(id.as_string())});
    }

    const std::string user;
    const int64_t endings = Settings::GetNumber("chat-ended");
    // `rooms` keeps a team after the user has left it, until the game leaves the chat; Say needs
    // that for the notice of leaving. `told` holds ids of band_news rows.
    std::set<std::string> rooms, told;
    const int64_t begin = Bands::Now(); // the history has what came before
    int64_t lastLook = begin;
};

std::unique_ptr<LiveService::Guest> WelcomeToChat(const Engine::Json& credentials)
{
    const Engine::Json& key = Engine::Member(credentials, "apikey");
    const auto user =
        key.is_string() ? Database::Find("SELECT user FROM sessions WHERE key = ?", {std::string_view(key.get_string())}) : std::nullopt;
    if (!user) throw std::invalid_argument("Invalid authentication credentials");
    return std::make_unique<ChatGuest>(*user);
}

const WebService chatService({.name = "chat",
                              .tables = chatTables,
                              .serve = [](const Request& request, std::unique_ptr<HttpLine> line)
{ LiveService::Serve(request, std::move(line), WelcomeToChat); }});

// Raising the count from 3 to 4 makes the guests who began with 3 leave at their next look.
const Command endChatCommand("end-chat", "", "ends the chat of every game; it comes back by itself", [](const Words&)
{
    Settings::Set("chat-ended", std::to_string(Settings::GetNumber("chat-ended") + 1));
    return "the chat has ended";
});

}

}
