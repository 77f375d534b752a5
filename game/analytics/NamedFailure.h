#pragma once

#include "engine/core/Calls.h"
#include "engine/core/TellFailure.h"
#include "game/analytics/LogHelper.h"

/// For what those who read the log know by a name: a failure is written down under it, and goes on to the next seam as any other.
///     co_await NameFailure("MiniGamePlayView.AnimateClear : ", gameView->ShowEnd(true));
template <class Work> auto NameFailure(std::string name, Work&& work)
{
    return Engine::TellFailure(std::forward<Work>(work), [name = std::move(name)](const std::exception& failure)
    { LogHelper::SendVerboseLog(name + failure.what()); });
}

/// For a failure that testers have to see: the error log has it under that place, with the calls that led to it.
///     co_await ReportFailure("MilestoneRewardPopup.ShowRewardsOnOpen", "ShowRewardsOnOpen", ShowRewardsOnOpen());
template <class T> Engine::Task<T> ReportFailure(std::string where, std::string step, Engine::Task<T> task)
{
    return Engine::TellFailure(std::move(task), [where = std::move(where), step = std::move(step)](const std::exception& failure)
    {
        LogHelper::SendAssertLog(where, fmt::format("{} {}: {} / StackTrace: {}", step, Engine::ShortName(typeid(failure)), failure.what(),
                                                    Engine::CallStack(Engine::CallsThatThrew(failure))));
    });
}
