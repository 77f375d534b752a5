// The older profile service, whose queries and replies are encrypted. It tells each device its user level.
#include "engine/core/Describe.h"
#include "platform/network/Encryptor.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

namespace
{

constexpr int ordinaryUserLevel = 1024;

Reply TellProfile(const Request& request)
{
    const std::optional<std::string> query = Vorteq::Encryptor::Decrypt(Request::Values(request.query)["data"]);
    if (!query) return Reply::Text("the query cannot be decrypted", 400);
    const Engine::JsonObject profile{{"protocolVer", Request::Values(*query)["protocolVer"]},
                                     {"userLv", Settings::GetNumber("user-level", ordinaryUserLevel)},
                                     {"message", Engine::JsonArray()}};
    return Reply::Text(Vorteq::Encryptor::Encrypt(Engine::WriteJson(profile)).value());
}

const WebService
    profileService({.name = "profile", .routes = {{"/api/v1/profile", TellProfile}}, .prepare = [] { Vorteq::Encryptor::Key(); }});

const Command userLevelCommand("user-level", "NUMBER", "sets the level that the profile service gives; 1024 is a player's",
                               [](const Words& words)
{
    const std::string level = std::to_string(Command::Number(words[0]));
    Settings::Set("user-level", level);
    return "the profile service answers the user level " + level;
});

}

}
