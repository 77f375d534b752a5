#pragma once

#include "engine/core/Json.h"

#include <vector>

namespace Sandbox
{

/// What the game reports to the outside ends in files that one can read: reports/NAME.log in the sandbox's folder, a line for each
/// report. Any thread may write, and a line that cannot be written is lost.
struct Journal
{
    static constexpr const char *LogServer = "log-server", *Firebase = "firebase", *Attribution = "attribution", *Crashes = "crashes",
                                *SolverLog = "solver-log", *Driver = "driver";

    struct Entry
    {
        std::string what;
        Engine::JsonObject values;
    };

    /// 2026-03-04 12:00:01 level_start {"level_name":"…"}
    static void Add(std::string_view name, std::string_view what, const Engine::JsonObject& values = {});
    /// Oldest first.
    static std::vector<Entry> Read(std::string_view name);
};

}
