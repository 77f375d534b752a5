#pragma once

#include "sandbox/backend/Exchange.h"

#include <chrono>
#include <functional>
#include <memory>
#include <optional>

namespace Sandbox
{

/// A connection that has become a web socket. It belongs to one thread.
class SocketLine
{
public:
    virtual ~SocketLine() = default;
    virtual bool IsOpen() const = 0;
    virtual void Send(const std::string& text) = 0;
    virtual std::optional<std::string> Receive(std::chrono::milliseconds patience) = 0; // nothing when none has come
};

/// The connection on which one request came. It is cut when this ends, which must be before the program does.
/// That the client has hung up is no failure.
class HttpLine
{
public:
    virtual ~HttpLine() = default;
    virtual void Send(const Reply& reply) = 0;
    virtual void SendHalf(const Reply& reply) = 0;
    virtual void SendWithoutEnd() = 0; // until the client hangs up
    virtual void PutOff() = 0; // says that the answer will take its time
    virtual bool IsOpen() const = 0; // false once the client has hung up
    virtual std::unique_ptr<SocketLine> Upgrade() = 0; // nothing when the request does not ask for it
};

/// Listens on a free port of loopback and hands over each request, on a thread of its own. Whoever asks for something outside the folder
/// is not heard at all: other programs, and pages in a browser, find the port too.
class HttpServer
{
public:
    using Receiver = std::function<void(Request, std::unique_ptr<HttpLine>)>;

    explicit HttpServer(Receiver receiver, std::string folder = ""); // as "/secret"; throws when it cannot listen
    ~HttpServer();

    int Port() const;

private:
    class Listener;
    std::unique_ptr<Listener> listener;
};

}
