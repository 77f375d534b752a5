#include "foundation/logging/LogChannel.h"

namespace Q7NPlatform::Diagnostics
{

namespace
{

int ThreadNumber()
{
    static std::atomic<int> last = 0;
    thread_local const int number = ++last;
    return number;
}

}

void LogChannel::SetEnableLocalLog(bool value)
{
    isLocal = value;
    level = value ? levelWhenLocal : LogLevel::Silent;
}

void LogChannel::SetDebuggerInitializer(std::unique_ptr<IDebuggerInitializer> value)
{
    initializer = std::move(value);
    SetEnableLocalLog(isLocal);
}

void LogChannel::Write(LogLevel level, std::string_view line)
{
    switch (level)
    {
    case LogLevel::Verbose:
    case LogLevel::Log:
    case LogLevel::Debug: return Engine::Log::Info(line);
    case LogLevel::Warning: return Engine::Log::Warning(line);
    case LogLevel::Error:
    case LogLevel::Assert: return Engine::Log::Error(line);
    case LogLevel::Info:
    case LogLevel::Critical:
    case LogLevel::Silent: return;
    }
}

void LogChannel::SetMainThread() { mainThread = ThreadNumber(); }

std::string LogChannel::Prefix() const
{
    const int thread = ThreadNumber();
    return thread == mainThread ? fmt::format("M|{}|", Engine::Frame.Count) : fmt::format("T{}|", thread);
}

}
