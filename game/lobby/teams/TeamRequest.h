#pragma once

#include "game/Prelude.h"
#include "platform/band/TeamDBController.h"
#include "ui_framework/input_locks/ScreenLock.h"

inline Q7NPlatform::Band::TeamDBController& Teams() { return Q7NPlatform::Band::TeamDBController::Instance(); }

/// How the team screens ask the service: the screen is held until there is an answer, and the player hears what went wrong.
///     const DBResult<> left = co_await TeamRequest::Ask(teams.LeaveTeamAsync());
struct TeamRequest
{
    using LockLook = Q7NModule::Core::LockLook;
    using DBErrorCode = Q7NPlatform::Band::DBErrorCode;

    template <class T> static Task<T> Ask(Task<T> request, LockLook look = "Loading...")
    {
        T result = co_await Hold(std::move(request), look);
        Say(result.error);
        co_return result;
    }

    /// Whose failure is the asker's to tell.
    template <class T> static Task<T> Hold(Task<T> request, LockLook look = "Loading...")
    {
        const Q7NModule::Core::ScreenMultiLock lock(look);
        co_return co_await request;
    }

    /// For what the player has tapped to look at: there every failure is told.
    template <class T> static Task<T> AskOnTap(Task<T> request, LockLook look)
    {
        T result = co_await Hold(std::move(request), look);
        if (result.HasError()) SayOnTap(result.error);
        co_return result;
    }

    /// Nothing for a success. Testers hear the name of what has no notice of its own.
    static void Say(DBErrorCode error);
    static void SayOnTap(DBErrorCode error);
    static std::string NoticeFor(DBErrorCode error);
};
