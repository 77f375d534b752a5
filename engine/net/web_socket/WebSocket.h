#pragma once

#include <memory>
#include <optional>
#include <string>

namespace Engine
{

/// One web socket. Like a Transfer it moves on only while it is asked, and ending it hangs up. Its address is one of http or https;
/// with https the server has to prove its name.
class WebSocket
{
public:
    explicit WebSocket(const std::string& url);
    WebSocket(const WebSocket&) = delete;
    WebSocket& operator=(const WebSocket&) = delete;
    ~WebSocket();

    /// Sends and receives what can be without waiting.
    void Advance();
    /// Until something has happened on it, or false after a minute; see Http::WaitsForAnswers.
    bool WaitForServer();

    bool IsOpen() const;
    bool HasEnded() const;
    const std::string& Failure() const; // why it has ended

    void Send(std::string message); // goes out as soon as the socket is open
    std::optional<std::string> Receive(); // the oldest message that nobody has taken yet

private:
    class Line;
    template <class Stream> class LineOver;
    std::shared_ptr<Line> line;
};

}
