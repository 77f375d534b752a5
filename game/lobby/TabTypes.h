/*
 * Gives the lobby's tabs and their swiper the fixed numbers and names that identify them.
 */
#pragma once

#include "ui_framework/widgets/TabSwiper.h"

struct CustomTabType
{
    static constexpr Q7NModule::TabType Shop{0, "Shop"}, LeaderBoard{1, "LeaderBoard"}, Home{2, "Home"}, Team{3, "Team"}, Event{4, "Event"};
};

struct CustomTabSwiperType
{
    static constexpr Q7NModule::TabSwiperType MainScene{0, "MainScene"};
};
