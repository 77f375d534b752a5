#pragma once

#include "game/lobby/LobbyParts.h"
#include "game/lobby/TabTypes.h"

/// On the root of the template that a feature shows in a tab of the lobby. It is stretched over the room between the two bars.
class ITabContent
{
public:
    virtual ~ITabContent() = default;
    virtual void Init() {} // when it is first shown; after a failure, at the next showing again
    virtual void Refresh() {} // at each showing; the shop's not at its first
    virtual void Abandon() {} // the leaderboard's, when it is out of sight
    virtual void RequestHeart() {} // the team's
};

/// A tab that another feature fills. Its content is made when it is first shown; until there is one, the tab says that it opens later.
///     static const ListEntry fillsTab(ContentTab::Contents, int(CustomTabType::Shop), [] { return "StoreTab"; });
class ContentTab : public Q7NModule::Tab
{
    DESCRIBE(ContentTab, Q7NModule::Tab, contentParent, emptyView)

public:
    static inline Handlers<std::string(), int> Contents;

protected:
    /// True when the content has become ready in this call.
    bool Prepare(const std::string& trackerName);
    void Tell(void (ITabContent::*operation)()); // once it is ready

private:
    Weak<Node> contentParent, emptyView;
    Weak<ITabContent> content;
    bool isInitialized = false;
};

class TabShop : public ContentTab
{
    DESCRIBE(TabShop, ContentTab)

public:
    Q7NModule::TabType GetTabType() const override { return CustomTabType::Shop; }
    void OnWillLoad() override;
};

class TabLeaderBoard : public ContentTab
{
    DESCRIBE(TabLeaderBoard, ContentTab)

public:
    Q7NModule::TabType GetTabType() const override { return CustomTabType::LeaderBoard; }
    void OnWillLoad() override;
    void OnDidUnload() override;
    void Refresh() override { Tell(&ITabContent::Refresh); }
};

class TabTeam : public ContentTab
{
    DESCRIBE(TabTeam, ContentTab)

public:
    /// A frame after each lobby has set its tabs up, whether this one is ever shown or not.
    static inline OrderedList<void()> ServiceStart;

    Q7NModule::TabType GetTabType() const override { return CustomTabType::Team; }
    void Initialize(Q7NModule::TabSwiper& parent) override;
    void OnWillLoad() override;
    void RequestHeart() { Tell(&ITabContent::RequestHeart); }

private:
    Task<> InitializeInternalAsync();
};
