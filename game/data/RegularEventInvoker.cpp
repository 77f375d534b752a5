/*
 * Runs the shared beat and hands day changes on to components. Begin makes the single worker,
 * which compares the clock at each beat with the beat before; importers are subscribed to it only
 * while they are enabled.
 */
#include "game/data/RegularEventInvoker.h"

#include "engine/core/Clock.h"
#include "game/data/PlayerPrefsHelper.h"

namespace RegularEventInvoker
{

REGISTER(DayChangedEventImporter)

void Worker::Begin()
{
    if (!HasInstance()) Node::Create("RegularEventWorker")->Add<Worker>();
}

void Worker::RemoveEvent(const Object& listener)
{
    for (Event<>* event : {&DoEverySecond, &DoEveryHour, &OnDayChanged}) event->Remove(listener);
}

void Worker::OnUpdate()
{
    if (Frame.Time < nextTick) return;
    // A beat less than a second late keeps the rhythm: due at 10 and run at 10.3, the next is due
    // at 11. Run at 12.5, it starts afresh and the next is due at 13.5.
    nextTick = (Frame.Time - nextTick < 1 ? nextTick : Frame.Time) + 1; // beats that were missed are not made up for
    InvokeEvent();
}

void Worker::InvokeEvent()
{
    DoEverySecond();
    const DateTime now = PlayerPrefsHelper::Now();
    // The first beat has nothing to compare with, so it reports no new hour or day.
    if (LastTime == DateTime::MinValue()) LastTime = now;
    if (now.Hour() != LastTime.Hour()) DoEveryHour();
    if (now.Date() != LastTime.Date()) OnDayChanged();
    LastTime = now;
}

void DayChangedEventImporter::OnCreated()
{
    for (IDayChangedEvent* listener : GetNode().GetAllBelow<IDayChangedEvent>(true)) events.emplace_back(listener);
}

void DayChangedEventImporter::OnEnabled()
{
    // Each handler holds its own weak reference, so a listener that was destroyed meanwhile is
    // skipped.
    for (const Weak<IDayChangedEvent>& listener : events)
        Worker::OnDayChanged.Add(*this, [listener]
        {
            if (listener) listener->OnDayChanged();
        });
}

}
