/*
 * Shows a ladder event's banner with its locked or its open face. Initialize sets the gauge to
 * what was already seen, and InitializeAsync then plays the rest and may end with the event's due
 * popups.
 */
#include "game/events/common/LadderBanner.h"

#include "game/analytics/LogHelper.h"
#include "game/events/common/LadderEvent.h"

REGISTER(LadderBanner)

void LadderBanner::Initialize()
{
    const SeasonPhase phase = SeasonEvent::Of(event).Phase();
    GetNode().SetActive(phase != SeasonPhase::Closed && SeasonEvent::Of(event).IsShown());
    open->SetActive(phase != SeasonPhase::Locked);
    locked->SetActive(phase == SeasonPhase::Locked);
    if (phase != SeasonPhase::Locked) gauge->ShowSeen();
}

Task<> LadderBanner::InitializeAsync()
{
    const std::string place = event + "BannerView.InitializeAsync";
    LogHelper::SendVerboseLog(place + " Start");
    auto& shown = SeasonEvent::Of<LadderEvent>(event);
    // Taken before Fill moves ShownCount on. The comparison below thus tells a step filled just
    // now from one the player saw filled earlier.
    const int reached = shown.Ladder().StepAt(shown.ShownCount());
    if (open->IsActiveSelf()) co_await gauge->Fill();
    const bool isOver = shown.Phase() == SeasonPhase::Owing || shown.IsComplete();
    if (isOver && shown.Ladder().StepAt(shown.ShownCount()) > reached) co_await shown.ShowDuePopups(); // which belong to the last gift
    LogHelper::SendVerboseLog(place + " End");
}

void LadderBanner::OnClick()
{
    const SeasonEvent& opened = SeasonEvent::Of(event);
    if (opened.Phase() == SeasonPhase::Locked) opened.OpenStartPopup();
    else opened.OpenMainPopup();
}
