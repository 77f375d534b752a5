#include "foundation/utility/EnvironmentArgumentHelper.h"

#include "engine/core/Program.h"
#include "engine/core/Words.h"

using namespace Engine;

void EnvironmentArgumentHelper::ParseArguments(std::span<const std::string> words)
{
    for (const std::string_view word : words)
    {
        const size_t end = std::min(word.find('='), word.size());
        const std::string_view rest = word.substr(std::min(end + 1, word.size()));
        environmentArguments[InSmallLetters(word.substr(0, end))] = rest.substr(0, rest.find('='));
    }
}

bool EnvironmentArgumentHelper::HasValidHandler()
{
    return !environmentArguments.empty() &&
           std::ranges::any_of(Handlers.Answers(), [](const Handler& handler) { return handler.IsValidArgument(environmentArguments); });
}

bool EnvironmentArgumentHelper::RunsUnwatched()
{
    return !environmentArguments.empty() && std::ranges::any_of(Handlers.Answers(), [](const Handler& handler)
    { return !handler.isWatched && handler.IsValidArgument(environmentArguments); });
}

void EnvironmentArgumentHelper::ActivateHandler()
{
    for (const Handler& handler : Handlers.Answers())
    {
        if (!handler.IsValidArgument(environmentArguments) || Guard([&] { return handler.Activate(environmentArguments), true; })) continue;
        ExitCode = 2;
        Program::Quit();
    }
}
