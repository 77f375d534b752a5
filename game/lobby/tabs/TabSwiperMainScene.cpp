/*
 * Decides when a drag may move the lobby's tabs, checking once for each drag whether it began on a
 * button.
 */
#include "game/lobby/tabs/TabSwiperMainScene.h"

#include "engine/drawing/Canvas.h"
#include "game/data/CheatData.h"

REGISTER(TabSwiperMainScene)

void TabSwiperMainScene::OnBeginDrag(PointerEvent& event)
{
    CheckClickOther(event);
    TabSwiper::OnBeginDrag(event);
}

void TabSwiperMainScene::OnDrag(PointerEvent& event)
{
    // Covers a drag that arrives without its beginning.
    if (!checkedClick) CheckClickOther(event);
    TabSwiper::OnDrag(event);
}

void TabSwiperMainScene::OnEndDrag(PointerEvent& event)
{
    TabSwiper::OnEndDrag(event);
    checkedClick = false;
}

bool TabSwiperMainScene::CanShowDrag(float difference, float dragTime) const
{
    if (CheatData::TabSwiperTest) return !clickedButton;
    // A shift of 50 after 0.1 seconds gives 5 and is ignored, while 80 gives 8 and counts. Beyond
    // 0.2 seconds the distance no longer matters.
    return dragTime > 0.2f || std::abs(difference) * dragTime > 7;
}

void TabSwiperMainScene::CheckClickOther(const PointerEvent& event)
{
    const auto isTouched = [&](const Button* button)
    {
        const Node& node = button->GetNode();
        return node.LocalRect().Contains(ScreenToLocal(node, event.start, Camera::Main()));
    };
    checkedClick = true;
    // The buttons are searched only in the test mode, the one case in which CanShowDrag reads the
    // result.
    clickedButton = CheatData::TabSwiperTest && std::ranges::any_of(GetNode().GetAllBelow<Button>(), isTouched);
}
