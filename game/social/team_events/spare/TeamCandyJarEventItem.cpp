/*
 * Shows the team event as a row in a list, locked, running or finished. What the row shows is read
 * from TeamCandyJarHelper on redraw, so a change there appears with the next Redraw.
 */
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/Prelude.h"
#include "game/social/team_events/TeamCandyJarHelper.h"

namespace Custom
{

/// As a row in a list of events.
class TeamCandyJarEventItem final : public EventItem
{
    DESCRIBE(TeamCandyJarEventItem, EventItem, lockedObject, normalText, finishedText)

public:
    bool IsAvailable() const override { return TeamCandyJarHelper::Manager().State().HasData(); }
    int UnlockLevel() const override { return TeamCandyJarHelper::UnlockLevel; }

    void Redraw() override
    {
        EventItem::Redraw();
        lockedObject->SetActive(!IsAvailable());
        // Needs the base redraw to have run, as it replaces the text. When IsAvailableLevel does
        // not hold, the text stays as the base left it.
        if (!IsAvailable() && IsAvailableLevel()) lockedMessage->SetText(Localized("It starts soon!"));
        finishedText->SetActive(TeamCandyJarHelper::IsNeedEndEvent());
        normalText->SetActive(!TeamCandyJarHelper::IsNeedEndEvent());
    }

    void OnClickOpen() override
    {
        EventItem::OnClickOpen();
        TeamCandyJarHelper::OnClickIcon();
    }

private:
    Weak<Node> lockedObject, normalText, finishedText;
};
REGISTER(TeamCandyJarEventItem)

}
