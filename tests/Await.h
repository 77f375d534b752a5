#pragma once

#include "engine/core/Program.h"
#include "engine/core/Threads.h"

/// Steps frames until the operation has ended, and gives its result or throws its failure. Throws when ten minutes of them do not do.
/// What other threads do takes no game time, or it would depend on how busy the machine is.
template <class T> T Await(Engine::Task<T> task)
{
    for (int frames = 0; !task.IsDone(); ++frames)
    {
        if (frames > 10 * 60 * 60) throw std::runtime_error("the operation does not end");
        Engine::Threads::WaitUntilIdle();
        Engine::Program::Step();
    }
    return task.OrThrow().await_resume();
}
