/*
 * Owns the program's one hang detector, starts it after the first scene and keeps its timeout in
 * seconds, while the detector itself takes milliseconds.
 */
#include "foundation/utility/Watchdog.h"

#include "engine/core/Program.h"
#include "engine/store/Folders.h"

namespace Orlath
{

using namespace Engine;

static const AtStart start(StartStage::AfterFirstScene, [] { Watchdog::Start(HangDetector::Local(Folders::Data() / "hang.txt")); });

void Watchdog::Start(std::unique_ptr<HangDetector> detector)
{
    if (watchdog) return;
    watchdog = std::move(detector);
    // Before the start, which reads the timeout kept here: 9 seconds become 9000.
    KeepTimeout(DefaultTimeout);
    watchdog->Start(Milliseconds(timeout));
    Log::Info("[Watchdog] ANR Watchdog started.");
}

void Watchdog::KeepTimeout(float value)
{
    Log::Info(fmt::format("[Watchdog] Timeout set to {:.2f}s", value));
    timeout = value;
}

float Watchdog::Timeout()
{
    if (!watchdog) Log::Error("[Watchdog] Not started.");
    return timeout;
}

void Watchdog::SetTimeout(float value)
{
    if (!watchdog) return Log::Error("[Watchdog] Not started.");
    // A change of 0.01 seconds or less does not reach the detector.
    if (std::abs(value - timeout) <= 0.01f) return;
    watchdog->SetTimeout(Milliseconds(value));
    KeepTimeout(value);
}

bool Watchdog::TryGetStacktrace(std::string& stacktrace)
{
    // Overwrites the caller's text even without a detector, so old text is not taken for a trace.
    stacktrace = watchdog ? watchdog->Stacktrace() : "";
    return !stacktrace.empty();
}

}
