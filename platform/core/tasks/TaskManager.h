#pragma once

#include "platform/core/tasks/Routine.h"

#include <functional>

namespace Vorteq
{

/// Work for later that belongs to no scene. An action outlives its caller: let it hold a Weak or a Ref of what it uses.
struct TaskManager
{
    /// With a count of 0, inside this call.
    static void DoNextFrame(std::function<void()> act, int yieldCount = 1);
    static void DoSecondsAfter(std::function<void()> act, float sec); // of game time
    static std::optional<Engine::Task<>> StartCoroutine(Tasks::Routine coR);

    /// At once on the main thread; from any other in the next frame, in the order of the calls.
    static void ExecuteOnMainThread(std::function<void()> act);
};

}
