#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "game/Prelude.h"
#include "ui_framework/SingletonComponent.h"

namespace RegularEventInvoker
{

/// The game's shared beat: once a second of game time, and when the local hour or date of the trusted clock is another than at the
/// beat before. What changed while the game did not run is not told. A listener that fails does not keep the beat from the others, or one
/// icon would stop the lives and every countdown.
///     Worker::OnDayChanged.Add(*this, &DailyIcon::Redraw);
class Worker final : public SingletonComponent<Worker>
{
public:
    // In this order.
    static inline Event<> DoEverySecond, DoEveryHour, OnDayChanged;

    static void Begin();
    /// Ends all three subscriptions of a listener.
    static void RemoveEvent(const Object& listener);

protected:
    void OnUpdate() override;

private:
    void InvokeEvent();

    double nextTick = 0;
    DateTime LastTime;
};

/// A component that hears of a new day through the importer above it, also while it is inactive itself.
class IDayChangedEvent
{
public:
    virtual void OnDayChanged() = 0;

protected:
    ~IDayChangedEvent() = default;
};

/// While it is active it tells those that were at or below its node when it first became so.
class DayChangedEventImporter final : public Component
{
    DESCRIBE(DayChangedEventImporter, Component)

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { Worker::RemoveEvent(*this); }

private:
    std::vector<Weak<IDayChangedEvent>> events;
};

}
