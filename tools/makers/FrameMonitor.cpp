/*
 * Shows and hides the frame monitor and measures what it displays. SetActivation makes the node
 * from a template or destroys it, and the weak pointer to it is the one record of whether it is
 * on. OnUpdate gathers frames for at least a second, writes the text and begins again.
 */
#include "tools/makers/FrameMonitor.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/device/Memory.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "game/analytics/LogHelper.h"
#include "game/data/Define.h"

using namespace Engine;

REGISTER(CustomFrameMonitorController)

/// Once, as soon as it is known that he is a tester: who hides it later has hidden it.
static const AtStart showsTheFrameMonitor(StartStage::BeforeSplash, []
{
    Vorteq::Profile::OnCompleteSetUserLv.Add([]
    {
        // The exchange comes last in the test, so a call made before he is known as a tester does
        // not use up the one start.
        static bool hasStarted = false;
        if (!Define::IsTesting() || std::exchange(hasStarted, true)) return;
        if (CustomFrameMonitorController::IsAlwaysActivate().get()) CustomFrameMonitorController::SetActivation(true);
    });
});

Q7NModule::Fennix::PanelValue<bool> CustomFrameMonitorController::IsAlwaysActivate()
{
    return Q7NModule::Fennix::PanelValue<bool>::Stored("FRAME_MONITOR_ALWAYS_ACTIVATE");
}

void CustomFrameMonitorController::SetActivation(bool isActive)
{
    // Also makes sure that there is something to destroy when it is switched off.
    if (isActive == IsActive()) return;
    if (isActive && !Define::IsTesting())
        return LogHelper::SendAssertLog("CustomFrameMonitorController.SetActivation", "the frame monitor is for testers only");
    if (!isActive) return std::exchange(shown, nullptr)->GetNode().Destroy();
    const Ref<Node> node = Template::Named("FrameMonitor")->Make();
    Scenes::Keep(*node);
    shown = node->Get<CustomFrameMonitorController>();
}

void CustomFrameMonitorController::OnUpdate()
{
    if (!Define::IsTesting()) return SetActivation(false);
    const double now = Monotonic::Seconds();
    // At the first frame last is still 0 and there is no gap to measure. It is not reset with the
    // others, so a gap across two periods counts too.
    if (last > 0) longest = std::max(longest, now - last);
    last = now;
    ++frames;
    // With 60 frames in 1.2 seconds it shows 50 fps: the division is by the real length of the
    // period, not by one second.
    if (now - begun < 1) return;
    text->SetText(
        fmt::format("{:.0f} fps, slowest {:.0f} ms\n{} MB", frames / (now - begun), longest * 1000, Memory::AllocatedBytes() >> 20));
    begun = now;
    frames = 0;
    longest = 0;
}
