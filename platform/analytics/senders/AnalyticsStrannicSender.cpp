/*
 * Turns each event into a finished query, puts it in the memory queue and leaves the rest to a
 * dispatcher that works through the queue on its own. The dispatcher is made once, by the first
 * event that finds a network; what was logged before waits in the queue for it. The session event
 * is also sent directly.
 */
#include "platform/analytics/senders/AnalyticsStrannicSender.h"

#include "engine/device/Phone.h"
#include "foundation/config/Configuration.h"
#include "foundation/logging/Q7NLogger.h"

namespace Q7NPlatform::AnalyticsStrannic
{

using namespace AnalyticsBase;
using Diagnostics::Q7NLogger;

std::string AnalyticsStrannicSender::SkiverLogUrl()
{
    return Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("SkiverLog_Url", "");
}

void AnalyticsStrannicSender::SendLog(const std::string& eventName, EventParameters eventParameters, ANALYTICS_TYPE)
{
    if (eventName.empty()) return Q7NLogger::LogError("AnalyticsStrannicSender.SendLog eventName is null or empty");
    const auto record = SkiverlogDataBuilder::TryCreateStrannicLogSavingData(eventName, eventParameters.ToStringDictionary());
    if (!record) return;
    // Queued before the network is looked at, so that an event logged offline goes out with a
    // later batch.
    database->Insert(*record);
    Q7NLogger::Log("AnalyticsStrannicSender.QueueLog::LogData -{0} [{1}] {2}| {3} params", eventName, record->TimeStamp.ToString(),
                   record->LogSchemaId, record->Log.size());

    if (!dispatcher)
    {
        if (Engine::Phone::Get().InternetReachability() == Engine::NetworkReachability::NotReachable) return;
        Q7NLogger::Log("AnalyticsStrannicSender.QueueLog::dispatcher initialized - start to dispatching");
        // firstPace brings along the settings made while there was no dispatcher.
        dispatcher = Engine::New<SkiverlogDispatcher>(SkiverLogUrl(), *database, *dataBuilder, firstPace);
        dispatcher->Start().Start();
    }
    // There may be no frame after a session's end.
    if (eventName == Constants::SESSION_EVENT) dispatcher->SendLogImmediately(*record);
}

}
