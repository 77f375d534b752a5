#pragma once

#include "engine/core/Clock.h"

namespace Engine
{

// For what may never come.

/// Waits until the condition holds, but no longer than so many seconds.
///     co_await AtMost(3, IsReady, WhileInUse());
inline Clock::Wait AtMost(double seconds, std::function<bool()> condition, Cancellation::Token token = {}, Clock& clock = Frame)
{
    return clock.Until([&clock, end = clock.Time + seconds, condition = std::move(condition)] { return condition() || clock.Time >= end; },
                       std::move(token));
}

/// The same, whatever the game's time scale.
inline Clock::Wait AtMostRealTime(double seconds, std::function<bool()> condition, Cancellation::Token token = {})
{
    return Frame.Until([end = Frame.RealTime + seconds, condition = std::move(condition)] { return condition() || Frame.RealTime >= end; },
                       std::move(token));
}

/// Whether an operation ends in so many seconds of real time. Otherwise it runs on.
template <class T> Task<bool> EndsWithin(double seconds, Task<T> task)
{
    if (!task.IsDone()) co_await AtMostRealTime(seconds, [&] { return task.IsDone(); });
    co_return task.IsDone();
}

}
