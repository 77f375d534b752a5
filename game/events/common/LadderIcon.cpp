/*
 * Shows on an event's icon only the progress that the player has already seen, until FillAll fills
 * the visible ones in turn.
 */
#include "game/events/common/LadderIcon.h"

#include "game/lobby/side_bar/SideBarController.h"

REGISTER(LadderIcon)

Task<> LadderIcon::RedrawAsync()
{
    co_await EventIcon::RedrawAsync();
    if (!IsAlive()) co_return;
    timer->SetActive(!CanShowLockIcon()); // else it would lie on the lock
    if (CanShow()) gauge->ShowSeen();
}

Task<> LadderIcon::FillAll()
{
    if (!SideBarController::Controller) co_return;
    // A copy, since the list may change while a gauge fills.
    for (const Weak<SideBarIcon>& icon : std::vector(SideBarController::Controller->SideBarIcons()))
        if (const auto filled = dynamic_cast<LadderIcon*>(icon.IfAlive()); filled && filled->GetNode().IsActive() && filled->CanShow())
            co_await filled->gauge->Fill();
}
