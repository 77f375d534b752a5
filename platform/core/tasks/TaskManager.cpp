/*
 * Puts off plain functions by wrapping them in a routine for the shared TaskRunner, or by posting
 * them to the main thread when they come from another one. A failure in an action is caught here
 * and does not reach the caller.
 */
#include "platform/core/tasks/TaskManager.h"

#include "engine/core/Threads.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/tasks/TaskRunner.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger;

// Parameters are taken by value because the routine outlives the call that made it.
static Tasks::Routine AfterYields(std::function<void()> act, int yieldCount, float secondsEach)
{
    for (int i = 0; i < yieldCount; ++i) co_yield {.seconds = secondsEach};
    Guard(act);
}

void TaskManager::DoNextFrame(std::function<void()> act, int yieldCount)
{
    TaskRunner::Instance().Run(AfterYields(std::move(act), yieldCount, 0));
}

void TaskManager::DoSecondsAfter(std::function<void()> act, float sec) { TaskRunner::Instance().Run(AfterYields(std::move(act), 1, sec)); }

// Empty when the runner is switched off, so check before awaiting.
std::optional<Task<>> TaskManager::StartCoroutine(Tasks::Routine coR) { return TaskRunner::Instance().Run(std::move(coR)); }

void TaskManager::ExecuteOnMainThread(std::function<void()> act)
{
    if (Threads::IsMain())
    {
        if (act) Guard(act);
        return;
    }
    // Counts the actions still waiting. It is atomic since any thread may add to it while the main
    // thread takes away.
    static std::atomic<int> queued = 0;
    Q7NLogger::Log("TaskComponent.ExecuteOnMainThread Registered: {0}", ++queued);
    Threads::Post([act = std::move(act)]
    {
        // Logs the count before lowering it: with two waiting, the lines show 2 and then 1.
        Q7NLogger::Log("TaskComponent.Update Trying Action: {0}", queued--);
        try
        {
            if (act) act();
        }
        catch (...)
        {
            Q7NLogger::LogWarning(fmt::format("TaskComponent.Update Exception: {0}", Describe(std::current_exception())));
        }
    });
}

}
