#pragma once

#include "engine/core/Generator.h"
#include "engine/core/Task.h"

namespace Tasks
{

struct Yield;

/// Work that its owner moves on step by step, where an Engine::Task runs by itself. Each `co_yield` ends a step:
///     co_yield {};                          the next step goes on
///     co_yield {.nested = Other()};         when that routine has ended
///     co_yield {.download = Fetch()};       when that has ended
///     co_yield {.seconds = 2};              after so much game time; task sets and managed routines do not wait for it
using Routine = Engine::Generator<Yield>;

struct Yield
{
    std::optional<Routine> nested = {};
    std::optional<Engine::Task<>> download = {};
    double seconds = 0;
};

/// A routine and how far it has got.
class RunningRoutine
{
public:
    explicit RunningRoutine(Routine routine) : routine(std::move(routine)) {}

    /// What it yields next; null at its end.
    Yield* MoveNext();

private:
    Routine routine;
    std::optional<Routine::Iterator> at;
};

/// A routine with those that are nested in it, of which each step moves the innermost.
class RoutineStack
{
public:
    enum class Downloads { AreAwaited, AreIgnored };

    explicit RoutineStack(Routine routine, Downloads downloads = Downloads::AreAwaited);
    bool IsEmpty() const { return routines.empty(); }
    void Step();

private:
    std::vector<RunningRoutine> routines;
    Downloads downloads;
};

}
