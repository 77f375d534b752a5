/*
 * Ties the pieces of one group together across the board, in two ways. A TurnOnPiece stays at zero
 * until the hit that turns on the last of its group, which destroys the visible partners and
 * reports its own destruction. A GroupBlockerPiece reacts to the destruction of another one
 * instead. In the editor the wheel changes the group of either.
 */
#include "match3/blockers/GroupBlockers.h"

#include "match3/model/EditorWheel.h"
#include "match3/model/IEditGameController.h"

using namespace Engine;

namespace Gildrake
{

// ---- turn-on pieces

std::vector<Tile*> TurnOnPiece::PartnerTiles(IPlayGameController& controller) const
{
    std::vector<Tile*> tiles;
    for (Tile* tile : controller.PlayingTiles())
        if (tile->IsSameGroup(*this, true)) tiles.push_back(tile);
    return tiles;
}

bool TurnOnPiece::AreAllOn(const std::vector<Tile*>& tiles)
{
    // Each tile must hold a TurnOnPiece, hidden or not, as PartnerTiles() provides. An empty list
    // counts as all on, so a piece without partners goes with the hit that turns it on.
    return std::ranges::all_of(tiles, [](const Tile* tile) { return tile->GetEntityIncludeHide<TurnOnPiece>()->Durability() < 1; });
}

HitResult TurnOnPiece::CheckHit(const IncomingHit& hit)
{
    if (IsBusy() || Durability() == 0) return HitResult::PREVENT;
    if (const HitResult result = WearDown(); !result.Destroyed) return result;

    const std::vector<Tile*> partners = PartnerTiles(hit.controller);
    // This one is used up but a partner isn't, so the hit counts without destroying anything.
    if (!AreAllOn(partners)) return {true, false, true};
    // GetEntity() can miss a hidden partner, which then goes in OnRestore(). The piece that was
    // hit goes by the result returned below.
    for (Tile* tile : partners)
        if (auto* partner = tile->GetEntity<TurnOnPiece>()) tile->DestroyEntity(*partner);
    return {true, true, true};
}

void TurnOnPiece::OnRestore(IPlayGameController& controller, Tile& parentTile)
{
    if (Durability() < 1 && AreAllOn(PartnerTiles(controller))) parentTile.DestroyEntity(*this);
}

bool TurnOnPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (keyCode != 't') return false;
    SetGroup(Scrolled(Group(), scrollAmount, 0));
    controller.OnChangeEntity(tile, *this);
    return true;
}

// ---- group blockers

bool GroupBlockerPiece::OnDestroyEntity(IPlayGameController& controller, Tile& parentTile, Tile& destroyedEntityTile,
                                        Entity& destroyedEntity)
{
    const auto* other = destroyedEntity.Index() == Index() ? destroyedEntity.As<GroupBlockerPiece>() : nullptr;
    return other && other->Group() == Group();
}

bool GroupBlockerPiece::OnWheelScrollCombination(IEditGameController& controller, Tile& tile, int scrollAmount, int keyCode)
{
    if (keyCode != 't') return false;
    SetGroup(Scrolled(Group(), scrollAmount, 0));
    controller.OnChangeEntity(tile, *this);
    UpdateSideTiles(controller, tile);
    return true;
}

void GroupBlockerPiece::Apply(IEditGameController& controller, Tile* tile)
{
    if (!tile) return;
    // This must be read before the base class places the new piece; the reference keeps the old
    // one alive, so its group is still there to copy.
    const Ref<GroupBlockerPiece> previous(tile->GetEntity<GroupBlockerPiece>());
    Entity::Apply(controller, tile);
    if (auto* placed = tile->GetEntity<GroupBlockerPiece>(); placed && previous.Get())
    {
        placed->SetGroup(previous->Group());
        controller.OnChangeEntity(*tile, *placed);
    }
    UpdateSideTiles(controller, *tile);
}

void GroupBlockerPiece::UndoApply(IEditGameController& controller, Tile& tile)
{
    Entity::UndoApply(controller, tile);
    UpdateSideTiles(controller, tile);
}

/// Each blocker draws what joins it to those below and to the left.
void GroupBlockerPiece::UpdateSideTiles(IEditGameController& controller, const Tile& tile)
{
    // Seen from the tiles above and to the right, this tile lies below or to the left, so their
    // drawing depends on it. Either may be null.
    for (Tile* side : {tile.Up(), tile.Right()})
        if (auto* blocker = side ? side->GetEntity<GroupBlockerPiece>() : nullptr) controller.OnChangeEntity(*side, *blocker);
}

}
