/*
 * Runs a tile of the event tab from loading to unloading. Loading sets the title, the clicks and
 * the lock, and SetView follows at each layout. A click leads to the open or the locked path by
 * the player's cleared levels. The daily kind swaps its button for a timer once it is finished,
 * and has the tab laid out again.
 */
#include "game/lobby/event_tab/EventWidget.h"

#include "game/data/Extensions.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/EventLocks.h"

REGISTER(EventWidget)
REGISTER(TimedPlayableEventWidget)
REGISTER(DailyRewardableEventWidget)

bool EventWidget::IsAvailableLevel() const { return UnlockLevel() <= Custom::PlayerInfo::HighestClearedLevelIndex(); }

void EventWidget::OnWillLoad(IEventWidgetsRefresh& tab)
{
    listener = &tab;
    // Named with its class, so that an override of Refresh does not run in the middle of loading.
    EventWidget::Refresh();
    for (const Weak<Button>& button : {openButton, bgButton})
    {
        // Removed first, so that loading twice does not make one click count twice.
        button->Clicked.Remove(*this);
        button->Clicked.Add(*this, &EventWidget::OnClickOpen);
    }
    openButton->GetNode().SetActive(IsAvailableLevel());
    lockButton->SetActive(!IsAvailableLevel(), UnlockLevel());
}

void EventWidget::Refresh()
{
    titleText->SetText(Localized(EventName()));
    // Anchor and pivot in the upper left corner are what SetPos counts from.
    GetNode().SetAnchors({0, 1}, {0, 1});
    GetNode().SetPivot({0, 1});
}

void EventWidget::OnDidUnload()
{
    listener = nullptr;
    openButton->Clicked.Remove(*this);
    bgButton->Clicked.Remove(*this);
}

void EventWidget::OnClickOpen()
{
    if (IsAvailableLevel()) OpenWhenUnlock();
    else OpenWhenLock();
}

int TimedPlayableEventWidget::OrderWhenAvailable() const { return Extensions::ToWholeSeconds(RemainTime()); }

// ---- once a day

void DailyRewardableEventWidget::SetView()
{
    const bool finished = DidFinishToday();
    // Reads the lock as OnWillLoad has left it, so that must have run before.
    openButton->GetNode().SetActive(!finished && !lockButton->GetNode().IsActiveSelf());
    timerButton->GetNode().SetActive(finished);
    if (!finished) return;
    lockButton->GetNode().SetActive(false);
    // SetView runs at every layout, and without this the clicks would pile up.
    timerButton->Clicked.Clear();
    timerButton->Clicked.Add(*this, &EventWidget::OnClickOpen);
}

Task<> DailyRewardableEventWidget::OpenWhenUnlockAsync()
{
    co_await ShowUnlockPopupAsync().OrThrow();
    // The tile may have been destroyed while its popup was open.
    if (IsAlive()) OnFinishToday();
}

void DailyRewardableEventWidget::OnFinishToday()
{
    if (Listener()) Listener()->RefreshWidgets();
    // After the refresh, because sorting sets the sibling indices anew.
    GetNode().SetAsLast();
}
