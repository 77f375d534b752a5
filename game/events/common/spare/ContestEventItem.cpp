/*
 * Keeps a list button in step with its contest while it is enabled, and opens the contest on a
 * click.
 */
#include "game/events/common/spare/ContestEventItem.h"

namespace Custom
{

REGISTER(ContestEventItem)

void ContestEventItem::OnEnabled() { Ours().Changed.Add(*this, &ContestEventItem::Redraw); }
void ContestEventItem::OnDisabled() { Ours().Changed.Remove(*this); }

void ContestEventItem::Redraw()
{
    EventItem::Redraw();
    lockedObject->SetActive(!IsAvailable());
    // Only for players whose level suffices, while the tile is lacking.
    if (!IsAvailable() && IsAvailableLevel()) lockedMessage->SetText(Localized("It starts soon!"));
}

void ContestEventItem::OnClickOpen()
{
    EventItem::OnClickOpen();
    Ours().Open().Start();
}

}
