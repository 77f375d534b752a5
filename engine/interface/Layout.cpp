/*
 * Works out where a node's children go and how large the node would like to be. Late in a frame,
 * Layout compares a fingerprint of sizes and places with the last one and, if it differs, hands
 * the items to the line's or the grid's Place, which sets them through Put. Put remembers a seat
 * for each child that it places, and leaves a child alone that has moved away from its seat, until
 * Forget clears the seats. Preferred sizes are gathered from the bottom up, as a line asks its
 * items for theirs.
 */
#include "engine/interface/Layout.h"

#include "engine/drawing/Image.h"
#include "engine/text/Text.h"

namespace Engine
{

REGISTER(Layout)
REGISTER(LayoutSize)
REGISTER(LineLayout)
REGISTER(GridLayout)
REGISTER(ContentFit)

Vector2 PreferredSize(const Node& node)
{
    // The first that applies answers: a layout, a text that is fitted, or an image on a node
    // without a size. LayoutSize then overrules it on each axis where its wish isn't below 0, so a
    // wish of 0 counts.
    Vector2 size = node.Size();
    if (const Layout* layout = node.Get<Layout>()) size = layout->PreferredSize();
    else if (const Text* text = node.Get<Text>(); text && node.Get<ContentFit>()) size = text->PreferredSize(size.x);
    else if (const Image* image = node.Get<Image>(); image && size == Vector2() && image->GetSprite()) size = image->GetSprite()->Size();
    if (const LayoutSize* wish = node.Get<LayoutSize>())
    {
        if (wish->Preferred().x >= 0) size.x = wish->Preferred().x;
        if (wish->Preferred().y >= 0) size.y = wish->Preferred().y;
    }
    return size;
}

// ---- what all have in common

std::vector<Node*> Layout::Items() const
{
    std::vector<Node*> items;
    for (const Ref<Node>& child : GetNode().Children())
    {
        if (!child->IsActiveSelf()) continue;
        const LayoutSize* wish = child->Get<LayoutSize>();
        if (!wish || !wish->IsIgnored()) items.push_back(child.Get());
    }
    return items;
}

Rect Layout::Inner() const
{
    const Vector2 size = GetNode().Size();
    return {padding.left, padding.bottom, size.x - padding.left - padding.right, size.y - padding.bottom - padding.top};
}

// Gives the upper left corner for a block of the size taken. The alignment's remainder by 3 is its
// column, its quotient the row. With an inner area of 10, 10, 280, 180 and 100 by 40 taken,
// MiddleRight is 5: x = 10 + 180 = 190 and y = 190 - 140 / 2 = 120.
Vector2 Layout::Free(Vector2 taken) const
{
    const Rect inner = Inner();
    return {inner.x + (inner.width - taken.x) * float(int(align) % 3) / 2,
            inner.Top() - (inner.height - taken.y) * float(int(align) / 3) / 2};
}

void Layout::Put(Node& item, Vector2 center, Vector2 size)
{
    const auto seat = seats.find(item.Id());
    // The old seat is kept on this path, so the child still counts as moved in later passes.
    if (seat != seats.end() && Distance(Vector2(item.AnchoredPosition()), seat->second.place) > 0.01f) return;
    const Rect area = GetNode().LocalRect();
    if (item.AnchorMin() != item.AnchorMax()) item.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    if (item.Size() != size) item.SetSize(size);
    // The position is that of the pivot: with pivot 0, 0 and size 100 by 50 it lies 50 left of the
    // center and 25 below.
    const Vector2 at = Vector2(area.x, area.y) + center + (item.Pivot() - Vector2(0.5f, 0.5f)) * size;
    item.SetLocalPosition({at.x, at.y, item.LocalPosition().z});
    seats[item.Id()] = {&item, item.AnchoredPosition()};
}

void Layout::Forget()
{
    seats.clear();
    arranged = 0;
}

// A child that comes back after its seat was dropped is placed anew, instead of being taken for
// one that has moved.
void Layout::ForgetThoseGone()
{
    const auto isGone = [this](const auto& entry)
    {
        const Weak<Node>& child = entry.second.child;
        return !child || !child->IsActiveSelf() || child->Parent() != &GetNode();
    };
    if (std::erase_if(seats, isGone) > 0) arranged = 0;
}

void Layout::Arrange()
{
    for (const Ref<Node>& child : std::vector(GetNode().Children()))
        if (Layout* below = child->Get<Layout>(); below && child->IsActive()) below->Arrange();
    Forget();
    Place(Items());
}

/// A fingerprint of all that it depends on: that costs less than telling every layout of every change.
uint64_t Layout::Print() const
{
    uint64_t print = 14695981039346656037u;
    const auto mix = [&](float value) { print = (print ^ std::bit_cast<uint32_t>(value)) * 1099511628211u; };
    mix(GetNode().Size().x);
    mix(GetNode().Size().y);
    for (const Ref<Node>& child : GetNode().Children())
    {
        if (!child->IsActiveSelf()) continue;
        const Vector2 size = child->Size(), place = child->LocalPosition();
        for (const float value : {float(child->Id()), size.x, size.y, place.x, place.y}) mix(value);
    }
    return print;
}

void Layout::OnLateUpdate()
{
    if (Print() == arranged) return;
    ForgetThoseGone();
    Place(Items());
    // Taken again after Place, because placing can move the children and so change the print; the
    // earlier value would cause another pass in the next frame.
    arranged = Print();
}

// ---- lines

Vector2 LineLayout::PreferredSize() const
{
    Vector2 size;
    const std::vector<Node*> items = Items();
    for (const Node* item : items)
    {
        const Vector2 one = Engine::PreferredSize(*item);
        size = isUpright ? Vector2(std::max(size.x, one.x), size.y + one.y) : Vector2(size.x + one.x, std::max(size.y, one.y));
    }
    const float gaps = spacing * float(std::max(int(items.size()) - 1, 0));
    return size +
           Vector2(Padding().left + Padding().right + (isUpright ? 0 : gaps), Padding().bottom + Padding().top + (isUpright ? gaps : 0));
}

void LineLayout::Place(const std::vector<Node*>& items)
{
    if (items.empty()) return;
    const Rect inner = Inner();
    std::vector<Vector2> sizes;
    Vector2 taken;
    float shares = 0;
    const auto shareOf = [&](const Node& item)
    {
        const LayoutSize* wish = item.Get<LayoutSize>();
        const float share = wish ? (isUpright ? wish->Share().y : wish->Share().x) : 0;
        // An item's own share wins over the fill flag, which counts as a share of 1.
        return share > 0 ? share : (isUpright ? fillsHeight : fillsWidth) ? 1.f : 0.f;
    };
    for (const Node* item : items)
    {
        Vector2 size = sizesChildren ? Engine::PreferredSize(*item) : item->Size();
        if (isUpright && fillsWidth) size.x = inner.width;
        if (!isUpright && fillsHeight) size.y = inner.height;
        sizes.push_back(size);
        shares += shareOf(*item);
        taken = isUpright ? Vector2(std::max(taken.x, size.x), taken.y + size.y) : Vector2(taken.x + size.x, std::max(taken.y, size.y));
    }
    (isUpright ? taken.y : taken.x) += spacing * float(items.size() - 1);
    // In 300 units, items of 100 and 50 with spacing 10 leave 140; shares of 1 and 3 add 35 and
    // 105, which fills the line. When the items need more than there is, none of them shrinks.
    const float left = isUpright ? inner.height - taken.y : inner.width - taken.x;
    if (shares > 0 && left > 0)
    {
        for (size_t i = 0; i < items.size(); ++i) (isUpright ? sizes[i].y : sizes[i].x) += left * shareOf(*items[i]) / shares;
        (isUpright ? taken.y : taken.x) += left;
    }
    const Vector2 begin = Free(taken);
    float at = isUpright ? begin.y : begin.x;
    for (size_t k = 0; k < items.size(); ++k)
    {
        const size_t i = isReversed ? items.size() - 1 - k : k;
        const Vector2 size = sizes[i];
        if (isUpright)
        {
            Put(*items[i], {Free({size.x, 0}).x + size.x / 2, at - size.y / 2}, size);
            at -= size.y + spacing;
        }
        else
        {
            Put(*items[i], {at + size.x / 2, Free({0, size.y}).y - size.y / 2}, size);
            at += size.x + spacing;
        }
    }
}

// ---- grids

int GridLayout::ColumnsFor(int count) const
{
    if (columns > 0) return columns;
    // Rounded up: 7 items in 3 rows need (7 + 2) / 3 = 3 columns.
    if (rows > 0) return std::max(1, (count + rows - 1) / rows);
    // The last column needs no gap after it, so one spacing is added to the width: 320 with cells
    // of 100 and spacing 10 gives 330 / 110 = 3. The 0.01 absorbs rounding.
    return std::max(1, int((Inner().width + spacing.x + 0.01f) / std::max(cell.x + spacing.x, 1.f)));
}

Vector2 GridLayout::PreferredSize() const
{
    // Across is at least 1 even without items, which keeps the division valid; down is then 0.
    const int count = int(Items().size()), across = std::min(ColumnsFor(count), std::max(count, 1)), down = (count + across - 1) / across;
    return {Padding().left + Padding().right + float(across) * (cell.x + spacing.x) - spacing.x,
            Padding().bottom + Padding().top + float(down) * (cell.y + spacing.y) - (down ? spacing.y : 0)};
}

void GridLayout::Place(const std::vector<Node*>& items)
{
    const int count = int(items.size()), across = ColumnsFor(count), down = (count + across - 1) / across;
    const Vector2 begin =
        Free({float(std::min(across, count)) * (cell.x + spacing.x) - spacing.x, float(down) * (cell.y + spacing.y) - spacing.y});
    // With 3 columns, item 4 falls in column 1 of row 1, both counted from 0; rows go downwards
    // from the top.
    for (int i = 0; i < count; ++i)
        Put(*items[size_t(i)],
            {begin.x + float(i % across) * (cell.x + spacing.x) + cell.x / 2,
             begin.y - float(i / across) * (cell.y + spacing.y) - cell.y / 2},
            cell);
}

// ---- fitting

void ContentFit::Fit()
{
    const Vector2 size = Engine::PreferredSize(GetNode()), now = GetNode().Size();
    // An axis that isn't fitted keeps its present size.
    const Vector2 next{fitsWidth ? size.x : now.x, fitsHeight ? size.y : now.y};
    if (next != now) GetNode().SetSize(next);
}

}
