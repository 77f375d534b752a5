/*
 * Turns the values of a critical log into a GET request to the log server. SendCriticalLog sees to
 * the thread, Dispatch collects the fixed pairs and the values, and then the log is either counted
 * as a repeat or sent. The map of aggregators has no lock and relies on Dispatch running on one
 * thread. The caller gets no answer; how the request ended is only logged.
 */
#include "foundation/logging/SkiverlogLight.h"

#include "engine/core/Calendar.h"
#include "engine/core/Encoding.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/Threads.h"
#include "engine/net/Http.h"
#include "engine/store/Store.h"
#include "foundation/logging/AppFacts.h"
#include "foundation/logging/LogQuery.h"
#include "foundation/logging/Q7NLogger.h"

using namespace Engine;

std::string AppFacts::InstallVersion()
{
    const Store& store = Store::Main();
    // The brackets are needed because + binds tighter than the conditional: the prefix follows the
    // stored version as well as the fallback.
    return (store.HasKey("InstallVersion") ? store.GetString("InstallVersion") : Version()) + store.GetString("InstallPrefix");
}

namespace Q7NPlatform::Diagnostics
{

namespace
{

constexpr std::string_view eventName = "critical";
constexpr double aggregationSeconds = 5;

using Query = LogQuery::Pairs;

struct LogAggregator
{
    double firstLogTime;
    // Counts the log that was sent first too.
    int count;
};
std::map<std::string, LogAggregator> aggregators; // by what the logs say

std::string AdvertiserIdentifier()
{
    if (!AppFacts::AdvertisingId) return "empty";
    // A failure to read the identifier costs only this one value: it is warned about, and the log
    // goes out with "empty".
    try
    {
        std::string id = AppFacts::AdvertisingId();
        if (id == "00000000-0000-0000-0000-000000000000") throw std::runtime_error("SkiverlogLight : advertising_id is default value");
        return id;
    }
    catch (...)
    {
        Q7NLogger::LogWarning(Describe(std::current_exception()));
    }
    return "empty";
}

/// What every critical log tells, in the order in which the server gets it; nothing without an account.
std::optional<Query> FixedPart()
{
    const std::string userId = AppFacts::UserId();
    if (userId.empty())
    {
        Q7NLogger::LogWarning("SkiverlogLight : there is no account");
        return std::nullopt;
    }
    const auto isAgreed = [](const char* key) { return Store::Main().GetString(key) == "yes" ? "true" : "false"; };
    Query query = LogQuery::Begin(eventName, DateTime::UtcNow(), AdvertiserIdentifier(), "");
    query["iv"] = EscapeUrl(AppFacts::InstallVersion());
    query["talvor_id"] = EscapeUrl(userId);
    query["agreed_ad_targeting"] = isAgreed("Targeting_Ads_Agreed");
    query["agreed_tos"] = isAgreed("TOS_Agreed");
    query["log_guid"] = NewGuid();
    query["platform"] = AppFacts::Platform();
    return query;
}

/// The same for logs that differ only in when they were written.
std::string KeyOf(const Query& query)
{
    // Sorted by name, so the key does not depend on the order in which the pairs were put in.
    std::map<std::string, std::string> sorted(query.begin(), query.end());
    sorted.erase("logdate");
    // Each query has a new guid, so with it no two keys would be equal and no repeat would be
    // found.
    sorted.erase("log_guid");
    std::string key;
    for (const auto& [name, value] : sorted) key += fmt::format("{}={},", name, value);
    return key;
}

/// The address may have a query of its own, which the new one joins.
std::string AddressWith(std::string_view address, const Query& added)
{
    const std::string_view own = LogQuery::QueryOf(address);
    Query query;
    for (std::string_view rest = own.substr(own.empty() ? 0 : 1); !rest.empty();)
    {
        const std::string_view piece = rest.substr(0, rest.find('&'));
        // Takes away the piece and its '&'. The last piece has none, so the length is capped: of
        // "a=1&b" first 4 characters go, then 1 instead of 2.
        rest.remove_prefix(std::min(piece.size() + 1, rest.size()));
        // Only pieces with exactly one '=' are kept: of "a=1&b&c=2=3" just a remains. The values
        // are copied as they stand and not escaped again.
        if (std::ranges::count(piece, '=') == 1) query[std::string(piece.substr(0, piece.find('=')))] = piece.substr(piece.find('=') + 1);
    }
    // Comes second, so a new pair wins over one of the same name in the address.
    for (const auto& [name, value] : added) query[name] = value;
    return LogQuery::Address(address, query);
}

// The address is taken by value because the coroutine goes on after Dispatch has returned; a
// reference would then point to a string that is gone.
Task<> Send(std::string address)
{
    const std::string server = address.substr(0, address.find('?')); // the query is full of ids
    Q7NLogger::Log("SkiverlogLight.SendLogInternal::url: {}", server);
    HttpRequest request = HttpRequest::Get(address);
    request.timeout = 3;
    const HttpResponse response = co_await Http::Send(std::move(request));
    Q7NLogger::Log("SkiverlogLight.SendLogInternal:: Complete url: {}, err:{}, code:{}", server, response.error, response.status);
}

void Dispatch(const std::vector<std::string>& values)
{
    // Asked first, so without a server there is no warning about a missing account either.
    if (SkiverlogLight::ServerAddress.empty()) return;
    std::optional<Query> query = FixedPart();
    if (!query) return Q7NLogger::LogError("SkiverlogLight.TryCreateLogDbData :: Error - logdata is EMPTY");
    // Numbers start at 1, and the plain "v" is already taken by the version that Begin puts in.
    for (size_t i = 0; i < values.size(); ++i) (*query)[fmt::format("v{}", i + 1)] = EscapeUrl(values[i]);
    Q7NLogger::Log("SkiverlogLight.DispatchLog::LogData -{} [{}] {}| {} params", eventName, DateTime::UtcNow().ToString(),
                   (*query)["log_guid"], query->size());

    const double now = Monotonic::Seconds();
    // An entry that is there stays untouched, so the five seconds run from the first log and
    // repeats do not extend them. The key is made before duplicate_count is added, which would
    // change it.
    const auto [known, isFirst] = aggregators.try_emplace(KeyOf(*query), LogAggregator{now, 0});
    // If the first log is followed by three within five seconds and one after them, the last is
    // sent with a duplicate_count of 5.
    const int count = ++known->second.count;
    if (!isFirst)
    {
        if (now - known->second.firstLogTime < aggregationSeconds) return;
        (*query)["duplicate_count"] = std::to_string(count);
        // With the entry gone, the next log of this kind is a first one again and goes out at
        // once.
        aggregators.erase(known);
    }
    Send(AddressWith(SkiverlogLight::ServerAddress, *query)).Start();
}

}

void SkiverlogLight::SendCriticalLog(const std::vector<std::string>& values)
{
    // Guard runs its function before this call returns, so a reference will do; the posted one
    // runs later and needs its own copy of the values.
    if (Threads::IsMain()) Guard([&] { Dispatch(values); });
    else Threads::Post([values] { Dispatch(values); });
}

}
