#include "game/events/common/EventViews.h"

REGISTER(EventCountdown)
REGISTER(EventTile)
REGISTER(EventIcon)

void EventIcon::OnClick()
{
    const SeasonEvent& opened = SeasonEvent::Of(event);
    if (CanShowLockIcon()) opened.OpenStartPopup();
    else opened.OpenMainPopup();
}
