#pragma once

#include "engine/core/Calls.h"
#include "engine/core/TellFailure.h"
#include "game/analytics/LogHelper.h"

/// For what those who read the log know by a name: a failure is written down under it, and goes on to the next seam as any other.
///     co_await NameFailure("MiniGamePlayView.AnimateClear : ", gameView->ShowEnd(true));
template <class Work> auto NameFailure(std::string name, Work&& work)
{
    return TellFailure(std::forward<Work>(work),
                       [name = std::move(name)](const std::exception& failure) { LogHelper::SendVerboseLog(name + failure.what()); });
}

/// For a failure that testers have to see: the error log has it under that place, in its own words or in those that are made of it.
///     co_await ReportFailure("NewDailyRewardPopup.OpenEgg", OpenEgg(index));
template <class Work>
auto ReportFailure(std::string where, Work&& work,
                   std::function<std::string(const std::exception&)> words = [](const std::exception& failure) { return failure.what(); })
{
    return TellFailure(std::forward<Work>(work), [where = std::move(where), words = std::move(words)](const std::exception& failure)
    { LogHelper::SendAssertLog(where, words(failure)); });
}

/// Words for that: which step has failed, why, and the calls that led there.
inline auto StepAndCalls(std::string step)
{
    return [step = std::move(step)](const std::exception& failure)
    { return fmt::format("{} {}: {} / StackTrace: {}", step, ShortName(typeid(failure)), failure.what(), CallStack(failure)); };
}
