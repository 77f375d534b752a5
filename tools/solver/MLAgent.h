#pragma once

#include "engine/core/OrderedList.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"

/// `play MLAgent` hands the game to those that learn to play it. An agent enters itself:
///     static const ListEntry agent(MLAgentEnvironmentArgumentHandler::Agents, 10, [](const auto& arguments) { … });
/// While there is none, the game starts as ever.
struct MLAgentEnvironmentArgumentHandler
{
    static inline Engine::OrderedList<void(const EnvironmentArgumentHelper::Arguments&)> Agents;
};
