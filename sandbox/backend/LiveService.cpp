/*
 * Holds long conversations between a game and its guest, over a websocket or over repeated HTTP
 * requests. A request without a sid opens a session and learns its sid; later ones find the
 * session in the shared list by that sid and hand packets in, wait for packets, or turn their line
 * into a socket. What comes in passes through Session::Take, and what goes out gathers in the
 * session until TakePackets empties it. What a guest tells lies in the guest's own queue until
 * Look or an incoming packet collects it.
 */
#include "sandbox/backend/LiveService.h"

#include "engine/core/Encoding.h"
#include "engine/core/Guard.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/backend/WebService.h"
#include "sandbox/Database.h"
#include "sandbox/WorldTime.h"

#include <condition_variable>

namespace Sandbox
{

using namespace std::chrono_literals;

namespace
{

constexpr int pingInterval = 10000, pingTimeout = 10000; // milliseconds
constexpr auto lookInterval = 100ms;
constexpr char packetEnd = '\x1e'; // between the packets of one poll

/// One connection, whichever way its packets travel. A packet is a digit for its kind, and a text.
class Session
{
public:
    Session(std::string service, LiveService::Welcome welcome) : service(std::move(service)), welcome(welcome) {}

    const std::string sid = Engine::ToHex(Engine::RandomBytes(10));

    // Asked anew on each turn of the loops below, so a service that is put out of order ends its
    // open lines within moments. It takes no lock, which is why isOver is atomic.
    bool IsOver() const { return isOver || Servers::IsOutOfOrder(service); }
    // With the constants above, (10000 + 10000) / 1000.0 gives 20 seconds without a packet.
    bool IsForgotten() const { return WorldTime() > lastHeard.AddSeconds((pingInterval + pingTimeout) / 1000.0); }

    void Take(std::string_view packet)
    {
        const std::lock_guard lock(mutex);
        // A kind without a case below, such as the answer 3 to a ping, still counts as a sign of
        // life.
        lastHeard = WorldTime();
        // The min keeps substr from throwing on an empty packet.
        const std::string_view text = packet.substr(std::min<size_t>(1, packet.size()));
        switch (packet.empty() ? ' ' : packet.front())
        {
        case '1': isOver = true; break;
        // The text goes back as it came: 2probe is answered with 3probe.
        case '2': packets.push_back("3" + std::string(text)); break;
        case '4': TakeMessage(text); break;
        case '6': // the game of a test asks for all that there is to say, and waits for this packet
            LookForNews();
            packets.emplace_back("6");
        }
    }

    void Look()
    {
        const std::lock_guard lock(mutex);
        LookForNews();
    }

    std::vector<std::string> TakePackets()
    {
        const std::lock_guard lock(mutex);
        // The waiter needs the mutex to go on, and by the time it has it, packets is empty.
        taken.notify_all();
        return std::exchange(packets, {});
    }
    // Gives up after 200 ms, as there may be no poll that takes the packets.
    void WaitUntilTaken()
    {
        std::unique_lock lock(mutex);
        taken.wait_for(lock, 200ms, [this] { return packets.empty(); });
    }

private:
    // Expects the caller to hold the mutex, which cannot be locked twice by one thread. The same
    // holds for TakeMessage and CollectFromGuest.
    void LookForNews()
    {
        if (WorldTime() >= lastPing.AddSeconds(pingInterval / 1000.0))
        {
            lastPing = WorldTime();
            packets.emplace_back("2");
        }
        if (guest) Engine::Guard([&] { guest->Look(); });
        CollectFromGuest();
    }

    // The text 2["say",5] has the kind 2 and the content ["say",5].
    void TakeMessage(std::string_view text)
    {
        const std::string_view content = text.substr(std::min<size_t>(1, text.size()));
        const char kind = text.empty() ? ' ' : text.front();
        try
        {
            if (kind == '0')
            {
                // If welcome throws, guest stays null on a first attempt, and that is how the
                // catch below knows a refusal from a failed event.
                guest = welcome(content.empty() ? Engine::Json() : Engine::ParseJson(content));
                packets.push_back("40" + Engine::WriteJson(Engine::JsonObject{{"sid", sid}}));
                // Comes after the greeting is queued. What Begin tells is collected at the end, so
                // the game reads its sid first.
                guest->Begin();
            }
            else if (kind == '1') isOver = true;
            else if (kind == '2' && guest)
            {
                const Engine::JsonArray event = Engine::ParseJson(content).as_array();
                Database::Transaction([&] { guest->Hear(std::string(event.at(0).as_string()), event.at(1)); });
            }
        }
        catch (const std::exception& refusal)
        {
            // With a guest in place nothing is sent: the event is dropped and the connection goes
            // on.
            if (!guest) packets.push_back("44" + Engine::WriteJson(Engine::JsonObject{{"message", refusal.what()}}));
        }
        // Stands outside the try, so that what a guest told before it threw still goes out.
        CollectFromGuest();
    }

    void CollectFromGuest()
    {
        if (!guest) return;
        for (std::string& packet : guest->TakePackets()) packets.push_back(std::move(packet));
    }

    const std::string service;
    const LiveService::Welcome welcome;
    std::mutex mutex;
    std::condition_variable taken;
    std::unique_ptr<LiveService::Guest> guest;
    std::vector<std::string> packets;
    Engine::DateTime lastPing = WorldTime(), lastHeard = lastPing;
    std::atomic<bool> isOver = false;
};

struct SessionList
{
    std::mutex mutex;
    std::map<std::string, std::shared_ptr<Session>> sessions;
};
[[clang::no_destroy]] SessionList sessionList;

// The shared pointer keeps a session alive for the request that uses it, even if OpenSession drops
// it from the list meanwhile.
std::shared_ptr<Session> FindSession(const std::string& sid)
{
    const std::lock_guard lock(sessionList.mutex);
    const auto found = sessionList.sessions.find(sid);
    return found == sessionList.sessions.end() ? nullptr : found->second;
}

Reply OpenSession(const std::string& service, LiveService::Welcome welcome)
{
    const auto session = std::make_shared<Session>(service, welcome);
    const std::lock_guard lock(sessionList.mutex);
    // The one place where sessions leave the list, so a forgotten one stays until the next game
    // connects.
    std::erase_if(sessionList.sessions, [](const auto& each) { return each.second->IsForgotten(); });
    sessionList.sessions[session->sid] = session;
    return Reply::Text("0" + Engine::WriteJson(Engine::JsonObject{{"sid", session->sid},
                                                                  {"upgrades", Engine::JsonArray{"websocket"}},
                                                                  {"pingInterval", pingInterval},
                                                                  {"pingTimeout", pingTimeout}}));
}

void UseSocket(Session& session, SocketLine& socket)
{
    while (socket.IsOpen())
    {
        const std::optional<std::string> packet = socket.Receive(lookInterval);
        // A close packet is noticed here one turn later, after the answers queued with it have
        // been sent.
        if (session.IsOver()) return;
        if (packet) session.Take(*packet);
        else session.Look();
        for (const std::string& answer : session.TakePackets()) socket.Send(answer);
    }
}

void TakePost(Session& session, const Request& request, HttpLine& line)
{
    std::istringstream packets(request.body);
    for (std::string packet; std::getline(packets, packet, packetEnd);) session.Take(packet);
    // Holds back the ok until a poll has carried off the answers to a closing packet 6.
    if (request.body == "6" || request.body.ends_with("\x1e\x36")) session.WaitUntilTaken();
    line.Send(Reply::Text("ok"));
}

void AnswerPoll(Session& session, HttpLine& line)
{
    bool isPutOff = false;
    while (line.IsOpen() && !session.IsOver())
    {
        session.Look();
        if (const std::vector<std::string> packets = session.TakePackets(); !packets.empty())
            return line.Send(Reply::Text(fmt::format("{}", fmt::join(packets, "\x1e"))));
        // Done once, and only if the first look finds nothing to send.
        if (!std::exchange(isPutOff, true)) line.PutOff();
        std::this_thread::sleep_for(lookInterval / 10);
    }
}

}

void LiveService::Serve(const Request& request, std::unique_ptr<HttpLine> line, Welcome welcome)
{
    // A key that is missing reads as an empty string, so a request without a sid and one with an
    // empty sid both open a session.
    auto values = Request::Values(request.query);
    if (values["sid"].empty()) return line->Send(OpenSession(WebService::NameIn(request.path), welcome));
    const std::shared_ptr<Session> session = FindSession(values["sid"]);
    if (!session || session->IsOver()) return line->Send(Reply::Text(R"({"code":1,"message":"Session ID unknown"})", 400));
    if (request.method == "POST") return TakePost(*session, request, *line);
    if (values["transport"] != "websocket") return AnswerPoll(*session, *line);
    if (const std::unique_ptr<SocketLine> socket = line->Upgrade()) UseSocket(*session, *socket);
}

// Tell("say", 5) queues 42["say",5].
void LiveService::Guest::Tell(std::string_view event, const Engine::Json& argument)
{
    packets.push_back("42" + Engine::WriteJson(Engine::JsonArray{event, argument}));
}

void LiveService::Guest::Leave() { packets.emplace_back("41"); }

}
