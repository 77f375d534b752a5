#pragma once

#include "engine/scene/Component.h"
#include "platform/core/tasks/Routine.h"

#include <list>

namespace Vorteq
{

/// Hosts the shared runner's routines. Managed ones get a step before each physics step.
class TaskComponent final : public Engine::Component
{
public:
    bool paused = false;

    void StartCoroutineManaged(Tasks::Routine task);
    const Engine::Cancellation::Token& UntilStopped() const { return routines.GetToken(); }
    void StopAllCoroutines();

private:
    void OnEnabled() override { StepManaged().Start(); }
    void OnDestroyed() override { StopAllCoroutines(); }
    Engine::Task<> StepManaged();

    std::list<Tasks::RunningRoutine> enumerators;
    Engine::Cancellation routines;
};

/// Runs routines that belong to no scene.
class TaskRunner
{
public:
    static TaskRunner& Instance();

    /// A step a frame, the first one inside this call. Nothing, and a warning, while the runner is switched off.
    std::optional<Engine::Task<>> Run(Tasks::Routine task, std::source_location where = std::source_location::current());
    static void RunSync(Tasks::Routine task); // all steps inside this call

    void RunManaged(Tasks::Routine task);
    void PauseManaged() { runner->paused = true; }
    void ResumeManaged() { runner->paused = false; }

    void Stop(); // all but the managed ones
    void Destroy();

private:
    void InitInstance();
    bool Activate();

    Engine::Weak<TaskComponent> runner;
    bool isInitialized = false;
};

}
