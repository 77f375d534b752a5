#pragma once

#include "engine/core/TellFailure.h"
#include "game/analytics/LogHelper.h"

/// For what those who read the log know by a name: a failure is written down under it, and goes on to the next seam as any other.
///     co_await NameFailure("MiniGamePlayView.AnimateClear : ", gameView->ShowEnd(true));
template <class Work> auto NameFailure(std::string name, Work&& work)
{
    return Engine::TellFailure(std::forward<Work>(work), [name = std::move(name)](const std::exception& failure)
    { LogHelper::SendVerboseLog(name + failure.what()); });
}
