#pragma once

#include "game/lobby/TabTypes.h"
#include "game/Prelude.h"

/// The lobby's five tabs. A finger that only wobbles on a button does not move them.
class TabSwiperMainScene : public Q7NModule::TabSwiper
{
    DESCRIBE(TabSwiperMainScene, Q7NModule::TabSwiper)

public:
    Q7NModule::TabSwiperType GetTabSwiperType() const override { return CustomTabSwiperType::MainScene; }
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    bool CanShowDrag(float difference, float dragTime) const override;

private:
    void CheckClickOther(const PointerEvent& event);

    bool checkedClick = false, clickedButton = false;
};
