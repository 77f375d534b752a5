#pragma once

#include "engine/core/OrderedList.h"
#include "game/ui/scrolling/AutoTabSwipeManager.h"

class TabShower;

/// The offers below a level's popup, one in sight at a time (template BannerStrip). It is switched off while there is none.
class BannerStrip : public Q7NModule::TabSwiper
{
public:
    NAMED_MEMBER_ENUM(Host, ReadyPopup, ClearPopup, ContinuePopup)

    DESCRIBE(BannerStrip, Q7NModule::TabSwiper, host, tabShower)

public:
    /// Who has something to offer on that popup just now names the template of its banner, 660 by 170. The first is seen first.
    static inline OrderedList<std::optional<std::string>(Host)> Banners;

    void OnDrag(PointerEvent& event) override
    {
        if (ActiveTabCount() > 1) TabSwiper::OnDrag(event);
    }
    Q7NModule::TabSwiperType GetTabSwiperType() const override { return Q7NModule::TabSwiperType(100 + int(host), "BannerStrip"); }

    /// Asks the list anew, and tells how many banners there are.
    int Redraw();
    Task<> SlideIn();
    void BeginAutoSwipe(); // once through, or until the player touches anything

protected:
    void OnDisabled() override;

private:
    Host host = Host::ReadyPopup;
    Weak<TabShower> tabShower;
    std::optional<AutoTabSwipeManager> autoSwipe;
};
