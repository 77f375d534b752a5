#pragma once

#include "engine/core/Task.h"
#include "game/analytics/LogHelper.h"

/// For what those who read the log know by a name: a failure is written down under it, and goes on to the next seam as any other.
///     co_await NameFailure("MiniGamePlayView.AnimateClear : ", gameView->ShowEnd(true));
template <class T> Engine::Task<T> NameFailure(std::string name, Engine::Task<T> task)
{
    try
    {
        co_return co_await task.OrThrow();
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendVerboseLog(name + failure.what());
        throw;
    }
}

template <std::invocable Step> auto NameFailure(std::string_view name, Step&& step) -> std::invoke_result_t<Step>
{
    try
    {
        return step();
    }
    catch (const std::exception& failure)
    {
        LogHelper::SendVerboseLog(fmt::format("{}{}", name, failure.what()));
        throw;
    }
}
