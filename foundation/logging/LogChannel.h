#pragma once

#include "engine/core/Guard.h"
#include "foundation/logging/ConsoleDebuggerWriter.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Q7NPlatform::Diagnostics
{

/// The status numbers that many operations of the system answer.
struct Q7NConstants
{
    static constexpr int Success = 999999999, Fail = -999999999;
    static constexpr float ExecThreshold = Engine::Reports::SlowAfter; // seconds
};

/// Says whether warnings and errors may be handed on to those who collect them.
class IDebuggerInitializer
{
public:
    virtual ~IDebuggerInitializer() = default;
    virtual bool IsDebuggerBlocked() = 0;
};

/// What each of the two loggers has of its own: its filter, its mark of the main thread and the leave to hand lines on.
class LogChannel
{
public:
    explicit constexpr LogChannel(LogLevel levelWhenLocal) : levelWhenLocal(levelWhenLocal) {}

    LogLevel CurrentLogLevel() const { return level.load(std::memory_order_relaxed); }
    void SetCurrentLogLevel(LogLevel value) { level = value; }
    bool Lets(LogLevel which) const { return CurrentLogLevel() <= which; }

    /// Until it is told, everything is written; then nothing, unless logs are kept on this device.
    bool EnableLocalLog() const { return isLocal; }
    void SetEnableLocalLog(bool value);
    void SetDebuggerInitializer(std::unique_ptr<IDebuggerInitializer> value);
    bool MayHandOn() const { return initializer && !initializer->IsDebuggerBlocked(); }

    static IDebuggerWriter& Writer();
    static void Write(LogLevel level, std::string_view line) { Writer().Log(level, line); }

    /// "M|" and the frame on the main thread, "T" and the thread's number elsewhere.
    std::string Prefix() const;
    void SetMainThread();

    /// Lines of these categories pass; there are none unless a developer asks for them.
    bool IsAllowedCategory(std::string_view category) const
    {
        return std::ranges::find(allowedCategories, category) != allowedCategories.end();
    }
    void AllowCategory(std::string category) { allowedCategories.push_back(std::move(category)); }

private:
    LogLevel levelWhenLocal;
    std::atomic<LogLevel> level = LogLevel::Verbose;
    std::atomic<bool> isLocal = false;
    std::atomic<int> mainThread = -1;
    std::unique_ptr<IDebuggerInitializer> initializer;
    std::vector<std::string> allowedCategories;
};

}
