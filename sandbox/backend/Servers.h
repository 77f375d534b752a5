#pragma once

#include "sandbox/backend/Exchange.h"

#include <vector>

namespace Sandbox
{

/// What can go wrong with a request. The service hears of it only where that is said.
enum class Trouble {
    Fail, // the status 503
    Drop, // the line is cut before the request arrives
    Stall, // no answer comes until Servers::Release, and only then does the service hear of it
    LoseReply, // the service does its work, but the line is cut before it answers
    CutOff, // the service does its work, but only half of its answer arrives
    Garbage, // the status 200 with a page that is no JSON
    Huge // more than any client takes
};

/// All services together, behind one HTTP server on loopback. It starts when the game first sends something to Origin.
/// A path here stands for all that begin with it: "/account", "/account/Login".
class Servers
{
public:
    static constexpr const char* Origin = "https://sandbox.invalid";
    static constexpr int Always = -1;

    /// Spoils the next requests to a path, or has them answered with the given reply. What was said first is used up first.
    static void Spoil(std::string path, Trouble trouble, int times = 1);
    static void Spoil(std::string path, Reply reply, int times = 1);
    static void Mend();

    /// Whether the phone has no network, or a command lets this service fail: then its open lines are cut.
    static bool IsOutOfOrder(const std::string& service);

    /// Answers the stalled requests now; those who still wait for them have their answer in the next frame.
    static void Release();

    /// What has arrived, oldest first; the last thousand are kept.
    static std::vector<Request> Requests(std::string_view path = "");
    static void ForgetRequests();
};

}
