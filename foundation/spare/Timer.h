#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Object.h"

namespace Q7NModule::Utility
{

/// Counts down to a moment of the device's own clock.
class Timer : public Engine::Object
{
public:
    static constexpr std::string_view Form = "yyyy/MM/dd HH:mm:ss";

    explicit Timer(Engine::DateTime destTime) : destTime(destTime) {}
    void Init(Engine::DateTime value) { destTime = value; }

    Engine::DateTime DestTime() const { return destTime; }
    std::string DestTimeString() const { return destTime.ToString(Form); }
    bool IsDone() const { return destTime <= Engine::DateTime::Now(); }
    Engine::TimeSpan Span() const { return destTime - Engine::DateTime::Now(); } // negative once it is over

    /// "02:03:04": hours, minutes and seconds without whole days.
    std::string Display() const { return DisplayByFormat("{0:d2}:{1:d2}:{2:d2}"); }
    /// The same three numbers in a format of the caller's. A damaged one is logged and gives nothing.
    std::string DisplayByFormat(std::string_view format) const;

private:
    Engine::DateTime destTime;
};

/// Timers by name, which go on after a restart.
class TimerManager
{
public:
    static void SetTimer(const std::string& key, Engine::DateTime endTime);
    static void SaveTimer(const std::string& key, const Timer& timer);
    /// Empty when there is none.
    static Engine::Ref<Timer> GetTimer(const std::string& key);
    /// As it is stored.
    static Engine::Ref<Timer> LoadTimer(const std::string& key);

private:
    static inline std::map<std::string, Engine::Ref<Timer>> cachedTimers;
};

}
