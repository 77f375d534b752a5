/*
 * Draws the daily spin as one row in a list of events and opens its popup on a click. The row
 * keeps no state of its own about the spin: DailySpinHelper says whether it may be shown and
 * whether today's spins are used up. While the row is enabled it listens to OnSpinAfter, so a
 * finished spin redraws it.
 */
#include "game/app/ConstantText.h"
#include "game/economy/daily_spin/DailySpinHelper.h"
#include "game/economy/daily_spin/DailySpinPopup.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/Prelude.h"

/// The wheel as a row in a list of events.
class DailySpinEventItem final : public EventItem
{
    DESCRIBE(DailySpinEventItem, EventItem, lockedRoot, activeTimerRoot)

public:
    bool IsAvailable() const override { return DailySpinHelper::CanShowUI(); }
    bool IsAvailableLevel() const override { return DailySpinHelper::CanShowUI(); }
    int UnlockLevel() const override { return DailySpinHelper::UnlockLevel(); }

    void Redraw() override
    {
        using Key = Const::ConstantTextKey;
        EventItem::Redraw();
        const bool isOver = DailySpinHelper::HasSpinedAllToday();
        message->SetText(Const::Text::GetLocalizedString(isOver ? Key::DailySpinEventItemOnOver : Key::DailySpinEventItemNormal));
        if (timerGo) timerGo->SetActive(false);
        // Set after the base Redraw, so these two have the last word. They are exact opposites, so
        // the lock and the timer are not both shown.
        lockedRoot->SetActive(!IsAvailable());
        activeTimerRoot->SetActive(IsAvailable());
    }

    void OnClickOpen() override
    {
        EventItem::OnClickOpen();
        PopupUtility::Show<DailySpinPopup>();
    }

protected:
    void OnEnabled() override { DailySpinHelper::OnSpinAfter.Add(*this, &DailySpinEventItem::Redraw); }
    void OnDisabled() override { DailySpinHelper::OnSpinAfter.Remove(*this); }

private:
    Weak<Node> lockedRoot, activeTimerRoot;
};
REGISTER(DailySpinEventItem)
