/*
 * Carries out the editor's changes on a tile and takes them back. Changes to visibility, passing
 * and drop directions are reported through OnUpdateTile. Undoing does not bring back earlier
 * contents: where a piece is needed, a random one is set.
 */
#include "match3/model/TileModifiers.h"

#include "match3/model/IEditGameController.h"

using namespace Engine;

namespace Gildrake
{

void TileModifier::ChangeStatus(IEditGameController& controller, Tile& tile, bool newVisible, bool newCanPassPiece) const
{
    tile.SetVisible(newVisible);
    tile.SetCanPassThroughPiece(newCanPassPiece);
    controller.OnUpdateTile(tile);
    if (!visible) tile.DestroyAllEntitiesForce();
    else if (tile.Entities().empty()) tile.SetRandomPiece();
}

void TileModifier::Apply(IEditGameController& controller, Tile* tile) { ChangeStatus(controller, *Ptr<Tile>(tile), visible, canPassPiece); }

void TileModifier::UndoApply(IEditGameController& controller, Tile& tile)
{
    ChangeStatus(controller, tile, true, true);
    if (!tile.Piece()) tile.SetRandomPiece();
}

void DropDirectionModifier::Apply(IEditGameController& controller, Tile* tile)
{
    Tile& changed = *Ptr<Tile>(tile);
    const Tile::Directions& directions = changed.DropDirections();
    // A direction that is there already changes nothing, so no update is reported either.
    if (std::ranges::find(directions, dropDirection) != directions.end()) return;
    changed.AddDropDirection(dropDirection);
    controller.OnUpdateTile(changed);
}

void DropDirectionModifier::UndoApply(IEditGameController& controller, Tile& tile)
{
    const Tile::Directions& directions = tile.DropDirections();
    // With a single direction left nothing is removed, even if it is the one asked for; of two,
    // one can go.
    if (directions.size() < 2 || std::ranges::find(directions, dropDirection) == directions.end()) return;
    tile.RemoveDropDirection(dropDirection);
    controller.OnUpdateTile(tile);
}

void ErasePieceModifier::Apply(IEditGameController& controller, Tile* tile)
{
    // Without a tile there is nothing to erase.
    if (tile) tile->DestroyEntity(Layer::PIECE);
}
void ErasePieceModifier::UndoApply(IEditGameController& controller, Tile& tile) { tile.SetRandomPiece(); }

}
