/*
 * Plays the clearing of lines, crosses and diagonals, and tells the caller when each tile is
 * reached. Most handlers find the origin, draw their beams there and hand the affected tiles to
 * Spread with a callback. For each tile that callback may push neighbours and stop a beam before
 * it calls onTileComplete, which is what reports the tile. Spread sets the pace, while the short
 * cross reports all its tiles together and the last handler reports none. The merge holds run
 * beside the spread and don't delay it.
 */
#include "game/views/effects/LineHandlers.h"

#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/rules/abilities/CustomRiseRectEntityAbility.h"
#include "game/rules/abilities/PlayBoosters.h"
#include "game/views/effects/BeamEffects.h"
#include "match3/abilities/SpreadingClears.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

static constexpr float BeamStep = 0.05f; // seconds from tile to tile

static Ptr<LinePieceEffectHandler> DrawLinePieceEffect(Vector3 position, float angle)
{
    const auto effect = EffectHandler::CreateEffect("LinePieceEffect", position).As<LinePieceEffectHandler>();
    // Without a rotation the beams run up and down; a row asks for 90 degrees.
    if (effect) effect->GetNode().SetAngle(angle);
    return effect;
}

static void VibrateLine() { VibrationHelper::VibrateRepeat(3, VibrationHelper::Interval::Short, VibrationHelper::Power::Medium); }

Task<> RemoveLineWithSpreadAbilityHandler::HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*> targetTiles,
                                                         std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    Tile& origin = OriginOf(targetTiles);
    const LineDirection line = dynamic_cast<RemoveLineWithSpreadAbility&>(ability).LineDirection();
    const bool isHorizontal = line == LineDirection::HORIZONTAL;
    // Held weakly, because the effect may be gone while the spread still reaches tiles. The tiles
    // are then reported without a beam to stop.
    const Weak<LinePieceEffectHandler> beams(DrawLinePieceEffect(PlaceOf(view, origin), isHorizontal ? 90 : 0));
    VibrateLine();
    co_await Spread(view, origin, affectedTiles, BeamStep, [&view, &origin, line, isHorizontal, beams, onTileComplete](Tile& tile)
    {
        // Lines in other directions are cleared without a push.
        if (isHorizontal || line == LineDirection::VERTICAL) PushBeside(view, tile, isHorizontal);
        // On a straight line only one of the two comparisons can hold. From origin (4, 4), tile
        // (2, 4) stops the left beam and (4, 6) the upper one; (4, 3) and the origin itself use
        // the other root.
        const bool isUpOrLeft = tile.X() < origin.X() || tile.Y() > origin.Y();
        if (beams) StopAt(view, tile, isUpOrLeft ? beams->GetUpOrLeftRoot() : beams->GetDownOrRightRoot());
        onTileComplete(tile);
    });
}

/// The tile from which the other piece came stays free for a moment.
template <class Hold> static Task<> HoldMergedTile(std::vector<Tile*> targetTiles, PlayGameView& view, Hold hold)
{
    if (targetTiles.size() < 3) co_return;
    // Takes whichever of the second and third entries isn't the first: both A, A, B and A, B, A
    // give B. With fewer than three entries there is no merge to hold for.
    Tile& merged = *(targetTiles[1] == targetTiles[0] ? targetTiles[2] : targetTiles[1]);
    // The hold lives as long as this task, so the delay below is its length. Callers start the
    // task without waiting for it.
    const TileHold held = hold(merged);
    co_await view.Controller()->GetClock().Delay(0.35);
}

Task<> RemoveCrossWithSpreadAbilityHandler::HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*> targetTiles,
                                                          std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    const auto& cross = dynamic_cast<RemoveCrossWithSpreadAbility&>(ability);
    if (cross.Colors().empty()) throw std::invalid_argument("RemoveCrossWithSpreadAbility's Color Must Exist");
    Tile& origin = OriginOf(targetTiles);
    // Both stay empty unless the cross is a merge. Tiles are then still pushed and reported, only
    // no beam is stopped.
    Weak<LinePieceEffectHandler> row, column;
    if (cross.DisplayType() == RemoveCrossWithSpreadAbility::DISPLAY_COMBINATION)
    {
        row = DrawLinePieceEffect(PlaceOf(view, origin), 90);
        column = DrawLinePieceEffect(PlaceOf(view, origin), 0);
    }
    HoldMergedTile(targetTiles, view, [](Tile& tile) { return tile.HoldDrop(); }).Start();
    VibrateLine();
    co_await Spread(view, origin, affectedTiles, BeamStep, [&view, &origin, row, column, onTileComplete](Tile& tile)
    {
        // The origin shares its own column, so it counts as vertical, and as its Y isn't greater
        // it goes to the lower root of the column.
        const bool isHorizontal = tile.X() != origin.X();
        PushBeside(view, tile, isHorizontal);
        const bool isUpOrLeft = isHorizontal ? tile.X() < origin.X() : tile.Y() > origin.Y();
        if (const auto& beams = isHorizontal ? row : column)
            StopAt(view, tile, isUpOrLeft ? beams->GetUpOrLeftRoot() : beams->GetDownOrRightRoot());
        onTileComplete(tile);
    });
}

Task<> RemoveDiagonalCrossWithColorAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                                 std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    if (!HasTarget(targetTiles)) co_return;
    Tile& origin = *targetTiles[0];
    const Vector2 size = view.TileSize();
    // Follows the diagonal of a tile, so the beams also fit tiles that aren't square. A square one
    // gives 45 - 90 = -45, and the two beams lie at 45 and -45.
    const float angle = std::atan2(size.y, size.x) * 180 / Pi - 90;
    DrawLinePieceEffect(PlaceOf(view, origin), -angle);
    DrawLinePieceEffect(PlaceOf(view, origin), angle);
    // Takes a lock of the ability kind, where the straight cross holds only the drop.
    HoldMergedTile(targetTiles, view, [](Tile& tile) { return tile.Hold(LockType::Ability); }).Start();
    co_await Spread(view, origin, affectedTiles, BeamStep, [&view, &origin, onTileComplete](Tile& tile)
    {
        // The origin has no outward side and is left out. From origin (4, 4), tile (5, 5) pushes
        // its upper and its right neighbour.
        if (tile.X() != origin.X() && tile.Y() != origin.Y()) // outwards
        {
            Push(view, tile.Y() > origin.Y() ? tile.Up() : tile.Down(), tile);
            Push(view, tile.X() > origin.X() ? tile.Right() : tile.Left(), tile);
        }
        onTileComplete(tile);
    });
}

Task<> DirectionClearAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                   std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    Tile& origin = OriginOf(targetTiles);
    // Lives until the spread is over, so the wait for the shot is covered as well.
    const Q7NModule::Core::ScreenMultiLock lock;
    // Without a view that fires, the spread starts at once and nothing vibrates.
    if (const auto* firing = dynamic_cast<IFiringView*>(view.GetTileView(origin)->GetEntityView(Layer::PIECE).Get()))
    {
        co_await view.Controller()->GetClock().Delay(firing->FireAnimDelay());
        VibrateLine();
    }
    co_await Spread(view, origin, affectedTiles, BeamStep, onTileComplete);
}

Task<> RemoveShortCrossAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                     std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    const Ptr<View::TileView> start = targetTiles.empty() ? nullptr : view.GetTileView(*targetTiles[0]);
    if (!start) co_return;
    EffectHandler::CreateEffect("CustomFlyAwayCross", start->GetNode().Position());
    VibrationHelper::VibrateRepeat(2, VibrationHelper::Interval::Medium, VibrationHelper::Power::Medium);
    co_await view.Controller()->GetClock().Delay(0.1);
    // No spread here: after the short wait all tiles are reported in the same moment.
    for (Tile* tile : affectedTiles) onTileComplete(*tile);
}

Task<> CustomPlayBoosterLineAbilityHandler::HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*> targetTiles,
                                                          std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    if (!HasTarget(targetTiles) || affectedTiles.empty()) return Task<>::Done();
    const bool isVertical = dynamic_cast<RemoveLineAbility&>(ability).LineDirection() == LineDirection::VERTICAL;
    // The lowest Y of a column or X of a row is the end from which the spread starts. The
    // reference is to the tile and not to its place in the vector, so it stays good when the
    // vector is moved below.
    Tile& first = **std::ranges::min_element(affectedTiles, {}, [=](const Tile* tile) { return isVertical ? tile->Y() : tile->X(); });
    return Spread(view, first, std::move(affectedTiles), 0.03f, std::move(onTileComplete));
}

Task<> CheckingActivatedAbilityHandler::HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*>, std::vector<Tile*>,
                                                      TileCallback)
{
    // The ability is asked one tick of the level's clock later, not at the moment of the call.
    co_await view.Controller()->GetClock().Next();
    if (dynamic_cast<CustomRiseRectEntityAbility&>(ability).IsActivated()) SimpleSound::Play("boing3");
}

}
