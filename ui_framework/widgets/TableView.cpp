/*
 * Shows a long list with cells just for the part in view. RefreshAll asks for the number and sizes
 * of the items and packs them into groups, the lines across the view; after that, OnLateUpdate
 * notices that the content has moved, and groups that left give their cells back before new ones
 * ask for theirs. The callbacks supply and take back the cells, which are held weakly here. Group
 * distances grow from 0 at the content's beginning, and GrowsBackwards turns signs where they meet
 * real positions. A changed number or size needs another RefreshAll.
 */
#include "ui_framework/widgets/TableView.h"

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"

namespace Q7NModule::UI::Extensions
{

using namespace Engine;

REGISTER(TableView)

/// The content begins at the end of the view from which the cells follow each other. No template has to say so, and none can have it
/// wrong: its list would stay empty.
bool TableView::Prepare()
{
    if (IsHorizontal() == IsVertical())
    {
        Log::Error("Table view must have only one scroll direction!");
        return false;
    }
    const float begin = GrowsBackwards() ? 1 : 0;
    const Vector2 at = IsVertical() ? Vector2(0.5f, begin) : Vector2(begin, 0.5f);
    // Content that is already aligned keeps its position; FocusItem comes through here too and
    // must not jump to the beginning first.
    if (Content().AnchorMin() == at && Content().AnchorMax() == at && Content().Pivot() == at) return true;
    Content().SetAnchors(at, at);
    Content().SetPivot(at);
    Content().SetAnchoredPosition({});
    return true;
}

void TableView::OnCreated() { Prepare(); }

void TableView::RefreshAll(bool resetPos, int focusIdx, float focusPosRate, float focusDuration)
{
    if (!Prepare()) return;
    // Must come before the lists are replaced, since the old groups point into the old cells.
    ClearAllCells();
    itemSizes.assign(size_t(OnGetTotalCellItemCount ? std::max(OnGetTotalCellItemCount(), 0) : 0), {});
    cells.assign(itemSizes.size(), {});
    if (OnGetCellItemSize)
        for (size_t i = 0; i < itemSizes.size(); ++i) itemSizes[i] = OnGetCellItemSize(int(i));
    BuildGroups();
    if (resetPos) FocusItem(focusIdx, focusPosRate, focusDuration);
    // Still needed after FocusItem, which may be skipped or only start a tween. If it has already
    // filled the view, the range is the same and nothing is fetched twice.
    ShowWhatIsInView();
}

void TableView::BuildGroups()
{
    const float room = Across(GetNode().Size()), gapAlong = Along(spacing), gapAcross = Across(spacing);
    float at = 0, widest = 0;
    for (size_t i = 0; i < itemSizes.size();)
    {
        float length = Along(itemSizes[i]), width = Across(itemSizes[i]);
        const size_t first = i++;
        // With room for 320, cells of 100 and a gap of 10, three fit (100, 210, 320) and the
        // fourth starts a new group. The first cell is taken even when it is too wide, so the loop
        // moves on.
        for (; i < itemSizes.size() && width + gapAcross + Across(itemSizes[i]) <= room; ++i)
        {
            width += gapAcross + Across(itemSizes[i]);
            length = std::max(length, Along(itemSizes[i]));
        }
        // The end leaves out the gap, so the content's length, taken from the last group, has none
        // behind it.
        groups.push_back({at, at + length, int(first), int(i) - 1});
        at += length + gapAlong;
        widest = std::max(widest, width);
    }
    const float total = groups.empty() ? 0 : groups.back().end;
    Content().SetSize(IsVertical() ? Vector2(widest, total) : Vector2(total, widest));
}

void TableView::ClearAllCells()
{
    for (int i = shown.first; i < shown.end; ++i) ReleaseGroup(groups[size_t(i)]);
    shown = {};
    groups.clear();
}

// ---- what is seen

/// All groups, when neither end of any lies in view. One that is larger than the view still counts beside others: it is what is seen.
TableView::Range TableView::InView() const
{
    const Rect view = GetNode().LocalRect();
    const float place = Along(Content().LocalPosition()), gap = Along(spacing);
    // Measures the view from the content's beginning. Backwards, the content runs into negative
    // values: -500 to -100 becomes 100 to 500.
    const float low = Along({view.x, view.y}) - place, high = Along({view.Right(), view.Top()}) - place;
    const float from = GrowsBackwards() ? -high : low, to = GrowsBackwards() ? -low : high;
    // Groups are in order, so two binary searches do. For a view from 100 to 200, a gap of 10 and
    // groups of 50 at 0, 60, 120, 180 and 240, the range is 1 to 3.
    const auto first = std::ranges::upper_bound(groups, from - gap, {}, &CellGroup::end);
    const auto end = std::ranges::lower_bound(groups, to + gap, {}, &CellGroup::start);
    const bool isOneAllOver = end - first == 1 && first->start - gap <= from && first->end + gap >= to;
    if (first >= end || isOneAllOver) return {0, int(groups.size())};
    return {int(first - groups.begin()), int(end - groups.begin())};
}

void TableView::ShowWhatIsInView()
{
    shownAt = Content().LocalPosition();
    const Range now = InView(), before = std::exchange(shown, now);
    const auto holds = [](Range range, int i) { return i >= range.first && i < range.end; };
    for (int i = before.first; i < before.end; ++i)
        if (!holds(now, i)) ReleaseGroup(groups[size_t(i)]); // first, so that its cells serve again
    for (int i = now.first; i < now.end; ++i)
        if (!holds(before, i)) FillGroup(groups[size_t(i)]);
}

void TableView::FillGroup(const CellGroup& group)
{
    // The pivot is centred along the scroll direction, so cells shorter than their group sit in
    // its middle: a group from 60 to 110 puts them at 85, or at -85 backwards.
    const float begin = GrowsBackwards() ? 1 : 0, middle = (group.start + group.end) / 2 * (GrowsBackwards() ? -1.f : 1.f);
    const Vector2 anchor = IsVertical() ? Vector2(0, begin) : Vector2(begin, 1), pivot = IsVertical() ? Vector2(0, 0.5f) : Vector2(0.5f, 1);
    float across = 0;
    for (int i = group.startIdx; i <= group.endIdx; ++i)
    {
        const Ptr<Node> cell = OnGetCellItem(i);
        cells[size_t(i)] = cell;
        if (cell) // else its place stays empty
        {
            cell->SetAnchors(anchor, anchor);
            cell->SetPivot(pivot);
            cell->SetAnchoredPosition(IsVertical() ? Vector2(across, middle) : Vector2(middle, -across));
        }
        across += Across(cell ? cell->Size() : itemSizes[size_t(i)]) + Across(spacing);
    }
}

void TableView::ReleaseGroup(const CellGroup& group)
{
    for (int i = group.startIdx; i <= group.endIdx; ++i)
    {
        // The slot is emptied before the callback runs, so GetListItem no longer returns a cell
        // that is being given back.
        const Weak<Node> cell = std::exchange(cells[size_t(i)], {});
        if (cell && OnReleaseCellItem) OnReleaseCellItem(*cell);
    }
}

void TableView::OnLateUpdate()
{
    // The base class goes first, so that a movement it makes is followed in the same frame.
    ScrollView::OnLateUpdate();
    if (Content().LocalPosition() != shownAt) FollowContent();
}

void TableView::FollowContent()
{
    if (OnScrolling) OnScrolling(Content().AnchoredPosition());
    ShowWhatIsInView();
}

// ---- by index

const TableView::CellGroup* TableView::GroupOf(int index) const
{
    if (groups.empty()) return nullptr;
    // Finds the first group whose last index is not below this one. An index outside the list, -1
    // included, gives the last group.
    const auto found = std::ranges::lower_bound(groups, index, {}, &CellGroup::endIdx);
    return found == groups.end() || found->startIdx > index ? &groups.back() : &*found;
}

Rect TableView::GetGroupRect(int index) const
{
    const CellGroup* const group = GroupOf(index);
    if (!group) return {};
    float width = 0;
    for (int i = group->startIdx; i <= group->endIdx; ++i)
        width += Across(itemSizes[size_t(i)]) + (i > group->startIdx ? Across(spacing) : 0);
    const float start = GrowsBackwards() ? -group->start : group->start, length = group->end - group->start;
    return IsVertical() ? Rect{0, start, width, length} : Rect{start, 0, length, width};
}

Ptr<Node> TableView::GetListItem(int index) const
{
    return index >= 0 && index < int(cells.size()) ? cells[size_t(index)].IfAlive() : nullptr;
}

int TableView::ShownCount() const
{
    return int(std::ranges::count_if(cells, [](const Weak<Node>& cell) { return bool(cell); }));
}

void TableView::FocusItem(int index, float posRate, float duration)
{
    const CellGroup* const group = Prepare() ? GroupOf(index) : nullptr;
    if (!group) return;
    const float view = Along(GetNode().Size()), total = groups.back().end;
    // A rate of 0 puts the group at the view's beginning and 1 at its end. With a view of 400 and
    // a group of 100 starting at 1000, 0.5 leaves 150 before it, so the content goes 850 along, or
    // 700 if its total is 1100.
    const float before = std::clamp(posRate, 0.f, 1.f) * (view - (group->end - group->start));
    const float way = std::clamp(group->start - before, 0.f, std::max(total - view, 0.f)) * (GrowsBackwards() ? 1.f : -1.f);
    const Vector2 target = IsVertical() ? Vector2(0, way) : Vector2(way, 0);
    Stop();
    Tweens::KillTarget(Content()); // an earlier one would go on to its own cell
    if (duration > 1e-6f) MoveAnchoredTo(Content(), target, duration).SetEase(Curve({{0, 0, 0, 0}, {1, 1, 0, 0}}));
    else
    {
        Content().SetAnchoredPosition(target);
        // Fills the view at once; an animated move leaves that to OnLateUpdate.
        FollowContent();
    }
}

void TableView::OnBeginDrag(PointerEvent& event)
{
    Tweens::KillTarget(Content()); // the way to a cell would fight the finger
    ScrollView::OnBeginDrag(event);
}

}
