/*
 * Picks the handler that shows an ability, and holds the tools that handlers share. The class of
 * the ability is looked up in a table; a level has a table of its own and falls back on the common
 * one. A handler then usually takes its origin from the target tiles and lets Spread run one Reach
 * for each tile, which waits according to the distance and reports the tile. On the way,
 * neighbours are pushed aside and beams are stopped at pieces that resist.
 */
#include "game/views/effects/AbilityHandler.h"

#include "engine/core/Program.h"
#include "game/rules/abilities/CustomRiseRectEntityAbility.h"
#include "game/rules/abilities/CustomWideCrossWithSpreadAbility.h"
#include "game/rules/abilities/PlayBoosters.h"
#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/board/CustomHitRandomPiece.h"
#include "game/rules/board/ResistanceUtility.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/ui/EffectHandler.h"
#include "game/views/effects/BlastHandlers.h"
#include "game/views/effects/LineHandlers.h"
#include "game/views/effects/RainbowHandlers.h"
#include "game/views/effects/WideHandlers.h"
#include "match3/abilities/RainbowHitAbilities.h"
#include "match3/abilities/ShapeClears.h"
#include "match3/abilities/SpreadingClears.h"

#include <typeindex>

namespace Custom
{

// Gives the rules a way to make this effect without knowing the views. It is set at the earliest
// stage, because StopAt calls it without asking whether it is there.
static const AtStart install(StartStage::Earliest, []
{ ResistanceUtility::CreateBlockerEffect = [](Vector3 position) { EffectHandler::CreateEffect("CombineItem", position); }; });

using Registry = std::map<std::type_index, Ref<AbilityHandler>>;

static Ptr<AbilityHandler> Find(const Registry& handlers, const Ability& ability)
{
    const auto found = handlers.find(typeid(ability));
    return found == handlers.end() ? nullptr : Ptr<AbilityHandler>(found->second);
}

Ptr<AbilityHandler> AbilityHandler::For(const Ability& ability)
{
    // Built at the first call and never destroyed, so the end of the program can't take a handler
    // away too early. The lookup doesn't climb to base classes, so a derived ability needs a line
    // of its own.
    [[clang::no_destroy]] static const Registry handlers{
        {typeid(RemoveLineWithSpreadAbility), New<RemoveLineWithSpreadAbilityHandler>()},
        {typeid(RemoveRhombusBombWithSpreadAbility), New<RemoveSquareWithSpreadAbilityHandler>()},
        {typeid(RemoveSquareWithSpreadAbility), New<RemoveSquareWithSpreadAbilityHandler>()},
        {typeid(ConvertedBombAbility), New<RemoveSquareWithSpreadAbilityHandler>()},
        {typeid(RemoveAroundAbility), New<RemoveAroundAbilityHandler>()},
        {typeid(RemoveWideCrossWithSpreadAbility), New<RemoveWideCrossWithSpreadAbilityHandler>()},
        {typeid(RemoveCrossWithSpreadAbility), New<RemoveCrossWithSpreadAbilityHandler>()},
        {typeid(RemoveDiagonalCrossAbility), New<RemoveDiagonalCrossWithColorAbilityHandler>()},
        {typeid(RainbowByMergeAbility), New<RainbowByMergeAbilityHandler>()},
        {typeid(RainbowTargetColorAbility), New<RainbowByHitAbilityHandler>()},
        {typeid(CustomHitAllAbility), New<CustomHitAllAbilityHandler>()},
        {typeid(CustomRemoveShortCrossAbility), New<RemoveShortCrossAbilityHandler>()},
        {typeid(CustomPlayBoosterLineAbility), New<CustomPlayBoosterLineAbilityHandler>()},
        {typeid(CustomHitSameColorByColorChangerAbility), New<CustomHitSameColorByColorChangerAbilityHandler>()}};
    return Find(handlers, ability);
}

Ptr<AbilityHandler> AbilityHandler::ForLevel(const Ability& ability)
{
    [[clang::no_destroy]] static const Registry handlers{
        {typeid(CustomHitAllByCakeAbility), New<CustomHitAllPieceByCakeAbilityHandler>()},
        {typeid(CustomDirectionClearAbility), New<DirectionClearAbilityHandler>()},
        {typeid(CustomRiseRectEntityAbility), New<CheckingActivatedAbilityHandler>()},
        {typeid(CustomWideCrossWithSpreadAbility), New<CustomWideCrossWithSpreadAbilityHandler>()},
        {typeid(CustomHitRandomAbility), New<CustomHitRandomAbilityHandler>()}};
    // The level's table is asked first, so an ability listed in both would get the level's
    // handler.
    const Ptr<AbilityHandler> found = Find(handlers, ability);
    return found ? found : For(ability);
}

Tile& AbilityHandler::OriginOf(const std::vector<Tile*>& targetTiles)
{
    // For handlers that can't do without an origin: this throws, while HasTarget only logs and
    // lets the handler end quietly.
    if (targetTiles.empty()) throw std::invalid_argument("targetTiles is empty!");
    return *targetTiles[0];
}

bool AbilityHandler::HasTarget(const std::vector<Tile*>& targetTiles) const
{
    if (targetTiles.empty()) Q7NLogger::LogError("({0}) targetTiles is empty!", ShortName(typeid(*this)));
    return !targetTiles.empty();
}

Task<> AbilityHandler::Spread(PlayGameView& view, Tile& origin, std::vector<Tile*> tiles, float secondsPerTile, TileCallback reach)
{
    std::vector<Task<>> steps;
    steps.reserve(tiles.size());
    // The steps run side by side, each with its own copy of reach, and the whole ends with the
    // last of them.
    for (Tile* tile : tiles) steps.push_back(Reach(view, *tile, origin, secondsPerTile, reach));
    return All(std::move(steps));
}

Task<> AbilityHandler::Reach(PlayGameView& view, Tile& tile, Tile& origin, float secondsPerTile, TileCallback reach)
{
    // A wait that is cancelled throws here, so the tile is not reported afterwards.
    co_await CustomTileExtension::DelayFromDistance(*view.Controller(), tile, origin, secondsPerTile, MaxDelay).OrThrow();
    reach(tile);
}

void AbilityHandler::Push(PlayGameView& view, Tile* tile, Tile& from, int distanceOffset)
{
    // Started but not waited for, so a push never delays a hit.
    if (tile) CustomTileExtension::DoShockWaveMove(*view.Controller(), *tile, from, distanceOffset, 1).Start();
}

void AbilityHandler::PushBeside(PlayGameView& view, Tile& tile, bool isHorizontal)
{
    // The push goes across the beam: a horizontal one moves the pieces above and below, a vertical
    // one those to the right and left.
    Push(view, isHorizontal ? tile.Up() : tile.Right(), tile);
    Push(view, isHorizontal ? tile.Down() : tile.Left(), tile);
}

void AbilityHandler::StopAt(PlayGameView& view, const Tile& tile, const Weak<Node>& part)
{
    // Once stopped, a part is inactive, so resisting pieces farther along make no second effect.
    // The part may also be empty, when there is no beam for the tile.
    if (!part || !part->IsActiveSelf() || !ResistanceUtility::CanResistOn(tile)) return;
    ResistanceUtility::CreateBlockerEffect(PlaceOf(view, tile));
    part->SetActive(false);
}

Vector3 AbilityHandler::PlaceOf(const PlayGameView& view, const Tile& tile) { return view.GetTileView(tile)->GetNode().Position(); }

}
