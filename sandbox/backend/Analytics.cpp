// The log server, the solvers' log, the cap on ad revenue, and the attribution service's links for impressions and clicks.
#include "engine/core/Encoding.h"
#include "platform/network/Encryptor.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Journal.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

namespace
{

/// In the order in which they came.
Engine::JsonObject PairsOfQuery(std::string_view query)
{
    // Names stay as they were sent and only values are unescaped. A pair without '=' is left out,
    // and a repeated name keeps its last value: "a=1&b&a=2" gives just "a" with "2".
    Engine::JsonObject pairs;
    while (!query.empty())
    {
        const std::string_view pair = query.substr(0, query.find('&'));
        // No '&' follows the last pair, so its size plus one would reach beyond the end, which
        // remove_prefix does not allow; min stops at what is left.
        query.remove_prefix(std::min(pair.size() + 1, query.size()));
        if (const size_t sign = pair.find('='); sign != pair.npos) pairs[pair.substr(0, sign)] = Engine::UnescapeUrl(pair.substr(sign + 1));
    }
    return pairs;
}

Reply TakeEvent(const Request& request)
{
    // The map serves for the look-up, as it yields an empty text for a missing name. The journal
    // gets PairsOfQuery instead, which keeps the order of the query.
    const std::string event = Request::Values(request.query)["event"];
    if (event.empty()) return Reply::Text("no event", 400);
    Journal::Add(Journal::LogServer, event, PairsOfQuery(request.query));
    return Reply::Text("");
}

/// A level that a solver has played without anybody watching.
Reply TakeSolverLog(const Request& request)
{
    const Engine::JsonObject values = PairsOfQuery(request.query);
    Journal::Add(Journal::SolverLog, Request::Values(request.query)["EndResult"], values);
    return Reply::Text("");
}

Reply TakeLink(const Request& request)
{
    Engine::JsonObject values = PairsOfQuery(request.query);
    // What follows the last '/' is the app, and it replaces an "app" from the query. Without a
    // slash, npos + 1 wraps around to 0 and the whole path is taken.
    values["app"] = Engine::UnescapeUrl(request.path.substr(request.path.rfind('/') + 1));
    // Impressions and clicks share this handler; the service's name in the path tells them apart
    // in the journal.
    Journal::Add(Journal::Attribution, WebService::NameIn(request.path), values);
    return Reply::Text("ok");
}

Reply TellRevenueCap(const Request& request)
{
    // Data that does not decrypt becomes an empty text, which has neither of the two values, so
    // the check below answers it with 400.
    auto asked = Request::Values(Vorteq::Encryptor::Decrypt(Request::Values(request.query)["data"]).value_or(""));
    if (asked["platform"].empty() || asked["adtype"].empty()) return Reply::Text("unreadable", 400);
    return Reply::Text(Settings::Get("revenue-cap", "100"));
}

const WebService logService({.name = "log", .routes = {{"", TakeEvent}, {"/", TakeEvent}}});
const WebService solverLogService({.name = "log.xlg", .routes = {{"", TakeSolverLog}}});
const WebService impressionService({.name = "impression", .routes = {{"*", TakeLink}}});
const WebService clickService({.name = "click", .routes = {{"*", TakeLink}}});
const WebService
    revenueCapService({.name = "ecpm", .routes = {{"/api/v1/ecpm_cap", TellRevenueCap}}, .prepare = [] { Vorteq::Encryptor::Key(); }});

const Command revenueCapCommand("revenue-cap", "DOLLARS", "sets the most that a thousand ads are believed to bring in",
                                [](const Words& words)
{
    Settings::Set("revenue-cap", words[0]);
    return "at most " + words[0];
});

}

}
