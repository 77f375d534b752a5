/*
 * Shows contests in the lobby, as a tile in the tab of events and as an icon at the edge, and
 * prizes in a bubble. Tile and icon listen to the contest's Changed and ask their surroundings to
 * draw anew. HasScored and ShownRank, kept in the contest, tie the icon's drawing to its gain
 * animation: a redraw holds back a better place until ShowGain has taken the mark away.
 */
#include "game/events/common/ContestViews.h"

#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/ui/time/TextTimer.h"

namespace Custom
{

REGISTER(ContestTile)
REGISTER(ContestIcon)

static const ListEntry countsToTheEnd(CountdownText::Ends, "Contest", [](const std::string& key) { return Contest::Of(key).RemainTime(); });

// ---- in the tab of events

/// What is known of it may come later than the tab.
void ContestTile::OnWillLoad(IEventWidgetsRefresh& tab)
{
    TimedPlayableEventWidget::OnWillLoad(tab);
    Contest::Of(contest).Changed.Add(*this, [this]
    {
        // A change that leaves the tile as visible as it was asks nothing of the tab.
        if (Listener() && CanShow() != GetNode().IsActiveSelf()) Listener()->RefreshWidgets();
    });
    if (!CanShow()) Contest::Of(contest).Refresh().Start(); // the lobby may have opened without a network
}

void ContestTile::OnDidUnload()
{
    Contest::Of(contest).Changed.Remove(*this);
    TimedPlayableEventWidget::OnDidUnload();
}

// ---- at the edge of the lobby

void ContestIcon::OnCreated()
{
    Ours().Changed.Add(*this, [] { SideBarController::RedrawAll(); });
}

Task<> ContestIcon::RedrawAsync()
{
    co_await SideBarIcon::RedrawAsync();
    if (!IsAlive()) co_return;
    const auto mine = Ours().MyRow();
    const bool isOver = Ours().GetState() == Contest::State::Finished;
    const bool hasPrize = prize && isOver && !Ours().HasSeenEnd() && !Ours().GetMyReceivableReward().empty();
    if (prize) prize->SetActive(hasPrize);
    timer->SetActive(CanShow() && !CanShowLockIcon() && !hasPrize);
    // After a climb from place 5 to 3 the icon goes on showing 5 until its animation. A fall is
    // shown at once, and so is the first place, while ShownRank is still 0.
    const bool waitsForItsGain = Ours().HasScored && mine && mine->Rank < Ours().ShownRank;
    if (waitsForItsGain) WritePlace(Ours().ShownRank);
    else ShowPlace();
}

void ContestIcon::ShowPlace()
{
    const std::optional<int> rank = Ours().MyRank();
    place->GetNode().Parent()->SetActive(CanShow() && rank);
    if (!rank) return;
    WritePlace(*rank);
    Ours().ShownRank = *rank;
}

void ContestIcon::WritePlace(int rank) { place->SetText(rank < 1 ? "-" : sign + std::to_string(rank)); }

Task<bool> ContestIcon::ShowGain(Ref<IconGainAnimations> run, Ptr<ContestIcon> icon)
{
    if (!icon) co_return false;
    // The exchange stands first, so the mark is cleared even when the contest is no longer in
    // progress or the icon is hidden. Nothing is played then, and the next redraw shows the new
    // place.
    const bool isDue = std::exchange(icon->Ours().HasScored, false) && icon->Ours().GetState() == Contest::State::Progressing;
    if (isDue && icon->GetNode().IsActive()) co_await run->Overlap(icon->AnimateGain());
    co_return false;
}

void ContestIcon::OnClick() { visit = Ours().Open(); }

// ---- prizes

void ShowPrizes(const RewardInfos& prizes, Node& place, float distance, ScreenSide side, RewardBubbleLook look)
{
    constexpr float padding = 50;
    if (prizes.empty()) return;
    look.localScale = 0.8f;
    look.constraint = RewardBubbleLook::Constraint::FixedColumnCount;
    // Two prizes under a look of four columns get two.
    look.fixedRowOrColumn = std::min(int(prizes.size()), look.fixedRowOrColumn);
    const Ptr<RewardBubble> bubble = RewardBubble::Show(prizes, {0, look.isPointUp ? -distance : distance}, place, look);
    if (!bubble) return;
    if (side == ScreenSide::Left) bubble->SetPivotLeft(padding);
    if (side == ScreenSide::Right) bubble->SetPivotRight(padding);
    bubble->SetFrontLayer();
}

}
