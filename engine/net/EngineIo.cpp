/*
 * Opens a line with a first poll, whose answer is the greeting, and then moves to a web socket if
 * the server offers one and a trial succeeds; otherwise a poll stays open beside the posts.
 * Outgoing packets gather in unsent until Advance sends them, and incoming ones pass through Take,
 * which answers pings and queues messages for Receive. Failures lead to End, which keeps the first
 * reason and cancels what is under way. Until Open has done its work, Advance does nothing and the
 * packets wait.
 */
#include "engine/net/EngineIo.h"

#include "engine/core/Calendar.h"
#include "engine/core/Clock.h"

namespace Engine
{

namespace
{

constexpr char packetEnd = '\x1e'; // between the packets of one poll

/// What does nothing but be answered. The sandbox's server answers it when it has said all that it has to say.
constexpr const char* emptyPacket = "6";

}

Task<> EngineIo::Open()
{
    const HttpResponse answer =
        co_await Http::Send({.url = Address("polling"), .timeout = timeout, .isDirect = true, .cancel = end.GetToken()});
    // The owner may have ended the line during the wait, and the reason given then has to stay.
    if (HasEnded()) co_return;
    if (!answer.IsOk() || !answer.body.starts_with('0')) co_return End(answer.IsOk() ? "This is no such server" : answer.Failure());
    try
    {
        FromJson(greeting, ParseJson(answer.body.substr(1)));
    }
    catch (const JsonError& unreadable)
    {
        co_return End(unreadable.what());
    }
    if (std::ranges::count(greeting.upgrades, "websocket") != 0) co_await Upgrade();
    if (HasEnded()) co_return;
    // The silence is counted from here, as no ping has come yet.
    lastPing = Monotonic::Seconds();
    isOpen = true;
    // The polls are started and not awaited, so that Open can finish while they go on.
    if (!socket) Poll().Start();
}

std::string EngineIo::Address(std::string_view transport) const
{
    // The first address has no session, as the greeting is still empty; the later ones name it.
    return fmt::format("{}?EIO=4&transport={}{}{}", url, transport, greeting.sid.empty() ? "" : "&sid=", greeting.sid);
}

// Leaving without a socket is no failure: Open then falls back to the polls. A wrong answer to the
// probe gives up at once, silence after half the time-out, so after 10 seconds of 20.
Task<> EngineIo::Upgrade()
{
    const double patience = timeout / 2; // some networks swallow web sockets, and then the rest of the time is for the polls
    auto trial = std::make_unique<WebSocket>(Http::Routed(Address("websocket")));
    trial->Send("2probe");
    for (double waited = 0; waited < patience && !trial->HasEnded(); waited += Frame.RealDelta)
    {
        co_await Frame.Next(end.GetToken());
        trial->Advance();
        std::optional<std::string> answer = trial->Receive();
        while (Http::WaitsForAnswers && !answer && trial->WaitForServer()) answer = trial->Receive();
        if (!answer) continue;
        if (*answer != "3probe") co_return;
        // The server must hear of the switch before any other packet goes over this socket.
        trial->Send("5");
        socket = std::move(trial);
        co_return;
    }
}

void EngineIo::Advance()
{
    if (!IsOpen()) return;
    // In tests this packet asks for an answer in each frame, and that answer tells UseSocket when
    // to stop waiting.
    if (Http::WaitsForAnswers) unsent.push_back(emptyPacket);
    // Only one post runs at a time, which keeps the packets in order. What is sent meanwhile goes
    // out together with the next post.
    if (socket) UseSocket();
    else if (!unsent.empty() && !isPosting) Post().Start();
    // With the default 25000 and 20000, the line ends after more than 45 seconds without a ping.
    // Other packets do not reset this.
    if (Monotonic::Seconds() - lastPing > (greeting.pingInterval + greeting.pingTimeout) / 1000) End("The server has fallen silent");
}

void EngineIo::UseSocket()
{
    for (std::string& packet : std::exchange(unsent, {})) socket->Send(std::move(packet));
    socket->Advance();
    // Outside tests the loop below runs once. In tests it goes on until Take meets the answer to
    // the empty packet, or the socket has nothing more to wait for.
    isSettled = !Http::WaitsForAnswers;
    do {
        while (const auto packet = socket->Receive()) Take(*packet);
    } while (!isSettled && socket->WaitForServer());
    // Checked last, so that what arrived before the end is still taken.
    if (socket->HasEnded()) End(socket->Failure());
}

Task<> EngineIo::Poll()
{
    while (!HasEnded())
    {
        const double patience = (greeting.pingInterval + greeting.pingTimeout) / 1000;
        const HttpResponse answer =
            co_await Http::Send({.url = Address("polling"), .timeout = patience, .isDirect = true, .cancel = end.GetToken()});
        if (!answer.IsOk()) co_return End(answer.Failure());
        for (std::string_view rest = answer.body; !rest.empty();)
        {
            // Without a separator the packet is all that is left. For "4a", a separator and "4b",
            // the first round takes 2 characters and removes 3, the second takes the rest.
            const size_t length = std::min(rest.find(packetEnd), rest.size());
            Take(rest.substr(0, length));
            rest.remove_prefix(std::min(length + 1, rest.size()));
        }
    }
}

Task<> EngineIo::Post()
{
    // Set before the first wait, or the next Advance would start a second post.
    isPosting = true;
    HttpRequest request =
        HttpRequest::Post(Address("polling"), fmt::format("{}", fmt::join(std::exchange(unsent, {}), "\x1e")), "text/plain;charset=UTF-8");
    request.timeout = timeout;
    request.isDirect = true;
    request.cancel = end.GetToken();
    const HttpResponse answer = co_await Http::Send(std::move(request));
    isPosting = false;
    if (!answer.IsOk()) End(answer.Failure());
}

void EngineIo::Take(std::string_view packet)
{
    const char kind = packet.empty() ? ' ' : packet.front();
    const std::string_view text = packet.substr(std::min<size_t>(1, packet.size()));
    switch (kind)
    {
    case '1': return End("The server has closed the line");
    // The answer repeats the ping's text, "2x" becoming "3x", and leaves with the next Advance.
    case '2': lastPing = Monotonic::Seconds(); return unsent.push_back("3" + std::string(text));
    case '4': return received.emplace_back(text), void();
    case '6': isSettled = true;
    }
}

void EngineIo::End(std::string why)
{
    if (std::exchange(hasEnded, true)) return;
    failure = std::move(why);
    end.Cancel();
}

std::optional<std::string> EngineIo::Receive()
{
    if (received.empty()) return std::nullopt;
    std::string message = std::move(received.front());
    received.pop_front();
    return message;
}

}
