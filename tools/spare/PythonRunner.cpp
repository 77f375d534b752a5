/*
 * Starts Python scripts as child processes, either waiting for their output or leaving them to
 * run. Both ways share Spawn and differ in where the output goes: into a pipe that is read to its
 * end, or to the null device.
 */
#include "tools/spare/PythonRunner.h"

#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/ColoredDebug.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

using Q7NModule::Utility::ColoredDebug, Q7NModule::Utility::DebugColor;
using Q7NPlatform::Diagnostics::Q7NLogger;

/// Its output goes to that file. Below 0: it did not start.
static pid_t Spawn(const std::string& script, const PythonRunner::Arguments& arguments, int output)
{
    // These strings own the text that the pointers lead into, so the list must be complete before
    // the first pointer is taken.
    std::vector<std::string> words{"/usr/bin/python3", script};
    words.insert(words.end(), arguments.begin(), arguments.end());
    std::vector<char*> pointers;
    for (std::string& word : words) pointers.push_back(word.data());
    pointers.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    // Standard output alone is redirected; errors still go where the game's own go. The duplicate
    // stays open in the child although the original closes on exec.
    posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
    pid_t child = -1;
    const int failure = posix_spawn(&child, pointers[0], &actions, nullptr, pointers.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (failure) Q7NLogger::LogWarning("{} cannot be run: {}", script, std::generic_category().message(failure));
    return failure ? -1 : child;
}

static DebugColor ColorOf(const std::string& output)
{
    const auto has = [&](const char* word) { return output.find(word) != std::string::npos; };
    // Asked first, so a text with both "success" and "fail" is lime.
    if (has("is running") || has("success")) return DebugColor::Lime;
    return has("fail") || has("no data found") ? DebugColor::Red : DebugColor::White;
}

std::optional<std::string> PythonRunner::RunPythonScript(const std::string& script, const Arguments& arguments)
{
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return std::nullopt;
    const pid_t child = Spawn(script, arguments, ends[1]);
    // While this process holds a writing end, the loop below would never see the end of the
    // output.
    close(ends[1]);
    std::string output;
    char buffer[4096];
    // Read before waiting: a script that fills the pipe would otherwise block, and both sides
    // would wait for each other.
    for (ssize_t count; (count = read(ends[0], buffer, sizeof buffer)) > 0;) output.append(buffer, size_t(count));
    close(ends[0]);
    if (child < 0) return std::nullopt;
    int status = 0;
    waitpid(child, &status, 0);
    // A script ended by a signal, or with code 127, gives nothing. Any other code, also a failing
    // one, still gives the output.
    if (!WIFEXITED(status) || WEXITSTATUS(status) == 127) return std::nullopt;
    // A single line such as "done" with its line break is logged in colour, with a tab for the
    // break.
    if (std::ranges::count(output, '\n') < 2)
    {
        std::ranges::replace(output, '\n', '\t');
        ColoredDebug::Log(output, ColorOf(output));
    }
    else Engine::Log::Info(output);
    return output;
}

bool PythonRunner::RunPythonScriptInBackground(const std::string& script, const Arguments& arguments)
{
    const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
    const pid_t child = Spawn(script, arguments, nowhere);
    close(nowhere);
    // True says that the child was started, not how it ended.
    return child >= 0;
}
