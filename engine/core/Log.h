#pragma once

#include "engine/core/AnyThreadEvent.h"
#include "engine/core/Calls.h"

#include <cstdlib>
#include <functional>
#include <string>
#include <string_view>

namespace Engine
{

/// In the order in which a filter lets them through; Silent is only ever a filter.
enum class LogLevel { Verbose, Log, Debug, Warning, Error, Info, Assert, Critical, Silent };

enum class StackTraceLogType { None, ScriptOnly, Full }; // all code is of one kind here, so the last two are the same

/// The console: what the engine has to say (which file is damaged, which reference leads nowhere) and what the game's
/// loggers write. It knows messages, warnings and errors. Any thread may write.
struct Log
{
    static void Info(std::string_view text) { Say(LogLevel::Log, text); }
    static void Warning(std::string_view text) { Say(LogLevel::Warning, text); }
    static void Error(std::string_view text) { Say(LogLevel::Error, text); }
    static void Say(LogLevel level, std::string_view text);

    /// Writes what somebody has to know, from Shown on. VERBOSE=1 shows all that any program says.
    static void ToStandardError(LogLevel level, std::string_view text);
    static inline std::atomic<LogLevel> Shown = std::getenv("VERBOSE") ? LogLevel::Verbose : LogLevel::Warning;

    /// Hears all lines.
    [[clang::no_destroy]] static inline std::function<void(LogLevel, std::string_view)> Sink = ToStandardError;

    /// Off, it takes nothing from anybody.
    static inline std::atomic<bool> Enabled = true;

    /// Whether messages of that level are heard with the calls that led to them. At first only errors are.
    static void SetStackTraceLogType(LogLevel level, StackTraceLogType mode);

    /// Each message with its level, its text and its calls.
    [[clang::no_destroy]] static inline AnyThreadEvent<LogLevel, std::string_view, std::string_view> Heard;
};

}
