// What is published for the game to fetch: a storage of files, and a database that is one tree of JSON.
#include "engine/core/Encoding.h"
#include "engine/store/Folders.h"
#include "platform/asset_bundles/AssetBundleVersion.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

namespace
{

using Engine::Base64, Engine::Json, Engine::JsonObject;

// Without a path in the query this is an empty string.
std::string PathAsked(const Request& request) { return Request::Values(request.query)["path"]; }

// ---- files

void KeepFile(const std::string& path, std::string_view bytes)
{
    // The content column is text, so the bytes go in as Base64. Replacing a file also sets its
    // type back to the default, so a type has to be sent after the upload.
    Database::Run("INSERT OR REPLACE INTO published_files VALUES (?, ?, 'application/octet-stream')", {path, Base64::Encode(bytes)});
}

Reply ServeFile(const Request& request)
{
    const auto rows = Database::Run("SELECT content, type FROM published_files WHERE path = ?", {PathAsked(request)});
    // Thrown rather than returned, so that TellFileSize, which calls this function, passes on the
    // 404 instead of measuring the text of the error.
    if (rows.empty()) throw Reply::Text("no such file", 404);
    return {.body = Base64::Decode(rows[0][0]), .type = rows[0][1]};
}

// Counts the decoded bytes: a file of 3 bytes is kept as 4 characters, and the answer is 3.
Reply TellFileSize(const Request& request) { return Reply::Text(std::to_string(ServeFile(request).body.size())); }

Reply TakeFile(const Request& request)
{
    KeepFile(PathAsked(request), request.body);
    return Reply::Success();
}

Reply TakeFileType(const Request& request)
{
    // Changes nothing for a path that has no file, and still reports success.
    Database::Run("UPDATE published_files SET type = ? WHERE path = ?", {request.body, PathAsked(request)});
    return Reply::Success();
}

const WebService
    fileService({.name = "files",
                 .tables = "CREATE TABLE IF NOT EXISTS published_files (path TEXT PRIMARY KEY, content TEXT, type TEXT)",
                 .routes = {{"/size", TellFileSize}, {"/download", ServeFile}, {"/upload", TakeFile}, {"/type", TakeFileType}}});

// ---- values

Json WholeTree() { return Engine::ParseJson(Database::Find("SELECT json FROM published_values").value_or("{}")); }

/// The branches on the way are made where they are missing.
Json& BranchOf(Json& tree, std::string_view path)
{
    // The path a/b leads to tree["a"]["b"]. An empty path has no steps and stands for the whole
    // tree.
    Json* branch = &tree;
    for (const auto step : std::views::split(path, '/'))
    {
        // A plain value or an array in the way is replaced by an object, and its content is lost.
        // The last branch is left as found, null if it is new.
        if (!branch->is_object()) *branch = JsonObject();
        branch = &branch->as_object()[std::string_view(step.begin(), step.end())];
    }
    return *branch;
}

// The fixed id 1 makes each write replace the single row that WholeTree reads.
void KeepTree(const Json& tree) { Database::Run("INSERT OR REPLACE INTO published_values VALUES (1, ?)", {Engine::WriteJson(tree)}); }

Reply ServeValue(const Request& request)
{
    // A copy that is not written back: the branches made by asking for a missing path vanish, and
    // the answer is null.
    Json tree = WholeTree();
    return Reply::Of(BranchOf(tree, PathAsked(request)));
}

Reply TakeValue(const Request& request)
{
    Json tree = WholeTree();
    // Replaces the branch as a whole; nothing is merged with what was there.
    BranchOf(tree, PathAsked(request)) = request.Json();
    KeepTree(tree);
    return Reply::Success();
}

const WebService valueService({.name = "database",
                               .tables = "CREATE TABLE IF NOT EXISTS published_values (id INTEGER PRIMARY KEY, json TEXT)",
                               .routes = {{"/get", ServeValue}, {"/set", TakeValue}}});

const Command publishCommand("publish", "BUNDLE VERSION [FILE]", "publishes a version of an asset bundle; without a file, this build's",
                             [](const Words& words)
{
    using Versions = Q7NModule::AssetBundleManager::AssetBundleVersionHelper;
    const std::string_view platform = Versions::GetCurrentRuntimePlatformString();
    const std::string& name = words[0];
    const int version = Command::Number(words[1]);
    // The file is kept before the tree lists it, so a listed version has its content in place.
    KeepFile(Versions::GetRemotePath(name, platform, version),
             Engine::ReadFile(words.size() > 2 ? std::filesystem::path(words[2]) : Versions::GetLocalPath(platform, name)));

    Json tree = WholeTree();
    Json& versions = BranchOf(tree, "storage_metadata/" + Versions::GetRemoteVersionPath(platform, name));
    // A branch that was just made is null and becomes a list here. Later versions are appended:
    // after 3 and then 4 the list has both, and publishing 4 again adds a second entry.
    if (!versions.is_array()) versions = Engine::JsonArray();
    versions.as_array().push_back(JsonObject{{"version", version}, {"minAppVersion", "1.0"}, {"isTestVersion", false}});
    KeepTree(tree);
    return fmt::format("version {} of {} is published", version, name);
});

// Files and tree are emptied together, since the tree lists versions whose content lies among the
// files. WholeTree then starts again from {}.
const Engine::ListEntry takesAllBack(Settings::Reset, 0, []
{
    Database::Run("DELETE FROM published_files");
    Database::Run("DELETE FROM published_values");
});

}

}
