#pragma once

#include "engine/core/Clock.h"

/// Waits for an operation, but no longer than this; it runs on.
template <class T> Engine::Task<bool> EndsWithin(double seconds, Engine::Task<T> task)
{
    const double end = Engine::Frame.RealTime + seconds;
    if (!task.IsDone()) co_await Engine::Frame.Until([&] { return task.IsDone() || Engine::Frame.RealTime >= end; });
    co_return task.IsDone();
}
