/*
 * Runs a row of full-width tabs that slides sideways, with buttons that follow the current one if
 * there is a parent for them. Initialize comes first: it collects the active tabs, lays them out
 * and registers the swiper for the buttons' lookup. A click, a released drag or a caller then ends
 * in GoToTabBy, which loads the target and what lies between, moves the row and unloads the
 * others. Drags and moves share tempVisibleTabs, the tabs loaded so far, and currentTabInfo names
 * the target before the slide ends.
 */
#include "ui_framework/widgets/TabSwiper.h"

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Opacity.h"

namespace Q7NModule
{

REGISTER(TabButtonBase)
REGISTER(TabButton)
REGISTER(TabSwiper)
REGISTER(Tab)

using namespace Engine;

// ---- a tab

void Tab::Switch(bool isSeen, bool isTouchable)
{
    // This turns off the drawing and leaves the node active, since GetTabInfo passes over inactive
    // nodes.
    for (Canvas* canvas : GetNode().GetAllBelow<Canvas>(true)) canvas->SetEnabled(isSeen);
    GetNode().GetOrAdd<Opacity>().SetTouchable(isTouchable);
}

void Tab::Initialize(TabSwiper& parent)
{
    parentTabSwiper = &parent;
    Switch(false, false);
}

void Tab::OnWillLoad() { Switch(true, false); }
void Tab::OnDidUnload() { Switch(false, false); }

Task<bool> Tab::OnDidLoad()
{
    Switch(true, true);
    return Task<bool>::Done(true);
}

// ---- a button

void TabButtonBase::ToggleTabButton(int activeButtonIndex, bool playAnim)
{
    UpdateButtonPosition(activeButtonIndex, playAnim);
    UpdateButtonWidth(activeButtonIndex, playAnim);
    Button* const button = GetNode().Get<Button>();
    if (button && !WillInteractWhenFocus()) button->SetInteractable(activeButtonIndex != index);
}

void TabButtonBase::UpdateButtonWidth(int activeButtonIndex, bool)
{
    // The flag for animation is left to subclasses. With 800 units and 4 tabs a button is 200 wide
    // and number 2 stands at 400. That position is the button's own width times its index, so a
    // subclass with unequal widths has to override it too.
    GetNode().SetSize({GetButtonWidth(activeButtonIndex), GetNode().Size().y});
}
void TabButtonBase::UpdateButtonPosition(int activeButtonIndex, bool)
{
    GetNode().SetAnchoredPosition({GetButtonPositionX(activeButtonIndex), 0});
}

void TabButton::Initialize(int number, TabSwiper& parent)
{
    Initialize(number);
    parentTabSwiper = &parent;
}

// Without a swiper the row counts as 0 wide, so buttons need Initialize before they are laid out.
float TabButton::TabButtonsWidthSum() const { return parentTabSwiper ? parentTabSwiper->TabSize().x : 0; }
int TabButton::ActiveTabButtonsCount() const { return parentTabSwiper ? parentTabSwiper->ActiveTabCount() : 0; }

void TabButton::OnClickTab()
{
    // Listeners hear of the click before the swiper moves, so CurrentTab still gives them the
    // former tab.
    OnClickTabButton(GetTabType());
    TabSwiper::GetTabSwiper(GetTabSwiperType())->GoToTab(GetTabType()).Start();
}

// ---- the swiper

static std::vector<std::pair<TabSwiperType, Weak<TabSwiper>>>& Swipers()
{
    static std::vector<std::pair<TabSwiperType, Weak<TabSwiper>>> swipers;
    return swipers;
}

Ptr<TabSwiper> TabSwiper::GetTabSwiper(TabSwiperType type)
{
    for (const auto& [known, swiper] : Swipers())
        if (known == type && swiper) return swiper;
    return nullptr;
}

void TabSwiper::Initialize()
{
    // Can be called again: the tabs are collected once, until Reload clears isInit, while the
    // layout and the calls to tabs and buttons are repeated.
    tempVisibleTabs.clear();
    currentTabInfo = nullptr;
    if (!isInit)
    {
        // Entries are weak, so those of destroyed swipers are dropped here. While a living swiper
        // holds a type, another one of that type is not entered.
        std::erase_if(Swipers(), [](const auto& known) { return !known.second; });
        if (!GetTabSwiper(GetTabSwiperType())) Swipers().emplace_back(GetTabSwiperType(), this);
        CollectTabs();
        isInit = true;
    }
    // Before the tabs' own Initialize, so that they find TabSize and their positions ready.
    Arrange();
    for (const Ref<TabInfo>& info : tabInfos)
    {
        info->tab->Initialize(*this);
        if (info->button) info->button->Initialize(info->index, *this);
    }
}

void TabSwiper::Initialize(TabType defaultTabType)
{
    Initialize();
    GoToTabBy(defaultTabType, TabLoadType::OnInitialize, false).Start();
}

void TabSwiper::Reload()
{
    isInit = false;
    tabInfos.clear();
    Initialize();
}

void TabSwiper::CollectTabs()
{
    std::map<int, TabButton*> buttons; // by the number of their tab
    if (tabButtonParent)
        for (const Ref<Node>& child : tabButtonParent->Children())
            if (TabButton* button = child->Get<TabButton>(); button && !buttons.try_emplace(int(button->GetTabType()), button).second)
                throw std::invalid_argument(fmt::format("{} has two tab buttons", button->GetTabType().ToString()));
    // Buttons are matched by tab type, not by their order. Once there is a button parent, an
    // active tab without a button is an error.
    for (const Ref<Node>& child : tabParent->Children())
    {
        Tab* const tab = child->Get<Tab>();
        if (!tab || !child->IsActiveSelf()) continue;
        const Ref<TabInfo> info = New<TabInfo>();
        // Inactive tabs leave no gap: when the second of three is off, the third gets index 1.
        info->index = ActiveTabCount();
        info->tab = tab;
        if (tabButtonParent)
        {
            const auto own = buttons.find(int(tab->GetTabType()));
            if (own == buttons.end()) throw std::invalid_argument(fmt::format("{} has no tab button", tab->GetTabType().ToString()));
            info->button = own->second;
        }
        tabInfos.push_back(info);
        // Hides the tab until something loads it.
        tab->OnDidUnload();
    }
}

void TabSwiper::Arrange()
{
    tabSize = tabParent->Parent()->Size();
    tabParent->SetSize(tabSize);
    for (const Ref<TabInfo>& info : tabInfos)
    {
        // At a width of 300, tab 2 lies at 600, and PutRowAt moves the row to -600 to show it.
        info->position = {tabSize.x * float(info->index), 0};
        if (!info->tab) continue;
        Node& tab = info->tab->GetNode();
        // With anchors and pivot in the lower left corner, the position is that of the tab's left
        // edge in the row.
        tab.SetAnchors({0, 0}, {0, 0});
        tab.SetPivot({0, 0});
        tab.SetSize(tabSize);
        tab.SetAnchoredPosition(info->position);
    }
    if (!currentTabInfo) return;
    PutRowAt(*currentTabInfo);
    for (const Ref<TabInfo>& info : tabInfos)
    {
        if (!info->button) continue;
        info->button->UpdateButtonPosition(currentTabInfo->index, false);
        info->button->UpdateButtonWidth(currentTabInfo->index, false);
    }
    Tweens::KillTarget(*tabParent); // a slide would go on to where its tab was
}

void TabSwiper::UnInitialize()
{
    // The collected tabs and isInit stay, so a later Initialize uses the same list again.
    if (const Ptr<Tab> tab = CurrentTab()) tab->OnDidUnload();
    currentTabInfo = nullptr;
    for (const Ref<TabInfo>& info : tabInfos)
        if (info->tab) info->tab->UnInitialize();
}

void TabSwiper::Refresh()
{
    for (const Ref<TabInfo>& info : tabInfos)
        if (info->tab) info->tab->Refresh();
}

Ptr<TabInfo> TabSwiper::GetTabInfo(TabType type) const
{
    for (const Ref<TabInfo>& info : tabInfos)
        if (info->tab && info->tab->GetNode().IsActiveSelf() && info->tab->GetTabType() == type) return info;
    return nullptr;
}

Ptr<TabInfo> TabSwiper::GetTabInfo(int index) const
{
    // Counts down over the tabs that are alive and active, so 2 passes two and returns the third.
    // This agrees with TabInfo::index while the same tabs are active as when they were collected.
    if (index < 0) return nullptr;
    for (const Ref<TabInfo>& info : tabInfos)
        if (info->tab && info->tab->GetNode().IsActiveSelf() && index-- == 0) return info;
    return nullptr;
}

bool TabSwiper::IsVisible(const TabInfo& tabInfo) const
{
    return std::ranges::find(tempVisibleTabs, &tabInfo, &Ref<TabInfo>::Get) != tempVisibleTabs.end();
}

void TabSwiper::LoadTabInfo(TabInfo& tabInfo, TabLoadType loadType)
{
    // A drag comes here with every movement, and a tab must hear of its loading once.
    if (IsVisible(tabInfo)) return;
    tabInfo.tab->OnWillLoadBy(loadType);
    tempVisibleTabs.emplace_back(&tabInfo);
}

// ---- going to a tab

Task<bool> TabSwiper::GoToTabBy(TabType type, TabLoadType tabLoadType, bool playAnim)
{
    for (const Ref<TabInfo>& info : tabInfos)
        if (info->tab && info->tab->GetTabType() == type) return GoToTabBy(info->index, tabLoadType, playAnim);
    Log::Error(fmt::format("Tab of type {} does not exist", type.ToString()));
    return Task<bool>::Done(true);
}

Task<bool> TabSwiper::GoToTabBy(int targetIndex, TabLoadType tabLoadType, bool playAnim)
{
    // A negative index means the first tab. One past the end changes nothing and leaves a running
    // slide alone.
    const Ref<TabInfo> next = GetTabInfo(std::max(targetIndex, 0));
    if (!next) co_return true;
    // The token is taken before anything is awaited, so that this run can tell later whether a
    // newer call has overtaken it.
    move.Renew();
    const Cancellation::Token running = move.GetToken();
    LoadTabInfo(*next, tabLoadType);
    // From tab 1 to tab 4 the slide passes 2 and 3, which have to be drawn on the way.
    if (currentTabInfo)
        for (int i = std::min(currentTabInfo->index, next->index) + 1; i < std::max(currentTabInfo->index, next->index); ++i)
            if (const Ptr<TabInfo> between = GetTabInfo(i))
            {
                between->tab->OnWillLoadBy(TabLoadType::InterMediateVisible);
                if (!IsVisible(*between)) tempVisibleTabs.emplace_back(between);
            }

    const bool isDifferentTab = currentTabInfo != next;
    // Only added to: a call for the same tab must not wipe out the loading that an interrupted
    // slide still owes.
    isArriving |= isDifferentTab;
    if (isDifferentTab)
        for (const Ref<TabInfo>& info : tabInfos)
            if (info->button) info->button->ToggleTabButton(next->index, playAnim);
    currentTabInfo = next;
    Tweens::KillTarget(*tabParent); // a slide that was overtaken would take the row to its own tab
    if (playAnim)
    {
        OnAnimSwipe(isDifferentTab);
        const Vector3 goal{-next->position.x, tabParent->AnchoredPosition().y};
        co_await First(MoveAnchoredTo(*tabParent, goal, easing).Ended(), running.WhenCancelled());
        // An overtaken run stops before the unloading. Its visible tabs and isArriving are left to
        // the newer call, which finishes both.
        if (running.IsCancelled()) co_return false;
    }
    else PutRowAt(*next);

    // The former tab is in this list because its own arrival put it there. The target stays as the
    // sole entry, ready for the next move.
    for (const Ref<TabInfo>& info : std::exchange(tempVisibleTabs, {next}))
        if (info != next && info->tab) info->tab->OnDidUnload();
    const bool hasToLoad = std::exchange(isArriving, false);
    // Raised for a return to the same tab as well, and before OnDidLoad.
    onDidGoToTab(*next);
    co_return hasToLoad && next->tab ? co_await next->tab->OnDidLoad().OrThrow() : true;
}

// ---- dragging

float TabSwiper::GetTouchDifference(const PointerEvent& event) const
{
    // Turns pixels into units: with tabs of 400 on a screen of 800, a drag of 200 pixels to the
    // left gives 100. The clamp keeps the row from leaving its ends, so a drag to the right on the
    // first tab gives 0.
    const float here = currentTabInfo->position.x, last = tabSize.x * float(ActiveTabCount() - 1);
    const float way = (event.start.x - event.position.x) * tabSize.x / std::max(Screen::Size().x, 1.f);
    return std::clamp(here + way, 0.f, last) - here;
}

void TabSwiper::OnBeginDrag(PointerEvent& event) { pointerId = event.id; }

void TabSwiper::OnDrag(PointerEvent& event)
{
    if (event.id != pointerId || !currentTabInfo) return;
    const float way = GetTouchDifference(event);
    if (!CanShowDrag(way, event.heldFor)) return;
    Tweens::KillTarget(*tabParent);
    tabParent->SetAnchoredPosition({-currentTabInfo->position.x - way, -currentTabInfo->position.y});
    // Finds the farthest tab that the drag uncovers. At a width of 400, -50 gives -1, 100 gives 1
    // and 500 gives 2.
    const int beside = int((way < 0 ? -1 : 1) + way / tabSize.x);
    if (const Ptr<TabInfo> uncovered = GetTabInfo(currentTabInfo->index + beside)) LoadTabInfo(*uncovered, TabLoadType::Swapped);
}

void TabSwiper::OnEndDrag(PointerEvent& event)
{
    if (!currentTabInfo) return;
    const float tabs = GetTouchDifference(event) / tabSize.x, far = std::abs(tabs);
    // With a threshold of 0.2, a drag over 0.1 of a tab gives 0, 0.3 gives 1 and 1.6 gives 2. A 0
    // still goes to the current tab, which slides the row back and unloads what was uncovered.
    const int way = far < percentThreshold ? 0 : far < 1 ? 1 : int(far + 0.5f);
    GoToTab(std::clamp(currentTabInfo->index + (tabs < 0 ? -way : way), 0, ActiveTabCount())).Start();
}

}
