#pragma once

#include "engine/scene/Component.h"
#include "foundation/utility/TimeTracker.h"
#include "game/Prelude.h"

#include <thread>

/// Reports the steps that have held up the main thread.
class ANRLogListener final : public Q7NModule::Utility::IWarnEvent
{
public:
    void OnWarn(const std::string& name, int milliSecond) override;
};

namespace ANRLogger
{

/// Counts the checks in a row at which no frame had been played. The main thread tells it of frames; another one checks.
class StallCounter
{
public:
    void OnFrame() { isMainThreadAlive = true; }
    void SetFocused(bool value) { isAppFocused = value; } // without the focus a check changes nothing
    bool Check(); // true from the fourth on

private:
    std::atomic<bool> isMainThreadAlive = true, isAppFocused = true;
    int missed = 0;
};

/// Looks once a second, from a thread of its own, whether frames are played. It reports one stall and then goes.
class ANRLoggerManager final : public Component
{
protected:
    void OnStarted() override;
    void OnUpdate() override;
    void OnFocus(bool hasFocus) override { counter.SetFocused(hasFocus); }
    void OnDestroyed() override { monitoringThread = {}; }

private:
    void MonitorMainThread(const std::stop_token& stop, bool isTesting);

    StallCounter counter;
    std::atomic<bool> didReport = false;
    std::jthread monitoringThread;
};

/// The start does not call this: the device's own watchdog runs already.
struct ANRLoggerHelper
{
    static void Activate();
};

}
