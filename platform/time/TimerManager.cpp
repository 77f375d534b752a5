/*
 * Runs countdowns against the server's clock and tells listeners when one is added, is running or
 * has ended. The countdowns live in the data source and are read from it anew at each use, while
 * the listeners live only in memory. Initialize has to come before any call that reads, begins or
 * removes a countdown. Listeners are queued and join or leave in Tick, so a callback can add or
 * remove some without changing the lists being walked.
 */
#include "platform/time/TimerManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "platform/time/ServerTime.h"

namespace Q7NModule::TimeUtility
{

using namespace Engine;

static DateTime TrustedNow() { return ServerTime::Instance().GetServerTime(false); }

// Call this once, as each call starts another endless loop.
void TimerManager::Initialize(Ref<ITimerDataSource> source)
{
    dataSource = std::move(source);
    UpdateLoop().Start();
}

int TimerManager::AddListener(TimerType type, TimerEventType eventType, Callback callback)
{
    // Keys start at 1 and are shared by all types, so a key names one listener, but its removal
    // still needs the type it was added under.
    willAddListeners.emplace_back(int(type), TimerListener{++listenerKey, eventType, std::move(callback)});
    return listenerKey;
}

bool TimerManager::IsRunning(TimerType type)
{
    const std::optional<Countdown> stored = Stored(int(type));
    if (!stored) return false;
    if (stored->Holds(TrustedNow())) return true;
    RemoveTimer(type);
    return false;
}

void TimerManager::AddTimerSecond(TimerType type, int64_t seconds)
{
    const DateTime now = TrustedNow();
    const std::optional<Countdown> stored = Stored(int(type));
    // A countdown from 10:00 to 10:30 that is given 600 seconds runs from 10:00 to 10:40. One that
    // has ended starts now and lasts 600 seconds.
    const Countdown from = stored && stored->Holds(now) ? *stored : Countdown{now, now};
    Begin(int(type), {from.start, from.end.AddSeconds(double(seconds))});
}

void TimerManager::AddTimer(TimerType type, DateTime endTime)
{
    const std::optional<Countdown> stored = Stored(int(type));
    // An unchanged end is neither announced nor saved, so repeating the call does not make
    // TimerEnd fire again.
    if (stored && stored->end == endTime) return;
    // An earlier end is only logged; it still replaces the stored one.
    if (stored && endTime < stored->end)
        Log::Warning(fmt::format("AddTimer {} savedTime({}) is longer than passedTime({})", type.ToString(), stored->end.ToString(),
                                 endTime.ToString()));
    Begin(int(type), {stored ? stored->start : TrustedNow(), endTime});
}

DateTime TimerManager::GetEndTime(TimerType type) { return Stored(int(type)).value_or(Countdown()).end; }

std::optional<TimerManager::Countdown> TimerManager::Stored(int kind)
{
    Countdown countdown;
    return dataSource->GetTimer(kind, countdown.start, countdown.end) ? std::optional(countdown) : std::nullopt;
}

void TimerManager::Begin(int kind, Countdown countdown)
{
    if (std::vector<TimerListener>* listeners = listenersDict.Find(kind))
        for (TimerListener& listener : *listeners)
        {
            // Each new beginning or extension arms the end event again.
            listener.isEventInvoked = false;
            if (listener.eventType == TimerEventType::TimerAdded) Guard([&] { listener.callback(countdown.start, countdown.end); });
        }
    dataSource->SaveTimer(kind, countdown.start, countdown.end);
}

Task<> TimerManager::UpdateLoop()
{
    while (true)
    {
        Guard([] { Instance().Tick(); });
        co_await Frame.Delay(0.333);
    }
}

void TimerManager::Tick()
{
    // Removals come first, so a listener taken off since the last tick is not called in this one.
    // Additions come last, so a new listener is first looked at in the next tick.
    ApplyRemovals();
    const DateTime now = TrustedNow();
    for (auto& [kind, listeners] : listenersDict)
    {
        const std::optional<Countdown> stored = Guard([&] { return Stored(kind); });
        if (!stored) continue;
        // The flag is set before the calls because a callback may reach Begin, which clears it.
        // Setting it afterwards would undo that, and the new countdown's end would go unheard.
        std::vector<Callback> due; // one of them may begin the countdown anew, for all
        for (TimerListener& listener : listeners)
        {
            const bool hearsRunning = listener.eventType == TimerEventType::TimerRunning && stored->Holds(now);
            // Holds includes the end itself, so at that very instant the countdown still runs and
            // its end is heard only later.
            const bool hearsEnd = listener.eventType == TimerEventType::TimerEnd && stored->end < now && !listener.isEventInvoked;
            if (hearsEnd) listener.isEventInvoked = true;
            if (hearsRunning || hearsEnd) due.push_back(listener.callback);
        }
        for (const Callback& call : due) Guard([&] { call(stored->start, stored->end); });
    }
    for (auto& [kind, listener] : std::exchange(willAddListeners, {})) listenersDict[kind].push_back(std::move(listener));
}

void TimerManager::ApplyRemovals()
{
    for (const auto& [kind, key] : std::exchange(willRemoveListeners, {}))
    {
        if (std::vector<TimerListener>* listeners = listenersDict.Find(kind))
            std::erase_if(*listeners, [&](const TimerListener& listener) { return listener.key == key; });
        // A listener that was added and removed before a tick is still in the queue and has to be
        // dropped there.
        std::erase_if(willAddListeners, [&](const auto& queued) { return queued.first == kind && queued.second.key == key; });
    }
}

void TomorrowTimerListener::operator()(DateTime, DateTime) const
{
    // At 22:00 local time on 10 May this sets the end to 00:00 on 11 May, converted to universal
    // time. The ended countdown is normally still stored, so its start is kept.
    TimerManager::Instance().AddTimer(type, TrustedNow().ToLocalTime().Date().AddDays(1).ToUniversalTime());
}

}
