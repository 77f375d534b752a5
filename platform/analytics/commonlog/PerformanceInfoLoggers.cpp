/*
 * Measures frame rates as frames counted over seconds on a clock, for a stay on a screen and for
 * successive periods of a level. The screen logger sends a row on entering and one on leaving; the
 * play logger starts a task that reports until it is cancelled. Both use the same event, and its
 * first value, "movement" or "performance", tells them apart.
 */
#include "platform/analytics/commonlog/PerformanceInfoLoggers.h"

#include "engine/core/Program.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/commonlog/MarrowbyLogger.h"

namespace Q7NModule::CommonLog
{

// This static object hands Initialize over to be run at the AfterFirstScene stage.
static const Engine::AtStart countsTheConnection(Engine::StartStage::AfterFirstScene, PerformanceInfoLogger::Initialize);

static std::string FrameRateSince(long frameCount, const ChanceClock& clock)
{
    const double seconds = clock.GetSeconds();
    // With no time elapsed the rate is 0 instead of a division by zero; 600 frames in 10 seconds
    // give "60.00".
    return fmt::format("{:.2f}", seconds > 0 ? double(Engine::Frame.Count - frameCount) / seconds : 0);
}

void PerformanceInfoLogger::Enter()
{
    // A second Enter without a Leave between does nothing, so the running measurement is not
    // reset.
    if (std::exchange(isEntered, true)) return;
    ++movementOrder;
    SendLog("Enter", "", "");
    clock.ResetAll();
    clock.WorkOn();
    startFrameCount = Engine::Frame.Count;
}

void PerformanceInfoLogger::Leave()
{
    // Clearing the flag here makes a repeated Leave send nothing.
    if (std::exchange(isEntered, false)) SendLog("Leave", clock.CalcTime(), FrameRateSince(startFrameCount, clock));
}

void PerformanceInfoLogger::SendLog(const char* timing, const std::string& elapsed, const std::string& fps) const
{
    LogHelper::Log(Constants::PerformanceInfoEventName, {"movement", connectionOrder.Get(), movementOrder, timing, where, elapsed, fps});
}

PerformanceInfoPlayLogger::PerformanceInfoPlayLogger()
{
    // The count must rise before the task starts, because its rows read it when they are sent.
    order.Add();
    StartLogging(progress, tokenSource.GetToken()).Start();
}

void PerformanceInfoPlayLogger::Finish(FinishReason reason)
{
    progress->finishReason = reason;
    tokenSource.Cancel();
}

Engine::Task<> PerformanceInfoPlayLogger::StartLogging(Engine::Ref<Progress> progress, Engine::Cancellation::Token token)
{
    for (int index = 1;; ++index)
    {
        // Frame count and clock start anew in each period, so a rate covers that period alone,
        // while the time column adds up: period 3 sends 30.
        const long frameCount = Engine::Frame.Count;
        ChanceClock clock;
        clock.WorkOn();
        try
        {
            co_await Engine::Frame.Delay(LOGGING_SECONDS, token);
        }
        catch (const Engine::Cancelled&)
        {
            // The wait can also be cancelled by something other than this token, and then there is
            // no warning. Either way the unfinished period sends no row.
            if (token.IsCancelled())
                Q7NPlatform::Diagnostics::Q7NLogger::LogWarning("PerformanceInfoPlayLogger.StartLogging: cancelled in period {}", index);
            co_return;
        }
        LogHelper::Log(Constants::PerformanceInfoEventName,
                       {"performance", order.Get(), index * LOGGING_SECONDS, MarrowbyStage::StageName(), progress->moveCount,
                        FrameRateSince(frameCount, clock), int(progress->finishReason)});
    }
}

}
