#include "game/rules/spreaders/CloseSteps.h"

#include "game/analytics/LogHelper.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/views/spreaders/CustomPermanentNormalPieceSpreaderView.h"
#include "game/views/spreaders/CustomSpreadPieceAdjacentAbilityView.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

static const ListEntry closesPuffs(AfterMoveSteps, AfterMove::CloseSpecialHitSpreaders,
                                   New<CustomSpecialHitAdjacentPieceSpreaderCloseStep>);
static const ListEntry closesMachines(AfterMoveSteps, AfterMove::CloseNormalPieceSpreaders,
                                      New<CustomPermanentNormalPieceSpreaderCloseStep>);

void CustomPermanentNormalPieceSpreaderCloseStep::CloseAllSpreaders(IPlayGameController& controller)
{
    if (auto* view = dynamic_cast<PlayGameView*>(controller.View().Get())) CustomPermanentNormalPieceSpreaderView::CloseAll(*view, false);
    else LogHelper::SendAssertLog("CloseAllSpreaders", "view is null");
}

void CustomSpecialHitAdjacentPieceSpreaderCloseStep::CloseAllSpreaders(IPlayGameController& controller)
{
    if (auto* view = dynamic_cast<PlayGameView*>(controller.View().Get())) CustomSpreadPieceAdjacentAbilityView::CheckClose(*view);
}

}
