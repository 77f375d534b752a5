#pragma once

#include "engine/core/Format.h"
#include "foundation/logging/LogChannel.h"

namespace Q7NPlatform::Diagnostics
{

/// The logger of the game and the platform services. A line is written when the level lets it; warnings and errors also go
/// to those who collect them, whatever the level. Any thread may log.
class Q7NLogger
{
public:
    static LogLevel CurrentLogLevel() { return channel.CurrentLogLevel(); }
    static void SetCurrentLogLevel(LogLevel level) { channel.SetCurrentLogLevel(level); }
    static bool EnableLocalLog() { return channel.EnableLocalLog(); }
    static void SetEnableLocalLog(bool value); // switches the whole console
    static void SetDebuggerInitializer(std::unique_ptr<IDebuggerInitializer> value) { channel.SetDebuggerInitializer(std::move(value)); }
    static void OnRuntimeMethodLoad() { channel.SetMainThread(); }
    static void SetStackTraceLogType(LogLevel level, Engine::StackTraceLogType mode) { channel.Writer().SetStackTraceLogType(level, mode); }

    static void Log(std::string_view message)
    {
        if (channel.Lets(LogLevel::Log)) Write(LogLevel::Log, message);
    }

    /// The text is only made when it is written.
    template <class First, class... Rest> static void Log(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest)
    {
        if (channel.Lets(LogLevel::Log)) Write(LogLevel::Log, fmt::format(format, std::forward<First>(first), std::forward<Rest>(rest)...));
    }

    static void LogWarning(std::string_view message);
    static void LogError(std::string_view message); // with the calls that led to it
    template <class First, class... Rest> static void LogWarning(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest)
    {
        LogWarning(fmt::format(format, std::forward<First>(first), std::forward<Rest>(rest)...));
    }
    template <class First, class... Rest> static void LogError(fmt::format_string<First, Rest...> format, First&& first, Rest&&... rest)
    {
        LogError(fmt::format(format, std::forward<First>(first), std::forward<Rest>(rest)...));
    }

    /// Those who collect errors get the failure itself.
    static void LogError(const std::exception_ptr& failure, std::source_location where = std::source_location::current());

    /// Goes to the log server too. The first value may be the failure that is the reason.
    template <class... T> static void Critical(const T&... values) { SendCritical(nullptr, {Engine::FormatValue(values).ToString()...}); }
    template <class... T> static void Critical(const std::exception_ptr& failure, const T&... values)
    {
        SendCritical(failure, {Engine::FormatValue(values).ToString()...});
    }

    /// Warns when more than 10 seconds have passed since that reading of Q7NTime.
    static void LogProfiling(float startTime, std::string_view caller);

    /// False when the category is not allowed or the level is too low.
    static bool LogWithCategory(std::string_view category, LogLevel level, std::string_view message);
    static bool IsAllowedCategory(std::string_view category) { return channel.IsAllowedCategory(category); }
    static void AllowCategory(std::string category) { channel.AllowCategory(std::move(category)); }

    [[clang::no_destroy]] static inline Engine::AnyThreadEvent<LogLevel, std::string_view> OnSendAllowedLog;
    [[clang::no_destroy]]
    static inline Engine::AnyThreadEvent<LogLevel, std::string_view, std::exception_ptr> OnSendAllowedLogWithException;

private:
    static void Write(LogLevel level, std::string_view message);
    static void HandOn(LogLevel level, std::string_view line, const std::exception_ptr& failure = nullptr);
    static void SendCritical(const std::exception_ptr& failure, const std::vector<std::string>& values);

    [[clang::no_destroy]] static inline LogChannel channel{LogLevel::Log};
};

struct Assertion
{
    /// Reports an error when the condition does not hold, and says whether it does.
    static bool Check(bool condition, std::string_view message)
    {
        if (!condition) Report(message);
        return condition;
    }

private:
    static void Report(std::string_view message);
};

}
