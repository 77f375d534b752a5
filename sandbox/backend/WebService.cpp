/*
 * Registers the services and leads each request to one of them. The constructor enters a plan in
 * one shared map under its name, and the first segment of a path finds it there. Serve hands the
 * line over to a plan that has its own serve, and otherwise sends what Answer makes of the routes.
 */
#include "sandbox/backend/WebService.h"

#include "engine/core/Guard.h"
#include "sandbox/backend/server/HttpServer.h"
#include "sandbox/Database.h"

namespace Sandbox
{

namespace
{

// A static inside a function is made at first use, so constructors in other .cpp files can reach
// it during static initialization, in whatever order they run.
std::map<std::string, WebService::Plan>& Plans()
{
    [[clang::no_destroy]] static std::map<std::string, WebService::Plan> plans;
    return plans;
}

}

WebService::WebService(Plan plan)
{
    Database::AddTables(plan.tables);
    if (!Plans().try_emplace(plan.name, plan).second) throw std::logic_error("two sandbox services are named " + plan.name);
}

std::vector<std::string> WebService::Names()
{
    std::vector<std::string> names;
    for (const auto& [name, plan] : Plans()) names.push_back(name);
    return names;
}

// "/gifts/LoadItems" gives "gifts". Without a second slash the count becomes huge, and substr
// takes all that is left.
std::string WebService::NameIn(std::string_view path) { return path.empty() ? "" : std::string(path.substr(1, path.find('/', 1) - 1)); }

void WebService::PrepareAll()
{
    for (const auto& [name, plan] : Plans())
        if (plan.prepare) Engine::Guard(plan.prepare);
}

void WebService::Serve(const Request& request, std::unique_ptr<HttpLine> line)
{
    const auto service = Plans().find(NameIn(request.path));
    if (service != Plans().end() && service->second.serve) service->second.serve(request, std::move(line));
    else line->Send(Answer(request));
}

Reply WebService::Answer(const Request& request)
{
    const auto service = Plans().find(NameIn(request.path));
    if (service == Plans().end()) return Reply::Text("no such service", 404);
    if (request.method == "HEAD") return {};

    const auto& routes = service->second.routes;
    // Skips the slash and the name: "/gifts/LoadItems" leaves "/LoadItems", and "/gifts" leaves
    // "".
    auto route = routes.find(request.path.substr(service->first.size() + 1));
    if (route == routes.end()) route = routes.find("*");
    if (route == routes.end()) return Reply::Text("no such path", 404);
    try
    {
        Reply reply;
        // The handlers stand outside the transaction, so an exception passes through it before it
        // becomes a reply.
        Database::Transaction([&] { reply = route->second(request); });
        return reply;
    }
    catch (const Reply& reply)
    {
        return reply;
    }
    catch (const std::exception& failure)
    {
        return Reply::Text(failure.what(), 400);
    }
}

}
