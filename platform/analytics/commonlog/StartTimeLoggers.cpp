/*
 * Takes two measurements of the start, each sent at most once in a run. The first hooks the scene
 * event before the splash and logs at the first scene it hears of. The second counts the run in
 * its constructor, registers itself with the event sender and logs when SendLog is called. Both
 * read the same monotonic clock.
 */
#include "platform/analytics/commonlog/StartTimeLoggers.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/analytics/core/AnalyticsHelper.h"
#include "platform/core/Platform.h"
#include "ui_framework/SceneEvents.h"

namespace Q7NModule::CommonLog
{

using Q7NPlatform::AnalyticsBase::AnalyticsHelper;
using Q7NPlatform::Diagnostics::Q7NLogger;

static const Engine::AtStart timesTheBoot(Engine::StartStage::BeforeSplash, BootTimeLogger::RegisterEvent);

void BootTimeLogger::RegisterEvent()
{
    // Consent is looked at only here, so terms agreed later in this run come too late for the boot
    // event.
    if (!Vorteq::Platform::IsTOSAgreed()) return;
    Q7NLogger::Log("BootTimeLogger.RegisterEvent");
    SceneBase::GameSceneEvent::OnDidEnter.Add(OnDidEnter);
}

void BootTimeLogger::OnDidEnter()
{
    if (hasEnteredFirstScene) return;
    // The second figure is rounded to milliseconds: 3.14159 becomes 3141.59, then 3142, then
    // 3.142.
    const float bootTime = float(Engine::Monotonic::Seconds()), analyticsTime = float(std::round(Engine::Frame.RealTime * 1000) / 1000);
    Q7NLogger::Log("BootTimeLogger.OnDidEnter: {0}, {1}", bootTime, analyticsTime);
    AnalyticsHelper::LogEvent(Constants::BootTimeEventName, {bootTime, analyticsTime});
    Engine::Store::Main().SetFloat("boottime", bootTime);
    hasEnteredFirstScene = true;
}

LoadingTimeLogger::LoadingTimeLogger()
{
    // Counted here rather than in SendLog, so a run whose event is held back by a pause still
    // counts.
    Engine::Store::Main().SetInt(totalRunCountKey, Engine::Store::Main().GetInt(totalRunCountKey) + 1);
    dailyRunCounter.Add();
    CommonLogEventSender::Register(*this);
}

void LoadingTimeLogger::SendLog()
{
    Q7NLogger::Log("<color=orange> Q7NModule.CommonLog.LoadingTimeLogger.SendLog:: hasBeenPaused : {0}, hasBeenSent : {1} </color>",
                   hasBeenPaused ? "True" : "False", hasBeenSent ? "True" : "False");
    // One pause silences this logger for good, because hasBeenPaused is never set back; the time
    // away would otherwise be in the figure.
    if (hasBeenPaused || hasBeenSent) return;
    AnalyticsHelper::LogEvent(Constants::LoadingTimeEventName,
                              {Engine::Store::Main().GetInt(totalRunCountKey), dailyRunCounter.Get(), float(Engine::Monotonic::Seconds())});
    hasBeenSent = true;
}

}
