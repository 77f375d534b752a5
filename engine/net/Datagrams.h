#pragma once

#include "engine/core/Task.h"

#include <string>

namespace Engine
{

/// The network below HTTP, over IPv4. The waiting is done by a worker thread.
struct Datagrams
{
    /// The host's first address, as "127.0.0.1". Fails with std::runtime_error when it has none.
    static Task<std::string> LookUp(std::string host);

    /// Sends one UDP packet and gives the one that answers it. Fails with std::system_error when none comes in time.
    static Task<std::string> Exchange(std::string address, int port, std::string bytes, double timeout);

    /// The milliseconds that an echo takes; nothing when none comes in time, or the system does not let programs ask for one.
    static Task<std::optional<int>> Ping(std::string address, double timeout);
};

}
