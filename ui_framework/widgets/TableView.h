#pragma once

#include "engine/interface/ScrollView.h"

namespace Q7NModule::UI::Extensions
{

/// A long list or grid that has cells only where it is seen. Its owner says how many there are, how large each is, and lends them,
/// mostly from a pool:
///     table->OnGetTotalCellItemCount = [this] { return int(scores.size()); };
///     table->OnGetCellItemSize = [](int) { return Vector2(600, 90); };
///     table->OnGetCellItem = [this](int index) { … return row; };
///     table->OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
///     table->RefreshAll();
class TableView : public Engine::ScrollView
{
public:
    /// Where the first cell is, and the way in which the others follow.
    NAMED_MEMBER_ENUM(ItemAlign, LeftOrTop, RightOrBottom)

    DESCRIBE(TableView, ScrollView, itemAlign, spacing)

public:
    std::function<int()> OnGetTotalCellItemCount;
    std::function<Engine::Vector2(int index)> OnGetCellItemSize;
    std::function<Engine::Ptr<Engine::Node>(int index)> OnGetCellItem;
    std::function<void(Engine::Node& cell)> OnReleaseCellItem;
    std::function<void(Engine::Vector2 position)> OnScrolling; // before cells come and go

    ItemAlign Align() const { return itemAlign; }
    Engine::Vector2 Spacing() const { return spacing; }

    /// Whenever the data has changed. It stays where it is, or goes to a cell.
    void RefreshAll(bool resetPos = false, int focusIdx = 0, float focusPosRate = 0, float focusDuration = 0);
    /// Brings a cell into view: at its beginning (0), in its middle (0.5) or at its end (1).
    void FocusItem(int index, float posRate = 0, float duration = 1);
    void ClearAllCells();

    /// The row or column of a cell, from the beginning of the content; the last one's for what is beyond the end.
    Engine::Rect GetGroupRect(int index) const;
    /// Null while the cell is not in view.
    Engine::Ptr<Engine::Node> GetListItem(int index) const;
    int ShownCount() const;

    void OnBeginDrag(Engine::PointerEvent& event) override;

protected:
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    /// A row of a list that scrolls up and down, a column of one that scrolls sideways. It lies between two distances from the beginning.
    struct CellGroup
    {
        float start, end;
        int startIdx, endIdx;
    };
    struct Range
    {
        int first = 0, end = 0;
    };

    bool Prepare();
    void BuildGroups();
    Range InView() const;
    void FollowContent();
    void ShowWhatIsInView();
    void FillGroup(const CellGroup& group);
    void ReleaseGroup(const CellGroup& group);
    const CellGroup* GroupOf(int index) const;

    // along the way in which it scrolls, and across it
    float Along(Engine::Vector2 of) const { return IsVertical() ? of.y : of.x; }
    float Across(Engine::Vector2 of) const { return IsVertical() ? of.x : of.y; }
    bool GrowsBackwards() const { return IsVertical() == (itemAlign == ItemAlign::LeftOrTop); } // to smaller coordinates

    ItemAlign itemAlign = ItemAlign::LeftOrTop;
    Engine::Vector2 spacing;

    std::vector<Engine::Vector2> itemSizes;
    std::vector<CellGroup> groups;
    std::vector<Engine::Weak<Engine::Node>> cells; // by index; null while it is not in view
    Range shown;
    Engine::Vector3 shownAt;
};

}
