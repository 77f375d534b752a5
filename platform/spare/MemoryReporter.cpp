/*
 * Registers a single listener with the Android plugin and logs the process's memory beside that of
 * the phone whenever it is called.
 */
#include "platform/spare/MemoryReporter.h"

#include "engine/device/Phone.h"
#include "foundation/logging/Q7NLogger.h"

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Assertion;

void MemoryReporter::StartReporting()
{
    // Keeps the listener alive and also serves as the mark that reporting has begun.
    static std::shared_ptr<MemoryReporter> mr;
    if (mr) return Log::Warning("MemoryReporter aleady running...");
    mr = std::make_shared<MemoryReporter>();
    Guard([]
    {
        // Set before the listener is registered, since onTrimMemory reads it and may come on
        // another thread.
        mr->systemMemory = Phone::Get().SystemMemory();
        AndroidPlugin::Get().SetListener(mr);
    });
}

void MemoryReporter::onTrimMemory(int level, const std::string& pss)
{
    // Neither check ends the method, so the line is written even for odd values.
    Assertion::Check(level >= 0, "MemoryReporter.onTrimMemory level instance is less than 0");
    Assertion::Check(!pss.empty(), "MemoryReporter.onTrimMemory pss instance is null or empty");
    Log::Info(fmt::format("MemoryReporter.OnTrimMemory({0}) : {1}mb", level, fmt::format("{0}/{1}", pss, systemMemory)));
}

}
