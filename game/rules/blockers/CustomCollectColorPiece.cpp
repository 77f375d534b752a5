#include "game/rules/blockers/CustomCollectColorPiece.h"

#include "engine/core/Random.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/HitAbility.h"

namespace Custom
{

CustomCollectColorPiece::CustomCollectColorPiece() : CollectColorPiece({}, 2, 2)
{
    parameter.colors.assign(4, true);
    parameter.colorIndices = {0, 1, 2, 3};
}

HitResult CustomCollectColorPiece::Hit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    if (GetMatchState() != MatchState::READY || Durability() == 0) return HitResult::NONE;
    return RemoveColor(controller, hitAbility, (*parameter.colorIndices)[size_t(Random::Range(0, Durability()))]);
}

bool CustomCollectColorPiece::PreventMultiHitByAbility(Ability* hitAbility) const { return !dynamic_cast<HitOneTileAbility*>(hitAbility); }

static const ListEntry macarons(BlockerKind::All, EntityIndex::COLLECT_COLOR_PIECE, []
{
    return BlockerKind{
        .words = {{"macarons"}}, .prototype = New<CustomCollectColorPiece>(), .worthToRockets = FlyawayPriorityGroup::ColorBlocker};
});

}
