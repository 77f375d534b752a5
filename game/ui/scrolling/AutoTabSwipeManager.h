#pragma once

#include "game/Prelude.h"
#include "ui_framework/widgets/TabSwiper.h"

/// Turns a swiper's tabs by itself, until the condition holds or its owner lets go of it.
class AutoTabSwipeManager
{
public:
    AutoTabSwipeManager(Q7NModule::TabSwiper& swiper, float interval, float delay = 0, bool loop = true,
                        std::function<bool()> cancelCondition = {});
    AutoTabSwipeManager(const AutoTabSwipeManager&) = delete;
    AutoTabSwipeManager& operator=(const AutoTabSwipeManager&) = delete;
    ~AutoTabSwipeManager();

    void Begin();

private:
    struct Turning; // what its waits hold in its place, so that they do not keep it alive
    Ref<Turning> turning;
};
