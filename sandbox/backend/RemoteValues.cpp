// The remote configuration service. It serves the same values to every platform.
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

namespace
{

Reply GetConfig(const Request& request)
{
    // The platform has to be named, though it has no part in choosing the values.
    if (request.Field("platform").empty()) return Reply::Failure("Invalid input");
    Engine::JsonArray data;
    // Sorted by name, so the order does not depend on when a value was set. Both columns go out as
    // strings, numbers too.
    for (const Row& row : Database::Run("SELECT name, value FROM remote_values ORDER BY name"))
        data.push_back(Engine::JsonObject{{"name", row[0]}, {"value", row[1]}});
    return Reply::Success({{"data", data}});
}

const WebService remoteConfigService({.name = "remoteconfig",
                                      .tables = "CREATE TABLE IF NOT EXISTS remote_values (name TEXT PRIMARY KEY, value TEXT)",
                                      .routes = {{"/getConfig", GetConfig}}});

const Command configCommand("config", "NAME [VALUE]", "sets a value of the remote configuration, or takes it away", [](const Words& words)
{
    // One word takes the value away, and does no harm if there was none. An empty second word is a
    // value like others and is served as such.
    if (words.size() == 1)
    {
        Database::Run("DELETE FROM remote_values WHERE name = ?", {words[0]});
        return words[0] + " is not served";
    }
    Database::Run("INSERT OR REPLACE INTO remote_values VALUES (?, ?)", {words[0], words[1]});
    return words[0] + " = " + words[1];
});

// Joins the reset of the settings, so that values set by the command config do not outlive it.
const Engine::ListEntry takesTheValuesBack(Settings::Reset, 0, [] { Database::Run("DELETE FROM remote_values"); });

}

}
