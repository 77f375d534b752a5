#pragma once

#include "engine/core/Event.h"
#include "platform/core/tasks/Routine.h"

// Routines put together. Each of these is made with New, and its routine keeps it alive.

namespace Tasks
{

class ITask : public Engine::Object
{
public:
    Engine::Event<> onComplete;
    virtual bool isDone() const = 0;
    virtual void Execute() = 0;
};

class FuncTask final : public ITask
{
public:
    explicit FuncTask(std::function<void()> func) : func(std::move(func)) {}
    bool isDone() const override { return hasRun; }
    void Execute() override; // it is not done when the function fails

private:
    std::function<void()> func;
    bool hasRun = false;
};

/// Executes the task and lasts until it is done.
Routine EnumerableTask(Engine::Ref<ITask> task);

class SingleTask final : public Engine::Object
{
public:
    explicit SingleTask(Routine enumerator) : enumerator(std::move(enumerator)) {}
    Engine::Event<> onComplete;
    Routine GetEnumerator() { return Run(Engine::Ref(this)); }

private:
    static Routine Run(Engine::Ref<SingleTask> self);
    std::optional<Routine> enumerator;
};

class Tasks : public Engine::Object
{
public:
    Engine::Event<> onComplete;

    void Add(Engine::Ptr<ITask> task);
    void Add(Engine::Ptr<Tasks> set);
    void Add(Routine enumerator) { registeredEnumerators.push_back(std::move(enumerator)); }
    int registeredTasks() const { return int(registeredEnumerators.size()); }
    bool IsRunning() const { return isRunning; }
    virtual Routine GetEnumerator() = 0;

protected:
    std::deque<Routine> registeredEnumerators;
    bool isRunning = false;
};

/// Each begins when the one before has ended.
class SerialTasks final : public Tasks
{
public:
    Routine GetEnumerator() override { return Run(Engine::Ref(this)); }

private:
    static Routine Run(Engine::Ref<SerialTasks> self);
};

/// Each step moves one of them, in turn.
class ParallelTasks final : public Tasks
{
public:
    Routine GetEnumerator() override { return Run(Engine::Ref(this)); }

private:
    static Routine Run(Engine::Ref<ParallelTasks> self);
};

}
