/*
 * Keeps one item of a horizontal row in the middle of the view. Refresh collects the active
 * children, pads the row so that its first and last item can be centred, and rebuilds the icons.
 * Dragging, stepping and moving all end in SetTarget, which tells the listeners when the index
 * changes, and OnLateUpdate then glides the content to the target frame by frame. Places are
 * offsets of the content measured from the first item, so Refresh has to run before the others
 * have anything to work on.
 */
#include "ui_framework/spare/HorizontalScrollRectSnap.h"

#include "engine/core/Clock.h"
#include "engine/interface/Layout.h"

namespace Q7NModule
{

using namespace Engine;

REGISTER(HorizontalScrollRectSnap)

void HorizontalScrollRectSnap::OnStarted() { RefreshAfterFirstFrame().Start(); }

Task<> HorizontalScrollRectSnap::RefreshAfterFirstFrame()
{
    co_await Frame.Next(WhileInUse());
    Refresh();
}

void HorizontalScrollRectSnap::Refresh()
{
    if (!HasContent()) return;
    Node& row = Content();
    row.SetAnchors({0, 0}, {0, 1});
    row.SetPivot({0, 0.5f});
    row.SetSizeDelta({row.Size().x, 0});
    PutAt(0);
    items.clear();
    IScrollRectSnap* const listener = Listener();
    // Goes through a copy of the list, as the listener may add or remove children while it is told
    // of an item.
    for (const Ref<Node>& child : std::vector(row.Children()))
    {
        if (!child->IsActiveSelf()) continue;
        // The child is not in the list yet, so the count is the index that it is about to get.
        if (listener) listener->OnUpdateItem(ItemCount(), *child);
        items.emplace_back(child);
    }

    LineLayout& layout = row.GetOrAdd<LineLayout>();
    layout.SetAlign(ChildAlign::MiddleLeft);
    if (!items.empty())
    {
        const float room = GetNode().Size().x;
        // In a view 1000 wide, items 600 wide get a padding of 200. With screen spacing the gap is
        // 200 too, so the second item begins at 200 + 600 + 200 = 1000, right at the edge of the
        // view.
        const float left = std::trunc((room - items.front()->Size().x) / 2), right = std::trunc((room - items.back()->Size().x) / 2);
        layout.SetPadding({.left = left, .right = right});
        if (useScreenSpacing) layout.SetSpacing(left);
    }
    row.SetSizeDelta({layout.PreferredSize().x, 0});
    layout.Arrange();
    RefreshIndicator();
    if (!items.empty() && !targetItem && !IsDragged()) SetTarget(items.front()); // or the icons would go on showing another one
}

IScrollRectSnap* HorizontalScrollRectSnap::Listener() const { return eventListener ? eventListener->Get<IScrollRectSnap>() : nullptr; }

// ---- items

int HorizontalScrollRectSnap::IndexOf(Ptr<Node> item) const
{
    const auto found = std::ranges::find(items, item.Get(), &Weak<Node>::IfAlive);
    return found == items.end() ? -1 : int(found - items.begin());
}

// The padding puts the first item in the middle when the content is at 0. If the second one lies
// 800 further right, the content has to go to -800.
float HorizontalScrollRectSnap::PlaceFor(const Node& item) const { return items.front()->LocalPosition().x - item.LocalPosition().x; }

Ptr<Node> HorizontalScrollRectSnap::GetClosestItem() const
{
    if (items.empty()) return nullptr;
    const float now = Content().AnchoredPosition().x;
    Node* closest = nullptr;
    for (const Weak<Node>& item : items)
        if (item && (!closest || std::abs(PlaceFor(*item) - now) < std::abs(PlaceFor(*closest) - now))) closest = item.IfAlive();
    return closest;
}

void HorizontalScrollRectSnap::SetTarget(Ptr<Node> item)
{
    targetItem = item;
    if (!item) return;
    const int index = IndexOf(item);
    // The target is set even when the index stays the same, so the row glides back after a short
    // drag, but nobody is told. As lastIndex starts at 0, settling on the first item at the start
    // is silent too.
    if (std::exchange(lastIndex, index) == index) return; // before the listeners, who may go elsewhere at once
    OnChangeItem(index, *item);
    const std::string text = fmt::format("{}", index);
    changeItem.Invoke(GetNode(), {&text, 1});
    if (IScrollRectSnap* const listener = Listener()) listener->OnChangeItem(index, *item);
    UpdateIndicator();
}

void HorizontalScrollRectSnap::Move(int index, bool immediately)
{
    // An index out of range throws here; a negative one becomes a huge size_t and throws as well.
    Node& item = *items.at(size_t(index));
    if (immediately) PutAt(PlaceFor(item));
    SetTarget(item);
}

void HorizontalScrollRectSnap::Step(int by, bool immediately)
{
    // A target that is still being approached counts as the current item, so two calls of Next in
    // a row go two items on.
    const Ptr<Node> current = targetItem ? Ptr<Node>(targetItem) : GetClosestItem();
    const int next = IndexOf(current) + by;
    if (IndexOf(current) >= 0 && next >= 0 && next < ItemCount()) Move(next, immediately);
    else SetTarget(current);
}

// ---- moving

void HorizontalScrollRectSnap::OnBeginDrag(PointerEvent& event)
{
    targetItem = nullptr;
    beginTime = Frame.Time;
    beginPosX = event.position.x;
    ScrollView::OnBeginDrag(event);
    if (!IsDragged()) SetTarget(GetClosestItem()); // it was not meant for this one
}

void HorizontalScrollRectSnap::OnEndDrag(PointerEvent& event)
{
    ScrollView::OnEndDrag(event);
    const auto time = float(Frame.Time - beginTime);
    const float way = beginPosX - event.position.x;
    // The way needed grows with the time: at 0.3 widths a second, a swipe of 0.1 seconds in a view
    // 1000 wide has to cover 30. A positive way means that the pointer went left, which leads to
    // the next item.
    const bool isQuick = time <= swipeThresholdTime && std::abs(way) >= GetNode().Size().x * swipeSensitivity * time;
    if (useSwipeBySpeed && isQuick && way != 0) Step(way < 0 ? -1 : 1, false);
    else SetTarget(GetClosestItem());
}

void HorizontalScrollRectSnap::OnLateUpdate()
{
    if (!targetItem || IsDragged() || items.empty()) return;
    // The furthest place to the left: a view of 1000 and a content of 1800 give -800.
    const float now = Content().AnchoredPosition().x, goal = PlaceFor(*targetItem), last = GetNode().Size().x - Content().Size().x;
    float next = goal;
    // Each frame covers only a share of the way, so the last bit is jumped and the target dropped;
    // otherwise the glide would trail on.
    if (std::abs(now - goal) < 1) targetItem = nullptr;
    else
    {
        const float aim = now > 0 ? 0 : now < last - 1 ? last : goal; // back from beyond the ends first
        next = now + (aim - now) * std::clamp(snapSpeed, 0.f, 1.f);
    }
    PutAt(next);
}

// ---- the row of icons

Image& HorizontalScrollRectSnap::GetIcon()
{
    const auto free = std::ranges::find_if(icons, [](const Weak<Image>& icon) { return icon && !icon->GetNode().IsActiveSelf(); });
    Image& icon = free != icons.end() ? **free : Node::Create("Icon", indicatorParent)->Add<Image>();
    if (free == icons.end()) icons.emplace_back(&icon);
    icon.SetKeepAspect(true);
    icon.SetSprite(deactiveIcon);
    icon.SetNativeSize();
    icon.GetNode().SetActive(true);
    return icon;
}

void HorizontalScrollRectSnap::RefreshIndicator()
{
    if (!indicatorParent) indicatorParent = Node::Create("Indicator", GetNode());
    indicatorParent->SetActive(itemIndicatorAlign != ITEM_INDICATOR_ALIGN::DISABLE);
    // With all icons inactive, GetIcon hands them out again from the front. That keeps icon i with
    // item i, which UpdateIndicator relies on.
    for (const Weak<Image>& icon : icons)
        if (icon) icon->GetNode().SetActive(false);
    if (itemIndicatorAlign == ITEM_INDICATOR_ALIGN::DISABLE || items.empty()) return;

    const bool isOnTop = itemIndicatorAlign == ITEM_INDICATOR_ALIGN::TOP;
    for (int i = 0; i < ItemCount(); ++i)
    {
        Node& icon = GetIcon().GetNode();
        const Vector2 size = icon.Size(), edge{0.5f, isOnTop ? 1.f : 0.f};
        const float inwards = size.y / 2 - indicatorOffset, step = size.x + indicatorInterval;
        indicatorParent->SetAnchors(edge, edge);
        indicatorParent->SetAnchoredPosition({0, isOnTop ? -inwards : inwards});
        // Centres the row: three icons with a step of 30 stand at -30, 0 and 30.
        icon.SetAnchoredPosition({step * (float(i) - float(ItemCount() - 1) / 2), 0});
    }
    UpdateIndicator();
}

void HorizontalScrollRectSnap::UpdateIndicator()
{
    // After a longer row there are more icons than items; the surplus ones stay hidden and are
    // left alone.
    for (size_t i = 0; i < std::min(icons.size(), items.size()); ++i)
        if (icons[i]) icons[i]->SetSprite(int(i) == lastIndex ? activeIcon : deactiveIcon);
}

}
