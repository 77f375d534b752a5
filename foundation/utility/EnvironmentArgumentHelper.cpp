#include "foundation/utility/EnvironmentArgumentHelper.h"

#include "engine/core/Program.h"
#include "engine/core/TellFailure.h"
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
    const auto tell = [](const std::exception& failure) { fmt::print(stderr, "{}\n", failure.what()); }; // the log shows only if asked to
    for (const Handler& handler : Handlers.Answers())
    {
        const auto activate = [&]
        {
            TellFailure([&] { handler.Activate(environmentArguments); }, tell);
            return true;
        };
        if (!handler.IsValidArgument(environmentArguments) || Guard(activate)) continue;
        ExitCode = 2;
        Program::Quit();
    }
}
