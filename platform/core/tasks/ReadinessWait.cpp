/*
 * Polls a condition once a second until it holds or the looks run out, and logs each stage.
 */
#include "platform/core/tasks/ReadinessWait.h"

#include "engine/core/Clock.h"
#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::Core
{

Engine::Task<bool> WaitForReadiness(std::string name, std::string nameOnTimeout, std::function<bool()> isReady)
{
    using Diagnostics::Q7NLogger;
    // Fifteen looks with a second after each make 15 seconds until false. A condition that comes
    // true in the last second goes unseen.
    constexpr int looks = 15;
    Q7NLogger::Log(name);
    for (int count = 0; count < looks; ++count)
    {
        if (isReady())
        {
            Q7NLogger::Log("{} : wait complete", name);
            co_return true;
        }
        Q7NLogger::Log("{} : wait ..", name);
        co_await Engine::Frame.Delay(1);
    }
    Q7NLogger::Log("--------------------- {} : timeout !!", nameOnTimeout);
    co_return false;
}

}
