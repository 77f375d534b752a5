#include "game/lobby/side_bar/SideBarController.h"
#include "game/ui/Popup.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/widgets/TabSwiper.h"

static const ListEntry hasBook(SideBarController::Icons, 94, [] { return "HeroStoryIcon"; });

/// Holds the story's one tab.
class TabSwiperHeroStory final : public Q7NModule::TabSwiper
{
    DESCRIBE(TabSwiperHeroStory, Q7NModule::TabSwiper)

public:
    Q7NModule::TabSwiperType GetTabSwiperType() const override { return Q7NModule::TabSwiperType(3, "HeroStory"); }
};
REGISTER(TabSwiperHeroStory)

/// The story's tab over the whole screen: the lobby's own bar has no room for a sixth.
class HeroStoryPopup final : public Popup<>
{
    DESCRIBE(HeroStoryPopup, BasePopupHandler, tabSwiper)

public:
    void OnWillEnter() override
    {
        tabSwiper->Initialize();
        tabSwiper->GoToTab(0, false).Start();
    }
    void OnDidLeave() override { tabSwiper->UnInitialize(); }

private:
    Weak<Q7NModule::TabSwiper> tabSwiper;
};
REGISTER(HeroStoryPopup)

/// The book at the edge of the lobby. Nothing else leads to the story, so it keeps its place in a full column.
class HeroStoryIcon final : public AlwaysOpenedSideBarIcon
{
    DESCRIBE(HeroStoryIcon, AlwaysOpenedSideBarIcon, OnClick)

public:
    bool CanShow() const override { return true; }
    int FixedOrder() const override { return 3; }

    void OnClick() { PopupUtility::Show<HeroStoryPopup>(); }
};
REGISTER(HeroStoryIcon)
