// The older profile service, whose queries and replies are encrypted. It tells each device its user level, and all the messages
// there are: a device knows which it has seen.
#include "engine/core/Describe.h"
#include "engine/core/Encoding.h"
#include "platform/network/Encryptor.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

namespace
{

// What a device is told until the command user-level has stored another number.
constexpr int ordinaryUserLevel = 1024;

// Row 7 becomes message7. AUTOINCREMENT does not give an id twice, so a device that has seen
// message7 cannot mistake a later message for it. The text is escaped in the style that the title
// already has: Back soon becomes Back+soon.
Engine::JsonArray Messages()
{
    Engine::JsonArray messages;
    for (const Row& row : Database::Run("SELECT id, text, item, amount, source FROM messages ORDER BY id"))
        messages.push_back(Engine::JsonObject{{"idx", "message" + row[0]},
                                              {"title", "From+the+meadow"},
                                              {"desc", Engine::EscapeUrl(row[1], Engine::UrlStyle::Form)},
                                              {"item", row[2]},
                                              {"amount", row[3]},
                                              {"source", row[4]}});
    return messages;
}

Reply TellProfile(const Request& request)
{
    // The parameter data holds a whole query string of its own once decrypted, which is why Values
    // is applied a second time below.
    const std::optional<std::string> query = Vorteq::Encryptor::Decrypt(Request::Values(request.query)["data"]);
    if (!query) return Reply::Text("the query cannot be decrypted", 400);
    const Engine::JsonObject profile{{"protocolVer", Request::Values(*query)["protocolVer"]},
                                     {"userLv", Settings::GetNumber("user-level", ordinaryUserLevel)},
                                     {"message", Messages()}};
    // value() throws if the encryption has no result.
    return Reply::Text(Vorteq::Encryptor::Encrypt(Engine::WriteJson(profile)).value());
}

// The key is asked for when the service is prepared, ahead of the requests that need it.
const WebService profileService(
    {.name = "profile",
     .tables = "CREATE TABLE IF NOT EXISTS messages (id INTEGER PRIMARY KEY AUTOINCREMENT, text TEXT, item TEXT, amount TEXT, source TEXT)",
     .routes = {{"/api/v1/profile", TellProfile}},
     .prepare = [] { Vorteq::Encryptor::Key(); }});

const Command messageCommand("message", "TEXT [ITEM] [COUNT] [shop]", "sends a message to every phone, with an item or a shop item",
                             [](const Words& words)
{
    // Stands in for the words left out: with a text and an item alone, the amount is 1 and the
    // source is empty.
    const auto word = [&](size_t index, const char* otherwise) { return index < words.size() ? words[index] : otherwise; };
    // NULL lets the database choose the next id.
    Database::Run("INSERT INTO messages VALUES (NULL, ?, ?, ?, ?)", {words[0], word(1, ""), Command::Number(word(2, "1")), word(3, "")});
    return "the message waits for the next start, or return to the game";
});

const Command userLevelCommand("user-level", "NUMBER", "sets the level that the profile service gives; 1024 is a player's",
                               [](const Words& words)
{
    // Goes through a number and back, so that the setting holds plain digits for GetNumber to read
    // in TellProfile.
    const std::string level = std::to_string(Command::Number(words[0]));
    Settings::Set("user-level", level);
    return "the profile service answers the user level " + level;
});

}

}
