/*
 * Adds two things to the base ability's climb: the view is told of the targets beforehand, and the
 * first move sets a flag that IsActivated reports. The flag is not reset here.
 */
#include "game/rules/abilities/CustomRiseRectEntityAbility.h"

#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

Task<> CustomRiseRectEntityAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // Started but not awaited, so the climb does not wait for the view.
    Show(controller, [this, targets](IPlayGameView& view) { return view.OnPrepareAbility(*this, targets, {}, [](Tile&) {}); }).Start();
    co_await RiseRectEntityAbility::Run(controller, targets);
}

Task<> CustomRiseRectEntityAbility::OnMoveAsync(Entity& canMoveEntity, Tile& toTile, IPlayGameController& controller, Tile& fromTile)
{
    isActivated = true;
    return RiseRectEntityAbility::OnMoveAsync(canMoveEntity, toTile, controller, fromTile);
}

}
