#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"

#include <deque>

namespace Q7NModule::FennixConsoleLogExtension
{

NAMED_ENUM(CustomLogType, None = -1, Log = 1, Warning, Error, Assert, Exception)

struct LogInfo
{
    CustomLogType Type;
    Engine::DateTime LogTime; // local
    float ElapsedSecondSinceStartUp;
    std::string Title, StackTrace;
    int FrameCount;

    bool IsFromPlatform() const { return Title.starts_with("M|"); } // how the platform's logger begins its lines
    bool IsError() const { return Type > CustomLogType::Warning; }
};

/// Keeps a tester's last log lines, the newest first. Any thread may write them. When it is full the oldest line goes; errors stay longer.
class ConsoleLogger
{
public:
    static void Activate();
    static void Stop();
    static bool IsRunning() { return isRunning; }

    static int MaxSaveCount();
    static int MaxSaveCountForErrorLog(); // among so many of the oldest, errors are passed over
    static void SetMaxCount(int count); // nothing for a negative one
    static void SetMaxErrorCount(int count);

    static void ClearExceptError();
    static void ClearAll();
    static int CurrentLogCount();
    static int CurrentErrorLogCount();
    static std::vector<LogInfo> QueryLogInfos(const std::function<bool(const LogInfo&)>& predicate);

private:
    static void SaveLogInfo(Engine::LogLevel level, std::string_view text, std::string_view calls);
    static void RemoveLastExcludeErrorLog();

    static inline std::atomic<bool> isRunning = false;
    static inline int listener = 0;

    [[clang::no_destroy]] static inline std::mutex mutex; // for all below
    [[clang::no_destroy]] static inline std::deque<LogInfo> logInfos;
    static inline int maxSaveCount = 2000, maxSaveCountForErrorLog = 500;
};

}
