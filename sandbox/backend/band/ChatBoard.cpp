/*
 * Keeps the teams' chat and the lives given on request as rows with a moment from which they hold,
 * so both can be planned ahead. Post, Delete and GiveLife change these rows and call Tell, which
 * puts a matching event for the team or a single user into band_news under the same moment. Read,
 * RequestOf and WaitingLives look only at what is due by now.
 */
#include "sandbox/backend/band/ChatBoard.h"

#include "sandbox/backend/Accounts.h"
#include "sandbox/backend/band/Bands.h"
#include "sandbox/Database.h"

namespace Sandbox
{

namespace
{

constexpr int64_t aDay = 86'400'000;
constexpr int longestHistory = 100;

// Turns the milliseconds of Bands::Now back into ticks, and writes them as UTC text.
std::string TextOfMoment(int64_t milliseconds)
{
    return Engine::DateTime(milliseconds * Engine::TimeSpan::TicksPerMillisecond, Engine::DateTime::Kind::Utc)
        .ToString("yyyy-MM-ddTHH:mm:ss.fffZ");
}

Engine::JsonArray Givers(const std::string& request)
{
    Engine::JsonArray givers;
    for (const Row& row :
         Database::Run("SELECT giver FROM band_lives WHERE request = ? AND due <= ? ORDER BY due", {request, Bands::Now()}))
        givers.emplace_back(row[0]);
    return givers;
}

Engine::JsonObject EntryAsJson(const std::string& id, const ChatBoard::Entry& entry, int64_t when, Engine::JsonArray givers = {})
{
    return {{"_id", id},
            {"teamId", entry.team},
            {"type", entry.type},
            {"subType", entry.subType},
            {"userId", entry.user},
            {"userName", entry.name},
            {"context", entry.text},
            {"senders", std::move(givers)},
            {"createdAt", TextOfMoment(when)}};
}

/// Lives that were to come later, latest first, are given no more.
void WithdrawLives(const std::string& request, int64_t from, int most)
{
    // Both events of a gift carry the id of its life, so they are removed with it and nobody hears
    // of a life that never comes.
    for (const Row& row :
         Database::Run("DELETE FROM band_lives WHERE id IN (SELECT id FROM band_lives WHERE request = ? AND due > ? ORDER BY "
                       "due DESC LIMIT ?) RETURNING id",
                       {request, from, most}))
        Database::Run("DELETE FROM band_news WHERE life = ?", {row[0]});
}

// In band_lives the user is the one who receives, so lives he gave to others stay with them.
const Engine::ListEntry forgetsTheTalker(Accounts::Deleted, 0, [](const std::string& user)
{
    for (const char* table : {"band_chat", "band_lives", "band_news"})
        Database::Run(fmt::format("DELETE FROM {} WHERE user = ?", table), {user});
});

}

std::string ChatBoard::Post(const Entry& entry, int64_t when, int64_t goneAt)
{
    // The NULL lets the database choose the id, which RETURNING hands back for the events and the
    // caller.
    const std::string id = *Database::Find("INSERT INTO band_chat VALUES (NULL, ?, ?, ?, ?, ?, ?, ?, ?) RETURNING id",
                                           {entry.team, when, goneAt, entry.type, entry.subType, entry.user, entry.name, entry.text});
    // A notice about a newcomer goes to him too: so his game learns that he is in.
    Tell(entry.team, entry.subType == "accept" ? entry.user : "", "chat", EntryAsJson(id, entry, when), when);
    // The removal is announced now for the moment at which Read stops showing the entry.
    if (goneAt != Forever) Tell(entry.team, "", "deleteChat", {{"chatId", id}}, goneAt);
    return id;
}

void ChatBoard::Delete(const std::string& team, const std::string& id)
{
    // The row stays and is only marked as gone, so WasSaid still finds its text. An entry that is
    // already gone or belongs to another team matches nothing, and no second event is sent.
    const auto gone = Database::Run("UPDATE band_chat SET gone = ? WHERE id = ? AND team = ? AND gone > ? RETURNING id",
                                    {Bands::Now(), id, team, Bands::Now()});
    if (gone.empty()) return;
    // Only lives still to come are withdrawn; those already due can still be taken through
    // WaitingLives.
    WithdrawLives(id, Bands::Now(), int(LivesForARequest));
    Tell(team, "", "deleteChat", {{"chatId", id}}, Bands::Now());
}

Engine::JsonArray ChatBoard::Read(const std::string& team)
{
    Engine::JsonArray entries;
    // The inner query picks the latest entries up to the limit, the outer one puts them back in
    // order, oldest first.
    for (const Row& row : Database::Run("SELECT * FROM (SELECT id, due, type, sub_type, user, name, text FROM band_chat WHERE team = ? AND "
                                        "due <= ? AND gone > ? ORDER BY due DESC, id DESC LIMIT ?) ORDER BY due, id",
                                        {team, Bands::Now(), Bands::Now(), longestHistory}))
    {
        Engine::JsonArray givers = Givers(row[0]);
        // A request that has all its lives is left out. This happens after the limit, so fewer
        // entries than that may come back.
        if (givers.size() >= LivesForARequest) continue;
        entries.push_back(EntryAsJson(row[0], {team, row[2], row[3], row[4], row[5], row[6]}, std::stoll(row[1]), std::move(givers)));
    }
    return entries;
}

bool ChatBoard::WasSaid(const std::string& team, const std::string& text)
{
    // There is no upper bound, so a text planned for later counts as said already, as does one
    // deleted within the day.
    return Database::Find("SELECT id FROM band_chat WHERE team = ? AND text = ? AND due > ?", {team, text, Bands::Now() - aDay})
        .has_value();
}

std::string ChatBoard::RequestOf(const std::string& team, const std::string& user)
{
    // Only lives due by now fill a request; with some still on their way it stays open. The newest
    // open one is taken.
    return Database::Find("SELECT id FROM band_chat WHERE team = ? AND user = ? AND type = 'h' AND due <= ? AND gone > ? AND (SELECT "
                          "COUNT(*) FROM band_lives WHERE request = band_chat.id AND due <= ?) < ? ORDER BY id DESC",
                          {team, user, Bands::Now(), Bands::Now(), Bands::Now(), LivesForARequest})
        .value_or("");
}

bool ChatBoard::GiveLife(const std::string& team, const std::string& request, const std::string& from, int64_t when)
{
    // What matters is whether the request will still be there when the life arrives, not whether
    // it is there now.
    const auto asker = Database::Find("SELECT user FROM band_chat WHERE id = ? AND team = ? AND gone > ?", {request, team, when});
    // One giver has one life for each request, and a planned one counts. Nobody gives to himself.
    if (!asker || *asker == from || Database::Find("SELECT id FROM band_lives WHERE request = ? AND giver = ?", {request, from}))
        return false;
    const auto count = [&](int64_t until)
    { return size_t(std::stoi(*Database::Find("SELECT COUNT(*) FROM band_lives WHERE request = ? AND due <= ?", {request, until}))); };
    if (count(when) >= LivesForARequest) return false;
    // Room is made for an earlier life by dropping the latest planned one. Were the limit 5, with
    // 3 lives due by this moment and 2 later, the check above passes, all together reach 5, one of
    // the later two goes, and the new one makes it 5 again.
    if (count(Forever) >= LivesForARequest) WithdrawLives(request, when, 1);

    const std::string life =
        *Database::Find("INSERT INTO band_lives VALUES (NULL, ?, ?, ?, ?, 0) RETURNING id", {request, *asker, from, when});
    // The team hears that the count has risen; the asker alone gets the event with the id of the
    // life.
    Tell(team, "", "raiseHeartCount", {{"teamId", team}, {"requestUserId", *asker}, {"senderUserId", from}, {"type", "h"}}, when, life);
    Tell("", *asker, "heartReceive", {{"_id", life}, {"userId", from}, {"userName", Bands::NameOf(from)}}, when, life);
    return true;
}

Engine::JsonArray ChatBoard::WaitingLives(const std::string& user)
{
    Engine::JsonArray lives;
    for (const Row& row :
         Database::Run("SELECT id, giver FROM band_lives WHERE user = ? AND due <= ? AND NOT taken ORDER BY due", {user, Bands::Now()}))
        lives.push_back(Engine::JsonObject{{"_id", row[0]}, {"userId", row[1]}, {"senderName", Bands::NameOf(row[1])}});
    return lives;
}

// An empty team or user leaves that side unaddressed. The event is only stored here, with its
// moment, and a life ties it to the gift with which WithdrawLives deletes it.
void ChatBoard::Tell(const std::string& team, const std::string& user, std::string_view event, const Engine::JsonObject& argument,
                     int64_t when, const std::string& life)
{
    Database::Run("INSERT INTO band_news VALUES (NULL, ?, ?, ?, ?, ?, ?)", {when, team, user, event, Engine::WriteJson(argument), life});
}

}
