/*
 * Lengthens a roll-up by one tile in the direction of its output. Run first looks for a row of
 * tiles that can be pushed, and changes nothing if there is none. Otherwise the last tile of the
 * row is cleared, the others move up by one, the new end goes on the freed first tile, and the old
 * end becomes an inner part.
 */
#include "game/rules/abilities/CustomGrowRollUpAbility.h"

#include "game/rules/overlays/CustomRollUp.h"
#include "match3/play/IPlayGameView.h"

namespace Custom
{

namespace
{

// The pieces that may be crushed at the far end of the push. Any other piece has to be moved
// along.
constexpr EntityIndex DestroyableEntities[] = {EntityIndex::NORMAL_PIECE, EntityIndex::LINE_PIECE, EntityIndex::BOMB_PIECE,
                                               EntityIndex::RAINBOW_PIECE, EntityIndex::FLY_AWAY_PIECE};

// True for a tile that can neither take a pushed entity nor be pushed itself: outside the playing
// tiles, covered above the piece layer, immovable, or part of a piece larger than one cell.
bool StopsGrowth(const Tile& tile, const IPlayGameController& controller)
{
    if (!tile.Visible() || !std::ranges::count(controller.PlayingTiles(), &tile)) return true;
    for (const Entity* entity : tile.Entities())
        if (entity->GetLayer() > Layer::PIECE) return true;
    // A tile with no entities is let through without asking CanMove, since it is a gap to push
    // into.
    if (!tile.Entities().empty() && !tile.CanMove()) return true;
    const IRect* rect = tile.Piece() ? tile.Piece()->As<IRect>() : nullptr;
    return rect && !rect->IsOneCell();
}

/// The tiles from the one beyond the end to the first that gives way. None when something stands fast before that.
std::vector<Tile*> FindPushedTiles(const Tile& end, Direction direction, const IPlayGameController& controller)
{
    std::vector<Tile*> tiles;
    for (Tile* tile = end.Neighbour(direction); tile && !StopsGrowth(*tile, controller); tile = tile->Neighbour(direction))
    {
        tiles.push_back(tile);
        // The first gap or crushable piece ends the search, so everything before it in the list is
        // a blocker that must move.
        if (!tile->Piece() || std::ranges::count(DestroyableEntities, tile->Piece()->Index())) return tiles;
    }
    return {};
}

void DestroyAndPushTiles(const std::vector<Tile*>& tiles, IPlayGameController& controller)
{
    // The list must not be empty; Run returns before this when it is.
    Tile& last = *tiles.back();
    if (last.HasEntity(EntityIndex::NORMAL_PIECE)) last.Hit(controller, HitType::ABILITY, nullptr).Start();
    else last.DestroyEntity(Layer::PIECE, true, true);

    // Goes from the far end back, so that each tile is vacated before the next one moves in. With
    // tiles a, b, c: c is cleared, b moves to c, a moves to b, and a is left for the roll-up. With
    // a single tile nothing moves.
    for (size_t to = tiles.size() - 1; to > 0; --to)
    {
        const std::vector<Ref<Entity>> pushed = tiles[to - 1]->DetachCanMoveEntities();
        controller.MoveEntities(*tiles[to], pushed);
        controller.OnMoveEntitiesAsync(*tiles[to - 1], *tiles[to], pushed).Start();
    }
}

void CreateRollUp(const RollUp& oldEnd, Tile& tile, IPlayGameController& controller)
{
    const Ref<RollUp> end = controller.CreateEntity<RollUp>(EntityIndex::ROLL_UP);
    end->SetDisplayType(int(CustomRollUp::EntityType::Regenerate));
    end->SetPlace({PathType::END, oldEnd.Input(), oldEnd.Output()});
    tile.SetEntity(end, true, true);
    if (const Ptr<IPlayGameView> view = controller.View()) view->OnMakeEntity(tile, *end, MakeEntityReason::GROW).Start();
}

void ChangeEndRollUpAsMiddle(RollUp& oldEnd, Tile& tile, IPlayGameController& controller)
{
    if (oldEnd.Type() != PathType::END && oldEnd.Type() != PathType::SINGLE) return;
    // An END has a part before it and becomes a MIDDLE; a SINGLE was the whole roll-up and becomes
    // its BEGIN. Other types were turned away above.
    oldEnd.SetType(oldEnd.Type() == PathType::END ? PathType::MIDDLE : PathType::BEGIN);
    controller.OnChangeEntity(tile, oldEnd);
}

}

Task<> CustomGrowRollUpAbility::Run(IPlayGameController& controller, std::vector<Tile*> targets)
{
    // There must be a target, and it must hold a roll-up, which is used below without a check.
    Tile& tile = *targets.at(0);
    const Ref<RollUp> rollUp(tile.GetEntity<RollUp>());
    const std::vector<Tile*> pushed = FindPushedTiles(tile, rollUp->Output(), controller);
    if (pushed.empty()) co_return;
    DestroyAndPushTiles(pushed, controller);
    CreateRollUp(*rollUp, *pushed.front(), controller);
    ChangeEndRollUpAsMiddle(*rollUp, tile, controller);
}

}
