#pragma once

#include "platform/band/TeamDBController.h"
#include "ui_framework/input_locks/ScreenLock.h"

inline Q7NPlatform::Band::TeamDBController& Teams() { return Q7NPlatform::Band::TeamDBController::Instance(); }

/// How the team screens ask the service: the screen is held until there is an answer, and the player hears what went wrong.
///     const DBResult<> left = co_await TeamRequest::Ask(teams.LeaveTeamAsync());
struct TeamRequest
{
    using LockLook = Q7NModule::Core::LockLook;
    using DBErrorCode = Q7NPlatform::Band::DBErrorCode;

    template <class T> static Engine::Task<T> Ask(Engine::Task<T> request, LockLook look = "Loading...")
    {
        T result;
        {
            const Q7NModule::Core::ScreenMultiLock lock(look);
            result = co_await request;
        }
        Say(result.error);
        co_return result;
    }

    /// For what the player has tapped to look at: there every failure is told.
    template <class T> static Engine::Task<T> AskOnTap(Engine::Task<T> request, LockLook look)
    {
        T result = co_await Ask(std::move(request), look);
        if (result.HasError() && NoticeFor(result.error).empty()) Say(DBErrorCode::TransactionFail);
        co_return result;
    }

    /// Nothing for a success. Of what only a mistake of the program can bring about, testers hear.
    static void Say(DBErrorCode error);
    static std::string NoticeFor(DBErrorCode error);
};
