/*
 * Runs a row of start-up-like actions without freezing the picture: the clock is looked at between
 * actions, and a frame is let through once the limit is passed.
 */
#include "platform/core/tasks/AsyncUtility.h"

#include "engine/core/Calendar.h"
#include "engine/core/Clock.h"
#include "foundation/logging/Q7NLogger.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger;

Task<> AsyncUtility::RunActions(std::string logName, int count, std::function<Task<>(int)> callback, float longTaskTime)
{
    const auto since = [](double start) { return TimeSpan::FromSeconds(Monotonic::Seconds() - start).ToString(); };
    double totalStart = Monotonic::Seconds(), frameStart = totalStart;
    for (int i = 0; i < count; ++i)
    {
        // With 0.1 s and actions of 0.04 s, the fourth waits for a frame, as 0.12 s have gone by.
        // A single long action is not split.
        if (const double stopped = Monotonic::Seconds(); stopped - frameStart > longTaskTime)
        {
            Q7NLogger::Log("RunActions: {0}: {1}: overtime: {2}", logName, i, since(frameStart));
            co_await Frame.Next();
            frameStart = Monotonic::Seconds();
            // Moves the start forward by the time spent waiting, so that Total leaves these pauses
            // out.
            totalStart += frameStart - stopped;
        }
        Q7NLogger::Log("RunActions: {0}: START {1}", logName, i);
        const double callbackStart = Monotonic::Seconds();
        // The callback may throw before it has made a task; action is then empty and the loop goes
        // on to the next number.
        const std::optional<Task<>> action = Guard([&] { return std::optional(callback(i)); });
        if (action) co_await *action;
        if (!action || action->GetOutcome().HasFailed()) continue;
        Q7NLogger::Log("RunActions: {0}: END {1}: Elapsed: {2}, Total: {3}", logName, i, since(callbackStart), since(totalStart));
    }
    Q7NLogger::Log("RunActions: {0}: END ALL : {1}", logName, since(totalStart));
}

}
