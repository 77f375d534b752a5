/*
 * Listens to the engine's log while capture is on and stores lines in a bounded deque, newest at
 * the front. Activate and Stop only attach and detach the listener, so stored lines outlive a
 * stop. Readers get counts or copies. The deque and both limits are touched only under one mutex,
 * which is not recursive.
 */
#include "tools/makers/ConsoleLogger.h"

#include "engine/core/Clock.h"
#include "foundation/utility/EnvironmentArgumentHelper.h"
#include "game/app/Director.h"
#include "platform/core/Profile.h"

namespace Q7NModule::FennixConsoleLogExtension
{

using namespace Engine;
using Vorteq::Profile;

/// Once the game reports, and again behind the splash: until then the server may have said that he is a tester.
static Task<> CaptureForTesters()
{
    // May run twice without harm, as Activate does nothing when capture is already on.
    const auto capture = []
    {
        if (Profile::IsEnableCheat()) ConsoleLogger::Activate();
    };
    capture();
    if (EnvironmentArgumentHelper::HasValidHandler()) co_return; // a tool runs, which may have stopped it
    co_await Frame.Until([] { return Director::IsSplashLoadingEnd; });
    capture();
}
static const ListEntry capturesForTesters(Director::WithPlatform, Director::Late::Analytics, [] { CaptureForTesters().Start(); });

void ConsoleLogger::Activate()
{
    // The exchange lets only the first of several calls add a listener; a second one would store
    // each line twice.
    if (!isRunning.exchange(true)) listener = Log::Heard.Add(SaveLogInfo);
}

void ConsoleLogger::Stop()
{
    if (isRunning.exchange(false)) Log::Heard.Remove(listener);
}

static CustomLogType TypeOf(LogLevel level)
{
    switch (level)
    {
    case LogLevel::Warning: return CustomLogType::Warning;
    case LogLevel::Error: return CustomLogType::Error;
    case LogLevel::Assert: return CustomLogType::Assert;
    case LogLevel::Critical: return CustomLogType::Exception;
    default: return CustomLogType::Log;
    }
}

void ConsoleLogger::SaveLogInfo(LogLevel level, std::string_view text, std::string_view calls)
{
    // Asked for each line, so storing ends as soon as cheats are no longer enabled, even with the
    // listener attached.
    if (!isRunning || !Profile::IsEnableCheat()) return;
    const std::lock_guard lock(mutex);
    logInfos.push_front({TypeOf(level), DateTime::Now(), float(Frame.RealTime), std::string(text), std::string(calls), int(Frame.Count)});
    if (int(logInfos.size()) > maxSaveCount) RemoveLastExcludeErrorLog();
}

// The caller must hold the mutex. Walks from the oldest line past errors, up to the error limit,
// and erases where it halts. With a limit of 2, the oldest lines error, error, plain lose the
// plain one; with three errors first, the third goes.
void ConsoleLogger::RemoveLastExcludeErrorLog()
{
    if (logInfos.empty()) return;
    auto entry = std::prev(logInfos.end());
    for (int passed = -1; entry->IsError() && entry != logInfos.begin() && ++passed < maxSaveCountForErrorLog;) --entry;
    logInfos.erase(entry);
}

int ConsoleLogger::MaxSaveCount()
{
    const std::lock_guard lock(mutex);
    return maxSaveCount;
}

int ConsoleLogger::MaxSaveCountForErrorLog()
{
    const std::lock_guard lock(mutex);
    return maxSaveCountForErrorLog;
}

void ConsoleLogger::SetMaxCount(int count)
{
    // A negative count would never end the loop below, as an empty deque still has more lines than
    // that.
    if (count < 0) return;
    const std::lock_guard lock(mutex);
    while (int(logInfos.size()) > count) RemoveLastExcludeErrorLog();
    maxSaveCount = count;
}

void ConsoleLogger::SetMaxErrorCount(int count)
{
    const std::lock_guard lock(mutex);
    // Removes nothing by itself; it counts from the next removal on.
    maxSaveCountForErrorLog = count;
}

void ConsoleLogger::ClearExceptError()
{
    const std::lock_guard lock(mutex);
    std::erase_if(logInfos, [](const LogInfo& info) { return !info.IsError(); });
}

void ConsoleLogger::ClearAll()
{
    const std::lock_guard lock(mutex);
    logInfos.clear();
}

int ConsoleLogger::CurrentLogCount()
{
    const std::lock_guard lock(mutex);
    return int(logInfos.size());
}

int ConsoleLogger::CurrentErrorLogCount()
{
    const std::lock_guard lock(mutex);
    return int(std::ranges::count_if(logInfos, &LogInfo::IsError));
}

// Copies in stored order, newest first. The predicate runs under the lock, so it must not call
// back into a method that takes it.
std::vector<LogInfo> ConsoleLogger::QueryLogInfos(const std::function<bool(const LogInfo&)>& predicate)
{
    const std::lock_guard lock(mutex);
    std::vector<LogInfo> found;
    std::ranges::copy_if(logInfos, std::back_inserter(found), predicate);
    return found;
}

}
