/*
 * Keeps a session going over one EngineIo line after another. Run makes a line, UseLine drives it
 * frame by frame until it ends, and Hear turns its packets into Connected and Heard. Run then
 * reports the loss or the failed attempt and rests before the next one. Both Run and Close clear
 * isConnected as they test it, so that Disconnected comes once for each connection.
 */
#include "engine/net/SocketIo.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"

namespace Engine
{

namespace
{

constexpr float shortestRest = 1, longestRest = 5, restVariation = 0.5f; // seconds between two attempts

std::string TextIn(const Json& packet, std::string_view name)
{
    const Json& text = Member(packet, name);
    return text.is_string() ? std::string(text.get_string()) : "";
}

}

void SocketIo::Open()
{
    if (std::exchange(isWanted, true)) return;
    // An earlier Close has cancelled the token, and a new run needs a fresh one.
    closing.Renew();
    Run(closing.GetToken()).Start();
}

void SocketIo::Close()
{
    if (!std::exchange(isWanted, false)) return;
    if (isConnected)
    {
        line->Send("1");
        // Send only queues the packet, so the line has to advance once before it is ended.
        line->Advance();
    }
    if (line) line->End("");
    closing.Cancel();
    if (std::exchange(isConnected, false)) Disconnected();
}

Task<> SocketIo::Run(Cancellation::Token closing)
{
    // Failed attempts are followed by rests of 1, 2, 4, 5 and again 5 seconds, before the
    // variation. A connection that was made sets this back to 1.
    for (float rest = shortestRest; isWanted; rest = std::min(rest * 2, longestRest))
    {
        // A code left from an earlier attempt must not be reported for this one.
        refusal = Failure::NoLine;
        line = New<EngineIo>(url, options.connectTimeout);
        co_await UseLine(line, closing).OrThrow();
        if (std::exchange(isConnected, false))
        {
            rest = shortestRest;
            Disconnected();
        }
        else Failed({refusal, line->Failure()});
        // A rest of 2 becomes 1 to 3 seconds, which spreads out clients that lost the same server
        // together.
        if (isWanted) co_await Frame.DelayRealTime(rest * Random::Range(1 - restVariation, 1 + restVariation), closing);
    }
}

Task<> SocketIo::UseLine(Ref<EngineIo> line, Cancellation::Token closing)
{
    line->Open().Start();
    double waited = 0;
    for (bool isGreeted = false; !line->HasEnded();)
    {
        co_await Frame.Next(closing);
        if (line->IsOpen() && !std::exchange(isGreeted, true))
            line->Send("0" + (options.credentials ? WriteJson(options.credentials()) : ""));
        line->Advance();
        // Asked before each packet, as a handler may call Close in between.
        for (std::optional<std::string> packet; isWanted && (packet = line->Receive());) Guard([&] { Hear(*packet); });
        // The opening of the line counts towards this limit as well.
        if (!isConnected && (waited += Frame.RealDelta) > options.connectTimeout) line->End("timeout");
    }
}

void SocketIo::Hear(std::string_view packet)
{
    const std::string_view text = packet.substr(std::min<size_t>(1, packet.size()));
    switch (packet.empty() ? ' ' : packet.front())
    {
    // Set before the event, so that its handlers can already emit.
    case '0': isConnected = true; return Connected(TextIn(ParseJson(text), "sid"));
    // This also ends the loop in Run: a server that closes the session is not called again.
    case '1': isWanted = false; return line->End("The server has ended the connection");
    case '2': return HearEvent(text);
    case '4': return HearRefusal(ParseJson(text));
    }
}

void SocketIo::HearRefusal(const Json& packet)
{
    const Json& code = Member(packet, "code");
    refusal = code.is_int64() ? int(code.get_int64()) : 0;
    line->End(TextIn(packet, "message"));
}

/// ["chat",{…}], behind the number of an answer that nobody gives.
void SocketIo::HearEvent(std::string_view text)
{
    const Json event = ParseJson(text.substr(std::min(text.find('['), text.size())));
    const JsonArray& parts = event.as_array();
    // Arguments after the first are dropped; without one, the handlers get an empty Json.
    Heard(std::string(parts.at(0).as_string()), parts.size() > 1 ? parts[1] : Json());
}

void SocketIo::Emit(std::string_view event, const Json& argument)
{
    if (isConnected) line->Send("2" + WriteJson(JsonArray{event, argument}));
}

}
