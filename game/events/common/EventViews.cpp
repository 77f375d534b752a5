#include "game/events/common/EventViews.h"

#include "game/data/SimpleSound.h"

REGISTER(EventCountdown)
REGISTER(EventTile)
REGISTER(EventIcon)

void EventIcon::OnClick()
{
    SimpleSound::Play("button_click");
    const SeasonEvent& opened = SeasonEvent::Of(event);
    if (CanShowLockIcon()) opened.OpenStartPopup();
    else opened.OpenMainPopup();
}
