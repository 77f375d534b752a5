/*
 * Collects log lines in memory for a later upload and picks the files to send. StartToWrite hooks
 * four listeners onto the loggers; each formats its line and hands it to Add, which puts it at the
 * front of a bounded deque. GetTargetLogData empties that deque under the same mutex.
 */
#include "platform/analytics/LogDump.h"

#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/Profile.h"

namespace Q7NModule::LogFileUploader::Extension
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Debugger, Q7NPlatform::Diagnostics::Q7NLogger;

// Indexed by the number of a LogLevel, so the order must follow that enum.
static constexpr const char* levelNames[] = {"Verbose", "Log", "Debug", "Warning", "Error", "Info", "Assert", "Critical", "Silent"};

bool LogWriter::IsValid() const { return Vorteq::Profile::IsLogRemote(); }

void LogWriter::StartToWrite()
{
    // Drops the listeners of an earlier start, which would otherwise go on adding every line a
    // second time.
    StopWriting();
    const auto add = [this](LogLevel level, std::string_view text) { Add(fmt::format("{} | {}", levelNames[int(level)], text)); };
    const auto addUnheard = [add](LogLevel level, std::string_view text)
    {
        if (!Log::Enabled) add(level, text); // else the console says it
    };
    debuggerListener = Debugger::OnSendAllowedLog.Add(add);
    loggerListener = Q7NLogger::OnSendAllowedLog.Add(addUnheard);
    failureListener = Q7NLogger::OnSendAllowedLogWithException.Add(
        [addUnheard](LogLevel level, std::string_view, const std::exception_ptr& failure) { addUnheard(level, Describe(failure)); });
    engineListener = Log::Heard.Add([this](LogLevel level, std::string_view text, std::string_view calls)
    { Add(fmt::format("{} | {}\n{}", levelNames[int(level)], text, calls)); });
}

void LogWriter::StopWriting()
{
    Debugger::OnSendAllowedLog.Remove(debuggerListener);
    Q7NLogger::OnSendAllowedLog.Remove(loggerListener);
    Q7NLogger::OnSendAllowedLogWithException.Remove(failureListener);
    Log::Heard.Remove(engineListener);
}

void LogWriter::Add(std::string line)
{
    const std::lock_guard lock(mutex);
    // At the limit the oldest line goes, since new ones enter at the front.
    if (logStack.size() >= MostLines) logStack.pop_back();
    logStack.push_front(std::move(line));
}

std::vector<std::string> LogWriter::GetTargetLogData()
{
    const std::lock_guard lock(mutex);
    // Leaves an empty deque behind, so a line is handed out once and the next dump begins after
    // it.
    auto lines = std::exchange(logStack, {});
    return {std::make_move_iterator(lines.begin()), std::make_move_iterator(lines.end())};
}

std::vector<std::filesystem::path> LogStorage::SelectLogFiles(std::vector<std::filesystem::path> logFiles)
{
    // The log call below reads logFiles[0], which an empty list lacks.
    if (logFiles.empty()) return {};
    // The input is taken as oldest first: a, b, c gives c, b.
    std::ranges::reverse(logFiles);
    const size_t count = std::min<size_t>(logFiles.size(), 2);
    Log::Info(fmt::format("total log files({0}) : the first is {1}, result count {2}", logFiles.size(), logFiles[0].string(), count));
    logFiles.resize(count);
    return logFiles;
}

}
