#pragma once

#include "sandbox/backend/server/HttpServer.h"

namespace Sandbox
{

/// The server's end of engine/net/SocketIo.h. A service names it in its plan, and makes a guest for each game that connects:
///     const WebService chat({.name = "chat", .serve = [](const Request& request, std::unique_ptr<HttpLine> line)
///                            { LiveService::Serve(request, std::move(line), Welcome); }});
struct LiveService
{
    /// One connected game. Its functions run on threads of the server, one at a time; Hear runs in a transaction of the Database.
    class Guest
    {
    public:
        virtual ~Guest() = default;
        virtual void Begin() {}
        virtual void Hear(const std::string& event, const Engine::Json& argument) = 0;
        virtual void Look() = 0; // ten times a second, and in a test at each frame: the place to tell what has happened meanwhile

        std::vector<std::string> TakePackets() { return std::exchange(packets, {}); }

    protected:
        void Tell(std::string_view event, const Engine::Json& argument);
        void Leave(); // the server ends the connection

    private:
        std::vector<std::string> packets;
    };

    /// Throws what the game is told when it may not come in.
    using Welcome = std::unique_ptr<Guest> (*)(const Engine::Json& credentials);

    /// Answers one request, or serves the line that it opens until either side closes it.
    static void Serve(const Request& request, std::unique_ptr<HttpLine> line, Welcome welcome);
};

}
