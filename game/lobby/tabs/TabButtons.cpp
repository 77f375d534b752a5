/*
 * Gives the lobby's tab buttons their look, width and clicks. A change of tab reaches
 * ToggleTabButton, which tells the button whether it is now the selected one; OnSelectChange then
 * swaps the looks and starts a tween of the width. Initialize must come first, as it finds the
 * layout element and the swiper.
 */
#include "game/lobby/tabs/TabButtons.h"

#include "game/analytics/LogHelper.h"
#include "game/data/VibrationHelper.h"
#include "game/ui/tutorial/Step.h"

REGISTER(CustomTabButton)
REGISTER(TabButtonShop)
REGISTER(TabButtonLeaderBoard)
REGISTER(TabButtonHome)
REGISTER(TabButtonTeam)
REGISTER(TabButtonEvent)

void TabButtonShop::OnSelectChange(bool isSelected)
{
    CustomTabButton::OnSelectChange(isSelected);
    if (isSelected) LogHelper::SendConnectionLog("Enter_Shop");
}

void CustomTabButton::Initialize(int number, Q7NModule::TabSwiper& parent)
{
    layoutElement = GetNode().Get<LayoutSize>();
    // The home button starts wide because the lobby opens on its tab.
    SetWidth(GetTabType() == CustomTabType::Home ? SelectedElementWidth : UnselectedElementWidth);
    swiper = &parent;
    TabButton::Initialize(number, parent);
}

void CustomTabButton::OnClickTab()
{
    // A press on the tab already shown neither vibrates nor switches.
    if (swiper->CurrentTab() && swiper->CurrentTab()->GetTabType() == GetTabType()) return;
    VibrationHelper::VibrateLevel1();
    TabButton::OnClickTab();
}

void CustomTabButton::ToggleTabButton(int activeButtonIndex, bool playAnim)
{
    TabButton::ToggleTabButton(activeButtonIndex, playAnim);
    Guard([&] { OnSelectChange(activeButtonIndex == index); });
}

void CustomTabButton::OnSelectChange(bool isSelected)
{
    selectedRoot->SetActive(isSelected);
    commonRoot->SetActive(!isSelected);
    bgSelect->SetActive(isSelected);
    bgUnSelect->SetActive(!isSelected);
    // The old tween is ended before the next one reads its starting width.
    widening.Stop(true);
    const float width = isSelected ? SelectedElementWidth : UnselectedElementWidth;
    widening = TweenValue(layoutElement->Preferred().x, width, 0.3f, [this](float value) { SetWidth(value); }).SetTarget(*this);
}

void CustomTabButton::SetWidth(float width)
{
    layoutElement->SetPreferred({width, layoutElement->Preferred().y});
    // The bar is laid out anew at each step of the tween, so the neighbours move along with this
    // button.
    GetNode().Parent()->Get<Layout>()->Arrange();
}

void TabButtonTeam::OnClickTab()
{
    // The guard lets the lesson get its trigger even if the click fails.
    Guard([&] { CustomTabButton::OnClickTab(); });
    UITutorial::SetTrigger("TabButtonTeam");
}

void TabButtonTeam::OnDisabled()
{
    CustomTabButton::OnDisabled();
    // If another team button has been enabled meanwhile, its entry is left alone.
    if (TutorialIcon.IfAlive() == this) TutorialIcon = nullptr;
}
