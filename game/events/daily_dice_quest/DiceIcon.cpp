/*
 * Brings the event into the lobby as an icon in the side bar and a tile in the event tab, sends a
 * reminder, and tells countdown texts how long the event lasts. Static entries put these into the
 * lists that the lobby, the texts and the pushes keep. Nothing here stores the event's state: it
 * is asked afresh from TheEvent(). A click on the icon and the opening of a locked tile both go
 * through OnClickIcon().
 */
#include "game/events/daily_dice_quest/DiceIcon.h"

#include "game/events/daily_dice_quest/DailyDiceQuest.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/notifications/GamePushes.h"
#include "game/notifications/ShuffledPushBase.h"
#include "game/ui/time/TextTimer.h"

namespace Custom::DailyDiceQuest
{

REGISTER(DailyDiceQuestIcon)
REGISTER(DailyDiceQuestEventWidget)

static const ListEntry hasIcon(SideBarController::Icons, 55, [] { return "DailyDiceQuestIcon"; });
static const ListEntry hasTile(TabEvent::Widgets, 55, [] { return "DailyDiceQuestEventWidget"; });

/// In the popup a day is over when its chest was reached.
static const ListEntry countsToTheEndOfTheDay(CountdownText::Ends, "DailyDiceQuest", [](const std::string& where)
{
    // Once the end popup may be shown, nothing is left for any text. A cleared season empties only
    // the countdown named "Popup"; the others go on showing the real time.
    const bool isOver = TheEvent().CanExposeEndPopup() || (where == "Popup" && TheEvent().IsClearCurrentSeason());
    return isOver ? TimeSpan() : TheEvent().RemainTime();
});

// ---- the icon

bool DailyDiceQuestIcon::CanShow() const { return TheEvent().CanShowIcon(); }
bool DailyDiceQuestIcon::CanShowLockIcon() const { return TheEvent().CanShowLock(); }
int DailyDiceQuestIcon::UnlockLevel() const { return DailyDiceQuestController::AvailableLevel; }
TimeSpan DailyDiceQuestIcon::RemainTimeUntilEnd() const { return TheEvent().RemainTime(); }
void DailyDiceQuestIcon::OnClick() { TheEvent().OnClickIcon().Start(); }

Task<> DailyDiceQuestIcon::RedrawAsync()
{
    SetBadge();
    return TimedSideBarIcon::RedrawAsync();
}

void DailyDiceQuestIcon::SetBadge() { badge->Show(TheEvent().ClaimableQuestCount(), TheEvent().HasDice()); }

// While the icon is enabled, its badge follows quest progress without a whole redraw. OnDisabled()
// removes the listener by the same owner, so the two must stay a pair.
void DailyDiceQuestIcon::OnEnabled() { TheEvent().OnQuestProgressAdvanced.Add(*this, &DailyDiceQuestIcon::SetBadge); }
void DailyDiceQuestIcon::OnDisabled() { TheEvent().OnQuestProgressAdvanced.Remove(*this); }

// ---- the tile

bool DailyDiceQuestEventWidget::CanShow() const { return TheEvent().IsActivated(); }
int DailyDiceQuestEventWidget::UnlockLevel() const { return DailyDiceQuestController::AvailableLevel; }
TimeSpan DailyDiceQuestEventWidget::RemainTime() const { return TheEvent().RemainTime(); }
bool DailyDiceQuestEventWidget::DidFinishToday() const { return TheEvent().IsClearCurrentSeason(); }
void DailyDiceQuestEventWidget::OpenWhenLock() { TheEvent().OnClickIcon().Start(); }
Task<> DailyDiceQuestEventWidget::ShowUnlockPopupAsync() { return TheEvent().OnClickIcon(); }

// ---- the reminder

class DailyDiceQuestPush final : public ShuffledPushBase
{
public:
    int PushReceiveHour() const override { return 9; }
    int PushReceiveMinute() const override { return 55; }
    std::vector<ShuffledPushInfo> Messages() const override
    {
        // The first number is 0 while the time of push 0 is still ahead, and 1 once it has passed,
        // so that no message is set for a time already gone.
        const bool isToCome = PlayerPrefsHelper::Now() < GetPushTime(0);
        return {{isToCome ? 0 : 1, PushMessageKey::DailyDiceQuest, 7}};
    }
    bool CanPush() const override { return TheEvent().IsAvailableLevel(); }
};

static const GamePushes::Entry<DailyDiceQuestPush> remindsOfTheDay;

}
