#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Sandbox
{

using Words = std::vector<std::string>;

/// One thing that the sandbox command can do. It enters itself beside the code that it steers:
///     const Command gift("gift", "ITEM COUNT [USER]", "sends a gift", [](const Words& words) { …; return "sent"; });
/// It gets as many words as its arguments name, those in brackets being optional. It answers what it did, or throws.
class Command
{
public:
    using Action = std::function<std::string(const Words&)>;
    Command(std::string name, std::string arguments, std::string help, Action action);

    /// Run({"country", "KR"}), for the command and for tests. Throws std::invalid_argument, saying what is wrong.
    static std::string Run(Words words);
    static std::string Help();

    /// Throws std::invalid_argument when the word is no whole number.
    static int Number(const std::string& word);
};

}
