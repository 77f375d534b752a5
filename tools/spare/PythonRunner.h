#pragma once

#include <optional>
#include <string>
#include <vector>

/// Runs scripts on a tester's machine, with no shell in between: each argument arrives as it is.
struct PythonRunner
{
    using Arguments = std::vector<std::string>;

    /// Holds the game until the script has ended. What it prints is logged and answered; nothing when it could not be run.
    static std::optional<std::string> RunPythonScript(const std::string& script, const Arguments& arguments = {});
    static bool RunPythonScriptInBackground(const std::string& script, const Arguments& arguments = {});
};
