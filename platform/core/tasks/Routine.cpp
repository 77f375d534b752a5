/*
 * Moves routines by hand: RunningRoutine advances one, and RoutineStack keeps the nested ones on
 * top of those that wait for them.
 */
#include "platform/core/tasks/Routine.h"

namespace Tasks
{

static Routine WWWEnumerator(Engine::Task<> www)
{
    while (!www.IsDone()) co_yield {};
}

Yield* RunningRoutine::MoveNext()
{
    // The iterator is not advanced past the end, so further calls keep returning null.
    if (!at) at.emplace(routine.begin());
    else if (*at != routine.end()) ++*at;
    return *at == routine.end() ? nullptr : &**at;
}

RoutineStack::RoutineStack(Routine routine, Downloads downloads) : downloads(downloads) { routines.emplace_back(std::move(routine)); }

// The stack must not be empty. Removing an ended routine takes a step of its own, and the one
// below goes on with the next.
void RoutineStack::Step()
{
    Yield* yielded = routines.back().MoveNext();
    if (!yielded) routines.pop_back();
    else if (yielded->nested) routines.emplace_back(std::move(*yielded->nested));
    else if (yielded->download && downloads == Downloads::AreAwaited) routines.emplace_back(WWWEnumerator(*yielded->download));
}

}
