/*
 * Registers the carousel as a blocker kind and rates it for rockets by the side that it shows at
 * the moment.
 */
#include "game/rules/blockers/CarouselRectEntity.h"

#include "game/rules/definition/BlockerKind.h"

namespace Custom
{

/// Glazed horses go only by direct hits, so they are wanted more.
static FlyawayRating WorthOfCarousel(const FlyawayCandidate& carousel)
{
    const DurabilityWithHitAvailableType* side = carousel.As<CarouselRectEntity>().parameter.CurrentDurability();
    // No side at all, or one with nothing left, is ruled out before its hit type is read.
    if (!side || side->Durability <= 0) return FlyawayPriorityGroup::NeverTarget;
    return side->HitAvailableType == HitAvailableType::Splash ? FlyawayPriorityGroup::MovableBlocker : FlyawayPriorityGroup::SpecialBlocker;
}

static const ListEntry carousel(BlockerKind::All, EntityIndex::FIXED_RECT_TURN_CHANGE_HIT_TYPE, []
{ return BlockerKind{.words = {{"carousel"}}, .prototype = New<CarouselRectEntity>(), .worthToRockets = WorthOfCarousel}; });

}
