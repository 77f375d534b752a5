/*
 * Adds the rules of three kinds of strip to RollUp. CheckHit lets the base handle the hit first,
 * then clears an empty churros paper or marks the hard jelly on the board as damaged. OnChangeTurn
 * reads and clears those marks, so hard jelly grows only after a turn without one. WorthOfStrip
 * rates tiles for rockets.
 */
#include "game/rules/overlays/CustomRollUp.h"

#include "game/rules/abilities/CustomGrowRollUpAbility.h"
#include "game/rules/definition/BlockerKind.h"
#include "match3/abilities/RainbowConvertAbility.h"

namespace Custom
{

bool CustomRollUp::IsValidMission(const Tile* tile, const Entity& missionEntity) const
{
    // One tile of each strip counts, so a strip of five tiles is one goal, not five.
    return Entity::IsValidMission(tile, missionEntity) && (Type() == PathType::BEGIN || Type() == PathType::SINGLE);
}

bool CustomRollUp::HasResistance(HitType hitType, Ability* hitAbility) const
{
    // Once isChange is set, a rainbow bomb ability is resisted. dynamic_cast gives null for a null
    // ability, so a hit without one is not.
    return isChange && dynamic_cast<DynamicRainbowBombAbility*>(hitAbility);
}

HitResult CustomRollUp::SplashHit(IPlayGameController& controller, Tile& caller, HitType hitType, Entity* hitEntity, Tile& parentTile,
                                  Ability* hitAbility)
{
    return IsSpecialHit() ? HitResult::PREVENT : RollUp::SplashHit(controller, caller, hitType, hitEntity, parentTile, hitAbility);
}

HitResult CustomRollUp::CheckHit(IPlayGameController& controller, Tile& parentTile, HitType hitType, Ability* hitAbility)
{
    const HitResult result = RollUp::CheckHit(controller, parentTile, hitType, hitAbility);
    if (!result.Changed) return result;

    // An empty paper does not stay behind. What lies before a single tile belongs to another strip.
    Tile* before = parentTile.Neighbour(Input());
    if (Is(EntityType::Churros) && Type() == PathType::END && before)
        if (RollUp* rest = before->GetEntity<RollUp>(); rest && rest->Type() == PathType::SINGLE) before->DestroyEntity(*rest);

    // Marks each hard jelly tile on the playing board, other strips included, but only when a tile
    // was destroyed; a hit that merely changes one holds back no growth.
    if (Is(EntityType::Regenerate) && result.Destroyed)
        for (const Tile* tile : controller.PlayingTiles())
            if (auto* other = tile->GetEntity<CustomRollUp>(); other && other->Is(EntityType::Regenerate)) other->IsDamaged = true;
    return result;
}

/// Nothing is reported: the view of the hit rolls the strip up.
void CustomRollUp::ChangeEndRollUpTile(IPlayGameController& controller, Tile& tile, RollUp& piece, Ability* hitAbility)
{
    const Tile* before = tile.Neighbour(piece.Input());
    if (RollUp* end = before ? before->GetEntity<RollUp>() : nullptr) end->ChangeType(*this, hitAbility);
}

bool CustomRollUp::OnChangeTurn(IPlayGameController& controller)
{
    // The exchange clears the mark on whichever tile is asked. Were it left on a middle tile, that
    // tile would miss a turn of growth later, once it became the end.
    if (std::exchange(IsDamaged, false) || !Is(EntityType::Regenerate)) return false;
    Tile* tile = Type() == PathType::END || Type() == PathType::SINGLE ? GetTile(controller) : nullptr;
    if (!tile) return false;
    New<CustomGrowRollUpAbility>()->Run(controller, {tile}).Start();
    tile->OnEntityChanged();
    return true;
}

/// The nearer the end of the road, the better.
static FlyawayRating WorthOfStrip(const FlyawayCandidate& candidate)
{
    const auto& strip = candidate.As<CustomRollUp>();
    FlyawayPriorityGroup group = FlyawayPriorityGroup::MovableBlocker;
    if (strip.Is(CustomRollUp::EntityType::Churros)) group = FlyawayPriorityGroup::SpecialBlocker;
    if (strip.Is(CustomRollUp::EntityType::Regenerate))
        group = strip.Type() == PathType::SINGLE ? FlyawayPriorityGroup::MostTarget : FlyawayPriorityGroup::SpecialBlocker;
    // The distance counts against the tile within its group: 0 costs nothing, 3 takes off 3.
    return FlyawayPriority(group).AddPriority(-RollUp::DistanceFromEnd(candidate.controller, candidate.tile));
}

static const ListEntry strips(BlockerKind::All, EntityIndex::ROLL_UP, []
{
    return BlockerKind{.words = {{"jelly", 0}, {"churros", 1}, {"hard-jelly", 2}},
                       .prototype = New<CustomRollUp>(CustomRollUp::EntityType::Normal),
                       .worthToRockets = WorthOfStrip};
});

}
