/*
 * Settles which hits wear down the layer under the pieces and when its goal is met. CheckHit sets
 * what a hit costs, HitOnLock which locks let one through to Hit, and IsEliminated whether a
 * fountain still stands. The display type picks the rules, and the special kind has the stricter
 * ones.
 */
#include "game/rules/overlays/CustomNormalShade.h"

#include "game/data/Extensions.h"
#include "game/rules/blockers/CustomDestroyWithMovableBlockerPiece.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/DirectionClearAbility.h"

namespace Custom
{

HitResult CustomNormalShade::CheckHit(const IncomingHit& hit)
{
    if (hit.type == HitType::ARRIVED || (EntityType() == Type::Special && !Extensions::IsSpecialHitType(hit.type))) return HitResult::NONE;
    if (!CachedCast<DirectionClearAbility>(hit.ability)) return WearDown();
    // A direction clear takes the remaining layers at once: from 3 the durability goes straight to
    // 0.
    SetDurability(0);
    return {true, true, false};
}

HitResult CustomNormalShade::HitOnLock(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    // all_of is true for an empty list, so a tile without locks passes the hit on too; one lock of
    // another type stops it.
    const bool isOnlyHit = std::ranges::all_of(parentTile.GetLockList(), [](LockType type) { return type == LockType::Hit; });
    return isOnlyHit ? Hit(controller, parentTile, hitType, hitAbility) : HitResult::NONE;
}

bool CustomNormalShade::IsEliminated(const IPlayGameController& controller) const
{
    constexpr int fountain = int(CustomDestroyWithMovableBlockerPiece::SpreadType::SpecialShade);
    const auto hasFountain = [](const Tile* tile) { return tile->GetEntity(EntityIndex::DESTROY_WITH_SHADE_BLOCKER_PIECE, fountain); };
    // The special kind is not done with while a fountain stands on a playing tile, even when none
    // of the shade lies on the board.
    return EntityType() != Type::Special || std::ranges::none_of(controller.PlayingTiles(), hasFountain);
}

static const ListEntry sugar(BlockerKind::All, EntityIndex::NORMAL_SHADE, []
{
    return BlockerKind{.words = {{"sugar", 0}, {"special-sugar", 1}, {"blueberry", 2}},
                       .prototype = New<CustomNormalShade>(1, CustomNormalShade::Type::Normal),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    {
        return candidate.tile.HasEntity(EntityIndex::PUZZLE) || candidate.IsWanted() ? FlyawayPriorityGroup::NormalPiece
                                                                                     : FlyawayPriorityGroup::None;
    }};
});

}
