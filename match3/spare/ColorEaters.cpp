/*
 * Lets two kinds of coloured entity draw in matching pieces from a neighbouring tile. Validate
 * looks for food and records the meal at once, then starts Eat without waiting for it. Eat holds
 * the tile, runs the shared Swallow and then does what is peculiar to its kind: the panel gives
 * way to a line piece after one meal, the other is destroyed when its durability is used up.
 */
#include "match3/spare/ColorEaters.h"

#include "match3/abilities/CreateEntityAbility.h"
#include "match3/abilities/HitAbility.h"
#include "match3/abilities/SpecialPiece.h"
#include "match3/play/GildrakeRandom.h"
#include "match3/play/IPlayGameView.h"

using namespace Engine;

namespace Gildrake
{

/// One that was hit cannot be taken off its tile any more.
bool BaseEatColorEntity::CanEatEntity(const Entity& entity) const
{
    const IColor* colored = entity.As<IColor>();
    if (!colored || colored->Color() != Color() || !entity.CanMove() || entity.GetMatchState() != MatchState::READY) return false;
    return canEatTypes.empty() || std::ranges::count(canEatTypes, entity.Index());
}

bool BaseEatColorEntity::CanEat(const Tile& dropFromTile) const
{
    if (!dropFromTile.Piece() || dropFromTile.HasLayer(Layer::LOCK) || dropFromTile.HasLayer(Layer::COVER)) return false;
    // One edible entity is enough, but Swallow then takes everything on the tile that can move.
    return std::ranges::any_of(dropFromTile.Entities(), [this](const Entity* entity) { return CanEatEntity(*entity); });
}

Task<> BaseEatColorEntity::Swallow(IPlayGameController& controller, Tile& riseDirectionTile, Tile& tile)
{
    // Detached before the first await, so the tile no longer has the pieces while they slide. The
    // list keeps them alive until the view has been told of their end.
    const std::vector<Ref<Entity>> eaten = riseDirectionTile.DetachCanMoveEntities();
    co_await controller.OnMoveEntitiesAsync(riseDirectionTile, tile, eaten);
    if (const Ptr<IPlayGameView> view = controller.View())
        for (const Ref<Entity>& entity : eaten) view->OnDestroyEntity(tile, *entity, false).Start();
}

// ---- the panel

EatColorPanel::EatColorPanel(ColorIndex color) : BaseEatColorEntity(color, EntityIndex::EAT_COLOR_PIECE, Layer::PANEL)
{
    SetCanEatTypes({EntityIndex::NORMAL_PIECE, EntityIndex::CHAMELEON_PIECE, EntityIndex::ABSORBED_COLOR_PIECE});
}

void EatColorPanel::Validate(Tile& tile, IPlayGameController& controller)
{
    for (Tile* above : tile.GravityRiseDirectionTiles())
    {
        if (!CanEat(*above)) continue;
        // Set before Eat starts, since CanEat tests it: a Validate during the slide could
        // otherwise eat a second piece.
        didEat = true;
        Eat(controller, *above, tile).Start();
        return;
    }
}

Task<> EatColorPanel::Eat(IPlayGameController& controller, Tile& riseDirectionTile, Tile& tile)
{
    const TileHold hold = tile.Hold(LockType::Ability);
    co_await Swallow(controller, riseDirectionTile, tile);

    const auto orientation = LineDirection(controller.Random().Next(0, 2));
    const Ref<LinePiece> line = controller.CreateEntity<LinePiece>(EntityIndex::LINE_PIECE);
    line->SetColor(Color());
    line->SetLineDirection(orientation);
    // The new line piece comes from the ability that goes with the panel's destruction, so it has
    // to be in place before the next line.
    SetAbility(New<CreateEntityAbility>(line));
    co_await tile.DestroyEntityWithAbility(controller, *this, HitType::NONE);
}

// ---- the piece

FillColorPiece::FillColorPiece(ColorIndex color) : BaseEatColorEntity(color, EntityIndex::FILL_COLOR_PIECE, Layer::PIECE)
{
    using enum EntityIndex;
    SetCanEatTypes(
        {NORMAL_PIECE, TIME_BOMB_PIECE, MYSTERY_PIECE, CLIMBER_PIECE, FOLLOWER_SENDER_PIECE, CHAMELEON_PIECE, ABSORBED_COLOR_PIECE});
}

void FillColorPiece::Validate(Tile& tile, IPlayGameController& controller)
{
    if (Durability() < 1 || !tile.Up() || !CanEat(*tile.Up())) return;
    // Counted before Eat starts, so the last argument sees the new value: with a maximum of 3, the
    // third meal leaves 0 and passes true.
    ++eaten;
    Eat(controller, *tile.Up(), tile, Durability() < 1).Start();
}

Task<> FillColorPiece::Eat(IPlayGameController& controller, Tile& riseDirectionTile, Tile& tile, bool destroyed)
{
    const TileHold hold = tile.Hold(LockType::Ability);
    co_await Swallow(controller, riseDirectionTile, tile);
    co_await controller.OnHitEntity(tile, *this, HitType::ABILITY);
    if (destroyed) co_await tile.DestroyEntityWithAbility(controller, *this, HitType::NONE);
}

// Built only now, so it takes the colour that the piece has at its end.
void FillColorPiece::OnBeforeDestroy(IPlayGameController& controller) { SetAbility(New<HitSameColorAbility>(Color())); }

}
