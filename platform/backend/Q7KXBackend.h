#pragma once

#include "engine/core/Threads.h"
#include "engine/net/Http.h"
#include "platform/backend/InternalLogger.h"
#include "platform/backend/Result.h"
#include "platform/backend/ServiceConfig.h"

namespace Q7NPlatform::Talvor::Q7KXCommon
{

struct ResponseMessages
{
    static constexpr std::string_view SessionExpired = "Invalid authentication credentials";
};

/// What is posted: nothing, a described record as JSON, or a form.
struct RequestBody
{
    RequestBody() = default;
    template <Engine::Detail::IsDescribed T> RequestBody(const T& record) : text(Q7KXConfig::JsonConverter::Serialize(record)) {}
    static RequestBody OfJson(const Engine::Json& json);
    static RequestBody GzipForm(std::string form);

    std::string text;
    bool isGzipForm = false;
};

/// In what the services differ. The defaults are those of most.
struct BackendOptions
{
    /// Where a reply that rejects the credentials ends the account's session.
    enum class Expiry { WithAnyStatus, WithoutErrorStatus, Never };
    /// Which `result` of a Q7KXResponse is no ServerError.
    enum class Success { Only, AllButFailure, Any };
    /// The lines that each call logs. None of them holds the key.
    enum class Trace {
        Service, // "Name :: Backend :: apiUrl : …"
        Connector, // "Name :: CallRestApi :: apiUrl:…, request: …", and the answer
        Envelope, // "Name::CallRestApi::Called/url:…"
        None
    };

    /// What Trace::Service says of a reply that is JSON, but not the record that was asked for.
    enum class Misfit { Error, Line, Nothing };

    std::string name;
    std::string rootUrl; // what the paths are appended to
    float timeoutSec = 15;
    Expiry expiry = Expiry::WithAnyStatus;
    Success success = Success::Only;
    Trace trace = Trace::Service;
    std::string noAnswerLine = {}; // what the log says when there is no usable answer; else why there is none
    bool hasLongReplies = false; // which are read on another thread
    bool logsReplies = false; // not where they hold what is the player's own
    Misfit misfit = Misfit::Error;
    bool alerts = false; // Trace::Connector reports an answer of no use as an error; else it warns
};

/// The client of every backend service: it posts to a path with the account's key, and tells what came of it. It never throws, and
/// never tries again.
///
///     static const auto client = New<Q7KXBackend>("Kasbrin", KasbrinConfig);
///     const Result<LoadItemsResult> loaded = co_await client->CallRestApi<LoadItemsResult>("/LoadItems", param);
class Q7KXBackend : public Engine::Object
{
public:
    static constexpr std::string_view SuccessResult = "success";

    explicit Q7KXBackend(BackendOptions options);
    Q7KXBackend(std::string name, const Q7KXConfig::ServiceConfig& config, BackendOptions::Trace trace = BackendOptions::Trace::Service,
                BackendOptions::Misfit misfit = BackendOptions::Misfit::Error)
        : Q7KXBackend({.name = std::move(name),
                       .rootUrl = config.Url(),
                       .timeoutSec = float(config.TimeOutSec()),
                       .trace = trace,
                       .misfit = misfit})
    {}

    /// For all later calls. Names count in any letter case.
    void SetHeader(std::string name, std::string value);

    /// Without a key the session's is sent; without a session, that of the call before.
    template <class T>
    Engine::Task<Result<T>> CallRestApi(std::string path, RequestBody request = {}, std::optional<std::string> apikey = std::nullopt)
    {
        const Result<std::string> reply = co_await Post(path, std::move(request), std::move(apikey));
        if (!options.hasLongReplies || reply.HasError() || !Json::JsonValidator::Validate(*reply.data)) co_return Read<T>(reply, path);
        try
        {
            co_return Judge(co_await Engine::Threads::Run([text = *reply.data] { return Parse<T>(text); }).OrThrow(), path);
        }
        catch (const std::exception& failure)
        {
            co_return Result<T>(Unreadable(path, failure.what()));
        }
    }

    /// For a request that knows its Path and its Response, once the account is ready.
    template <class Request> Engine::Task<Result<typename Request::Response>> Query(Request request)
    {
        if (!co_await IsAccountReady()) co_return Result<typename Request::Response>(ErrorCode::NotReadyToRequest, "Talvor not ready");
        const RequestBody body = request;
        LogRequest(Request::DescribedName, Request::Path, body);
        co_return co_await CallRestApi<typename Request::Response>(Request::Path, body);
    }
    /// The same for whom a reason would not help: nothing when it failed.
    ///     const auto reply = co_await client->Ask(TeamsListRequest{country});
    template <class Request> Engine::Task<std::optional<typename Request::Response>> Ask(Request request)
    {
        const auto reply = co_await Query(std::move(request));
        co_return reply.HasError() ? std::nullopt : reply.data;
    }

    // The two halves of CallRestApi, for a client that has to see the reply's text.
    Engine::Task<Result<std::string>> Post(std::string path, RequestBody request, std::optional<std::string> apikey);
    template <class T> Result<T> Read(const Result<std::string>& reply, std::string_view path = "") const;

    /// Whether this is a server's word that the key is no longer valid. A player's words inside a reply are not.
    static bool RejectsCredentials(std::string_view reply);

private:
    static Engine::Task<bool> IsAccountReady();
    template <class T> static T Parse(const std::string& reply) { return Q7KXConfig::JsonConverter::Read<T>(reply); }
    template <class T> Result<T> Judge(T record, std::string_view path) const;
    template <class T> static std::string TextOf(const T& reply);
    Result<std::string> Classify(std::string_view path, const std::string& failure, std::string reply) const;
    bool IsSuccess(const Q7KXResponse& response) const;
    Result<> Unreadable(std::string_view path, std::string why) const;
    Result<> NoJson(std::string_view path) const;
    void LogRequest(std::string_view record, std::string_view path, const RequestBody& body) const;
    void LogAnswer(std::string_view path, const std::string& answer) const;
    void Report(std::string_view envelopeLine, std::string_view serviceLine) const;
    void LogUseless(std::string_view path, std::string_view what, std::string_view text) const;
    /// "Name :: CallRestApi :: apiUrl:…", as a connector's lines begin.
    std::string CallTo(std::string_view path) const;

    BackendOptions options;
    InternalLogger logger;
    Engine::HttpHeaders Headers{{"Content-Type", "application/json"}, {"apikey", ""}};
};

template <class T> Result<T> Q7KXBackend::Read(const Result<std::string>& reply, std::string_view path) const
{
    if (reply.HasError()) return {reply.error, reply.message};
    if (!Json::JsonValidator::Validate(*reply.data)) return Result<T>(NoJson(path));
    try
    {
        return Judge(Parse<T>(*reply.data), path);
    }
    catch (const std::exception& failure)
    {
        return Result<T>(Unreadable(path, failure.what()));
    }
}

/// "TeamResponse[result:success, reason:]". A reply may have a ToString of its own, which tells more.
template <class T> std::string Q7KXBackend::TextOf(const T& reply)
{
    if constexpr (requires { reply.ToString(); }) return reply.ToString();
    else
    {
        const char* const name = std::same_as<T, Q7KXResponse> ? "Response" : T::DescribedName;
        return fmt::format("{}[result:{}, reason:{}]", name, reply.result, reply.reason);
    }
}

template <class T> Result<T> Q7KXBackend::Judge(T record, std::string_view path) const
{
    if constexpr (std::derived_from<T, Q7KXResponse>)
    {
        if constexpr (requires { record.Check(); }) record.Check(); // throws when it lacks what it must have
        if (options.trace == BackendOptions::Trace::Connector) LogAnswer(path, TextOf(record));
        if (!IsSuccess(record)) return {ErrorCode::ServerError, record.reason, record};
    }
    return Result<T>(std::move(record));
}

}
