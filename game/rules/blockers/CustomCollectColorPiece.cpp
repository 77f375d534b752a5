/*
 * Sets up a blocker that holds four colours and loses a random one to each direct hit that it
 * accepts.
 */
#include "game/rules/blockers/CustomCollectColorPiece.h"

#include "engine/core/Random.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/HitAbility.h"

namespace Custom
{

/// In the order of the game's colours.
CustomCollectColorPiece::CustomCollectColorPiece() : CollectColorPiece({"Red", "Yellow", "Green", "Blue"}, 2, 2) {}

HitResult CustomCollectColorPiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    // The check for 0 also keeps the random range below from being empty.
    if (GetMatchState() != MatchState::READY || Durability() == 0) return HitResult::NONE;
    // With 3 left it draws from the first 3 entries, so the remaining colours must stand at the
    // front.
    return RemoveColor(controller, hitAbility, (*parameter.colorIndices)[size_t(Random::Range(0, Durability()))]);
}

// A null ability counts as one that may not hit repeatedly.
bool CustomCollectColorPiece::PreventMultiHitByAbility(Ability* hitAbility) const { return !dynamic_cast<HitOneTileAbility*>(hitAbility); }

static const ListEntry macarons(BlockerKind::All, EntityIndex::COLLECT_COLOR_PIECE, []
{
    return BlockerKind{
        .words = {{"macarons"}}, .prototype = New<CustomCollectColorPiece>(), .worthToRockets = FlyawayPriorityGroup::ColorBlocker};
});

}
