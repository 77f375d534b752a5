/*
 * Keeps the NAME=VALUE words of the command line in one static map and runs the open handlers that
 * accept them. ParseArguments has to come first, since the other methods answer from that map and
 * ask the handlers anew on each call.
 */
#include "foundation/utility/EnvironmentArgumentHelper.h"

#include "engine/core/Program.h"
#include "engine/core/TellFailure.h"
#include "engine/core/Words.h"

using namespace Engine;

void EnvironmentArgumentHelper::ParseArguments(std::span<const std::string> words)
{
    for (const std::string_view word : words)
    {
        // Without an equals sign find gives npos; the clamps turn it into the word's length, so
        // the value is empty and substr does not throw.
        const size_t end = std::min(word.find('='), word.size());
        const std::string_view rest = word.substr(std::min(end + 1, word.size()));
        // The value ends at a second equals sign: Mode=a=b is stored as mode with the value a.
        environmentArguments[InSmallLetters(word.substr(0, end))] = rest.substr(0, rest.find('='));
    }
}

std::vector<EnvironmentArgumentHelper::Handler> EnvironmentArgumentHelper::ValidHandlers()
{
    if (environmentArguments.empty()) return {};
    std::vector<Handler> handlers = Handlers.Answers();
    std::erase_if(handlers, [](const Handler& handler) { return !handler.IsValidArgument(environmentArguments); });
    return handlers;
}

bool EnvironmentArgumentHelper::AreUnderstood() { return environmentArguments.empty() || !ValidHandlers().empty(); }

bool EnvironmentArgumentHelper::HasValidHandler() { return std::ranges::any_of(ValidHandlers(), &Handler::isOpen); }

bool EnvironmentArgumentHelper::RunsUnwatched()
{
    return std::ranges::any_of(ValidHandlers(), [](const Handler& handler) { return handler.isOpen && !handler.isWatched; });
}

void EnvironmentArgumentHelper::ActivateHandler()
{
    const auto tell = [](const std::exception& failure) { fmt::print(stderr, "{}\n", failure.what()); }; // the log shows only if asked to
    for (const Handler& handler : ValidHandlers())
    {
        // Guard gives false when the handler throws, so the true returned here marks success.
        const auto activate = [&]
        {
            TellFailure([&] { handler.Activate(environmentArguments); }, tell);
            return true;
        };
        if (!handler.isOpen || Guard(activate)) continue;
        ExitCode = 2;
        Program::Quit();
    }
}
