#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace Engine
{

enum class LogLevel { Verbose, Info, Warning, Error };

/// What the engine has to say: which file is damaged, which reference leads nowhere. Goes to standard error
/// until the game's logger takes it over.
struct Log
{
    static void Info(std::string_view text) { Say(LogLevel::Info, text); }
    static void Warning(std::string_view text) { Say(LogLevel::Warning, text); }
    static void Error(std::string_view text) { Say(LogLevel::Error, text); }
    static void Say(LogLevel level, std::string_view text) { if (Sink) Sink(level, text); }

    static void ToStandardError(LogLevel level, std::string_view text);
    static inline std::function<void(LogLevel, std::string_view)> Sink = ToStandardError;
};

/// The text of a caught failure.
std::string Describe(const std::exception_ptr& failure);

}
