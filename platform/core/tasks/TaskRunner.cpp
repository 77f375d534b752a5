/*
 * Drives routines from one shared component. Ordinary ones become engine tasks bound to a token
 * that Stop cancels; managed ones sit in a list that StepManaged walks before each physics step,
 * and Stop leaves them alone. Instance finds or makes the host on first use and again after
 * Destroy.
 */
#include "platform/core/tasks/TaskRunner.h"

#include "engine/core/Clock.h"
#include "engine/scene/Scene.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/tasks/TaskSets.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger;

static Task<> StepEachFrame(Tasks::Routine routine, Cancellation::Token token)
{
    for (Tasks::Yield& yielded : routine)
    {
        // A failure in the nested routine is thrown on into this one. A download is merely waited
        // for until it is done, so its failure does not end the routine.
        if (yielded.nested) co_await StepEachFrame(std::move(*yielded.nested), token).OrThrow();
        else if (yielded.download) co_await Frame.Until([download = *yielded.download] { return download.IsDone(); }, token);
        else co_await Frame.Delay(yielded.seconds, token);
    }
}

void TaskComponent::StartCoroutineManaged(Tasks::Routine task)
{
    enumerators.emplace_back(New<Tasks::SingleTask>(std::move(task))->GetEnumerator());
}

// Cancels the token the running routines hold and puts a fresh one in its place, so that later
// ones can start.
void TaskComponent::StopAllCoroutines() { routines.Renew(); }

Task<> TaskComponent::StepManaged()
{
    const Cancellation::Token token = WhileEnabled();
    while (true)
    {
        co_await Frame.Next(FramePhase::Fixed, token);
        // Guard yields null for a routine that fails as well as for one that has ended, so both
        // leave the list and the others still get their step.
        if (!paused) enumerators.remove_if([](Tasks::RunningRoutine& routine) { return !Guard([&] { return routine.MoveNext(); }); });
    }
}

TaskRunner& TaskRunner::Instance()
{
    static TaskRunner instance;
    if (!instance.isInitialized) instance.InitInstance();
    return instance;
}

void TaskRunner::InitInstance()
{
    Ref<Node> host(Scenes::Active().Root().FindBelow("TaskRunner"));
    // A node already on its way out would take the new component with it, so another is made.
    if (!host || host->IsBeingDestroyed())
    {
        host = Node::Create("TaskRunner");
        Scenes::Keep(*host);
    }
    runner = &host->Add<TaskComponent>();
    isInitialized = true;
}

// A host node that was switched off is switched on again, but a disabled component is respected
// and means false.
bool TaskRunner::Activate()
{
    if (!runner || !runner->IsEnabled()) return false;
    runner->GetNode().SetActive(true);
    return true;
}

std::optional<Task<>> TaskRunner::Run(Tasks::Routine task, std::source_location where)
{
    if (Activate()) return StepEachFrame(std::move(task), runner->UntilStopped());
    Q7NLogger::LogWarning(fmt::format("TaskRunner._runner is null?. Run Failed : {0}", PlainName(where)));
    return std::nullopt;
}

// What is yielded is discarded: seconds, downloads and nested routines do not hold the loop up.
void TaskRunner::RunSync(Tasks::Routine task)
{
    for (Tasks::RunningRoutine running(std::move(task)); running.MoveNext();)
    {}
}

void TaskRunner::RunManaged(Tasks::Routine task)
{
    if (Activate()) runner->StartCoroutineManaged(std::move(task));
}

void TaskRunner::Stop()
{
    if (runner) runner->StopAllCoroutines();
}

// Clearing isInitialized is what makes the next Instance() build a new host.
void TaskRunner::Destroy()
{
    Stop();
    if (runner) runner->GetNode().Destroy();
    runner = nullptr;
    isInitialized = false;
}

}
