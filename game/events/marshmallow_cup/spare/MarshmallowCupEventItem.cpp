/*
 * Draws the cup as a list row that is open while the cup has the map and locked otherwise. Redraw
 * switches timer, lock and texts by the same test, and a tap leads to the home tab and then to the
 * cup's main popup.
 */
#include "game/app/ConstantText.h"
#include "game/events/marshmallow_cup/MarshmallowCup.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/Prelude.h"

/// The cup as a row in a list of events.
class MarshmallowCupEventItem final : public EventItem
{
    DESCRIBE(MarshmallowCupEventItem, EventItem, lockedObject)

public:
    bool IsAvailable() const override { return Cup().NowPlaying(); }
    int UnlockLevel() const override { return LevelEpisodeData::MaxLevel(); }

    void Redraw() override
    {
        using enum Const::ConstantTextKey;
        message->SetText(Const::Text::GetLocalizedString(MarshmallowCupEventItemJoined));
        timerGo->SetActive(IsAvailable());
        lockedObject->SetActive(!IsAvailable());
        // A player who has reached the level reads that the event starts soon; others read which
        // level they need.
        lockedMessage->SetText(IsAvailableLevel() ? Const::Text::GetLocalizedString(EventStartSoon)
                                                  : Format(Const::Text::GetLocalizedString(EventItemLocked), UnlockLevel()));
        SetButtonEnable();
    }

    void OnClickOpen() override
    {
        EventItem::OnClickOpen();
        OpenPopup().Start();
    }

protected:
    int CalculateDrawOrder() override { return IsAvailable() ? 1 : EventItem::CalculateDrawOrder(); }

private:
    static Task<> OpenPopup()
    {
        // The popup waits until the change of tab is done, so that it opens over the home tab.
        co_await MarshmallowCup::ToHomeTab();
        co_await PopupUtility::ShowByNameAsync("MarshmallowCupMainPopup");
    }

    Weak<Node> lockedObject;
};
REGISTER(MarshmallowCupEventItem)
