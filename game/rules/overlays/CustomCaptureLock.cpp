/*
 * Covers one tile or a 2x2 square with locks that agree on one root tile. The root starts unset
 * and is fixed when the lock is loaded or created, while the size is worked out from the variant
 * whenever Area() is asked. Code that walks the square therefore needs the root first. The list
 * entry at the end ties the lock to its words, its prototype and its worth to rockets.
 */
#include "game/rules/overlays/CustomCaptureLock.h"

#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/DirectionClearAbility.h"

namespace Custom
{

CustomCaptureLock::CustomCaptureLock(int durability, TYPE type) : CaptureLock(durability)
{
    SetDisplayType(int(type));
    // HasRoot() takes -1 for no root; 0 would pass for a real tile.
    area.x = area.y = -1;
}

AbstractRectParameter& CustomCaptureLock::Area()
{
    area.width = area.height = Type() == TYPE::R2X2 ? 2 : 1; // a level names the variant after the lock was made
    return area;
}

HitResult CustomCaptureLock::CheckHit(const IncomingHit& hit)
{
    if (CachedCast<DirectionClearAbility>(hit.ability))
    {
        // A direction clear ignores what durability is left: 3 goes straight to 0.
        SetDurability(0);
        return {true, true, true};
    }
    const HitResult result = WearDown();
    if (result.Changed && hit.ability) RectPlacement::AddResistance(*this, hit.controller, hit.ability);
    return result;
}

/// Where a level has a record on each of the four tiles, the first one speaks for all.
void CustomCaptureLock::UpdateRectParameter(const IGameController& controller, const Tile& tile)
{
    if (HasRoot()) return;
    // The own root comes first, because the walk over the area below depends on it.
    SetPivot(tile);
    for (const Tile* covered : controller.GetRectAreaTiles(*this))
        if (auto* lock = covered ? covered->GetEntity<CustomCaptureLock>() : nullptr) lock->SetPivot(tile);
}

void CustomCaptureLock::InitializeAfterCreateEntity(IGameController& controller, Tile& tile)
{
    UpdateRectParameter(controller, tile);
    if (IsRootTile(tile)) RectPlacement::Spread(*this, *this, controller, tile);
}

void CustomCaptureLock::OnSwapped(Tile& current)
{
    if (IsOneCell() && !HasRoot()) SetPivot(current);
}

void CustomCaptureLock::UndoApply(IEditGameController& controller, Tile& tile)
{
    // Works on the lock that stands on the tile, which need not be this object.
    if (auto* lock = tile.GetEntity<CustomCaptureLock>()) RectPlacement::UndoApply(*lock, *lock, controller);
    else CaptureLock::UndoApply(controller, tile);
}

void CustomCaptureLock::OnResize(const Tile& previousTile, const Tile& tile)
{
    // Only the lock on the root tile takes the new tile as root; from any other cell the square
    // would shift.
    if (IsRootTile(previousTile)) SetPivot(tile);
}

/// By whom it holds. An empty one leaves it to what lies below.
static FlyawayRating WorthOfFloss(const FlyawayCandidate& floss)
{
    const bool hasCaptured = floss.tile.HasEntity(EntityIndex::CAPTURE_PIECE);
    return {FlyawayPriority(hasCaptured ? FlyawayPriorityGroup::MovableBlocker : FlyawayPriorityGroup::None), !hasCaptured};
}

static const ListEntry floss(BlockerKind::All, EntityIndex::CAPTURE_LOCK, []
{
    return BlockerKind{.words = {{"floss", 0}, {"big-floss", 1}},
                       .prototype = New<CustomCaptureLock>(1, CustomCaptureLock::TYPE::R1X1),
                       .worthToRockets = WorthOfFloss};
});

}
