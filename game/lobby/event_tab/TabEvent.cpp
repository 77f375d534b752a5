/*
 * Builds the event tab's tiles once and lays them out again on loading, on refresh, every hour and
 * when a tile asks for it. Each layout goes through RefreshWidgets: it picks the tiles that can
 * show, sorts them, places them in two columns and sizes the scrolled content. The friends' node
 * comes last, since its place depends on that size.
 */
#include "game/lobby/event_tab/TabEvent.h"

#include "game/analytics/NamedFailure.h"
#include "game/data/RegularEventInvoker.h"

REGISTER(TabEvent)

void TabEvent::OnEnabled() { RegularEventInvoker::Worker::DoEveryHour.Add(*this, &TabEvent::DoEveryHour); }
void TabEvent::OnDisabled() { RegularEventInvoker::Worker::RemoveEvent(*this); }

void TabEvent::Initialize(Q7NModule::TabSwiper& parent)
{
    // The flag makes a second Initialize keep the tiles it has instead of adding them again.
    if (!std::exchange(hasParts, true))
    {
        Node& content = scrollRect->Content();
        if (const auto headers = Header.Answers(); !headers.empty()) whatsNewWidget = MakeLobbyPart<IEventTabHeader>(headers[0], content);
        for (const std::string& name : Widgets.Answers())
            if (const Ptr<EventWidget> widget = MakeLobbyPart<EventWidget>(name, content)) totalEventWidgets.emplace_back(widget);
        scrollRect->Moved.Add(*this, &TabEvent::OnScroll);
    }
    Tab::Initialize(parent);
}

void TabEvent::TellAll(const std::function<void(EventWidget&)>& step)
{
    // Each tile has a Guard of its own, rather than one around the whole loop.
    for (const Weak<EventWidget>& widget : totalEventWidgets) Guard([&] { step(*widget); });
}

void TabEvent::OnWillLoad()
{
    Tab::OnWillLoad();
    // All tiles are loaded before the first layout, since SetView builds on what loading has set.
    TellAll([this](EventWidget& widget) { widget.OnWillLoad(*this); });
    RefreshWidgets();
}

void TabEvent::OnDidUnload()
{
    TellAll([](EventWidget& widget) { NameFailure("TabEvent.OnDidUnload : ", [&] { widget.OnDidUnload(); }); });
    Tab::OnDidUnload(); // or it would be drawn out of sight, and its art would stay in memory
}

void TabEvent::Refresh()
{
    TellAll(&EventWidget::Refresh);
    RefreshWidgets();
}

void TabEvent::DoEveryHour()
{
    // The hour can strike before the swiper is there or ready.
    if (ParentTabSwiper() && ParentTabSwiper()->IsInit()) RefreshWidgets();
}

void TabEvent::OnScroll()
{
    if (whatsNewWidget) whatsNewWidget->OnScroll(scrollRect->Content().AnchoredPosition().y);
}

// ---- laying it out

static int GetFirstOrder(const EventWidget& widget)
{
    if (widget.DidFinishToday()) return INT_MAX;
    // Open tall tiles get 1, locked tall ones 2, open small ones 3 and locked small ones 4;
    // finished ones go behind them all.
    return (widget.WidgetSize() == EventWidget::Size::TwoByOne ? 1 : 3) + (widget.IsAvailableLevel() ? 0 : 1);
}

static int GetSecondOrder(const EventWidget& widget)
{
    // Among locked tiles the one that unlocks soonest comes first.
    return widget.IsAvailableLevel() ? widget.OrderWhenAvailable() : widget.UnlockLevel();
}

static void SortWidgets(std::vector<EventWidget*>& widgets)
{
    std::multimap<std::pair<int, int>, EventWidget*> ordered;
    // A multimap keeps equal keys in the order of insertion. All keys are worked out before the
    // list is cleared, so an order that throws leaves the list whole.
    for (EventWidget* widget : widgets) ordered.emplace(std::pair(GetFirstOrder(*widget), GetSecondOrder(*widget)), widget);
    widgets.clear();
    for (const auto& [order, widget] : ordered)
    {
        widget->GetNode().SetSiblingIndex(int(widgets.size()));
        widgets.push_back(widget);
    }
}

void TabEvent::RefreshWidgets()
{
    if (whatsNewWidget) Guard([&] { whatsNewWidget->SetAlert(); });
    std::vector<EventWidget*> activatedEventWidgets = SetWidgets();
    Guard([&] { SortWidgets(activatedEventWidgets); });
    // Needs the sorted list, because each place depends on the tiles before it.
    SetPosWidgets(activatedEventWidgets);
    emptyView->SetActive(activatedEventWidgets.empty());
    ShowFriends();
}

std::vector<EventWidget*> TabEvent::SetWidgets()
{
    std::vector<EventWidget*> shown;
    TellAll([&](EventWidget& widget)
    {
        const bool canShow = Guard([&] { return widget.CanShow(); });
        widget.GetNode().SetActive(canShow);
        if (!canShow) return;
        // Listed before SetView, as the tile is already active and needs a place even if that step
        // throws.
        shown.push_back(&widget);
        widget.SetView();
    });
    return shown;
}

/// Each goes below the shorter column.
void TabEvent::SetPosWidgets(const std::vector<EventWidget*>& widgets)
{
    const float top = (whatsNewWidget ? whatsNewWidget->Height() : 0) + spacingY, rowHeight = oneByOneHeight + spacingY;
    std::array<float, 2> rows{};
    for (EventWidget* widget : widgets)
    {
        // A tie goes left. A tall tile and three small ones go left, right, right, left: the rows
        // grow from 2 and 0 to 2 and 1, 2 and 2, then 3 and 2, and the content gets three rows.
        const size_t column = rows[1] < rows[0] ? 1 : 0;
        widget->SetPos({float(column) * (oneByOneWidth + spacingX), -top - rows[column] * rowHeight});
        rows[column] += widget->WidgetSize() == EventWidget::Size::TwoByOne ? 2 : 1;
    }
    scrollRect->Content().SetSize({2 * oneByOneWidth + spacingX, 2 * spacingY + std::ranges::max(rows) * rowHeight + top});
}

void TabEvent::ShowFriends()
{
    // Uses the content's size, so it must follow SetPosWidgets; it turns negative when the tiles
    // overflow the view.
    const float freeBelow = scrollRect->GetNode().Size().y - scrollRect->Content().Size().y;
    friends->SetActive(freeBelow >= friends->Size().y);
}
