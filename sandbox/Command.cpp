/*
 * Keeps a table of named commands and runs one from a list of words. Each Command object enters
 * its action while static objects are being constructed; Run later looks up the first word, checks
 * the number of the others against the argument text and calls the action. The same argument text
 * serves the usage message and Help, so its wording decides what is accepted.
 */
#include "sandbox/Command.h"

#include "engine/core/Describe.h"

namespace Sandbox
{

namespace
{

struct CommandEntry
{
    std::string arguments, help;
    Command::Action action;
};

// A static inside a function exists from the first call on, so commands in other files can enter
// themselves whatever the order in which the files are initialized.
std::map<std::string, CommandEntry>& Commands()
{
    static std::map<std::string, CommandEntry> commands;
    return commands;
}

// Counts words parted by spaces: "ITEM COUNT [USER]" gives least 2 and most 3. An optional
// argument must therefore be one word that begins with its bracket, and alternatives like "a|b"
// must have no spaces.
bool Fits(const std::string& arguments, size_t count)
{
    size_t least = 0, most = 0;
    std::istringstream names(arguments);
    for (std::string name; names >> name; ++most)
        if (!name.starts_with('[')) ++least;
    return count >= least && count <= most;
}

}

Command::Command(std::string name, std::string arguments, std::string help, Action action)
{
    if (!Commands().try_emplace(name, CommandEntry{std::move(arguments), std::move(help), std::move(action)}).second)
        throw std::logic_error("two sandbox commands are named " + name);
}

std::string Command::Run(Words words)
{
    const std::string name = words.empty() ? "" : words[0];
    const auto found = Commands().find(name);
    if (found == Commands().end()) throw std::invalid_argument(fmt::format("there is no command \"{}\"; try --help", name));
    words.erase(words.begin());
    const CommandEntry& command = found->second;
    if (!Fits(command.arguments, words.size())) throw std::invalid_argument(fmt::format("usage: sandbox {} {}", name, command.arguments));
    return command.action(words);
}

std::string Command::Help()
{
    std::string text = "Steers the stand-in phone and servers, also while a game is running.\n";
    for (const auto& [name, command] : Commands())
    {
        constexpr size_t Width = 32;
        const std::string words = name + " " + command.arguments;
        // The help column begins at 43: 10 characters of "  sandbox ", 32 of padded words and a
        // space. Longer words push the help to a new line, indented by the same 32 + 11.
        text += fmt::format("\n  sandbox {:<{}}{}{}", words, Width, words.size() > Width ? "\n" + std::string(Width + 11, ' ') : " ",
                            command.help);
    }
    return text;
}

int Command::Number(const std::string& word)
{
    int number = 0;
    if (!Engine::FromText(number, word)) throw std::invalid_argument(fmt::format("\"{}\" is no whole number", word));
    return number;
}

}
