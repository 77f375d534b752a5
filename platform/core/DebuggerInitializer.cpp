/*
 * Gates two loggers behind the player's consent. Before the splash each gets its own
 * DebuggerInitializer, but both share the one isBlocked flag, which DecideOnBlocking works out
 * afresh from Platform::MayCollectData.
 */
#include "platform/core/DebuggerInitializer.h"

#include "engine/core/Program.h"
#include "engine/core/Threads.h"
#include "engine/device/Phone.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/Platform.h"
#include "platform/core/PlatformContext.h"

namespace Q7NPlatform::Core
{

using namespace Engine;
using Vorteq::Platform;

namespace
{

// Blocked until the first decision; atomic because other threads read it while the main thread
// writes.
std::atomic<bool> isBlocked = true;

void DecideOnBlocking()
{
    static bool isDeciding = false; // a failure on the way is logged, which asks again
    // A nested call finds true here and leaves at once, so the inner log line is judged by the
    // previous answer instead of recursing without end.
    if (std::exchange(isDeciding, true)) return;
    isBlocked = Guard([] { return !Platform::MayCollectData(); });
    isDeciding = false;
}

const AtStart gatesTheLoggers(StartStage::BeforeSplash, []
{
    Diagnostics::Debugger::SetDebuggerInitializer(std::make_unique<DebuggerInitializer>());
    Diagnostics::Q7NLogger::SetDebuggerInitializer(std::make_unique<DebuggerInitializer>());
    // Without this, other threads would keep the old answer until the main thread asks again.
    Platform::OnChangeConsentAgree.Add("Q7NPlatform.Core.DebuggerInitializer.DecideOnBlocking",
                                       [](Platform::CONSENT, bool) { DecideOnBlocking(); });
}, -100);

}

bool DebuggerInitializer::IsDebuggerBlocked()
{
    if (Threads::IsMain()) DecideOnBlocking();
    return isBlocked;
}

void DebuggerInitializer::Initialize()
{
    Guard([]
    {
        Phone& phone = Phone::Get();
        Log::Info(WriteJson(JsonObject{{"app_id", phone.AppIdentifier()},
                                       {"app_ver", phone.AppVersion()},
                                       {"device_model", phone.DeviceModel()},
                                       {"store_type", NameOf(Vorteq::PlatformContext::storeType())}}));
    });
}

}
