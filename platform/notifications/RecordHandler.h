#pragma once

#include "foundation/records/IRecorder.h"
#include "platform/notifications/PushBase.h"

namespace Q7NModule::PushCenter
{

/// What the push module remembers from one run to the next.
class RecordHandler
{
public:
    static constexpr const char *EnabledKey = "PushCenterEnabled", *SendKeyPrefix = "PushCenterSent",
                                *ScheduledKeyPrefix = "PushCenterScheduled";

    explicit RecordHandler(Engine::Ref<Q7NModule::Recorder::IRecorder> recorder) : Recorder(std::move(recorder)) {}

    bool GetEnabled() const { return Recorder->Get(EnabledKey, true); }
    void SetEnabled(bool enabled) { Recorder->Set(EnabledKey, enabled); }

    // ---- of a push that comes only once

    bool GetSent(std::string_view key, Engine::DateTime now) const;
    void RegisterSend(std::string_view key, Engine::DateTime registeredDate) { Recorder->Set(SentKey(key), registeredDate); }
    void UnregisterSend(std::string_view key) { Recorder->DeleteKey(SentKey(key)); }

    // ---- what the phone has been given, so that a later run can take it back

    std::vector<PushInfo> GetScheduled(PushTiming timing) const { return Recorder->Get<std::vector<PushInfo>>(ScheduledKey(timing)); }
    void SetScheduled(PushTiming timing, const std::vector<PushInfo>& infos);

private:
    static std::string SentKey(std::string_view key) { return fmt::format("{}_{}", SendKeyPrefix, key); }
    static std::string ScheduledKey(PushTiming timing) { return fmt::format("{}_{}", ScheduledKeyPrefix, Engine::NameOf(timing)); }

    Engine::Ref<Q7NModule::Recorder::IRecorder> Recorder;
};

}
