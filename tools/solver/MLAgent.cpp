#include "tools/solver/MLAgent.h"

static const Engine::ListEntry agents(EnvironmentArgumentHelper::Handlers, 30, []
{
    using Handler = MLAgentEnvironmentArgumentHandler;
    return EnvironmentArgumentHelper::Handler{[](const auto& arguments)
    { return arguments.contains("mlagent") && !Handler::Agents.Places().empty(); },
                                              [](const auto& arguments) { Handler::Agents.Run(arguments); }};
});
