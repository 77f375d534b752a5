/*
 * Sends a service's POST requests to its backend and sorts each answer into a text or an error
 * code. Post joins rootUrl and path, sets the apiKey header, awaits the web helper and hands the
 * error text and the reply to Classify, which tells an expired session, an empty answer and a
 * network failure apart. The options decide how strict this sorting is, and their trace picks the
 * style of the log lines. Headers is state that lasts from call to call.
 */
#include "platform/backend/Q7KXBackend.h"

#include "engine/core/Words.h"
#include "platform/account/TalvorHelper.h"
#include "platform/network/WebRequestHelper.h"

namespace Q7NPlatform::Talvor::Q7KXCommon
{

using Diagnostics::Assertion, Diagnostics::Q7NLogger;
using Engine::Task, Q7NModule::Network::WebRequestHelper;
using Expiry = BackendOptions::Expiry;
using Misfit = BackendOptions::Misfit;
using Trace = BackendOptions::Trace;

namespace
{

// The most bytes of a reply that the response line and the failure lines show; logsReplies writes
// the whole reply.
constexpr size_t longestLoggedReply = 500;

void PutHeader(Engine::HttpHeaders& headers, std::string name, std::string value)
{
    const auto found = std::ranges::find_if(headers, [&](const auto& header) { return Engine::IsSameWord(header.first, name); });
    if (found != headers.end()) found->second = std::move(value);
    else headers.emplace_back(std::move(name), std::move(value));
}

/// Some requests carry the session's key too.
std::string WithoutKey(std::string request)
{
    // Turns {"apikey":"abc","id":1} into {"apikey":"***","id":1}. Without the key the request
    // comes back unchanged, and begin, which has wrapped round in that case, is not used.
    constexpr std::string_view key = R"("apikey":")";
    const size_t at = request.find(key), begin = at + key.size();
    return at == request.npos ? request : request.replace(begin, request.find('"', begin) - begin, "***");
}

auto PostBody(const std::string& url, const RequestBody& body, float timeout, Engine::HttpHeaders headers)
{
    if (!body.isGzipForm) return WebRequestHelper::Post(url, body.text, timeout, std::move(headers));
    // These headers are a copy, so the form's type and encoding do not stay in the backend's
    // Headers for later calls.
    PutHeader(headers, "Content-Type", "application/x-www-form-urlencoded");
    PutHeader(headers, "Content-Encoding", "gzip");
    return WebRequestHelper::PostForGzip(url, body.text, timeout, std::move(headers));
}

}

RequestBody RequestBody::OfJson(const Engine::Json& json)
{
    RequestBody body;
    body.text = Engine::WriteJson(json);
    return body;
}

RequestBody RequestBody::GzipForm(std::string form)
{
    RequestBody body;
    body.text = std::move(form);
    body.isGzipForm = true;
    return body;
}

// The logger's plain lines are muted unless the trace is Envelope; its LogError lines are written
// under any trace.
Q7KXBackend::Q7KXBackend(BackendOptions given) : options(std::move(given)), logger{options.name, options.trace != Trace::Envelope}
{
    logger.Log(fmt::format("Q7KXBackend::Initialized/timeoutSec:{}", options.timeoutSec));
    if (options.trace == Trace::Service) Q7NLogger::Log("{} :: Backend :: timeOutSec : {}", options.name, options.timeoutSec);
}

void Q7KXBackend::SetHeader(std::string name, std::string value)
{
    // A header without a name is dropped; an empty value is reported under Service but set all the
    // same.
    if (!Assertion::Check(!name.empty(), options.name + " :: Backend :: SetHeader : name is null or empty")) return;
    if (options.trace == Trace::Service)
        Assertion::Check(!value.empty(), options.name + " :: Backend :: SetHeader : value is null or empty");
    PutHeader(Headers, std::move(name), std::move(value));
}

Task<bool> Q7KXBackend::IsAccountReady() { return TalvorHelper::WaitReady(); }

Task<Result<std::string>> Q7KXBackend::Post(std::string path, RequestBody request, std::optional<std::string> apikey)
{
    const std::string apiUrl = options.rootUrl + path;
    const auto logCall = [&](std::string_view what, const std::string& text)
    {
        if (options.trace == Trace::Connector) Q7NLogger::Log("{}, {}: {}", CallTo(path), what, text);
    };
    logger.Log("CallRestApi::Called/url:" + apiUrl);
    logCall("request", WithoutKey(request.text));
    // A key from the caller goes before the session's. SetHeader changes Headers, so the key stays
    // for later calls until another replaces it.
    if (apikey || !TalvorHelper::SessionKey().empty()) SetHeader("apiKey", apikey.value_or(TalvorHelper::SessionKey()));
    try
    {
        auto [error, reply] = co_await PostBody(apiUrl, request, options.timeoutSec, Headers).OrThrow();
        logger.Log("CallRestApi::Respond/url:" + apiUrl);
        logCall("response", reply.substr(0, longestLoggedReply));
        if (options.trace == Trace::Service)
        {
            Q7NLogger::Log("{} :: Backend :: apiUrl : {}", options.name, apiUrl);
            Q7NLogger::Log("{} :: Backend :: error text : {}", options.name, error.text);
            if (options.logsReplies) Q7NLogger::Log("{} :: Backend :: resultStr : {}", options.name, reply);
        }
        // Still inside the try: an exception while the answer is sorted becomes an InternalError
        // too.
        co_return Classify(path, error.text, std::move(reply));
    }
    catch (const std::exception& failure)
    {
        logger.LogError(fmt::format("CallRestApi::Exception/error:{}", failure.what()), false);
        co_return Result<std::string>(ErrorCode::InternalError, failure.what());
    }
}

static bool HasExpiryPhrase(std::string_view text) { return text.find(ResponseMessages::SessionExpired) != text.npos; }

Result<std::string> Q7KXBackend::Classify(std::string_view path, const std::string& failure, std::string reply) const
{
    // Under WithoutErrorStatus, a reply that came with an error text cannot end the session. Where
    // expiry is not allowed, a reply that holds the phrase but has no error text is returned like
    // any other.
    const bool mayExpire = options.expiry == Expiry::WithAnyStatus || (options.expiry == Expiry::WithoutErrorStatus && failure.empty());
    const bool isRejected = failure.empty() ? RejectsCredentials(reply) : HasExpiryPhrase(reply); // an error page holds no player's words
    if (mayExpire && isRejected)
    {
        if (options.trace == Trace::Envelope) Report("SessionExpired/error:session expired", "");
        else if (options.trace != Trace::None) Q7NLogger::Log("Session Expired !!");
        TalvorHelper::SetSessionExpire();
        return {ErrorCode::SessionExpired, "session expired"};
    }
    // A reply of blanks alone, such as two spaces, passes as an answer under Envelope and counts
    // as empty under the other traces.
    const bool isEmpty = options.trace == Trace::Envelope ? reply.empty() : Engine::IsBlank(reply);
    if (failure.empty() && !isEmpty) return Result<std::string>(std::move(reply));

    const std::string begin = reply.substr(0, longestLoggedReply);
    if (options.trace == Trace::Connector)
    {
        LogUseless(path, "error.text", failure);
        LogUseless(path, "resultString", begin);
    }
    else if (!options.noAnswerLine.empty()) Report("", options.noAnswerLine);
    else if (failure.empty()) Report("NetworkError/error:result is empty", "resultStr is null or white space");
    else Report(fmt::format("NetworkError/error:{}/resultStr:{}", failure, begin), "error.text : " + failure);
    if (failure.empty()) return {ErrorCode::NetworkError, "result is empty"};
    // The body goes along with the error, so a caller can still read what the server wrote. It is
    // moved here, after the log lines have used their copy of its beginning.
    return {ErrorCode::NetworkError, failure, std::move(reply)};
}

// Tells a refusal from a text that just quotes the phrase. Plain text with the phrase is a
// refusal; in JSON the phrase must stand in one of four members of a reply that is not a success,
// so one in a "nickname" member does not count.
bool Q7KXBackend::RejectsCredentials(std::string_view reply)
{
    if (!HasExpiryPhrase(reply)) return false;
    // The phrase was found above, so the trimmed reply has a first character as long as the phrase
    // itself is not blank.
    if (const char first = Engine::Trim(reply).front(); first != '{' && first != '[') return true;
    try
    {
        const Engine::Json json = Engine::ParseJson(reply);
        if (Engine::Member(json, "result") == Engine::Json(SuccessResult)) return false;
        return std::ranges::any_of(std::array{"message", "reason", "error", "result"},
                                   [&](const char* name) { return HasExpiryPhrase(Engine::WriteJson(Engine::Member(json, name))); });
    }
    catch (const Engine::JsonError&)
    {
        // A reply that looks like JSON but cannot be parsed does not end the session.
        return false;
    }
}

bool Q7KXBackend::IsSuccess(const Q7KXResponse& response) const
{
    if (options.success == BackendOptions::Success::Only) return response.result == SuccessResult;
    // Without Any, everything but "failure" is accepted here, an empty result included.
    return options.success == BackendOptions::Success::Any || response.result != "failure";
}

Result<> Q7KXBackend::Unreadable(std::string_view path, std::string why) const
{
    // The trace decides how loud this is; the result is DeserializeFailed in each case. Under
    // Service, a misfit other than Error or Line writes nothing.
    switch (options.trace)
    {
    case Trace::Service:
        if (options.misfit == Misfit::Error)
            Assertion::Check(false, fmt::format("{}{}::fail deserialize : {}", options.rootUrl, path, why));
        else if (options.misfit == Misfit::Line) Q7NLogger::Log("{}{} ::fail deserialize : {}", options.rootUrl, path, why);
        break;
    case Trace::Connector: LogUseless(path, "deserialize fail", why); break;
    case Trace::Envelope: logger.LogError("CallRestApi::DeserializeFailed/error:" + why, true); break;
    case Trace::None: break;
    }
    return {ErrorCode::DeserializeFailed, std::move(why)};
}

Result<> Q7KXBackend::NoJson(std::string_view path) const
{
    constexpr const char* why = "json is invalid";
    return options.trace == Trace::Connector ? Unreadable(path, why) : Result<>{ErrorCode::DeserializeFailed, why};
}

void Q7KXBackend::LogRequest(std::string_view record, std::string_view path, const RequestBody& body) const
{
    // Cuts the record's name at the earlier of the two words: "LoginRequest" and
    // "LoginRequestParam" both give "Login". For a missing word rfind gives npos, the largest
    // value, so a name with neither word stays whole.
    const std::string_view operation = record.substr(0, std::min(record.rfind("Request"), record.rfind("Param")));
    if (options.trace == Trace::Service)
        Q7NLogger::Log("{} :: Backend :: {} / request : {} / url : {}{}", options.name, operation, body.text, options.rootUrl, path);
}

void Q7KXBackend::LogAnswer(std::string_view path, const std::string& answer) const
{
    Q7NLogger::Log("{}, deserialize success : {}", CallTo(path), answer);
}

// Callers pass one line for Envelope and one for Connector and Service, and the trace picks
// between them; None writes nothing.
void Q7KXBackend::Report(std::string_view envelopeLine, std::string_view serviceLine) const
{
    if (options.trace == Trace::Envelope) logger.LogError(fmt::format("CallRestApi::{}", envelopeLine), false);
    else if (options.trace == Trace::Connector) Q7NLogger::Log("{} :: CallRestApi :: {}", options.name, serviceLine);
    else if (options.trace == Trace::Service) Q7NLogger::Log("{} :: Backend :: {}", options.name, serviceLine);
}

void Q7KXBackend::LogUseless(std::string_view path, std::string_view what, std::string_view text) const
{
    const std::string line = fmt::format("{}, {} : {}", CallTo(path), what, text);
    if (options.alerts) Q7NLogger::LogError(line);
    else Q7NLogger::LogWarning(line);
}

std::string Q7KXBackend::CallTo(std::string_view path) const
{
    return fmt::format("{} :: CallRestApi :: apiUrl:{}{}", options.name, options.rootUrl, path);
}

}
