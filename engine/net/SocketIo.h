#pragma once

#include "engine/core/Event.h"
#include "engine/net/EngineIo.h"

namespace Engine
{

/// A client of Socket.IO (protocol 5, the root namespace). A lost line is built anew after 1 to 5 seconds, for ever. It ends when
/// either side closes it, and stays alive until then.
///     const Ref<SocketIo> chat = New<SocketIo>("https://example.org/chat/");
///     chat->Heard.Add(*this, [](const std::string& event, const Json& argument) { … });
///     chat->Open();
class SocketIo : public Object
{
public:
    struct Options
    {
        double connectTimeout = 20;
        std::function<Json()> credentials; // what goes along with each connection
    };
    struct Failure
    {
        static constexpr int NoLine = -1;
        int code = NoLine; // of a server that refuses: its own, or 0
        std::string message;
    };
    explicit SocketIo(std::string url) : url(std::move(url)) {}
    SocketIo(std::string url, Options options) : url(std::move(url)), options(std::move(options)) {}

    Event<std::string> Connected; // with the session's id, each time
    Event<> Disconnected;
    Event<Failure> Failed; // an attempt to connect
    Event<std::string, Json> Heard;

    void Open();
    void Close();

    bool IsConnected() const { return isConnected; }
    bool IsClosed() const { return !isWanted; }

    /// Only while it is connected; otherwise it is lost.
    void Emit(std::string_view event, const Json& argument);

private:
    Task<> Run(Cancellation::Token closing);
    Task<> UseLine(Ref<EngineIo> line, Cancellation::Token closing);
    void Hear(std::string_view packet);
    void HearRefusal(const Json& packet);
    void HearEvent(std::string_view text);

    std::string url;
    Options options;
    Ref<EngineIo> line;
    Cancellation closing;
    int refusal = Failure::NoLine;
    bool isWanted = false, isConnected = false;
};

}
