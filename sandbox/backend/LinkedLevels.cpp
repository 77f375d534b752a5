// The levels that links name. The version "beta" has all that ship; the command adds others.

#include "engine/store/Folders.h"
#include "game/levels/DrawnLevels.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

namespace
{

std::optional<std::string> LinkedLevel(const std::string& version, int level)
{
    // Added levels come first, so one linked as "beta" hides the shipped level of the same number.
    if (auto added = Database::Find("SELECT json FROM linked_levels WHERE version = ? AND level = ?", {version, level})) return added;
    if (version != "beta") return std::nullopt;
    // Level 12 is looked for as "MASTER/000_NORMAL/000_NORMAL/12.json"; an empty path means that
    // there is no such file.
    const std::filesystem::path shipped = DrawnLevels::FileOf(fmt::format("MASTER/000_NORMAL/000_NORMAL/{}.json", level));
    return shipped.empty() ? std::nullopt : std::optional(DrawnLevels::Read(shipped));
}

Reply ServeLinkedLevel(const Request& request)
{
    auto asked = Request::Values(request.query);
    const std::optional<std::string> level = LinkedLevel(asked["version"], Command::Number(asked["level"]));
    if (!level) return {.status = 404, .body = R"({"detail": "no such level"})"};
    // "repoid" plays no part in the search and is only handed back, as is the version.
    return Reply::Of(Engine::JsonObject{{"project_path", asked["repoid"]}, {"tag", asked["version"]}, {"data", Engine::ParseJson(*level)}});
}

const WebService levelService(
    {.name = "levels",
     .tables = "CREATE TABLE IF NOT EXISTS linked_levels (version TEXT, level INTEGER, json TEXT, PRIMARY KEY (version, level))",
     .routes = {{"", ServeLinkedLevel}}});

const Command linkLevelCommand("link-level", "VERSION LEVEL FILE", "offers a level's JSON to links", [](const Words& words)
{
    // Parsed and written anew before it is stored, so the table holds the output of WriteJson and
    // not the file's own text, and ServeLinkedLevel can parse it again.
    const std::string json = Engine::WriteJson(Engine::ParseJson(Engine::ReadFile(words[2])));
    // Linking the same version and level once more replaces the earlier file.
    Database::Run("INSERT OR REPLACE INTO linked_levels VALUES (?, ?, ?)", {words[0], Command::Number(words[1]), json});
    return fmt::format("links with level={}&version={} get it", words[1], words[0]);
});

// A reset of the settings empties the table too; after that only the shipped levels of "beta" are
// left.
const Engine::ListEntry takesTheLevelsBack(Settings::Reset, 0, [] { Database::Run("DELETE FROM linked_levels"); });

}

}
