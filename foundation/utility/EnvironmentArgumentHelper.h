#pragma once

#include "engine/core/Describe.h"
#include "engine/core/OrderedList.h"

#include <map>
#include <span>
#include <string>

/// What the program was started with beside its options, as in `play RunGroup=nightly Levels=1-20`: tools run on it, not the game.
class EnvironmentArgumentHelper
{
public:
    using Arguments = std::map<std::string, std::string, std::less<>>; // by name in small letters

    /// A way to run that some arguments ask for.
    struct Handler
    {
        std::function<bool(const Arguments&)> IsValidArgument;
        std::function<void(const Arguments&)> Activate;
        bool isWatched = false; // somebody sits before it, and sees the game as ever
        bool isOpen = true; // or the game is played as if nobody had asked
    };
    static inline Engine::OrderedList<Handler()> Handlers;

    /// NAME=VALUE; a NAME alone has an empty value. The last one of a name counts.
    static void ParseArguments(std::span<const std::string> words);

    static bool AreUnderstood(); // a tool takes them, be it open or not; or there are none
    static bool HasValidHandler();
    static bool RunsUnwatched();
    static void ActivateHandler(); // each that accepts them. One that fails ends the program
    static inline int ExitCode = 0;

    /// The value, or the other one when there is none. Throws std::invalid_argument for a value that is no T.
    template <class T> static T Get(const Arguments& arguments, std::string_view name, T otherwise)
    {
        const auto found = arguments.find(name);
        if (found != arguments.end() && !Engine::FromText(otherwise, found->second))
            throw std::invalid_argument(found->first + " cannot be " + found->second);
        return otherwise;
    }

private:
    static std::vector<Handler> ValidHandlers(); // those that are not open, too
    [[clang::no_destroy]] static inline Arguments environmentArguments;
};
