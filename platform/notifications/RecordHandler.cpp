/*
 * Decides from the recorded dates whether a one-time push has come, and keeps the list of
 * scheduled pushes for each timing.
 */
#include "platform/notifications/RecordHandler.h"

namespace Q7NModule::PushCenter
{

bool RecordHandler::GetSent(std::string_view key, Engine::DateTime now) const
{
    // The mark is written at scheduling with the due date, so its presence alone does not mean
    // sent.
    return Recorder->HasKey(SentKey(key)) && now >= Recorder->Get<Engine::DateTime>(SentKey(key));
}

void RecordHandler::SetScheduled(PushTiming timing, const std::vector<PushInfo>& infos)
{
    if (infos.empty()) Recorder->DeleteKey(ScheduledKey(timing));
    else Recorder->Set(ScheduledKey(timing), infos);
}

}
