/*
 * Keeps a logger's level in step with its local-log switch and builds the prefix that tells
 * threads apart.
 */
#include "foundation/logging/LogChannel.h"

namespace Q7NPlatform::Diagnostics
{

namespace
{

int ThreadNumber()
{
    static std::atomic<int> last = 0;
    // Numbers start at 1, so the initial mainThread of -1 matches no thread.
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
    // Applies the switch anew: if it is still off, the level goes from Verbose to Silent here.
    SetEnableLocalLog(isLocal);
}

IDebuggerWriter& LogChannel::Writer()
{
    [[clang::no_destroy]] static ConsoleDebuggerWriter console;
    return console;
}

void LogChannel::SetMainThread() { mainThread = ThreadNumber(); }

std::string LogChannel::Prefix() const
{
    const int thread = ThreadNumber();
    return thread == mainThread ? fmt::format("M|{}|", Engine::Frame.Count) : fmt::format("T{}|", thread);
}

}
