#pragma once

#include "engine/core/Format.h"
#include "foundation/logging/LogChannel.h"

namespace Q7NPlatform::Diagnostics
{

/// The logger of the framework and its modules. It never fails: not even when somebody who listens does.
/// The game and the platform services use Q7NLogger.
class Debugger
{
public:
    static LogLevel CurrentLogLevel() { return channel.CurrentLogLevel(); }
    static void SetCurrentLogLevel(LogLevel level) { channel.SetCurrentLogLevel(level); }
    static bool EnableLocalLog() { return channel.EnableLocalLog(); }
    static void SetEnableLocalLog(bool value) { channel.SetEnableLocalLog(value); }
    static void SetDebuggerInitializer(std::unique_ptr<IDebuggerInitializer> value) { channel.SetDebuggerInitializer(std::move(value)); }
    static void OnRuntimeMethodLoad() { channel.SetMainThread(); }
    static void SetStackTraceLogType(LogLevel level, Engine::StackTraceLogType mode) { channel.Writer().SetStackTraceLogType(level, mode); }

    static void Log(LogLevel level, std::string_view message)
    {
        if (channel.Lets(level)) Write(level, message);
    }
    [[deprecated("Use Q7NLogger.Log(string)")]] static void Log(std::string_view message) { Log(LogLevel::Verbose, message); }
    [[deprecated("Use Q7NLogger.Log(string)")]] static void Verbose(std::string_view message) { Log(LogLevel::Verbose, message); }
    [[deprecated("Use Q7NLogger.Log(string)")]] static void Debug(std::string_view message) { Log(LogLevel::Debug, message); }
    [[deprecated("Use Q7NLogger.Log(string)")]] static void Info(std::string_view message) { Log(LogLevel::Info, message); }

    /// The text is only made when it is written.
    template <class First, class... Rest>
    [[deprecated("Use Q7NLogger.Log(string)")]]
    static void Verbose(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest)
    {
        if (!channel.Lets(LogLevel::Verbose)) return;
        Write(LogLevel::Verbose, fmt::format(format, std::forward<First>(first), std::forward<Rest>(rest)...));
    }

    // These also go to those who collect them, whatever the level.
    [[deprecated("Use Q7NLogger.LogWarning(string)")]] static void Warning(std::string_view message) { Tell(LogLevel::Warning, message); }
    [[deprecated("Use Q7NLogger.LogWarning(string)")]] static void LogWarning(std::string_view message) { Warning(message); }
    [[deprecated("Use Q7NLogger.LogError(string)")]] static void Error(std::string_view message) { Tell(LogLevel::Error, message); }
    [[deprecated("Use Q7NLogger.LogError(string)")]] static void LogError(std::string_view message) { Error(message); }
    static void LogAssert(std::string_view message);

    /// Goes to the log server too.
    template <class... T> [[deprecated("Use Q7NLogger.Critical(params object[])")]] static void Critical(const T&... values)
    {
        SendCritical({Engine::FormatValue(values).ToString()...});
    }

    /// Reports what should not be, with the calls that led to it.
    [[deprecated("Use Assertion.Check")]] static void Assert(bool condition, std::string_view message);
    [[deprecated("Use Assertion.Check")]]
    static void Assert(std::string_view message, std::source_location where = std::source_location::current());

    /// False when the category is not allowed or the level is too low.
    static bool LogWithCategory(std::string_view category, LogLevel level, std::string_view message);
    static bool IsAllowedCategory(std::string_view category) { return channel.IsAllowedCategory(category); }
    static void AllowCategory(std::string category) { channel.AllowCategory(std::move(category)); }

    /// The handler hears every message of the console, on the thread that wrote it. Answers its number in Log::Heard, or nothing.
    static std::optional<int> RegisterLogCallback(decltype(Engine::Log::Heard)::Listener handler);

    [[clang::no_destroy]] static inline Engine::AnyThreadEvent<LogLevel, std::string_view> OnSendAllowedLog;

private:
    static void Write(LogLevel level, std::string_view message) noexcept;
    static void Tell(LogLevel level, std::string_view message) noexcept;
    static void HandOn(LogLevel level, std::string_view message) noexcept;
    static void SendCritical(const std::vector<std::string>& values) noexcept;

    [[clang::no_destroy]] static inline LogChannel channel{LogLevel::Verbose};
};

}

namespace Vorteq::Diagnostics
{

/// The name by which the oldest modules know the logger. Only LogWarning and LogError go to those who collect.
struct Debugger
{
    using Platform = Q7NPlatform::Diagnostics::Debugger;
    using LogLevel = Engine::LogLevel;

    static bool EnableLocalLog() { return Platform::EnableLocalLog(); }
    static void SetEnableLocalLog(bool value) { Platform::SetEnableLocalLog(value); }
    static void SetCurrentLogLevel(LogLevel level) { Platform::SetCurrentLogLevel(level); }
    static void Log(std::string_view message) { Verbose(message); }
    static void Verbose(std::string_view message) { Platform::Log(LogLevel::Verbose, message); }
    static void Debug(std::string_view message) { Platform::Log(LogLevel::Debug, message); }
    static void Info(std::string_view message) { Platform::Log(LogLevel::Info, message); }
    static void Warning(std::string_view message) { Platform::Log(LogLevel::Warning, message); }
    static void Error(std::string_view message) { Platform::Log(LogLevel::Error, message); }
    [[deprecated("Use Debugger.Warning(string)")]] static void LogWarning(std::string_view message) { Platform::Warning(message); }
    static void LogError(std::string_view message) { Platform::Error(message); }
    static void Assert(bool condition, std::string_view message) { Platform::Assert(condition, message); }
};

}
