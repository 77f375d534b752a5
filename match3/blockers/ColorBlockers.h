/*
 * Blockers that a direct hit wears down, or a splash of their own colour. OfOneColor compares the
 * piece on the neighbouring tile with the blocker's colour, Hittable or Durable turns an accepted
 * hit into a result, and Obstacle settles how the blocker moves. The one-hit kinds break at once,
 * while the durable kind loses a point.
 */
#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

/// Goes with a direct hit, or with a match of its colour beside it.
template <Mobility Moves> class OneHitColorBlocker : public OfOneColor<Obstacle<Hittable<Piece<ColorParameter>>, Moves>>
{
protected:
    OneHitColorBlocker(EntityIndex index, ColorIndex color) : OneHitColorBlocker::OfOneColor(index) { this->parameter.Color = color; }

    // The last value lets the hit go on to what lies below, unlike the durable kind. While busy it
    // reports nothing, so it breaks once.
    HitResult CheckHit(const IncomingHit& hit) override { return this->IsBusy() ? HitResult::NONE : HitResult{true, true, false}; }
};

// Neither falls nor can be swapped.
class FixedColorBlockerPiece : public OneHitColorBlocker<Mobility::Fixed>
{
    ENTITY(FixedColorBlockerPiece)

public:
    explicit FixedColorBlockerPiece(ColorIndex color = ColorIndex::RANDOM)
        : OneHitColorBlocker(EntityIndex::FIXED_COLOR_BLOCKER_PIECE, color)
    {}
};

// Falls with the pieces, yet still prevents a swap.
class MovableColorBlockerPiece : public OneHitColorBlocker<Mobility::Falls>
{
    ENTITY(MovableColorBlockerPiece)

public:
    explicit MovableColorBlockerPiece(ColorIndex color = ColorIndex::RANDOM)
        : OneHitColorBlocker(EntityIndex::MOVABLE_COLOR_BLOCKER_PIECE, color)
    {}
};

/// Takes several such hits, and shields what lies below.
class FixedDurableColorBlockerPiece
    : public OfOneColor<Blocker<DurabilityAndColorParameter, Mobility::Fixed, HitRules{.whileBusy = HitResult::NONE}>>
{
    ENTITY(FixedDurableColorBlockerPiece)

public:
    explicit FixedDurableColorBlockerPiece(ColorIndex color = ColorIndex::RANDOM, int durability = 1)
        : OfOneColor(EntityIndex::FIXED_DURABLE_COLOR_BLOCKER_PIECE, durability)
    {
        parameter.Color = color;
    }
};

}
