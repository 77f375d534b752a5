#pragma once

#include "engine/core/OrderedList.h"
#include "sandbox/backend/Exchange.h"
#include "sandbox/Command.h"

namespace Sandbox
{

/// What the other services need of the account service.
struct Accounts
{
    /// The user whose session key the request carries. Throws the Reply that tells a client that its session has expired.
    static std::string UserOf(const Request& request);

    /// For commands: the user that this word names or, when it is left out, the one who logged in last. Throws std::invalid_argument.
    static std::string Named(const Words& words, size_t index);

    /// Each service that keeps something of a user forgets it here.
    static inline Engine::OrderedList<void(const std::string& user)> Deleted;
};

}
