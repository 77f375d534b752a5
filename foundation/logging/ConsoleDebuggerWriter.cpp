/*
 * Sends log lines to the engine's console, folding levels it does not know into those it does; a
 * failure while writing is told on standard error instead.
 */
#include "foundation/logging/ConsoleDebuggerWriter.h"

#include "engine/core/Guard.h"

namespace Q7NPlatform::Diagnostics
{

void ConsoleDebuggerWriter::Log(LogLevel level, std::string_view message)
{
    if (level == LogLevel::Info || level >= LogLevel::Critical) return;
    try
    {
        Engine::Log::Say(level == LogLevel::Assert ? LogLevel::Error : LogLevelMethods::ToLogType(level), message);
    }
    catch (...)
    {
        Engine::Log::ToStandardError(LogLevel::Error, Engine::Describe(std::current_exception()));
    }
}

void ConsoleDebuggerWriter::SetStackTraceLogType(LogLevel level, Engine::StackTraceLogType mode)
{
    Engine::Log::SetStackTraceLogType(LogLevelMethods::ToLogType(level), mode);
}

std::string LogLevelMethods::ToPrefix(LogLevel level)
{
    // The level's number is the index, so the letters must keep the enum's order; at throws for a
    // number past the last letter instead of reading beyond it.
    return Engine::Guard([&] { return std::string(1, std::string_view("VLDWEIACS").at(size_t(level))); });
}

}
