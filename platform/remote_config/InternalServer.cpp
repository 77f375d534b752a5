/*
 * Fetches the remote values and records how it went. GetFetchAsync reads the settings at its first
 * call, lets MayFetch decide, marks the state as pending, posts the request and has the reply
 * checked as a whole before storing it. UpdateConfigInfo writes every finished outcome, and the
 * times it sets are what MayFetch measures against next time. So one info object serves as result,
 * as lock against a second request and as clock.
 */
#include "platform/remote_config/InternalServer.h"

#include "platform/remote_config/InternalLog.h"

namespace Q7NPlatform::RemoteConfig
{

using Engine::DateTime, Engine::NameOf, Engine::Task, Engine::TimeSpan;
using namespace Talvor::Q7KXCommon;

std::string ConfigInfo::ToString() const
{
    return fmt::format("ConfigInfo[FetchTime:{}-LastFetchFailureReason:{}-LastFetchStatus:{}-ThrottledEndTime:{}]", FetchTime.ToString(),
                       NameOf(LastFetchFailureReason), NameOf(LastFetchStatus), ThrottledEndTime.ToString());
}

FetchedValues FetchResponse::Values() const
{
    if (!data) throw std::runtime_error("the reply has no data");
    FetchedValues values;
    for (const FetchData& entry : *data)
    {
        // One bad entry discards the whole reply, so no half of a configuration can be activated.
        // A missing value is allowed and kept as an empty optional.
        if (!entry.name) throw std::runtime_error("a value has no name");
        if (values.Contains(*entry.name)) throw std::runtime_error("two values are named " + *entry.name);
        values[*entry.name] = entry.value;
    }
    return values;
}

void InternalServer::ReadSettings()
{
    // Without settings the request may take 8 seconds and the minimum interval is 3.
    const auto settings = RemoteConfigSettings.Config().value_or(
        Q7KXConfig::ServiceSettings{.fetchTimeoutInMilliseconds = DefaultFetchTimeoutInMilliseconds,
                                    .minimumFetchIntervalInMilliseconds = DefaultMinimumFetchIntervalInMilliseconds});
    ServerUrl = settings.url;
    MinimumFetchIntervalSec = double(settings.minimumFetchIntervalInMilliseconds) / 1000;
    // The backend also marks that the settings have been read, so later changes to them are not
    // seen by this object.
    backend = Engine::New<Q7KXBackend>(BackendOptions{.name = "Q7NRemoteConfig",
                                                      .timeoutSec = float(settings.fetchTimeoutInMilliseconds) / 1000,
                                                      .expiry = BackendOptions::Expiry::Never,
                                                      .success = BackendOptions::Success::Any,
                                                      .trace = BackendOptions::Trace::None});
}

Task<bool> InternalServer::GetFetchAsync(TimeSpan cacheExpiration, std::string platform)
{
    if (!backend) ReadSettings();
    if (!MayFetch(cacheExpiration)) co_return false;
    // Set before the first wait, so that a second call made meanwhile is refused by MayFetch.
    info.LastFetchStatus = LastFetchStatus::Pending;
    const FetchResponse response = co_await CallRestApi(std::move(platform));
    try
    {
        if (response.result == Q7KXBackend::SuccessResult)
        {
            // Values() may throw, so it runs before anything is stored; a malformed reply then
            // ends as a failure like any other.
            FetchedValues values = response.Values();
            InternalLog::Verbose("GetFetchAsync::Fetch Success");
            // Invalid stands for "no failure" here.
            UpdateConfigInfo(std::move(values), FetchFailureReason::Invalid);
            co_return true;
        }
        InternalLog::Error("GetFetchAsync::Fetch Failed with server response:" + response.reason);
    }
    catch (const std::exception& failure)
    {
        InternalLog::Error(fmt::format("GetFetchAsync::Fetch Failed with Exception:{}", failure.what()));
    }
    // A refusal by the service and an exception both end here. The previous data are dropped, and
    // the cache period starts anew.
    UpdateConfigInfo(std::nullopt, FetchFailureReason::Error);
    co_return false;
}

bool InternalServer::MayFetch(TimeSpan cacheExpiration)
{
    const auto refuse = [](std::string_view why)
    {
        InternalLog::Verbose(fmt::format("GetFetchAsync::Fetch Failed with {}", why));
        return false;
    };
    // These two refusals leave the info untouched, which matters for the second: writing an
    // outcome would lift the pending mark while the first request is still under way.
    if (ServerUrl.empty()) return refuse("empty ServerUrl");
    if (info.LastFetchStatus == LastFetchStatus::Pending) return refuse("pending, already requested");

    const DateTime now = DateTime::UtcNow();
    // With an expiration of 12 hours and a last outcome 5 hours ago, 7 hours remain and the call
    // is refused.
    const TimeSpan remaining = cacheExpiration - (now - info.FetchTime), throttled = info.ThrottledEndTime - now;
    if (remaining > TimeSpan())
        return refuse(fmt::format("cacheTime, cache time not expired, remaining:{}s", int64_t(remaining.TotalSeconds())));
    // The throttle counts only when the caller's expiration is shorter than the minimum interval.
    // With 1 second against 3, a call 2 seconds after a success passes the cache check but is
    // throttled for 1 more second.
    if (throttled <= TimeSpan()) return true;
    refuse(fmt::format("throttledTime, throttled time not expired, remaining:{}s", int64_t(throttled.TotalSeconds())));
    // Unlike a refusal by the cache, this is stored as an outcome: the fetch time moves to now and
    // the data are cleared, but the end of the throttle stays.
    UpdateConfigInfo(std::nullopt, FetchFailureReason::Throttled);
    return false;
}

/// An empty response for whatever goes wrong.
Task<FetchResponse> InternalServer::CallRestApi(std::string platform)
{
    const std::string apiUrl = ServerUrl + "/getConfig", call = "CallRestApi :: apiUrl:" + apiUrl;
    const RequestBody request = RequestBody::OfJson(Engine::JsonObject{{"platform", platform}});
    InternalLog::Verbose(call + ", request:" + request.text);
    const Result<std::string> reply = co_await backend->Post(apiUrl, request, "");
    InternalLog::Verbose(call + ", response:" + reply.data.value_or(""));

    const Result<FetchResponse> read = backend->Read<FetchResponse>(reply);
    // Tells apart an empty reply, another error of the call, and valid JSON of the wrong form.
    // Text that the validator rejects gets no message from this chain.
    if (read.data) InternalLog::Verbose(call + ", deserialize success");
    else if (reply.HasError())
        InternalLog::Error(call + (reply.message == "result is empty" ? ", resultString is empty" : ", error:" + reply.message));
    else if (Json::JsonValidator::Validate(*reply.data)) InternalLog::Error(call + ", deserialize fail:" + read.message);
    co_return read.data.value_or(FetchResponse());
}

void InternalServer::UpdateConfigInfo(std::optional<FetchedValues> data, FetchFailureReason reason)
{
    info.Data = std::move(data);
    info.FetchTime = DateTime::UtcNow();
    info.LastFetchFailureReason = reason;
    // Judged by presence, so a reply with an empty list is still a success.
    info.LastFetchStatus = info.Data ? LastFetchStatus::Success : LastFetchStatus::Failure;
    // A failure leaves the earlier end in place, so only successes are throttled.
    if (info.Data) info.ThrottledEndTime = info.FetchTime.AddSeconds(MinimumFetchIntervalSec);
}

}
