/*
 * Sends the team event operations to the service and reports each outcome as a DBResult. A method
 * first checks its texts, then goes through CallRestApi, which adds the session key and maps the
 * client's error to a DBErrorCode. GetOngoingAsync and ClickBadgeAsync also convert the reply; the
 * others need only success or failure and share Tell. The result is logged just before it is
 * handed back.
 */
#include "platform/team_events/Q7NBandchestServerConnector.h"

#include "foundation/logging/Q7NLogger.h"
#include "platform/account/TalvorHelper.h"
#include "platform/backend/Q7KXBackend.h"

namespace Q7NPlatform::BandChest::Server
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Engine::Task;
using Talvor::Q7KXCommon::BackendOptions, Talvor::Q7KXCommon::ErrorCode, Talvor::Q7KXCommon::Q7KXBackend, Talvor::Q7KXCommon::RequestBody;
using Converter = Q7NBandChestDataConverter;

namespace
{

constexpr Q7KXConfig::ServiceConfig BandChestConfig{Q7KXConfig::ConfigKey::BandChest};

// The texts must match exactly: "invalid input: teamId" is InvalidInput, but a name outside the
// list after the same beginning falls through to UnknownError.
DBErrorCode GetDBErrorCode(std::string_view reason)
{
    static constexpr std::string_view inputs[] = {"eventId", "teamId", "point", "reward", "ranking", "x-consumer-username"};
    constexpr std::string_view invalid = "invalid input: ";
    if (reason.starts_with(invalid) && std::ranges::count(inputs, reason.substr(invalid.size())) != 0) return DBErrorCode::InvalidInput;
    if (reason == "event not found") return DBErrorCode::NotFoundEvent;
    return reason == "event team not found" ? DBErrorCode::NotFoundEventTeam : DBErrorCode::UnknownError;
}

/// What is sent goes out all the same, and the service decides.
void CheckTexts(std::string_view operation, std::initializer_list<std::pair<std::string_view, std::string_view>> texts)
{
    const auto check = [operation](std::string_view name, std::string_view text)
    {
        Assertion::Check(!Engine::IsBlank(text),
                         fmt::format("Q7NBandchestServerConnector :: {} :: {} is null or empty or whitespace.", operation, name));
    };
    check("talvorSessionKey", Talvor::TalvorHelper::SessionKey());
    for (const auto& [name, text] : texts) check(name, text);
}

// For a result with data, ToString names the type of the data, so its contents do not get into
// this line.
template <class Result> Result Logged(std::string_view operation, Result result)
{
    Q7NLogger::Log("Q7NBandchestServerConnector :: {} :: result:{}", operation, result.ToString());
    return result;
}

// Path and request are taken by value: a coroutine keeps its parameters over a suspension, while
// references could outlive what they point to.
template <class T> Task<std::pair<DBResult<>, T>> CallRestApi(std::string path, RequestBody request)
{
    const std::string key = Talvor::TalvorHelper::SessionKey();
    Assertion::Check(!key.empty(), "Q7NBandchestServerConnector :: CallRestApi :: talvorSessionKey is null or empty.");
    // Made at the first call and kept, with the URL read then. As a static of a template there is
    // one client for each reply type, three in all here. no_destroy leaves it alive at exit.
    [[clang::no_destroy]] static const auto client =
        Engine::New<Q7KXBackend>(BackendOptions{.name = "Q7NBandchestServerConnector",
                                                .rootUrl = BandChestConfig.Url(),
                                                .timeoutSec = Q7NBandchestServerConnector::TIMEOUT_SEC,
                                                .trace = BackendOptions::Trace::Connector,
                                                .alerts = true});
    const auto [error, reason, reply] = co_await client->CallRestApi<T>(path, std::move(request), key);
    // The reason is read only for a ServerError: "event not found" gives NotFoundEvent with
    // isRefused true. Any other failure is UnknownError with isRefused false.
    const DBResult<> result{error == ErrorCode::None          ? DBErrorCode::None
                            : error == ErrorCode::ServerError ? GetDBErrorCode(reason)
                                                              : DBErrorCode::UnknownError,
                            error == ErrorCode::ServerError};
    // reply is dereferenced only after success. A failure gives an empty T, so the callers test
    // HasError before they convert it.
    co_return std::pair(result, error == ErrorCode::None ? *reply : T());
}

// operation stays a bare pointer across the await, so it must point to a text that lives on, as
// the literals passed here do.
Task<DBResult<>> Tell(const char* operation, std::string path, RequestBody request)
{
    co_return Logged(operation, (co_await CallRestApi<Response>(std::move(path), std::move(request))).first);
}

}

Task<DBResult<BandChestState>> Q7NBandchestServerConnector::GetOngoingAsync()
{
    CheckTexts("GetOngoingAsync", {});
    const auto [result, reply] = co_await CallRestApi<GetOngoingResponse>("/events/getOngoing", GetOngoingRequest());
    DBResult<BandChestState> state{result, {}};
    if (!result.HasError()) state.data = Converter::ConvertGetOngoingResponseToBandChestState(reply);
    co_return Logged("GetOngoingAsync", state);
}

Task<DBResult<BandChestProgress>> Q7NBandchestServerConnector::ClickBadgeAsync(ClickBadgeRequest request)
{
    CheckTexts("ClickBadgeAsync", {{"eventId", request.eventId}, {"teamId", request.teamId}});
    const auto [result, reply] = co_await CallRestApi<ClickBadgeResponse>("/events/member/clickBadge", request);
    DBResult<BandChestProgress> progress{result, {}};
    // A reply that arrives but cannot be read counts as a failure: error turns to UnknownError,
    // isRefused stays false and data stays empty.
    try
    {
        if (!result.HasError()) progress.data = Converter::ConvertClickBadgeResponseToBandChestProgress(reply);
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::LogWarning("Q7NBandchestServerConnector :: ClickBadgeAsync :: {}", failure.what());
        progress.error = DBErrorCode::UnknownError;
    }
    co_return Logged("ClickBadgeAsync", progress);
}

// No coroutine itself: the checks run at the call, and the task returned is Tell's. The three
// methods below work the same way.
Task<DBResult<>> Q7NBandchestServerConnector::UpdatePointAsync(UpdatePointRequest request)
{
    CheckTexts("UpdatePointAsync", {{"eventId", request.eventId}, {"teamId", request.teamId}});
    // A negative count is reported but still sent.
    Assertion::Check(request.point >= 0, "Q7NBandchestServerConnector :: UpdatePointAsync :: point is less tan 0.");
    return Tell("UpdatePointAsync", "/events/member/updatePoint", request);
}

Task<DBResult<>> Q7NBandchestServerConnector::GetRewardAsync(GetRewardRequest request)
{
    CheckTexts("GetRewardAsync", {{"eventId", request.eventId}, {"teamId", request.teamId}, {"reward", request.reward}});
    return Tell("GetReward", "/events/member/getReward", request);
}

Task<DBResult<>> Q7NBandchestServerConnector::GetContributionReward(GetContributionRewardRequest request)
{
    CheckTexts("GetContributionReward", {{"eventId", request.eventId}, {"teamId", request.teamId}, {"ranking", request.ranking}});
    return Tell("GetContributionReward", "/events/member/getContributionReward", request);
}

Task<DBResult<>> Q7NBandchestServerConnector::CompleteEventAsync(CompleteEventRequest request)
{
    CheckTexts("CompleteEventAsync", {{"eventId", request.eventId}, {"teamId", request.teamId}});
    return Tell("CompleteEventAsync", "/events/member/completeEvent", request);
}

}
