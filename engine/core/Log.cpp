#include "engine/core/Log.h"

#include "engine/core/Guard.h"

#include <cstdio>

namespace Engine
{

void Log::Say(LogLevel level, std::string_view text)
{
    if (!Enabled) return;
    if (Sink) Sink(level, text);
    if (Heard.HasListeners()) Heard(level, text, level == LogLevel::Error ? CallStack(1) : "");
}

void Log::ToStandardError(LogLevel level, std::string_view text)
{
    fmt::print(stderr, "{}{}\n", level == LogLevel::Error ? "Error: " : level == LogLevel::Warning ? "Warning: " : "", text);
}

void Reports::Log(const std::exception_ptr& failure, const std::source_location& where) noexcept
{
    Engine::Log::Warning(Describe(failure, where));
}

}
