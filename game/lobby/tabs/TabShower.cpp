/*
 * Shows as many dots as the swiper has active tabs, and dims those of the tabs not shown.
 */
#include "game/lobby/tabs/TabShower.h"

REGISTER(TabShower)

Q7NModule::TabSwiper& TabShower::TabSwiper()
{
    if (!tabSwiper) tabSwiper = GetNode().Parent()->GetBelow<Q7NModule::TabSwiper>();
    return *tabSwiper;
}

void TabShower::OnEnabled() { TabSwiper().onDidGoToTab.Add(*this, &TabShower::OnDidGoToTab); }

void TabShower::OnDisabled()
{
    // Reads the field and not TabSwiper(), so that no search is made while being disabled.
    if (tabSwiper) tabSwiper->onDidGoToTab.Remove(*this);
}

void TabShower::InitUI()
{
    // With five icons and three active tabs, icons 0 to 2 stay visible.
    for (size_t i = 0; i < tabIcons.size(); ++i) tabIcons[i]->GetNode().SetActive(int(i) < TabSwiper().ActiveTabCount());
}

void TabShower::Refresh(int index)
{
    for (size_t i = 0; i < tabIcons.size(); ++i) tabIcons[i]->SetColor({1, 1, 1, int(i) == index ? 1 : 0.5f});
}
