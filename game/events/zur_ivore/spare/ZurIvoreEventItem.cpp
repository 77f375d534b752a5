/*
 * Shows the plane event as a list row. It keeps no event state of its own but asks the event
 * registered as "ZurIvore" each time; phase and completion choose the text, the lock and the
 * countdown.
 */
#include "game/data/EventStanding.h"
#include "game/events/common/LadderEvent.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/Prelude.h"
#include "game/ui/time/TextTimer.h"

/// The flight as a row in a list of events.
class ZurIvoreEventItem final : public EventItem
{
    DESCRIBE(ZurIvoreEventItem, EventItem, lockedObject)

public:
    bool CanShow() const override
    {
        // With levels left, the row also stays between flights. After the last level it shows only
        // during an unfinished flight, as no other would follow.
        const bool isOnOrToCome = IsAvailable() || !LevelEpisodeData::IsAllClear();
        return isOnOrToCome && !EventStanding::HasTrophies && Flight().Season.Current();
    }
    bool IsAvailable() const override { return Flight().Phase() == SeasonPhase::Running && !Flight().IsComplete(); }
    int UnlockLevel() const override { return 26; } // the row's own: players know the flight by then

    void Redraw() override
    {
        EventItem::Redraw();
        const bool isLocked = Flight().Phase() == SeasonPhase::Locked;
        // A locked row advertises with the same text as a running flight; otherwise it speaks of
        // the next season.
        message->SetText(Localized(isLocked || IsAvailable() ? "Collect blue candies[newline]to refuel the plane!"
                                                             : "The next season[newline]will start soon!"));
        lockedObject->SetActive(isLocked);
        timerGo->SetActive(!isLocked);
    }

    void OnClickOpen() override
    {
        EventItem::OnClickOpen();
        Flight().OpenMainPopup();
    }

protected:
    void OnCreated() override
    {
        EventItem::OnCreated();
        // A completed flight has no time left to count, even if its season still runs.
        const auto left = [] { return Flight().IsComplete() ? TimeSpan() : Flight().Season.RemainTime(); };
        timerGo->GetBelow<CountdownText>(true)->CountDown(left);
    }

private:
    static const LadderEvent& Flight() { return SeasonEvent::Of<LadderEvent>("ZurIvore"); }

    Weak<Node> lockedObject;
};
REGISTER(ZurIvoreEventItem)
