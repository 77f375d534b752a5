/*
 * Runs one sandbox command from the program's arguments and prints its answer; an exception
 * becomes a message on stderr and exit status 1.
 */
#include "sandbox/Command.h"
#include "sandbox/Database.h"

int main(int argc, char** argv)
{
    const Sandbox::Words words(argv + 1, argv + argc);
    int status = 0;
    try
    {
        const bool wantsHelp = words.empty() || words[0] == "--help" || words[0] == "help";
        fmt::print("{}\n", wantsHelp ? Sandbox::Command::Help() : Sandbox::Command::Run(words));
    }
    catch (const std::exception& failure)
    {
        fmt::print(stderr, "sandbox: {}\n", failure.what());
        status = 1;
    }
    // Reached after a failure too.
    Sandbox::Database::Close();
    return status;
}
