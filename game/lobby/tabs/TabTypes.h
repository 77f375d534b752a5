/*
 * Names the tabs and swipers by a number and a text. Tab numbers start again at 0 in each set,
 * while the three swipers share one run from 0 to 2.
 */
#pragma once

#include "ui_framework/widgets/TabSwiper.h"

struct CustomTabType
{
    /* ContentTab looks its content up by these numbers, so a changed number must match the one its
       feature registers with. */
    static constexpr Q7NModule::TabType Shop{0, "Shop"}, LeaderBoard{1, "LeaderBoard"}, Home{2, "Home"}, Team{3, "Team"}, Event{4, "Event"};
};

struct ContinuePopupBannerTabType
{
    static constexpr Q7NModule::TabType RescueBundle{0, "RescueBundle"}, SeasonPass{1, "SeasonPass"},
        AnniversaryBundle{2, "AnniversaryBundle"}, ChristmasBundle{3, "ChristmasTicketBundle"}, ValentineBundle{4, "ValentineTicketBundle"};
};

struct ClearPopupBannerTabType
{
    static constexpr Q7NModule::TabType ChristmasBundle{0, "ChristmasBundle"};
};

struct CustomTabSwiperType
{
    static constexpr Q7NModule::TabSwiperType MainScene{0, "MainScene"};
};

struct ContinuePopupBannerSwiperType
{
    static constexpr Q7NModule::TabSwiperType ContinuePopupBanner{1, "ContinuePopupBanner"};
};

struct ClearPopupBannerSwiperType
{
    static constexpr Q7NModule::TabSwiperType ClearPopupBanner{2, "ClearPopupBanner"};
};
