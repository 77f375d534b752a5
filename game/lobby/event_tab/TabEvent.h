#pragma once

#include "engine/interface/ScrollView.h"
#include "game/lobby/event_tab/EventWidget.h"
#include "game/lobby/LobbyParts.h"
#include "game/lobby/TabTypes.h"

/// On the root of what stands above the tiles, as wide as both columns.
class IEventTabHeader
{
public:
    virtual ~IEventTabHeader() = default;
    virtual float Height() const = 0;
    virtual void SetAlert() = 0; // each time the tab is laid out
    virtual void OnScroll(float contentPosY) {}
};

/// The tab of events: the tiles of all features in two columns.
class TabEvent : public Q7NModule::Tab, public IEventWidgetsRefresh
{
    DESCRIBE(TabEvent, Q7NModule::Tab, scrollRect, emptyView, friends, spacingX, spacingY, oneByOneWidth, oneByOneHeight)

public:
    ///     static const ListEntry hasTile(TabEvent::Widgets, 20, [] { return "DailySpinEventWidget"; });
    /// The place only decides between tiles that are equal in size, state and time.
    static inline LobbyParts Widgets;
    static inline LobbyParts Header; // the first counts

    Q7NModule::TabType GetTabType() const override { return CustomTabType::Event; }
    void Initialize(Q7NModule::TabSwiper& parent) override;
    void OnWillLoad() override;
    void OnDidUnload() override;
    void Refresh() override;
    void RefreshWidgets() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnResized() override { ShowFriends(); }

private:
    void DoEveryHour();
    void OnScroll();
    void TellAll(const std::function<void(EventWidget&)>& step);
    std::vector<EventWidget*> SetWidgets();
    void SetPosWidgets(const std::vector<EventWidget*>& widgets);
    void ShowFriends();

    Weak<ScrollView> scrollRect;
    Weak<Node> emptyView;
    Weak<Node> friends; // below the tiles, while these leave a place as high as their node
    float spacingX = 0, spacingY = 0, oneByOneWidth = 0, oneByOneHeight = 0;
    Weak<IEventTabHeader> whatsNewWidget;
    std::vector<Weak<EventWidget>> totalEventWidgets;
    bool hasParts = false;
};
