/*
 * Feeds a table with pooled rows by rank and pins the player's own row to an edge while his place
 * is out of sight. Show stores the order and refreshes the table, which asks back for counts,
 * sizes and cells through the handlers set in Prepare. From the divider on, cell numbers run one
 * ahead of indices. Fill must be set before a row is made, as rows get their content through it.
 */
#include "game/lobby/rankings/RankedList.h"

#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::VQPool::Pool;

REGISTER(RankedList)

void RankedList::Prepare()
{
    // Once only: by a second Show the table may already be shortened, and reading its size then
    // would shrink it further.
    if (std::exchange(isPrepared, true)) return;
    restingSize = table->GetNode().SizeDelta();
    restingPlace = table->GetNode().AnchoredPosition();
    table->OnGetTotalCellItemCount = [this] { return shown.count + (HasDivider() ? 1 : 0); };
    table->OnGetCellItemSize = [this](int cell)
    { return HasDivider() && cell == shown.dividedAt ? divider->Size() : ownRow->GetNode().Size(); };
    table->OnGetCellItem = [this](int cell) { return MakeCell(cell); };
    table->OnReleaseCellItem = [this](Node& cell) { Release(cell); };
    table->OnScrolling = [this](Vector2)
    {
        ShowOwnRow();
        Scrolled();
    };
}

void RankedList::Show(const Order& order)
{
    Prepare();
    table->ClearAllCells();
    shown = order;
    // With a foot row 112 high, the table becomes 112 shorter and moves up 56, which keeps its
    // upper edge in place if its pivot is in the middle.
    const float room = order.own >= order.count ? ownRow->GetNode().Size().y : 0;
    table->GetNode().SetSizeDelta(restingSize - Vector2(0, room));
    table->GetNode().SetAnchoredPosition(restingPlace + Vector2(0, room / 2));
    table->RefreshAll(!order.keepsPlace);
    ShowOwnRow();
    Scrolled();
}

Ptr<Node> RankedList::MakeCell(int cell)
{
    if (HasDivider() && cell == shown.dividedAt)
    {
        divider->SetParent(table->Content(), false);
        divider->SetActive(true);
        return divider;
    }
    const Ptr<RankedRow> row = Pool::GetItem<RankedRow>(rowName, table->Content());
    if (!row) return nullptr;
    row->GetNode().SetScale(1);
    // With dividedAt 3, cell 3 is the line and cell 4 shows index 3.
    FillRow(*row, HasDivider() && cell > shown.dividedAt ? cell - 1 : cell);
    return row->GetNode();
}

void RankedList::FillRow(RankedRow& row, int index)
{
    // A pooled row may still hold the tap of its last use.
    row.WhenTapped = nullptr;
    Fill(row, index);
    if ((&row == ownRow.IfAlive() && !shown.opensOwn) || (index == shown.own && !row.WhenTapped))
        row.WhenTapped = [this] { GoTo(std::min(shown.own, shown.count - 1)); };
}

void RankedList::Release(Node& cell)
{
    if (&cell == divider.IfAlive()) cell.SetActive(false);
    else Pool::AbandonImmediate(cell);
}

/// The list makes the cells of a step only after it has told of it, so the places are what counts.
void RankedList::ShowOwnRow()
{
    constexpr float hair = 0.5f;
    const Rect place = table->GetGroupRect(CellOf(shown.own));
    const float top = -place.y - table->Content().AnchoredPosition().y, bottom = top + place.height; // below the upper edge
    const bool isInList = shown.own < shown.count;
    const bool isAbove = isInList && !stopsAtFoot && bottom <= 0;
    // In a table 800 high, a row from 750 to 862 is already below if stopsAtFoot; otherwise only
    // once its top passes 800.5.
    const bool isBelow = !isInList || (stopsAtFoot ? bottom : top) > table->GetNode().Size().y + hair;
    Node& row = ownRow->GetNode();
    row.SetActive(shown.own >= 0 && (isAbove || isBelow));
    if (!row.IsActiveSelf()) return;

    FillRow(*ownRow, shown.own);
    const float edge = isAbove ? 1.f : 0.f;
    row.SetAnchors({0.5f, edge}, {0.5f, edge});
    row.SetAnchoredPosition({0, (isAbove ? -1 : 1) * row.Size().y / 2, 0});
}

}
