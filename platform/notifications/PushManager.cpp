/*
 * Schedules the notifications that push definitions ask for and cancels them again, using Alarm
 * for the phone and RecordHandler for what must outlast the run. On-pause pushes are registered
 * when the game pauses and cancelled when it resumes; on-load ones wait for an explicit call. Each
 * info passes MayCome, gets a title, goes to Alarm, and is then recorded and announced to
 * listeners. Cancelling covers this run's infos first and then those left in the records.
 */
#include "platform/notifications/PushManager.h"

#include "engine/core/GuardEach.h"
#include "engine/device/Phone.h"
#include "foundation/records/PlayerPrefsRecorder.h"
#include "platform/notifications/Alarm.h"
#include "platform/time/ServerTime.h"

namespace Q7NModule::PushCenter
{

using Engine::DateTime, Engine::New, Engine::Ref;

DateTime IPushInitializer::Now() const { return TimeUtility::ClientTime::GetClientTime().ToLocalTime(); }

static Ref<Recorder::IRecorder> RecorderOf(const IPushInitializer& initializer)
{
    if (Ref<Recorder::IRecorder> recorder = initializer.RecordHandler()) return recorder;
    return New<Recorder::PlayerPrefsRecorder>();
}

// The Ref is copied, not moved, because RecorderOf still reads it afterwards.
PushManager::PushManager(Ref<IPushInitializer> initializer) : Initializer(initializer), records(RecorderOf(*initializer)) {}

Ref<PushManager> PushManager::Create(Ref<IPushInitializer> initializer, std::vector<Ref<Engine::Object>> events)
{
    const auto manager = New<PushManager>(std::move(initializer));
    for (const Ref<Engine::Object>& listener : events) manager->AddEvent(*listener);
    manager->ownListeners = std::move(events);
    Q7NPlatform::Base::ApplicationEventHelper::AddListener(*manager);
    // The definition lists are still empty at this point, so what is cancelled comes from the
    // records.
    manager->UnRegisterPushesOnPause(); // a game that ended in the background has come back now
    return manager;
}

PushManager::List PushManager::AllPushes() const
{
    List all;
    for (const List* list : {&PushesRegisterOnLoad, &PushesRegisterOnPause})
        for (const Ref<PushBase>& push : *list)
            if (std::ranges::none_of(all, [&](const auto& known) { return known.Get() == push.Get(); })) all.push_back(push);
    return all;
}

void PushManager::SetEnabled(bool enabled)
{
    records.SetEnabled(enabled);
    // By now pushes read as off, so this needs UnregisterAll, which does not ask GetEnabled as the
    // two separate methods do.
    if (!enabled) UnregisterAll();
    Subject().Send(&IPushEvent::OnEnabled, enabled);
}

void PushManager::OnApplicationPause(bool paused)
{
    if (paused) RegisterPushesOnPause();
    else UnRegisterPushesOnPause();
}

// ---- scheduling

void PushManager::RegisterEach(const List& pushes)
{
    if (!GetEnabled()) return;
    // One that fails must not cost the player the others.
    Engine::GuardEach(pushes, [this](const Ref<PushBase>& push) { Register(*push); });
}

bool PushManager::MayCome(const PushInfo& info) const
{
    const DateTime now = Initializer->Now();
    // A push that comes once is held back only when its recorded time has passed; while still
    // pending it may be registered again.
    if (now > info.date || (info.onlyOnce && records.GetSent(info.key, now))) return false;
    // With the defaults 22 and 9, 9:00 and 21:59 pass, while 22:00 and 8:59 do not. The end hour
    // must be below the start hour, or nothing passes.
    return info.date.Hour() >= Initializer->DoNotDisturbEndHour() && info.date.Hour() < Initializer->DoNotDisturbStartHour();
}

void PushManager::Register(PushBase& push)
{
    std::vector<PushInfo> scheduled = records.GetScheduled(push.PushTiming());
    for (PushInfo& info : push.GetPushInfos())
    {
        if (!MayCome(info)) continue;
        if (!info.title) info.title = Initializer->PushTitle();
        if (!info.title) info.title = Engine::Phone::Get().ProductName();

        Vorteq::Alarm::Register(info.key, *info.title, info.message, info.date);
        // Alarm keeps one alarm per key, so the record must not hold two either.
        std::erase_if(scheduled, [&](const PushInfo& earlier) { return earlier.key == info.key; });
        scheduled.push_back(info);
        // Written for each info, so that if a later one throws, those already handed over can
        // still be cancelled by another run.
        records.SetScheduled(push.PushTiming(), scheduled);

        push.OnRegister(info);
        Subject().Send(&IPushEvent::OnRegister, info);
        if (info.onlyOnce) records.RegisterSend(info.key, info.date);
    }
}

// ---- cancelling

void PushManager::UnRegisterPushesOnLoad()
{
    if (GetEnabled()) UnRegisterEach(PushesRegisterOnLoad, PushTiming::OnLoad);
}

void PushManager::UnRegisterPushesOnPause()
{
    if (GetEnabled()) UnRegisterEach(PushesRegisterOnPause, PushTiming::OnPause);
}

void PushManager::UnregisterAll()
{
    UnRegisterEach(PushesRegisterOnLoad, PushTiming::OnLoad);
    UnRegisterEach(PushesRegisterOnPause, PushTiming::OnPause);
}

void PushManager::UnRegisterEach(const List& pushes, PushTiming timing)
{
    for (const Ref<PushBase>& push : pushes) UnRegister(*push);
    // Read anew after the loop above, which removed its own keys. If the records hold a and b and
    // this run registered only a, then a is cancelled there and b here.
    for (const PushInfo& ofAnEarlierRun : records.GetScheduled(timing)) Cancel(ofAnEarlierRun);
    records.SetScheduled(timing, {});
}

void PushManager::UnRegister(PushBase& push)
{
    std::vector<PushInfo> scheduled = records.GetScheduled(push.PushTiming());
    for (const PushInfo& info : push.RegisteredPushes())
    {
        Cancel(info);
        std::erase_if(scheduled, [&](const PushInfo& one) { return one.key == info.key; });
    }
    records.SetScheduled(push.PushTiming(), scheduled);
    // Has to wait until the loop is done, as it clears the very vector that the loop walks.
    push.OnUnRegisterAll();
}

void PushManager::Cancel(const PushInfo& info)
{
    Vorteq::Alarm::Unregister(info.key);
    Subject().Send(&IPushEvent::OnUnregister, info);
    // Cancelled before its time, a one-time push has not been seen, so its mark goes and it may be
    // scheduled again. Due at 12:00, it loses the mark at 11:00 but keeps it at 13:00.
    if (info.onlyOnce && !records.GetSent(info.key, Initializer->Now())) records.UnregisterSend(info.key);
}

}
