#pragma once

#include "engine/core/Describe.h"
#include "engine/input/Pointers.h"
#include "engine/interface/Button.h"
#include "foundation/utility/EnumAlt.h"

#include <map>

namespace Q7NModule
{

class TabSwiper;

/// Why a tab is about to be seen.
enum class TabLoadType {
    None,
    OnInitialize, // it is the first
    Swapped, // the player goes there, or a drag uncovers it
    InterMediateVisible // it lies on the way to another one
};

/// Which swiper, and which tab in it. Each place in the game declares its own.
struct TabSwiperType : Utility::EnumAlt<TabSwiperType>
{
    using EnumAlt::EnumAlt;
};
struct TabType : Utility::EnumAlt<TabType>
{
    using EnumAlt::EnumAlt;
};

/// One full-width page of a swiper. It is drawn from OnWillLoad on and can be touched from OnDidLoad on; out of sight it is neither.
class Tab : public Engine::Component
{
    DESCRIBE(Tab, Component)

public:
    virtual TabType GetTabType() const = 0;
    virtual void Initialize(TabSwiper& parent);
    virtual void UnInitialize() {}
    virtual void Refresh() {}
    virtual void OnWillLoad();
    virtual void OnWillLoadBy(TabLoadType loadType) { OnWillLoad(); }
    virtual Engine::Task<bool> OnDidLoad();
    virtual void OnDidUnload();

protected:
    Engine::Ptr<TabSwiper> ParentTabSwiper() const { return parentTabSwiper; }

private:
    void Switch(bool isSeen, bool isTouchable);
    Engine::Weak<TabSwiper> parentTabSwiper;
};

/// A button in a row whose buttons share its width.
class TabButtonBase : public Engine::Component
{
    DESCRIBE(TabButtonBase, Component, OnClickTab)

public:
    virtual bool WillInteractWhenFocus() const = 0; // can be pressed while its tab is shown
    virtual float TabButtonsWidthSum() const = 0;
    virtual int ActiveTabButtonsCount() const = 0;
    virtual void Initialize(int value) { index = value; }
    virtual void OnClickTab() {}

    virtual void ToggleTabButton(int activeButtonIndex, bool playAnim = true);
    virtual void UpdateButtonWidth(int activeButtonIndex, bool playAnim);
    virtual void UpdateButtonPosition(int activeButtonIndex, bool playAnim);
    virtual float GetButtonWidth(int activeButtonIndex) const { return TabButtonsWidthSum() / float(std::max(ActiveTabButtonsCount(), 1)); }
    virtual float GetButtonPositionX(int activeButtonIndex) const { return GetButtonWidth(activeButtonIndex) * float(index); }

protected:
    int index = 0;
};

/// Opens its tab: click="OnClickTab".
class TabButton : public TabButtonBase
{
    DESCRIBE(TabButton, TabButtonBase)

public:
    virtual TabType GetTabType() const = 0;
    virtual TabSwiperType GetTabSwiperType() const = 0;
    using TabButtonBase::Initialize;
    virtual void Initialize(int index, TabSwiper& parent);
    float TabButtonsWidthSum() const override;
    int ActiveTabButtonsCount() const override;
    void OnClickTab() override;

    /// Every such click in the program.
    [[clang::no_destroy]] static inline Engine::Event<TabType> OnClickTabButton;

private:
    Engine::Weak<TabSwiper> parentTabSwiper;
};

struct TabInfo final : Engine::Object
{
    int index = 0; // from the left
    Engine::Weak<Tab> tab;
    Engine::Weak<TabButton> button;
    Engine::Vector2 position; // in the row
};

/// Tabs side by side, one of them in sight. It goes to another one when the player drags it there, or when it is told to.
class TabSwiper : public Engine::Component, public Engine::IDrag
{
    DESCRIBE(TabSwiper, Component, tabParent, tabButtonParent, percentThreshold, easing)

public:
    virtual TabSwiperType GetTabSwiperType() const = 0;
    static Engine::Ptr<TabSwiper> GetTabSwiper(TabSwiperType type);

    void Initialize();
    void Initialize(TabType defaultTabType);
    void Reload(); // with the tabs that are active now
    void UnInitialize();
    void Refresh();
    bool IsInit() const { return isInit; }

    /// False when the player went elsewhere meanwhile.
    Engine::Task<bool> GoToTab(int targetIndex, bool playAnim = true) { return GoToTabBy(targetIndex, TabLoadType::Swapped, playAnim); }
    Engine::Task<bool> GoToTab(TabType type, bool playAnim = true) { return GoToTabBy(type, TabLoadType::Swapped, playAnim); }
    virtual Engine::Task<bool> GoToTabBy(int targetIndex, TabLoadType tabLoadType, bool playAnim = true);
    Engine::Task<bool> GoToTabBy(TabType type, TabLoadType tabLoadType, bool playAnim = true);
    Engine::Event<const TabInfo&> onDidGoToTab;

    int ActiveTabCount() const { return int(tabInfos.size()); }
    Engine::Ptr<Tab> CurrentTab() const { return currentTabInfo ? currentTabInfo->tab.IfAlive() : nullptr; }
    Engine::Ptr<TabInfo> CurrentTabInfo() const { return currentTabInfo; }
    Engine::Ptr<TabInfo> GetTabInfo(TabType type) const;
    Engine::Vector2 TabSize() const { return tabSize; }
    Engine::Node& TabParent() const { return *tabParent; }

    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;

protected:
    virtual bool CanShowDrag(float difference, float dragTime) const { return true; }
    virtual void OnAnimSwipe(bool isDifferentTab) {}
    Engine::Ptr<TabInfo> GetTabInfo(int index) const;
    void LoadTabInfo(TabInfo& tabInfo, TabLoadType loadType);
    float GetTouchDifference(const Engine::PointerEvent& event) const; // in units, to the left; not beyond the ends
    void OnResized() override
    {
        if (isInit) Arrange();
    }

private:
    bool IsVisible(const TabInfo& tabInfo) const;
    void CollectTabs();
    void Arrange();
    void PutRowAt(const TabInfo& tabInfo) { tabParent->SetAnchoredPosition({-tabInfo.position.x, tabParent->AnchoredPosition().y}); }

    Engine::Weak<Engine::Node> tabParent, tabButtonParent;
    float percentThreshold = 0.2f; // how far a drag goes before it changes the tab
    float easing = 0.2f; // seconds

    std::vector<Engine::Ref<TabInfo>> tabInfos;
    std::vector<Engine::Ref<TabInfo>> tempVisibleTabs;
    Engine::Ref<TabInfo> currentTabInfo;
    Engine::Cancellation move;
    Engine::Vector2 tabSize;
    bool isInit = false;
    /// The current tab is still to be loaded. When a short drag overtakes the slide to it, the drag's end does that, or nobody could touch
    /// it.
    bool isArriving = false;
    int pointerId = 0;
};

}
