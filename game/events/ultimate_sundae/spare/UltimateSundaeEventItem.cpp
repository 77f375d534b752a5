#include "game/events/ultimate_sundae/UltimateSundae.h"
#include "game/events/ultimate_sundae/UltimateSundaePopup.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/lobby/NextToPlay.h"
#include "game/Prelude.h"

/// As a row in a list of events.
class UltimateSundaeEventItem final : public EventItem
{
    DESCRIBE(UltimateSundaeEventItem, EventItem, lockGo, nextSeasonTimerGo)

public:
    bool CanShow() const override { return Sundae().IsShown() || Sundae().TimeLeft() > TimeSpan(); }
    bool IsAvailable() const override { return IsAvailableLevel() && Sundae().IsShown(); }
    int UnlockLevel() const override { return Sundae().UnlockLevel; }

    void Redraw() override
    {
        EventItem::Redraw();
        lockGo->SetActive(!IsAvailableLevel());
        nextSeasonTimerGo->SetActive(IsAvailableLevel() && !IsAvailable());
    }
    void OnClickOpen() override
    {
        EventItem::OnClickOpen();
        PopupUtility::Show<UltimateSundaePopup>({}, [self = Weak<UltimateSundaeEventItem>(this)](bool wantsToPlay)
        {
            if (self) self->Redraw();
            if (wantsToPlay) NextToPlay::ShowReadyPopupAtIcon();
        });
    }

private:
    Weak<Node> lockGo, nextSeasonTimerGo;
};
REGISTER(UltimateSundaeEventItem)
