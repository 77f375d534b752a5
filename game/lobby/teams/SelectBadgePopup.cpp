/*
 * Shows the badges in a table whose cells come from a pool and go back to it when they are
 * released. A touch runs the function that the cell was given, and this closes the popup with the
 * index of that badge.
 */
#include "game/lobby/teams/SelectBadgePopup.h"

#include "game/Prelude.h"
#include "game/ui/TeamBadge.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using Q7NModule::VQPool::Pool;

REGISTER(BadgeSelectButton)
REGISTER(SelectBadgePopup)

void BadgeSelectButton::SetBadge(int shown, bool isWorn, std::function<void(int)> whenChosen)
{
    index = shown;
    choose = std::move(whenChosen);
    badge->SetSprite(TeamBadge::SpriteName(index));
    mark->SetActive(isWorn);
}

void SelectBadgePopup::OnWillEnter()
{
    worn->SetSprite(TeamBadge::SpriteName(Param()));
    tableView->OnGetTotalCellItemCount = [] { return TeamBadge::Count; };
    tableView->OnGetCellItemSize = [](int) { return BadgeSize; };
    tableView->OnGetCellItem = [this](int index) -> Ptr<Node>
    {
        const Ptr<BadgeSelectButton> button = Pool::GetItem<BadgeSelectButton>("Band_BadgeSelectButton", tableView->Content());
        if (!button) return nullptr;
        // A cell from the pool may have been used before, so its scale, badge, mark and callback
        // are all set again.
        button->GetNode().SetScale(1);
        button->SetBadge(index, index == Param(), [this](int chosen) { Close(chosen); });
        return button->GetNode();
    };
    tableView->OnReleaseCellItem = [](Node& cell) { Pool::AbandonImmediate(cell); };
    // Comes last, since the table needs the functions above to build its cells.
    tableView->RefreshAll();
}
