#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/OrderedMap.h"
#include "engine/core/Task.h"
#include "foundation/utility/EnumAlt.h"
#include "platform/core/Singleton.h"

#include <functional>

namespace Q7NModule::TimeUtility
{

/// A kind of countdown. Features name their own; the number is the key under which it is stored.
struct TimerType : Utility::EnumAlt<TimerType>
{
    using EnumAlt::EnumAlt;
};

enum class TimerEventType {
    TimerAdded, // also extended; before it is stored
    TimerRunning, // three times a second
    TimerEnd // once
};

class ITimerDataSource : public virtual Engine::Object
{
public:
    virtual bool GetTimer(int key, Engine::DateTime& start, Engine::DateTime& end) = 0;
    virtual void SaveTimer(int key, Engine::DateTime start, Engine::DateTime end) = 0;
    virtual void ClearTimer(int key) = 0;
};

/// Countdowns on the server's clock, which outlive the program in the app's data source.
class TimerManager : public Singleton<TimerManager>
{
public:
    using Callback = std::function<void(Engine::DateTime start, Engine::DateTime end)>;

    void Initialize(Engine::Ref<ITimerDataSource> source);

    /// Both take effect with the next tick, and may be called before Initialize and from a callback.
    int AddListener(TimerType type, TimerEventType eventType, Callback callback);
    void RemoveListener(TimerType type, int key) { willRemoveListeners.emplace_back(int(type), key); }

    /// Clears a countdown that has ended or not yet begun.
    bool IsRunning(TimerType type);

    /// These extend a countdown that is running, and start any other afresh.
    void AddTimer(TimerType type, int min) { AddTimerSecond(type, int64_t(min) * 60); }
    void AddTimerSecond(TimerType type, int64_t seconds);

    /// Keeps the start that is stored.
    void AddTimer(TimerType type, Engine::DateTime endTime);

    void RemoveTimer(TimerType type) { dataSource->ClearTimer(int(type)); }
    Engine::DateTime GetEndTime(TimerType type); // the least date when there is none

private:
    struct TimerListener
    {
        int key;
        TimerEventType eventType;
        Callback callback;
        bool isEventInvoked = false;
    };
    struct Countdown
    {
        Engine::DateTime start, end;
        bool Holds(Engine::DateTime now) const { return start <= now && now <= end; }
    };

    static Engine::Task<> UpdateLoop();
    void Tick();
    void ApplyRemovals();
    std::optional<Countdown> Stored(int kind);
    void Begin(int kind, Countdown countdown);

    Engine::Ref<ITimerDataSource> dataSource;
    Engine::OrderedMap<int, std::vector<TimerListener>> listenersDict;
    int listenerKey = 0;
    std::vector<std::pair<int, TimerListener>> willAddListeners;
    std::vector<std::pair<int, int>> willRemoveListeners;
};

/// Begins a countdown anew whenever it has ended, until the player's next midnight:
///     timers.AddListener(type, TimerEventType::TimerEnd, TomorrowTimerListener{type});
struct TomorrowTimerListener
{
    TimerType type;
    void operator()(Engine::DateTime start, Engine::DateTime end) const;
};

}
