/*
 * Draws the win streak as a list row with a lock, opens the explaining popup on a click, and leads
 * a player who wants to play home to the ready popup.
 */
#include "game/events/win_streak/WinStreakHelper.h"
#include "game/events/win_streak/WinStreakPopups.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/Prelude.h"

/// As a row in a list of events.
class WinStreakEventItem final : public EventItem
{
    DESCRIBE(WinStreakEventItem, EventItem, lockGo)

public:
    // No season is involved: the level alone decides, so the lock shows exactly while the level is
    // too low.
    bool IsAvailable() const override { return IsAvailableLevel(); }
    bool IsAvailableLevel() const override { return WinStreakHelper::IsAvailableLevel(); }
    int UnlockLevel() const override { return WinStreakHelper::UnlockLevel - 1; }

    void Redraw() override
    {
        EventItem::Redraw();
        lockGo->SetActive(!IsAvailable());
    }
    void OnClickOpen() override
    {
        EventItem::OnClickOpen();
        // The row may be gone when the popup closes, so the callback holds it weakly.
        PopupUtility::Show<WinStreakPopup>({}, [self = Weak<WinStreakEventItem>(this)](bool wantsToPlay)
        {
            if (wantsToPlay && Lobby::Instance)
            {
                Lobby::Instance->GoToHome();
                NextToPlay::ShowReadyPopupAtIcon();
            }
            if (self) self->Redraw();
        });
    }

private:
    Weak<Node> lockGo;
};
REGISTER(WinStreakEventItem)
