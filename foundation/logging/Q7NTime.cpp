/*
 * Keeps one stopwatch that can be paused: counted holds the seconds of the finished runs, and
 * Source minus startedAt those of the present one. UnscaledTime publishes the sum in
 * Engine::Reports::Clock, and a thread of its own repeats that while the watch runs and sleeps
 * while it is paused. The mutex guards the variables of the stopwatch.
 */
#include "foundation/logging/Q7NTime.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "foundation/logging/Q7NLogger.h"

#include <condition_variable>
#include <mutex>
#include <thread>

namespace Q7NPlatform::Diagnostics
{

namespace
{

std::mutex mutex;
std::condition_variable_any resumed;
double counted = 0; // seconds, until the stopwatch was last started
double startedAt = 0;
// isUsed tells a watch that was never started from a paused one; only the former may be started by
// a reading.
bool isRunning = false, isUsed = false;

void Start()
{
    // Source is asked before the flags are set, so a watch whose start failed does not count as
    // running.
    startedAt = Q7NTime::Source();
    isRunning = isUsed = true;
}

/// Guard and Task compare the last reading; this one keeps it fresh even while a long call holds up the main thread.
void ReadTenTimesASecond(std::stop_token stop)
{
    while (!stop.stop_requested())
    {
        Q7NTime::UnscaledTime();
        std::unique_lock lock(mutex);
        resumed.wait(lock, stop, [] { return isRunning; });
        // The predicate is never true, so only the 100 ms or a request to stop end this wait.
        resumed.wait_for(lock, stop, std::chrono::milliseconds(100), [] { return false; });
    }
}

class PauseListener final : public Engine::Component
{
    void OnPause(bool isPaused) override { Q7NTime::UpdateStopwatch(isPaused); }
};

const Engine::AtStart reads(Engine::StartStage::BeforeSplash, [] { static const std::jthread reader(ReadTenTimesASecond); });
const Engine::AtStart listens(Engine::StartStage::AfterFirstScene, Q7NTime::ListenForPauses);

}

double Q7NTime::SteadySeconds() { return Engine::Monotonic::MachineSeconds(); }

float Q7NTime::UnscaledTime()
{
    try
    {
        std::lock_guard lock(mutex);
        if (!isUsed) Start();
        // With 5 seconds counted and a start at 100 this gives 8 at 103. A pause at that moment
        // moves the 3 into counted, and it stays at 8 until the app is resumed.
        Engine::Reports::Clock = float(counted + (isRunning ? Source() - startedAt : 0));
    }
    catch (const std::exception& failure)
    {
        {
            // The lock of the try block is already released here, so the mutex can be taken again.
            // The inner block frees it before the warning goes out, as a listener may ask for the
            // time.
            std::lock_guard lock(mutex);
            counted = 0;
            isRunning = false;
            isUsed = true;
            Engine::Reports::Clock = 0;
        }
        Q7NLogger::LogWarning(fmt::format("Error retrieving unscaled time: {}", failure.what()));
    }
    return Engine::Reports::Now();
}

void Q7NTime::UpdateStopwatch(bool isPaused)
{
    std::lock_guard lock(mutex);
    if (isPaused && isRunning)
    {
        counted += Source() - startedAt;
        isRunning = false;
    }
    else if (!isPaused && !isRunning) Start();
    resumed.notify_all();
}

void Q7NTime::ListenForPauses()
{
    const Engine::Ref<Engine::Node> node = Engine::Node::Create("Q7NTime");
    node->Add<PauseListener>();
    Engine::Scenes::Keep(*node);
}

}
