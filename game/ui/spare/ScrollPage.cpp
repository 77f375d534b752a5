/*
 * Snaps a scroll view to pages. Initialize collects and lays out the pages, and OnStarted repeats
 * the layout at the view's size. A drag moves the content freely; its end chooses a destination,
 * towards which OnUpdate glides. Whatever moved the content, OnLateUpdate sees the new position
 * and InvalidatePages reports pages that came into or went out of view. Without content the error
 * is logged and the frame updates do nothing.
 */
#include "game/ui/spare/ScrollPage.h"

#include "engine/core/Clock.h"
#include "game/Prelude.h"

REGISTER(ScrollPage)

static constexpr float hairline = 0.01f; // in units: rounding keeps a glide from coming nearer, and the page beside it would stay in view

// Sides are measured between world corners, so scale counts. Here y is the top edge, so compare
// only rects made by this function.
static Rect GetWorldRect(const Node& node)
{
    const Rect rect = node.LocalRect();
    const Vector3 bottomLeft = node.ToWorld({rect.x, rect.y}), topLeft = node.ToWorld({rect.x, rect.Top()}),
                  topRight = node.ToWorld({rect.Right(), rect.Top()});
    return {topLeft.x, topLeft.y, Distance(topLeft, topRight), Distance(bottomLeft, topLeft)};
}

void ScrollPage::Initialize()
{
    scrollRect = GetNode().Get<ScrollView>();
    if (!scrollRect->HasContent()) return Q7NLogger::LogError("UScrollPage.Start : Content is null.");
    scrollRect->SetClamped(true);
    // After a drag OnUpdate moves the content; the view's inertia would move it as well.
    scrollRect->SetInertia(false);
    content = &scrollRect->Content();

    // The first page lies one width left of the content's pivot, so the pivot goes where the content then covers all pages.
    constexpr Vector2 middle{0.5f, 0.5f};
    // With four pages of width w, 1.5 / 4 puts the pivot 1.5w from the content's left edge, and
    // the first page's centre, at -w, lies 0.5w from that edge. No children would mean a division
    // by zero.
    const Vector2 origin = content->ChildCount() > 0 ? Vector2(1.5f / float(content->ChildCount()), 0.5f) : middle;
    content->SetPivot(origin);
    content->SetAnchors(middle, middle);
    for (const Ref<Node>& page : content->Children())
    {
        page->SetPivot(middle);
        // Anchored at the content's pivot, so that ArrangePages can count positions from there.
        page->SetAnchors(origin, origin);
        pages.emplace_back(page.Get());
    }
    ArrangePages();
}

void ScrollPage::OnStarted()
{
    if (!content) return;
    // New sizes change the spacing, so the pages are laid out again before their visibility is
    // worked out.
    for (const Ref<Node>& page : content->Children()) page->SetSize(GetNode().Size());
    ArrangePages();
    InvalidatePages();
}

void ScrollPage::ArrangePages()
{
    // Three pages of width 100 go to -100, 0 and 100.
    float x = pages.empty() ? 0 : -pages.front()->Size().x;
    for (const Weak<Node>& page : pages)
    {
        page->SetAnchoredPosition({x, 0});
        x += page->Size().x;
    }
    InvalidateContentSize();
    SetCurrentIndex(GetClosestIndex());
}

void ScrollPage::InvalidateContentSize()
{
    if (!pages.empty()) return content->SetSizeDelta({pages.front()->Size().x * float(pages.size()), GetNode().SizeDelta().y});
    content->SetAnchoredPosition({});
    content->SetSizeDelta(GetNode().SizeDelta());
    // Otherwise OnUpdate would pull the empty content back to an old destination.
    destination = content->LocalPosition();
}

// The content moves against the page: one at x = 100 is shown with the content at -100.
Vector3 ScrollPage::PlaceFor(const Node& page) const { return page.LocalPosition() * Vector3(-1, 1, 1); }

int ScrollPage::GetClosestIndex() const
{
    // Of two pages equally near, the first wins.
    const auto closest =
        std::ranges::min_element(pages, {}, [this](const Weak<Node>& page) { return Distance(content->LocalPosition(), PlaceFor(*page)); });
    return closest == pages.end() ? -1 : int(closest - pages.begin());
}

int ScrollPage::CurrentIndex() const
{
    if (!content) Q7NLogger::LogError("UScrollPage.CurrentIndex : Content is null.");
    return content ? GetClosestIndex() : -1;
}

void ScrollPage::SetCurrentIndex(int value)
{
    // Also takes the -1 that GetClosestIndex gives without pages.
    if (value < 0 || value >= int(pages.size())) return;
    // Destination and position are set together, so no glide follows; onMoveTo is not raised.
    destination = PlaceFor(*pages[size_t(value)]);
    content->SetLocalPosition(destination);
}

void ScrollPage::MoveTo(int index)
{
    if (pages.empty()) return;
    if (index < 0 || index >= int(pages.size())) return Q7NLogger::LogWarning("ScrollPage.MoveTo: there is no page {}", index);
    destination = PlaceFor(*pages[size_t(index)]); // also where a drag has brought it there already: it would glide back
    // Listeners hear only of moves that have some way to go.
    if (std::abs(content->LocalPosition().x - destination.x) >= hairline) onMoveTo(index);
}

void ScrollPage::OnUpdate()
{
    if (dragging && !scrollRect->IsDragged()) dragging = false; // the view has handed the drag on
    if (dragging || !content) return;
    // At speed 10 and 0.02 s a frame, a fifth of the rest is covered each time: 100 away becomes
    // 80, then 64.
    const Vector3 next = Lerp(content->LocalPosition(), destination, std::clamp(transferSpeed * Frame.Delta, 0.f, 1.f));
    content->SetLocalPosition(Distance(next, destination) < hairline ? destination : next);
}

void ScrollPage::OnLateUpdate()
{
    if (content && content->LocalPosition() != checkedAt) InvalidatePages();
}

void ScrollPage::OnBeginDrag(PointerEvent&)
{
    // Page, position and time at the start are what OnEndDrag and FastSwipe measure against.
    beginDragIndex = CurrentIndex();
    downValue = content->LocalPosition().x;
    pressTime = Frame.RealTime;
    dragging = true;
}

void ScrollPage::OnEndDrag(PointerEvent&)
{
    // OnUpdate may have given up this drag already; then its end moves nothing.
    if (!std::exchange(dragging, false)) return;
    const auto elapsed = float(Frame.RealTime - pressTime);
    // A short drag that stayed on its page may be a flick. If FastSwipe finds it too slow, the
    // destination is unchanged and OnUpdate glides back to it.
    if (CurrentIndex() == beginDragIndex && elapsed < swipeTimeThreshold) FastSwipe(elapsed);
    else MoveTo(CurrentIndex());
}

void ScrollPage::FastSwipe(float movementSec)
{
    // In units per frame, as is the threshold: 60 units in 0.1 s at 0.02 s a frame make 12, above
    // the default 5. The lower bound keeps a drag of no duration from dividing by zero.
    const float speed = (content->LocalPosition().x - downValue) / std::max(movementSec, 1e-6f) * Frame.Delta;
    if (std::abs(speed) <= swipeMoveThreshold) return;
    // Content moving left brings the next page. At either end the index stays on the last or first
    // page.
    MoveTo(speed < 0 ? std::min(int(pages.size()) - 1, CurrentIndex() + 1) : std::max(0, CurrentIndex() - 1));
}

std::vector<int> ScrollPage::GetVisiblePageIndices() const
{
    Rect view = GetWorldRect(GetNode());
    view.x += hairline / 2; // pages that only touch it are out of sight, however their edges are rounded
    view.width -= hairline;
    std::vector<int> visible;
    for (size_t i = 0; i < pages.size(); ++i)
        if (GetWorldRect(*pages[i]).Overlaps(view)) visible.push_back(int(i));
    return visible;
}

void ScrollPage::InvalidatePages()
{
    if (!content) return;
    checkedAt = content->LocalPosition();
    // The new list is stored before the events go out, so a handler that leads back here compares
    // with it.
    const std::vector<int> now = GetVisiblePageIndices(), before = std::exchange(visiblePages, now);
    for (const int index : now)
        if (!std::ranges::binary_search(before, index)) onAppearPage(index, *pages[size_t(index)]);
    for (const int index : before)
        if (!std::ranges::binary_search(now, index)) onDisappearPage(index, *pages[size_t(index)]);
    UpdateIndicator();
}

void ScrollPage::UpdateIndicator() const
{
    for (size_t i = 0; i < indicators.size(); ++i) indicators[i]->SetOn(int(i) == CurrentIndex());
}
