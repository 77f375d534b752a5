/*
 * Provides the banner strips of two popups, the dots beneath a strip, and the tabs that can stand
 * in it. Each strip and each offer tab answers with its own type constant and adds no other
 * behaviour, while the shared base decides whether a drag is passed on. The dots follow the
 * swiper's event for a change of tab.
 */
#pragma once

#include "engine/drawing/Image.h"
#include "game/lobby/tabs/TabTypes.h"

/// A strip of offers in a popup. With fewer than two there is nothing to drag.
class BannerSwiper : public Q7NModule::TabSwiper
{
    DESCRIBE(BannerSwiper, Q7NModule::TabSwiper)

public:
    void OnDrag(Engine::PointerEvent& event) override
    {
        // The count is taken at each drag, so a strip that gains a second active tab can be
        // dragged from then on. With one tab the event is dropped.
        if (ActiveTabCount() >= 2) TabSwiper::OnDrag(event);
    }
};

// Differs from its sibling in the type alone, which keeps the two strips apart.
class TabSwiperContinuePopupBanner : public BannerSwiper
{
    DESCRIBE(TabSwiperContinuePopupBanner, BannerSwiper)

public:
    Q7NModule::TabSwiperType GetTabSwiperType() const override { return ContinuePopupBannerSwiperType::ContinuePopupBanner; }
};

class TabSwiperClearPopupBanner : public BannerSwiper
{
    DESCRIBE(TabSwiperClearPopupBanner, BannerSwiper)

public:
    Q7NModule::TabSwiperType GetTabSwiperType() const override { return ClearPopupBannerSwiperType::ClearPopupBanner; }
};

/// The dots below a swiper: one for each tab, that of the shown one bright.
class TabShower : public Engine::Component
{
    DESCRIBE(TabShower, Component, tabSwiper, tabIcons)

public:
    // Hides the type of the same name inside this class, so the type needs its namespace here.
    Q7NModule::TabSwiper& TabSwiper(); // by default the first below its parent
    void InitUI();
    void Refresh(int index);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    // Only the index of the reached tab matters, as the dots are matched to tabs by position.
    void OnDidGoToTab(const Q7NModule::TabInfo& info) { Refresh(info.index); }

    // May be left empty, as TabSwiper() then looks one up.
    Engine::Weak<Q7NModule::TabSwiper> tabSwiper;
    // In the order of the tabs: icon 0 stands for tab 0.
    std::vector<Engine::Weak<Engine::Image>> tabIcons;
};

// The offers' tabs only say which they are.

class TabRescueBundle : public Q7NModule::Tab
{
    DESCRIBE(TabRescueBundle, Q7NModule::Tab)

public:
    Q7NModule::TabType GetTabType() const override { return ContinuePopupBannerTabType::RescueBundle; }
};

class TabSeasonPass : public Q7NModule::Tab
{
    DESCRIBE(TabSeasonPass, Q7NModule::Tab)

public:
    Q7NModule::TabType GetTabType() const override { return ContinuePopupBannerTabType::SeasonPass; }
};

class TabAnniversaryBundle : public Q7NModule::Tab
{
    DESCRIBE(TabAnniversaryBundle, Q7NModule::Tab)

public:
    Q7NModule::TabType GetTabType() const override { return ContinuePopupBannerTabType::AnniversaryBundle; }
};

class TabChristmasBundle : public Q7NModule::Tab
{
    DESCRIBE(TabChristmasBundle, Q7NModule::Tab)

public:
    Q7NModule::TabType GetTabType() const override { return ContinuePopupBannerTabType::ChristmasBundle; }
};

class TabValentineBundle : public Q7NModule::Tab
{
    DESCRIBE(TabValentineBundle, Q7NModule::Tab)

public:
    Q7NModule::TabType GetTabType() const override { return ContinuePopupBannerTabType::ValentineBundle; }
};

// A type apart from TabChristmasBundle: this one is number 0 of the clear popup's set, that one
// number 3 of the continue popup's.
class TabChristmasBundleClearPopup : public Q7NModule::Tab
{
    DESCRIBE(TabChristmasBundleClearPopup, Q7NModule::Tab)

public:
    Q7NModule::TabType GetTabType() const override { return ClearPopupBannerTabType::ChristmasBundle; }
};
