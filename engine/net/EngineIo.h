#pragma once

#include "engine/net/Http.h"
#include "engine/net/web_socket/WebSocket.h"

#include <deque>

namespace Engine
{

/// The line below Socket.IO (its protocol is Engine.IO 4): texts both ways over a web socket or, where none can be had, long polls.
/// Neither goes through a proxy. Once it has ended it stays so. Its owner calls Advance in each frame.
class EngineIo : public Object
{
public:
    EngineIo(std::string url, double timeout) : url(std::move(url)), timeout(timeout) {}

    Task<> Open();
    void Advance();
    void End(std::string why);

    bool IsOpen() const { return isOpen && !HasEnded(); }
    bool HasEnded() const { return hasEnded; }
    const std::string& Failure() const { return failure; }

    void Send(std::string message) { unsent.push_back("4" + std::move(message)); }
    std::optional<std::string> Receive(); // the oldest that nobody has taken yet

private:
    struct Greeting
    {
        std::string sid;
        std::vector<std::string> upgrades;
        double pingInterval = 25000, pingTimeout = 20000; // milliseconds
        DESCRIBE_RECORD(Greeting, sid, upgrades, pingInterval, pingTimeout)
    };

    std::string Address(std::string_view transport) const;
    Task<> Upgrade();
    void UseSocket();
    Task<> Poll();
    Task<> Post();
    void Take(std::string_view packet);

    std::string url, failure;
    double timeout, lastPing = 0;
    Greeting greeting;
    Cancellation end;
    std::unique_ptr<WebSocket> socket; // none while it polls
    std::vector<std::string> unsent; // packets: a digit for the kind, and the text
    std::deque<std::string> received;
    bool isOpen = false, hasEnded = false, isPosting = false, isSettled = false;
};

}
