#pragma once

#include "game/lobby/rankings/RankedRow.h"
#include "ui_framework/widgets/TableView.h"

namespace Custom
{

/// A long list by rank. While the player's own place is out of sight, his row lies over the edge behind which it is. A line may part
/// those who have done something from those who have not. A tap on his row leads to his place.
///
///     <node name="List">
///       <RankedList table="Table" ownRow="Foot/Mine" divider="Divider" rowName="ChestRow"/>
///       <node name="Foot" use="OwnRank" row="ChestRow"/>
///       …
///     list->Fill = [this](RankedRow& row, int index) { dynamic_cast<ChestRow&>(row).SetData(members.at(size_t(index))); };
///     list->Show({.count = int(members.size()), .own = own, .dividedAt = firstWithoutStars});
class RankedList : public Component
{
    DESCRIBE(RankedList, Component, table, ownRow, divider, rowName, stopsAtFoot)

public:
    struct Order
    {
        int count = 0;
        int own = -1; // his place from 0; -1: he has none; count: he comes after all, and his row lies below the list
        int dividedAt = -1; // the first below the line
        bool keepsPlace = false; // it stays where the player has scrolled to; else it begins at the top
        bool opensOwn = false; // a tap on his row over the edge is one on his row; else it leads to his place
    };

    std::function<void(RankedRow& row, int index)> Fill; // the player's own also when it lies over the edge
    Event<> Scrolled;

    void Show(const Order& order);
    void Clear() { table->ClearAllCells(); }
    void GoTo(int index) { table->FocusItem(CellOf(index), 0, 0.5f); } // to the upper edge
    Q7NModule::UI::Extensions::TableView& Table() const { return *table; }

private:
    void Prepare();
    bool HasDivider() const { return divider && shown.dividedAt >= 0; }
    int CellOf(int index) const { return index + (HasDivider() && index >= shown.dividedAt ? 1 : 0); }
    Ptr<Node> MakeCell(int cell);
    void Release(Node& cell);
    void FillRow(RankedRow& row, int index);
    void ShowOwnRow();

    Weak<Q7NModule::UI::Extensions::TableView> table;
    Weak<RankedRow> ownRow;
    Weak<Node> divider;
    std::string rowName; // the template of the rows
    bool stopsAtFoot = false; // his own stays whole there, and leaves over the upper edge for good

    Order shown;
    bool isPrepared = false;
    Vector2 restingSize, restingPlace; // of the table, when no row lies below it
};

}
