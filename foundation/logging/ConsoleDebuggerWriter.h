#pragma once

#include "engine/core/Log.h"

namespace Q7NPlatform::Diagnostics
{

using Engine::LogLevel;

/// Where a logger's lines go.
class IDebuggerWriter
{
public:
    virtual ~IDebuggerWriter() = default;
    virtual void Log(LogLevel level, std::string_view message) = 0;
    virtual void SetStackTraceLogType(LogLevel level, Engine::StackTraceLogType mode) = 0;
};

/// The engine's console, which shows no Info, Critical or Silent. It never fails.
class ConsoleDebuggerWriter final : public IDebuggerWriter
{
public:
    void Log(LogLevel level, std::string_view message) override;
    void SetStackTraceLogType(LogLevel level, Engine::StackTraceLogType mode) override;
};

/// Between the loggers' levels and the three that the console knows.
struct LogLevelMethods
{
    static LogLevel ToLogType(LogLevel level) { return level == LogLevel::Error || level == LogLevel::Warning ? level : LogLevel::Log; }
    static LogLevel FromLogType(LogLevel type) { return ToLogType(type); }

    /// The first letter of the level's name.
    static std::string ToPrefix(LogLevel level);
};

}
