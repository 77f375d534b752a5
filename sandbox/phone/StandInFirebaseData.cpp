/*
 * Carries the game's file, database and sign-in calls over HTTP to the sandbox's own server. They
 * all come down to Ask, which builds the request, waits for the response and turns a failure into
 * an exception; Put is the same with a body to send. The dependency check sends nothing: it
 * follows a setting that the command at the end writes. That check and the sign-in each raise a
 * flag for callers to query, but the requests themselves do not look at the flags.
 */
#include "engine/core/Clock.h"
#include "engine/core/Encoding.h"
#include "engine/net/Http.h"
#include "engine/sdk/FirebaseDataSdk.h"
#include "engine/store/Folders.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Engine;

namespace
{

/// Speaks to the sandbox's own storage and database. Like the real one it has no time-out.
class StandInFirebaseData final : public FirebaseDataSdk
{
public:
    bool HasDefaultInstances() override { return isReady; }
    Task<std::string> CheckAndFixDependencies() override
    {
        // Waits for as long as the setting says "silent". A change to "ok" lets the same call go
        // on to "Available", and a change to "missing" lets it fail, because the setting is read
        // again below.
        co_await Frame.Until([] { return Settings::Get("firebase") != "silent"; });
        if (Settings::Get("firebase") == "missing") co_return "UnavailableMissing";
        isReady = true;
        co_return "Available";
    }
    std::string StorageBucket() override { return "sandbox.invalid"; }

    Task<> GetFile(std::string path, std::string localTarget, Progress progress, Cancellation::Token token) override
    {
        int64_t size = 0;
        // The size is asked for first, since the progress needs a total and the download is
        // checked against it.
        if (!FromText(size, co_await Ask("/files/size", path, {.cancel = token}).OrThrow())) throw StorageException(-13000);
        // A share of 0.25 of 2000 bytes reports 500. The sum is done in double because a float
        // cannot hold every whole number above 16777216.
        const auto tell = [progress, size](float share) { progress(std::llround(double(share) * double(size)), size); };
        const std::string bytes = co_await Ask("/files/download", path, {.progress = tell, .cancel = token}).OrThrow();
        // Checked before the file is written, so a download of the wrong length leaves the local
        // target as it was.
        if (int64_t(bytes.size()) != size) throw StorageException(-13031);
        WriteFile(localTarget.substr(localTarget.starts_with("file://") ? 7 : 0), bytes);
        progress(size, size);
    }
    Task<> PutFile(std::string path, std::filesystem::path localFile) override { return Put("/files/upload", path, ReadFile(localFile)); }
    Task<> UpdateContentType(std::string path, std::string contentType) override { return Put("/files/type", path, contentType); }

    Task<std::optional<std::string>> GetRawJsonValue(std::string path) override
    {
        const std::string json = co_await Ask("/database/get", path, {}).OrThrow();
        // A bare null means that there is no value. A stored text "null" arrives in its JSON
        // quotes and is kept.
        co_return json == "null" ? std::nullopt : std::optional(json);
    }
    Task<> SetRawJsonValue(std::string path, std::string json) override { return Put("/database/set", path, json); }

    bool HasCurrentUser() override { return isSignedIn; }
    Task<> SignInAnonymously() override
    {
        // Throws when the request fails, so the flag below is raised only after the server has
        // answered well.
        co_await Ask("/entry", "", {}).OrThrow();
        isSignedIn = true;
    }

private:
    static Task<std::string> Ask(std::string route, std::string path, HttpRequest request)
    {
        request.url = fmt::format("{}{}?path={}", Servers::Origin, route, EscapeUrl(path));
        request.timeout = std::nullopt;
        const HttpResponse response = co_await Http::Send(request).OrThrow();
        // Tested before the status, so that a cancelled request ends as Cancelled and not as a
        // storage error.
        if (response.cancelled) throw Cancelled{};
        // Status 404 gives -13010, status 0 gives -13030 and the rest, such as 500, -13000.
        // Database calls and the sign-in fail with these same codes.
        if (!response.IsOk()) throw StorageException(response.status == 404 ? -13010 : response.status == 0 ? -13030 : -13000);
        co_return response.body;
    }
    static Task<> Put(std::string route, std::string path, std::string body)
    {
        co_await Ask(route, path, {.method = "POST", .body = body}).OrThrow();
    }

    bool isReady = false, isSignedIn = false;
};

const Command firebaseCommand("firebase", "missing|silent|ok", "sets how the check of Firebase's dependencies goes", [](const Words& words)
{
    if (words[0] != "missing" && words[0] != "silent" && words[0] != "ok") throw std::invalid_argument("say missing, silent or ok");
    Settings::Set("firebase", words[0] == "ok" ? "" : words[0]);
    return "Firebase is " + words[0];
});

const Part standInFirebaseData([] { Service<FirebaseDataSdk>::Install(std::make_shared<StandInFirebaseData>()); });

}

}
