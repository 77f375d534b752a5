/*
 * Checks and carries out the hammer's hit on a single tile. Run in PlayBooster comes before Use:
 * it sets the spread flag and turns away an empty list, so targets[0] exists there.
 */
#include "game/rules/abilities/PlayBoosters.h"

#include "game/rules/tactics/CustomTileExtension.h"
#include "match3/abilities/AffectTiles.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

bool CustomPlayBoosterHammerAbility::CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets)
{
    const Tile* target = targets.empty() ? nullptr : targets[0];
    // An empty list arrives here as null, so CanUseBooster has to come first: the target is
    // dereferenced only if it agrees.
    return CustomTileExtension::CanUseBooster(target) && controller.IsInsideCurrentCamera(*target);
}

Task<> CustomPlayBoosterHammerAbility::Use(IPlayGameController& controller, std::vector<Tile*> targets)
{
    SetTileOnActivated(targets[0]);
    AffectTiles(controller, *this, {}, {targets[0]}, KeepLocked, [this, &controller](Tile& tile)
    {
        tile.Hit(controller, HitType::ABILITY, *this, HasSpread()).Start();
    }).Start();
    co_return;
}

}
