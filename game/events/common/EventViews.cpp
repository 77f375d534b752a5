#include "game/events/common/EventViews.h"

#include "game/ui/time/TextTimer.h"
#include "game/ui/tutorial/Step.h"

REGISTER(EventTile)
REGISTER(EventIcon)

/// "Finished" too when there is nothing left to earn, and for one that still owes something while the next is on.
static const ListEntry countsToTheEndOfASeason(CountdownText::Ends, "Event", [](const std::string& name)
{
    const SeasonEvent& event = SeasonEvent::Of(name);
    const SeasonPhase phase = event.Phase();
    const bool isOver = event.IsComplete() || phase == SeasonPhase::Settled || phase == SeasonPhase::Owing;
    return isOver ? TimeSpan() : event.Season.RemainTime();
});

void EventIcon::OnClick()
{
    UITutorial::SetTrigger(event + "Icon");
    const SeasonEvent& opened = SeasonEvent::Of(event);
    if (CanShowLockIcon()) opened.OpenStartPopup();
    else opened.OpenMainPopup();
}
