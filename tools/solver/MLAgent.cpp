/*
 * Enters a handler that passes arguments containing "mlagent" on to Agents; it counts as open if
 * any agent was entered by the time it is made.
 */
#include "tools/solver/MLAgent.h"

static const Engine::ListEntry agents(EnvironmentArgumentHelper::Handlers, 30, []
{
    using Handler = MLAgentEnvironmentArgumentHandler;
    return EnvironmentArgumentHelper::Handler{.IsValidArgument = [](const auto& arguments) { return arguments.contains("mlagent"); },
                                              .Activate = [](const auto& arguments) { Handler::Agents.Run(arguments); },
                                              .isOpen = !Handler::Agents.Places().empty()};
});
