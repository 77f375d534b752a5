/*
 * Shows or hides an icon by its own conditions and then has the columns arranged anew. Timed icons
 * rank by the time they have left, or by unlock level while locked.
 */
#include "game/lobby/side_bar/SideBarIcon.h"

#include "engine/core/Clock.h"
#include "game/data/Extensions.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/ui/EventLocks.h"

REGISTER(SideBarIcon)
REGISTER(AlwaysOpenedSideBarIcon)
REGISTER(TimedSideBarIcon)

Task<> SideBarIcon::RedrawAsync()
{
    if (disableForced)
    {
        GetNode().SetActive(false);
        co_return;
    }
    co_await Frame.Next();
    // The icon may have been destroyed during the frame that was awaited.
    if (!IsAlive()) co_return;
    GetNode().SetActive(CanShow() || CanShowLockIcon());
    if (lockBanner) lockBanner->SetActive(CanShowLockIcon(), UnlockLevel());
    if (SideBarController::Controller) SideBarController::Controller->ArrangeIcons();
}

auto TimedSideBarIcon::GetOrder() const -> Order
{
    if (CanShowLockIcon()) return {Order::LockedTimed, UnlockLevel(), UnlockLevel()};
    return {Order::Timed, Extensions::ToWholeSeconds(RemainTimeUntilEnd()), UnlockLevel()};
}
