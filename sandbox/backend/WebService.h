#pragma once

#include "sandbox/backend/Exchange.h"

#include <functional>
#include <memory>

namespace Sandbox
{

class HttpLine;

/// One of the servers. It enters itself in its own .cpp, and the game finds it at https://sandbox.invalid/NAME:
///     const WebService gifts({.name = "gifts",
///                             .tables = "CREATE TABLE IF NOT EXISTS gifts (user TEXT, item TEXT)",
///                             .routes = {{"/LoadItems", LoadItems}}});
/// Requests are answered one at a time, on a thread of the server, each in a transaction of the Database: so a route touches none
/// of the game's objects. It may throw its Reply; any other failure is answered with the status 400 and its text. What it wrote
/// before it threw is taken back. A HEAD always succeeds.
class WebService
{
public:
    using Route = std::function<Reply(const Request&)>;
    struct Plan
    {
        std::string name;
        std::string tables;
        std::map<std::string, Route> routes; // by the path after the name: "" is its root, "*" all that no other route takes
        void (*prepare)() = nullptr; // on the main thread, before the first request: the place to read assets
        void (*serve)(const Request&, std::unique_ptr<HttpLine>) = nullptr; // in place of routes, by one that keeps its lines open
    };

    explicit WebService(Plan plan);

    static std::vector<std::string> Names();
    static std::string NameIn(std::string_view path);
    static void PrepareAll();
    static Reply Answer(const Request& request);
    static void Serve(const Request& request, std::unique_ptr<HttpLine> line);
};

}
