#pragma once

#include "engine/drawing/Image.h"
#include "game/Prelude.h"
#include "ui_framework/widgets/TabSwiper.h"

/// The dots below a swiper: one for each tab, that of the shown one bright.
class TabShower : public Component
{
    DESCRIBE(TabShower, Component, tabSwiper, tabIcons)

public:
    Q7NModule::TabSwiper& TabSwiper(); // by default the first below its parent
    void InitUI();
    void Refresh(int index);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnDidGoToTab(const Q7NModule::TabInfo& info) { Refresh(info.index); }

    Weak<Q7NModule::TabSwiper> tabSwiper;
    std::vector<Weak<Image>> tabIcons;
};
