/*
 * Builds bigger routines out of smaller ones. The sets queue routines, and their Run moves them
 * through RoutineStacks, yielding after every step so that the owner sets the pace. Each Run holds
 * a Ref to its own object, and raises onComplete as its last act.
 */
#include "platform/core/tasks/TaskSets.h"

#include "engine/core/Log.h"

#include <list>

namespace Tasks
{

using namespace Engine;

void FuncTask::Execute()
{
    Guard([&]
    {
        func();
        // Set before onComplete, so that a listener asking isDone() hears true.
        hasRun = true;
        onComplete();
    });
}

Routine EnumerableTask(Ref<ITask> task)
{
    Guard([&] { task->Execute(); });
    while (!task->isDone()) co_yield {};
}

Routine SingleTask::Run(Ref<SingleTask> self)
{
    // The routine is taken out, so it runs once; a second enumerator would just raise onComplete.
    if (std::optional<Routine> routine = std::exchange(self->enumerator, std::nullopt))
        for (RoutineStack stack(std::move(*routine)); !stack.IsEmpty();)
        {
            stack.Step();
            co_yield {};
        }
    self->onComplete();
}

void Tasks::Add(Ptr<ITask> task)
{
    Guard([&] { Add(EnumerableTask(Ref(&*task))); });
}

void Tasks::Add(Ptr<Tasks> set)
{
    Guard([&]
    {
        // An empty set is reported but still added, and ends as soon as its turn comes.
        if (set->registeredTasks() == 0) Log::Error("Avoid to Register zero size tasks");
        Add(set->GetEnumerator());
    });
}

Routine SerialTasks::Run(Ref<SerialTasks> self)
{
    self->isRunning = true;
    Log::Info(fmt::format("Serialized Tasks Started, number of tasks: {}", self->registeredTasks()));
    // The entry is removed after it has ended, so registeredTasks() counts the running one too.
    // Routines added meanwhile join the end of the queue and run as well.
    for (; !self->registeredEnumerators.empty(); self->registeredEnumerators.pop_front())
        for (RoutineStack stack(std::move(self->registeredEnumerators.front())); !stack.IsEmpty();)
        {
            stack.Step();
            co_yield {};
        }
    self->isRunning = false;
    Log::Info("All Serialized Tasks Ended");
    self->onComplete();
}

Routine ParallelTasks::Run(Ref<ParallelTasks> self)
{
    self->isRunning = true;
    std::list<RoutineStack> listOfStacks;
    // All are taken at the start; what is added later is not part of this run.
    for (Routine& routine : self->registeredEnumerators) listOfStacks.emplace_back(std::move(routine), RoutineStack::Downloads::AreIgnored);
    self->registeredEnumerators.clear();
    Log::Info(fmt::format("Parallel Tasks Started, number of tasks: {}", listOfStacks.size()));
    // Ended stacks are removed after each round, so Step never meets an empty one. With three
    // routines, each moves on every third step.
    for (; !listOfStacks.empty(); listOfStacks.remove_if(std::mem_fn(&RoutineStack::IsEmpty)))
        for (RoutineStack& stack : listOfStacks)
        {
            stack.Step();
            co_yield {};
        }
    Log::Info("All Parallel Tasks Ended");
    self->isRunning = false;
    self->onComplete();
}

}
