/*
 * Talks to the leaderboard service: fetches and keeps the rankings, uploads the player's row and
 * sends the season requests. Two Rankings objects, for players and for teams, each hold one
 * TimerCache and the two collections its replies fill. Their getters wait for that cache and hand
 * out the same collections every time. Uploads and season calls go through Ask, which waits for
 * the account, checks the texts, sends and logs. A login and a successful upload can prompt the
 * caches to renew themselves.
 */
#include "platform/leaderboard/VudazadazHelper.h"

#include "engine/core/Program.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/account/TalvorHelper.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/PlatformContext.h"
#include "platform/core/PlayerPrefsUtil.h"

namespace Q7NPlatform::Vudazadaz
{

using Core::PlayerPrefsUtil, Diagnostics::Assertion, Diagnostics::Q7NLogger, Engine::New, Engine::Ref, Engine::Task;
using Talvor::LoginResult, Talvor::TalvorHelper;
using Talvor::Q7KXCommon::BackendOptions, Talvor::Q7KXCommon::ErrorCode, Talvor::Q7KXCommon::Q7KXBackend, Talvor::Q7KXCommon::Result,
    Talvor::Q7KXCommon::TimerCache;

namespace
{

constexpr Q7KXConfig::ServiceConfig VudazadazConfig{Q7KXConfig::ConfigKey::Vudazadaz};

const Engine::AtStart followsTheLogin(Engine::StartStage::CodeLoaded, []
{
    Q7NLogger::Log("VudazadazHelper Initialize");
    TalvorHelper::OnCompleteInit.Add([](LoginResult, Talvor::LoginBridge::TYPE)
    {
        // CacheOnStart is read when the login completes, not when the handler is added, so it can
        // still be set in between.
        if (VudazadazHelper::CacheOnStart) VudazadazHelper::UpdateAllCaches();
        else Q7NLogger::Log("billboardhelper :: cache on start is fasle");
    });
    TalvorHelper::OnCompleteSocialLogin.Add([](LoginResult result, Talvor::LoginBridge::TYPE)
    {
        // Both kinds of success count. After any other result the caches stay as they are.
        if (result == LoginResult::Success || result == LoginResult::SuccessWithResolveDuplicateLogin)
            VudazadazHelper::ReserveUpdateAllCaches();
    });
});

// Logs the outcome and returns whether the reply can be used. Only a ServerError has its message
// logged; every other error code is logged as a null response.
template <class T> bool ValidateResponse(const Result<T>& reply, std::string_view operation)
{
    if (!reply.HasError()) Q7NLogger::Log("VudazadazHelper :: success {}", operation);
    else if (reply.error != ErrorCode::ServerError) Q7NLogger::Log("VudazadazHelper :: fail {} : response is null", operation);
    else Q7NLogger::Log("VudazadazHelper :: fail {} : result is failure / reason : {}", operation, reply.message);
    return !reply.HasError();
}

/// What should not be empty, by its name.
using Expected = std::vector<std::pair<const char*, std::string>>;

/// Asks what no list shows. The log tells how it went. Without an account nobody is asked, and nothing is logged.
template <class Request>
VudazadazHelper::Reply<typename Request::Response> Ask(std::string operation, Request request, Expected expected = {})
{
    // The parameters are taken by value because the coroutine is suspended here and may go on
    // after the caller's own variables are gone.
    if (!co_await TalvorHelper::WaitReady()) co_return std::nullopt;
    // An empty name in an upload, for example, is reported as "Vudazadaz :: VudazadazHelper ::
    // UploadPlayerData : name is NullOrEmpty". Texts that may be empty are simply not listed by
    // the caller.
    for (const auto& [name, text] : expected)
        Assertion::Check(!text.empty(), fmt::format("Vudazadaz :: VudazadazHelper :: {} : {} is NullOrEmpty", operation, name));
    const auto reply = co_await VudazadazHelper::Backend()->Query(std::move(request));
    // An error and a reply without data look the same to the caller; only the log tells them
    // apart.
    co_return ValidateResponse(reply, operation) ? reply.data : std::nullopt;
}

/// The two rankings that come with one reply.
template <class Request, class Row> struct Rankings
{
    using Response = std::optional<typename Request::Response>;

    const Ref<VudazadazItemDataCollection> local = New<VudazadazItemDataCollection>(), global = New<VudazadazItemDataCollection>();
    // The request is built anew for each fetch, so Country() gives the country of that moment,
    // also when the delegate was set after this object was made.
    const Ref<TimerCache<Response>> cache = New<TimerCache<Response>>(Engine::TimeSpan::FromHours(1), []
    { return VudazadazHelper::Backend()->Ask(Request{VudazadazHelper::Country()}); });

    Rankings()
    {
        // The handler keeps a bare pointer to this object, which must therefore neither move nor
        // be destroyed while the cache lives. Players() and Teams() see to that by holding it in a
        // static that has no destructor run at exit.
        cache->OnUpdateCache.Add([this](const Response& reply)
        {
            local->Update<Row>(reply->local);
            global->Update<Row>(reply->global);
        });
    }
};

// Built on the first call, so nothing is set up before somebody needs a ranking.
auto& Players()
{
    [[clang::no_destroy]] static const Rankings<PlayersListRequest, VudazadazPlayerItemData> players;
    return players;
}

auto& Teams()
{
    [[clang::no_destroy]] static const Rankings<TeamsListRequest, VudazadazTeamItemData> teams;
    return teams;
}

// Ranking and cache are held by value, since the coroutine outlives the getter's call. What the
// wait returns is not looked at: after a failed fetch the ranking comes back with the rows it had.
Task<VudazadazHelper::Collection> Fresh(VudazadazHelper::Collection ranking, auto cache)
{
    co_await cache->GetDataAsync();
    co_return ranking;
}

}

// The address and the time limit are read from the configuration on the first call and then stay
// with the client for the rest of the run.
const Ref<Q7KXBackend>& VudazadazHelper::Backend()
{
    [[clang::no_destroy]] static const auto client = New<Q7KXBackend>(BackendOptions{.name = "Vudazadaz",
                                                                                     .rootUrl = VudazadazConfig.Url(),
                                                                                     .timeoutSec = float(VudazadazConfig.TimeOutSec()),
                                                                                     .success = BackendOptions::Success::AllButFailure,
                                                                                     .noAnswerLine = "error.text or resultStr problem",
                                                                                     .hasLongReplies = true});
    return client;
}

Task<bool> VudazadazHelper::ValidateTalvorAndSession(std::string methodName)
{
    const bool isReady = co_await TalvorHelper::WaitReady();
    if (!isReady) Q7NLogger::Log("VudazadazHelper :: fail {} : Talvor not ready", methodName);
    co_return isReady;
}

// Only a missing country falls back to the device's. An empty text from the delegate is passed on
// as it is.
std::string VudazadazHelper::Country()
{
    const std::optional<std::string> country = exFunctionsDelegate ? exFunctionsDelegate->MyCountry() : std::nullopt;
    return country ? *country : Vorteq::NativeInterface::GetCurrentLocaleID();
}

// Local and global come from the same cache, so one request fills both lists.
auto VudazadazHelper::GetLocalPlayerItemDataCollection() -> Task<Collection> { return Fresh(Players().local, Players().cache); }
auto VudazadazHelper::GetGlobalPlayerItemDataCollection() -> Task<Collection> { return Fresh(Players().global, Players().cache); }
auto VudazadazHelper::GetLocalTeamItemDataCollection() -> Task<Collection> { return Fresh(Teams().local, Teams().cache); }
auto VudazadazHelper::GetGlobalTeamItemDataCollection() -> Task<Collection> { return Fresh(Teams().global, Teams().cache); }

/// The service finds them by the session.
auto VudazadazHelper::GetFriendItemDataCollection() -> Task<Collection>
{
    // All callers share this one collection, and each call sends a request of its own. A later
    // call therefore changes the rows that an earlier caller still holds.
    [[clang::no_destroy]] static const Collection friends = New<VudazadazItemDataCollection>();
    const auto reply = co_await Backend()->Ask(PlayersFriendsRequest());
    // A failed request passes nothing on, and Update then clears the rows and makes HasData()
    // false. An answer with an empty list also leaves no rows, but HasData() is true.
    friends->Update<VudazadazFriendItemData>(reply ? reply->friends : std::nullopt);
    co_return friends;
}

int VudazadazHelper::TeamCapacity()
{
    // Looks only at what is cached and never sends a request.
    const auto& reply = Teams().cache->CachedData();
    return reply ? reply->capacity : 0;
}

bool VudazadazHelper::IsWillUpdatePlayersCache() { return Players().cache->IsWillUpdate(); }
bool VudazadazHelper::IsWillUpdateTeamsCache() { return Teams().cache->IsWillUpdate(); }

// Starts both fetches and returns without waiting for them.
void VudazadazHelper::UpdateAllCaches()
{
    Players().cache->Update().Start();
    Teams().cache->Update().Start();
}

void VudazadazHelper::ReserveUpdateAllCaches()
{
    Players().cache->ReserveUpdate();
    Teams().cache->ReserveUpdate();
}

Task<bool> VudazadazHelper::UploadPlayerData(std::string name, int score1, int score2, Engine::Json metaData)
{
    // Ask waits as well, but the row below needs the user id before Ask is called.
    if (!co_await TalvorHelper::WaitReady()) co_return false;
    const PlayersUpdateRequest row{TalvorHelper::UserId(), name, score1, score2, Country(), metaData};
    if (!co_await Ask("UploadPlayerData", row, {{"name", name}})) co_return false;
    // Reached only after a success, so a failed upload leaves the key as it was and
    // IsNeedMigration() can still ask for one.
    PlayerPrefsUtil::SetBool(FirstUploadKey, false);
    ReserveUpdateAllCaches();
    co_return true;
}

// A missing key counts as true. On the very first run isFirstRun makes the answer false; on a
// later run without any successful upload it is true.
bool VudazadazHelper::IsNeedMigration()
{
    return PlayerPrefsUtil::GetBool(FirstUploadKey, true) && !Vorteq::PlatformContext::Instance()->isFirstRun;
}

// The country comes from the caller here, not from Country(), and it is not among the checked
// texts.
auto VudazadazHelper::RegisterSeason(std::string seasonId, std::string country, std::string name, Engine::Json metaData)
    -> Reply<SeasonRegisterResponse>
{
    return Ask("RegisterSeason", SeasonRegisterRequest{seasonId, country, name, metaData}, {{"seasonId", seasonId}, {"name", name}});
}

auto VudazadazHelper::GetSeasonLeaderBoard(std::string seasonId, std::string country) -> Reply<SeasonGetLeaderBoardResponse>
{
    return Ask("GetSeasonLeaderBoard", SeasonGetLeaderBoardRequest{seasonId, country}, {{"seasonId", seasonId}});
}

auto VudazadazHelper::GetSeasonOngoing() -> Reply<SeasonGetOngoingResponse> { return Ask("GetSeasonOngoing", SeasonGetOngoingRequest()); }
auto VudazadazHelper::GetSeasonTopPlayer(int count) -> Reply<SeasonGetTopPlayerResponse>
{
    return Ask("GetSeasonTopPlayer", SeasonGetTopPlayerRequest{count});
}

auto VudazadazHelper::UpdateSeason(std::string seasonId, std::string country, std::string name, int score, Engine::Json metaData)
    -> Reply<Q7KXResponse>
{
    return Ask("UpdateSeason", SeasonUpdateRequest{seasonId, country, name, score, metaData}, {{"seasonId", seasonId}, {"name", name}});
}

}
