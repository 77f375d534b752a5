#pragma once

#include "engine/core/Program.h"
#include "engine/core/Task.h"

/// Steps frames until the operation has ended, and gives its result or throws its failure. Throws when ten minutes of them do not do.
template <class T> T Await(Engine::Task<T> task)
{
    for (int frames = 0; !task.IsDone(); ++frames)
    {
        if (frames > 10 * 60 * 60) throw std::runtime_error("the operation does not end");
        Engine::Program::Step();
    }
    return task.OrThrow().await_resume();
}
