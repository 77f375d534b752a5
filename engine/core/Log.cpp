#include "engine/core/Log.h"

#include "engine/core/Guard.h"

#include <cstdio>

namespace Engine
{

static std::atomic<unsigned> levelsWithCalls = 1u << int(LogLevel::Error);

void Log::SetStackTraceLogType(LogLevel level, StackTraceLogType mode)
{
    if (mode == StackTraceLogType::None) levelsWithCalls &= ~(1u << int(level));
    else levelsWithCalls |= 1u << int(level);
}

void Log::Say(LogLevel level, std::string_view text)
{
    if (!Enabled) return;
    if (Sink) Sink(level, text);
    if (Heard.HasListeners()) Heard(level, text, levelsWithCalls & 1u << int(level) ? CallStack(1) : "");
}

void Log::ToStandardError(LogLevel level, std::string_view text)
{
    if (level < Shown) return;
    const std::string_view head = level == LogLevel::Error ? "Error: " : level == LogLevel::Warning ? "Warning: " : "";
    const std::string line = fmt::format("{}{}\n", head, text);
    std::fwrite(line.data(), 1, line.size(), stderr); // what the disk has no room for is lost, and no failure
}

void Reports::Log(const std::exception_ptr& failure, const std::source_location& where) noexcept
{
    Engine::Log::Warning(Describe(failure, where));
}

}
