/*
 * Sets the start values and hit rules of three pieces that wear down by counting: the cake, the
 * cookie case and the apple. The constructors store the kind as display type and give the piece
 * its ability. The case instead restricts which missions count it and how hits of one ability add
 * up. The list entries tie words to prototypes and rocket ratings.
 */
#include "game/rules/pieces/HitCountPieces.h"

#include "game/rules/abilities/SpecialHits.h"
#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

// The special cake starts at 10 against a maximum of 8, and the surplus of two is its lid.
CustomHitAllPiece::CustomHitAllPiece(int width, int height, TYPE type) : HitAllPiece(type == TYPE::Special ? 10 : 8, 8, width, height)
{
    if (type != TYPE::Normal && type != TYPE::Special) throw std::out_of_range("there is no such cake");
    SetDisplayType(int(type));
    SetAbility(New<CustomHitAllByCakeAbility>());
}

bool CustomHitAllPiece::CanSplashHitByHitType(HitType hitType) const
{
    // At 10 and 9 the lid is on and no splash type counts; from 8 down the base decides.
    const bool hasLid = Type() == TYPE::Special && Durability() > MAX_DURABILITY();
    return !hasLid && HitAllPiece::CanSplashHitByHitType(hitType);
}

bool CustomSpinHitPiece::IsValidMission(const Tile* tile, const Entity& missionEntity) const
{
    // With a maximum of 11 the case counts from 9 down, so not at 11 or 10.
    return missionEntity.As<CustomSpinHitPiece>() && Durability() < MAX_DURABILITY() - 1;
}

bool CustomSpinHitPiece::IsAchievableMission(const Tile* tile, const Entity& missionEntity) const
{
    // Taking the root tile alone keeps a case of two by two from being counted four times.
    return tile && IsRootTile(*tile) && missionEntity.As<CustomSpinHitPiece>();
}

HitResult CustomSpinHitPiece::CheckHit(const IncomingHit& hit)
{
    // The first hit of an ability counts once, however many of the tiles it reaches.
    if (hit.ability && Durability() == MAX_DURABILITY()) AddResistanceFromAbility(hit.controller, hit.ability);
    return WearDown();
}

CustomSquareExplosionPiece::CustomSquareExplosionPiece(Type type, int durability) : SquareExplosionPiece(durability)
{
    SetDisplayType(int(type));
    SetAbility(New<RemoveSquareWithSpreadAbility>(2));
}

static const ListEntry cake(BlockerKind::All, EntityIndex::HIT_ALL_PIECE, []
{
    // More than 8 means that a lid is still on, and such a cake gets a group of its own.
    return BlockerKind{.words = {{"cake", 0}, {"special-cake", 1}},
                       .prototype = New<CustomHitAllPiece>(2, 2, CustomHitAllPiece::TYPE::Normal),
                       .worthToRockets = [](const FlyawayCandidate& candidate) -> FlyawayRating
    { return candidate.Durability() > 8 ? FlyawayPriorityGroup::SpecialBlocker : FlyawayPriorityGroup::MovableBlocker; }};
});

static const ListEntry cookieCase(BlockerKind::All, EntityIndex::SPIN_HIT_PIECE, []
{
    return BlockerKind{.words = {{"case"}}, .prototype = New<CustomSpinHitPiece>(), .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

static const ListEntry apple(BlockerKind::All, EntityIndex::SQUARE_EXPLOSION_PIECE, []
{
    return BlockerKind{.words = {{"apple"}},
                       .prototype = New<CustomSquareExplosionPiece>(CustomSquareExplosionPiece::Type::Fixed, 4),
                       .worthToRockets = FlyawayPriorityGroup::MovableBlocker};
});

}
