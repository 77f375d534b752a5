/*
 * Detects a main thread that has stopped playing frames. OnUpdate raises a flag in the counter,
 * and a second thread checks and lowers it once a second. When the counter finds a stall, that
 * thread sets didReport and may pass an exception to Crashlytics; the next update, if one comes,
 * writes the log line and destroys the component.
 */
#include "game/app/diagnostics/ANRLogger.h"

#include "engine/scene/Scene.h"
#include "foundation/logging/CrashlyticsInitializer.h"
#include "game/analytics/LogHelper.h"
#include "game/data/Define.h"
#include "game/Prelude.h"

#include <condition_variable>

void ANRLogListener::OnWarn(const std::string& name, int milliSecond)
{
    // FirstWarn is the longer delay of the two; a time below FirstWarnMilliSeconds is sent as
    // SecondWarn.
    const bool isFirst = milliSecond >= Q7NModule::Utility::ANRLoggingTimeTracker::FirstWarnMilliSeconds;
    LogHelper::SendAssertLogAndRecordVerboseLog(fmt::format("ANRLoggingTimeTracker_{}_{}", name, isFirst ? "FirstWarn" : "SecondWarn"),
                                                isFirst ? "The process took more than 2.5s." : "The process took more than 1.25s.");
}

namespace ANRLogger
{

static constexpr const char* stallMessage = "ANRLogger: No response for over 4 seconds.";

bool StallCounter::Check()
{
    if (!isAppFocused) return false;
    // The exchange reads and lowers the flag in one step, so a frame played at that moment is not
    // lost. Four checks without a frame count 1, 2, 3, 4, and the fourth gives true; a frame in
    // between sets the count back to 0.
    missed = isMainThreadAlive.exchange(false) ? 0 : missed + 1;
    return missed > 3;
}

void ANRLoggerManager::OnStarted()
{
    monitoringThread = std::jthread([this, isTesting = Define::IsTesting()](const std::stop_token& stop)
    { Guard([&] { MonitorMainThread(stop, isTesting); }); });
}

void ANRLoggerManager::OnUpdate()
{
    counter.OnFrame();
    if (!didReport) return;
    Q7NLogger::Log(stallMessage);
    Destroy();
}

void ANRLoggerManager::MonitorMainThread(const std::stop_token& stop, bool isTesting)
{
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any sleep;
    do {
        // A stop request ends the wait early, so OnDestroyed, which joins the thread, need not sit
        // out the second.
        if (sleep.wait_for(lock, stop, std::chrono::seconds(1), [&] { return stop.stop_requested(); })) return;
    } while (!counter.Check());
    didReport = true;

    using namespace Q7NPlatform::Diagnostics;
    if (isTesting || !CrashlyticsInitializer::InvokeWithInitSafety) return;
    CrashlyticsInitializer::InvokeWithInitSafety([](ICrashlytics& service)
    { service.LogException(std::make_exception_ptr(std::runtime_error(stallMessage))); });
}

void ANRLoggerHelper::Activate() { Node::Create("ANRLoggerManager", Scenes::Kept().Root())->Add<ANRLoggerManager>(); }

}
