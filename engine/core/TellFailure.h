#pragma once

#include "engine/core/Task.h"

#include <concepts>

namespace Engine
{

/// For a failure that has a line of its own in the log: `tell` hears of it, and it goes on to the next seam as any other. A cancellation
/// is none.
///     co_await TellFailure(gauge->Fill(), [](const std::exception& failure) { Log::Info(failure.what()); });
template <class T, class Tell> Task<T> TellFailure(Task<T> task, Tell tell)
{
    try
    {
        co_return co_await task.OrThrow();
    }
    catch (const std::exception& failure)
    {
        tell(failure);
        throw;
    }
}

template <std::invocable Step, class Tell> auto TellFailure(Step&& step, Tell&& tell) -> std::invoke_result_t<Step>
{
    try
    {
        return step();
    }
    catch (const std::exception& failure)
    {
        tell(failure);
        throw;
    }
}

}
