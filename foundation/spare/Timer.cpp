/*
 * Keeps countdown timers in a map and their end times as text in the store. SetTimer updates both;
 * GetTimer asks the map first and reads the store only for a key that is not there.
 */
#include "foundation/spare/Timer.h"

#include "engine/core/Format.h"
#include "engine/store/Store.h"

namespace Q7NModule::Utility
{

using Engine::DateTime, Engine::Ref, Engine::Store;

std::string Timer::DisplayByFormat(std::string_view format) const
{
    // Taken once, so that the three numbers belong to the same moment.
    const Engine::TimeSpan span = Span();
    return Engine::Guard([&] { return Engine::Format(format, span.Hours(), span.Minutes(), span.Seconds()); });
}

void TimerManager::SetTimer(const std::string& key, DateTime endTime)
{
    Ref<Timer>& timer = cachedTimers[key];
    // An existing timer is changed in place, so whoever holds it sees the new end.
    if (timer) timer->Init(endTime);
    else timer = Engine::New<Timer>(endTime);
    SaveTimer(key, *timer);
}

void TimerManager::SaveTimer(const std::string& key, const Timer& timer) { Store::Main().SetString(key, timer.DestTimeString()); }

Ref<Timer> TimerManager::GetTimer(const std::string& key)
{
    const auto found = cachedTimers.find(key);
    return found == cachedTimers.end() ? LoadTimer(key) : found->second;
}

Ref<Timer> TimerManager::LoadTimer(const std::string& key)
{
    const std::string text = Store::Main().GetString(key);
    auto time = DateTime::ParseExact(text, Timer::Form);
    // Text in another form than SaveTimer writes gets a second try.
    if (!time) time = DateTime::Parse(text);
    return time ? Engine::New<Timer>(*time) : nullptr;
}

}
