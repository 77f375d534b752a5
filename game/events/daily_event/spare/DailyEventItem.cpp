/*
 * Shows the daily event as one row of an event list and opens its main popup on a tap. A redraw
 * leaves at most one of three signs on: the lock while the player's level is too low, the weekend
 * sign on Saturday and Sunday, the timer on other days.
 */
#include "game/events/daily_event/DailyEventPopups.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/Prelude.h"

/// As a row in a list of events. It is gone for the rest of a day that is won.
class DailyEventItem final : public EventItem
{
    DESCRIBE(DailyEventItem, EventItem, lockedObject, weekendObject)

public:
    bool CanShow() const override
    {
        return DailyEvent::Instance().Today() >= DailyEvent::EventStartDate() && !DailyEvent::Instance().IsClearToday();
    }
    bool IsAvailable() const override { return DailyEvent::Instance().CanOpen(); }
    int UnlockLevel() const override { return DailyEvent::Instance().UnlockLevel; }

    void Redraw() override
    {
        // The base draws first, so that the three switches below have the last word.
        EventItem::Redraw();
        const DailyEvent::Weekday day = DailyEvent::Instance().DayOfWeek();
        const bool isWeekend = day == DailyEvent::Saturday || day == DailyEvent::Sunday;
        lockedObject->SetActive(!IsAvailableLevel());
        weekendObject->SetActive(IsAvailableLevel() && isWeekend);
        timerGo->SetActive(IsAvailableLevel() && !isWeekend);
    }
    void OnClickOpen() override
    {
        EventItem::OnClickOpen();
        PopupUtility::Show<DailyEventMainPopup>();
    }

private:
    Weak<Node> lockedObject, weekendObject;
};
REGISTER(DailyEventItem)
