/*
 * Shows blasts and wide crosses. Each handler finds its origin, creates the effect with a
 * vibration, and then sends a wave over the affected tiles that reports each one as it arrives.
 * Round blasts share Explode and push the pieces around them. The crosses push the pieces beside
 * their beams, and stop a beam at the first piece that resists it. The ordinary cross starts from
 * one tile, the cake's from a block of two by two.
 */
#include "game/views/effects/BlastHandlers.h"

#include "game/data/VibrationHelper.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/views/effects/BeamEffects.h"
#include "match3/abilities/SpreadingClears.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

/// Only the ring just outside the blast is pushed.
Task<> BlastHandler::Explode(PlayGameView& view, Tile& origin, std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    const auto reach = [&view, &origin, affectedTiles, onTileComplete](Tile& tile)
    {
        // Counted in steps along rows and columns: a tile 1 across and 1 up has distance 2, and
        // pushes its outer neighbours with 3.
        const int distance = std::abs(tile.X() - origin.X()) + std::abs(tile.Y() - origin.Y());
        // At the board's edge beside is null. It isn't among the affected tiles either, so it goes
        // to Push, which ignores it.
        for (Tile* beside : {tile.Right(), tile.Left(), tile.Up(), tile.Down()})
            if (std::ranges::find(affectedTiles, beside) == affectedTiles.end()) Push(view, beside, origin, distance + 1);
        onTileComplete(tile);
    };
    return Spread(view, origin, affectedTiles, 0.05f, reach);
}

Task<> RemoveSquareWithSpreadAbilityHandler::HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*> targetTiles,
                                                           std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    if (!HasTarget(targetTiles)) return Task<>::Done();
    Tile& origin = *targetTiles[0];
    EffectHandler::CreateEffect("CrashBombNormal", PlaceOf(view, origin));
    VibrationHelper::VibrateRepeat(4, VibrationHelper::Interval::Medium, VibrationHelper::Power::Medium);
    // Several abilities share this handler, but only one that is this kind of bomb has a range to
    // ask for. The others explode without shaking the board.
    const auto* bomb = dynamic_cast<RemoveRhombusBombWithSpreadAbility*>(&ability);
    if (auto* board = dynamic_cast<IBoardShaker*>(&view); board && bomb)
    {
        if (bomb->ExplosionRange() >= 3) board->ShakeBoardAndUI();
        else board->ShakeBoard(1);
    }
    return Explode(view, origin, std::move(affectedTiles), std::move(onTileComplete));
}

Task<> RemoveAroundAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                 std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    Tile& origin = OriginOf(targetTiles);
    EffectHandler::CreateEffect("CrashBombBig", PlaceOf(view, origin));
    VibrationHelper::VibrateLevel3();
    if (auto* board = dynamic_cast<IBoardShaker*>(&view)) board->ShakeBoardAndUI();
    return Explode(view, origin, std::move(affectedTiles), std::move(onTileComplete));
}

Task<> RemoveWideCrossWithSpreadAbilityHandler::HandleAbility(PlayGameView& view, Ability&, std::vector<Tile*> targetTiles,
                                                              std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    if (!HasTarget(targetTiles)) co_return;
    Tile& origin = *targetTiles[0];
    // Held weakly, because the effect may be gone before the wave has reached the last tile. Each
    // tile asks again, and is reported even without beams.
    const Weak<LineBombEffectHandler> beams(EffectHandler::CreateEffect("LineBomb", PlaceOf(view, origin)).As<LineBombEffectHandler>());
    VibrationHelper::VibrateRepeat(3, VibrationHelper::Interval::Short, VibrationHelper::Power::Medium);
    const auto beamTo = [](const LineBombEffectHandler& beams, const Tile& tile, const Tile& origin)
    {
        // Adding 1 turns the offsets -1, 0 and 1 into the beam numbers 0, 1 and 2. A tile 3 to the
        // right and 1 up belongs to right beam 2, one 4 down and 1 to the left to down beam 0. The
        // nine tiles in the middle count as left or right.
        const int across = tile.X() - origin.X(), up = tile.Y() - origin.Y();
        if (std::abs(up) < 2) return across >= 0 ? beams.GetRightObject(up + 1) : beams.GetLeftObject(up + 1);
        return up <= 0 ? beams.GetDownObject(across + 1) : beams.GetUpObject(across + 1);
    };
    co_await Spread(view, origin, affectedTiles, 0.04f, [&view, &origin, beams, beamTo, onTileComplete](Tile& tile)
    {
        PushBeside(view, tile, std::abs(tile.Y() - origin.Y()) < 2);
        if (beams) StopAt(view, tile, beamTo(*beams, tile, origin));
        onTileComplete(tile);
    });
}

Task<> CustomWideCrossWithSpreadAbilityHandler::HandleAbility(PlayGameView& view, Ability& ability, std::vector<Tile*>,
                                                              std::vector<Tile*> affectedTiles, TileCallback onTileComplete)
{
    // The origin is the lower left tile of the cake's block, taken from the ability and not from
    // the target tiles.
    Tile& origin = *Ptr(ability.TileOnActivated());
    // Without the piece, or without a tile diagonally above, there is no block to start from.
    if (!origin.HasEntity(EntityIndex::FIXED_RESISTANCE_PIECE) || !origin.UpRight()) co_return;
    co_await view.Controller()->GetClock().Delay(0.133, view.Controller()->CancellationToken());

    // Halfway between two diagonal tiles lies the centre of the block.
    const Vector3 middle = (PlaceOf(view, origin) + PlaceOf(view, *origin.UpRight())) / 2;
    const Weak<LineBombEffectHandler> beams(EffectHandler::CreateEffect("VolcanoCakeEffect", middle).As<LineBombEffectHandler>());
    VibrationHelper::VibrateRepeat(3, VibrationHelper::Interval::Short, VibrationHelper::Power::Medium);
    const auto reach = [&view, &origin, beams, onTileComplete](Tile& tile)
    {
        const int across = tile.X() - origin.X(), up = tile.Y() - origin.Y();
        // Columns 0 and 1 are the cake's own, so tiles there belong to the beams up and down, and
        // all others to those at the sides.
        const bool isHorizontal = across != 0 && across != 1;
        PushBeside(view, tile, isHorizontal);
        // The offsets serve as beam numbers without adding 1, since there are two beams each way.
        // A tile 3 across and 1 up belongs to right beam 1, one 0 across and 2 down to down beam
        // 0.
        if (beams && isHorizontal) StopAt(view, tile, across > 0 ? beams->GetRightObject(up) : beams->GetLeftObject(up));
        else if (beams) StopAt(view, tile, up > 0 ? beams->GetUpObject(across) : beams->GetDownObject(across));
        onTileComplete(tile);
    };
    std::vector<Task<>> steps;
    for (Tile* tile : affectedTiles)
    {
        // Each comparison adds 0 or 1, which picks the tile of the block nearest to the target.
        // With the origin at (4, 4), a tile at (7, 5) starts from (5, 5) and one at (2, 4) from
        // (4, 4). So the wave leaves all sides of the cake at once, which Spread with its single
        // origin couldn't do.
        Tile& start = *view.Controller()->GetTile(origin.X() + (tile->X() > origin.X()), origin.Y() + (tile->Y() > origin.Y()));
        steps.push_back(Reach(view, *tile, start, 0.04f, reach));
    }
    co_await All(std::move(steps));
}

}
