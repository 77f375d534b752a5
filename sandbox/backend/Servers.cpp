/*
 * Stands between the game and the services, and decides for each request whether it is served or
 * goes wrong. Receive notes the request and asks TakeMishap, which looks first at what Spoil has
 * queued and then at the settings that the commands write; without a mishap the request goes on to
 * WebService. Stalled lines wait in the shared state until Release answers them. One mutex guards
 * the shared lists, and it is let go before a service does its work, which may last as long as a
 * line is open.
 */
#include "sandbox/backend/Servers.h"

#include "engine/core/Encoding.h"
#include "engine/net/Http.h"
#include "sandbox/backend/server/HttpServer.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Command.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

namespace
{

constexpr size_t keptRequests = 1000, keptStalls = 200;

using Mishap = std::variant<Trouble, Reply>;

// One that is used up has times 0 and stays in the list, passed over, until Mend. A negative
// number is not counted down and so lasts.
struct Spoiling
{
    std::string path;
    Mishap mishap;
    int times;
};

// The request is kept with its line because the service has not seen it yet; Release needs both.
struct Stalled
{
    Request request;
    std::unique_ptr<HttpLine> line;
};

struct ServersState
{
    std::mutex mutex; // for all but the server, which belongs to the main thread
    std::vector<Spoiling> spoilings;
    std::deque<Stalled> stalled;
    std::deque<Request> requests;
    std::unique_ptr<HttpServer> server;
};
[[clang::no_destroy]] ServersState servers;

// The service chat has the setting trouble.chat.
std::string TroubleSetting(const std::string& service) { return "trouble." + service; }

// Expects the caller to hold the mutex, as it counts down. With two spoilings of /account, each
// for one time, the first request gets the first and the next gets the second. The comparison is
// by plain text, so /account also meets /accounts.
std::optional<Mishap> TakeMishap(const Request& request)
{
    const auto spoiling = std::ranges::find_if(servers.spoilings, [&](const Spoiling& each)
    { return each.times != 0 && request.path.starts_with(each.path); });
    if (spoiling != servers.spoilings.end())
    {
        if (spoiling->times > 0) --spoiling->times;
        return spoiling->mishap;
    }
    const std::string set = Settings::Get(TroubleSetting(WebService::NameIn(request.path)));
    if (set.empty()) return std::nullopt;
    // A set text other than stall counts as failing.
    return set == "stall" ? Trouble::Stall : Trouble::Fail;
}

/// The line is cut when it is let go.
void Receive(Request request, std::unique_ptr<HttpLine> line)
{
    // Without a network the request is not even noted, so Requests does not show it.
    if (Settings::IsOffline()) return;
    std::unique_lock lock(servers.mutex);
    // Noted before the mishap is chosen, so spoiled requests, dropped ones among them, are found
    // by Requests.
    servers.requests.push_back(request);
    if (servers.requests.size() > keptRequests) servers.requests.pop_front();
    const std::optional<Mishap> mishap = TakeMishap(request);
    lock.unlock();

    if (!mishap) return WebService::Serve(request, std::move(line));
    if (const Reply* reply = std::get_if<Reply>(&*mishap)) return line->Send(*reply);
    switch (std::get<Trouble>(*mishap))
    {
    case Trouble::Fail: return line->Send(Reply::Text("the service is out of order", 503));
    case Trouble::Drop: return;
    // The service runs for its effects and its reply is thrown away.
    case Trouble::LoseReply: return void(WebService::Answer(request));
    case Trouble::CutOff: return line->SendHalf(WebService::Answer(request));
    case Trouble::Garbage: return line->Send({.body = "<html><body>Welcome to the hotel's network</body></html>", .type = "text/html"});
    case Trouble::Huge: return line->SendWithoutEnd();
    case Trouble::Stall:
        // The lock was given up above, and the list of stalled lines needs it again.
        lock.lock();
        line->PutOff();
        servers.stalled.push_back({std::move(request), std::move(line)});
        // Beyond 200 the oldest line is let go unanswered, and so is cut.
        if (servers.stalled.size() > keptStalls) servers.stalled.pop_front();
    }
}

/// Only this program knows the folder.
std::string StartServer()
{
    // Static, so a server started again in the same run has the same folder: a slash and 32 hex
    // digits.
    static const std::string folder = "/" + Engine::ToHex(Engine::RandomBytes(16));
    if (!servers.server)
    {
        // Comes before the server exists, since requests may arrive as soon as it does.
        WebService::PrepareAll();
        servers.server = std::make_unique<HttpServer>(Receive, folder);
    }
    return fmt::format("http://127.0.0.1:{}{}", servers.server->Port(), folder);
}

void StopServer()
{
    // The route goes first, so that a request to Origin does not start a new server during the
    // shutdown.
    Engine::Http::Route(Servers::Origin, nullptr);
    servers.server.reset();
    servers.stalled.clear();
    Servers::Mend();
    Servers::ForgetRequests();
}

const Part serversPart([] { Engine::Http::Route(Servers::Origin, StartServer); }, StopServer, -80);

std::string SetTrouble(const Words& words, std::string_view trouble, std::string_view outcome)
{
    std::vector<std::string> names = WebService::Names();
    // An unknown name is refused before a setting is changed.
    if (!words.empty() && std::ranges::count(names, words[0]) == 0)
        throw std::invalid_argument(fmt::format("the services are {}", fmt::join(names, ", ")));
    if (!words.empty()) names = words;
    for (const std::string& name : names) Settings::Set(TroubleSetting(name), trouble);
    return fmt::format("{}: {}", outcome, fmt::join(names, ", "));
}

const Command failCommand("fail", "[SERVICE]", "lets a service, or all, answer with an error",
                          [](const Words& words) { return SetTrouble(words, "fail", "failing"); });
const Command stallCommand("stall", "[SERVICE]", "lets a service, or all, never answer",
                           [](const Words& words) { return SetTrouble(words, "stall", "stalling"); });
// Stores an empty text, which TakeMishap reads as no trouble. Spoilings queued by Spoil are not
// touched.
const Command mendCommand("mend", "[SERVICE]", "lets a service, or all, work again",
                          [](const Words& words) { return SetTrouble(words, "", "working"); });

}

void Servers::Spoil(std::string path, Trouble trouble, int times)
{
    const std::lock_guard lock(servers.mutex);
    servers.spoilings.push_back({std::move(path), trouble, times});
}

void Servers::Spoil(std::string path, Reply reply, int times)
{
    const std::lock_guard lock(servers.mutex);
    servers.spoilings.push_back({std::move(path), std::move(reply), times});
}

void Servers::Mend()
{
    const std::lock_guard lock(servers.mutex);
    servers.spoilings.clear();
}

// Looks at the settings alone: what Spoil has queued does not end an open live session.
bool Servers::IsOutOfOrder(const std::string& service) { return Settings::IsOffline() || !Settings::Get(TroubleSetting(service)).empty(); }

void Servers::Release()
{
    std::unique_lock lock(servers.mutex);
    // Takes the whole list out under the lock and answers without it, so requests that stall
    // meanwhile go to a fresh list and wait for the next Release.
    const std::deque<Stalled> stalled = std::exchange(servers.stalled, {});
    lock.unlock();
    for (const auto& [request, line] : stalled) line->Send(WebService::Answer(request));
}

// Gives copies, which the caller can read without the lock. An empty path matches all requests.
std::vector<Request> Servers::Requests(std::string_view path)
{
    const std::lock_guard lock(servers.mutex);
    std::vector<Request> found;
    std::ranges::copy_if(servers.requests, std::back_inserter(found), [&](const Request& each) { return each.path.starts_with(path); });
    return found;
}

void Servers::ForgetRequests()
{
    const std::lock_guard lock(servers.mutex);
    servers.requests.clear();
}

}
