/*
 * Supplies the kind-specific half of two after-move steps and registers both. The shared template
 * decides whether a spreader is spent, and these overrides only tell the view's IPieceShow role
 * which kind to close.
 */
#include "game/rules/spreaders/CloseSteps.h"

#include "game/analytics/LogHelper.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

static const ListEntry closesPuffs(AfterMoveSteps, AfterMove::CloseSpecialHitSpreaders,
                                   New<CustomSpecialHitAdjacentPieceSpreaderCloseStep>);
static const ListEntry closesMachines(AfterMoveSteps, AfterMove::CloseNormalPieceSpreaders,
                                      New<CustomPermanentNormalPieceSpreaderCloseStep>);

void CustomPermanentNormalPieceSpreaderCloseStep::CloseAllSpreaders(IPlayGameController& controller)
{
    // The template calls this only when a view exists, so the else branch means a view without the
    // IPieceShow role.
    if (const auto show = controller.View().As<IPieceShow>()) show->CloseHats();
    else LogHelper::SendAssertLog("CloseAllSpreaders", "view is null");
}

void CustomSpecialHitAdjacentPieceSpreaderCloseStep::CloseAllSpreaders(IPlayGameController& controller)
{
    if (const auto show = controller.View().As<IPieceShow>()) show->ClosePuffs();
}

}
