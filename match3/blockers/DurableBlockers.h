#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

/// Gives the player more moves when it breaks.
class AddMovePiece : public Blocker<DurabilityAndMoveParameter, Mobility::Swaps, HitRules{.whileBusy = HitResult::NONE}>
{
    ENTITY(AddMovePiece)

public:
    explicit AddMovePiece(int durability = 1, int move = 1, int displayType = 0) : Blocker(EntityIndex::ADD_MOVE_PIECE)
    {
        parameter.Durability = durability;
        parameter.Move = move;
        SetDisplayType(displayType);
    }

    int Move() const { return parameter.Move; }

protected:
    Ref<Ability> CreateAbility(IPlayGameController& controller) override;
};

/// Hits the four tiles around it when it breaks.
class ChainObstaclePiece : public Blocker<DurabilityParameter, Mobility::Rooted>
{
    ENTITY(ChainObstaclePiece)

public:
    explicit ChainObstaclePiece(int durability = 1) : Blocker(EntityIndex::CHAIN_OBSTACLE_PIECE) { parameter.Durability = durability; }

protected:
    Ref<Ability> CreateAbility(IPlayGameController& controller) override;
};

/// Hits two tiles along each diagonal when it breaks.
class CrossExplosionPiece : public Blocker<DurabilityParameter, Mobility::Rooted, HitRules{.splashedBy = SplashedBy::Match}>
{
    ENTITY(CrossExplosionPiece)

public:
    explicit CrossExplosionPiece(int durability = 1) : Blocker(EntityIndex::CROSS_EXPLOSION_PIECE) { parameter.Durability = durability; }

protected:
    Ref<Ability> CreateAbility(IPlayGameController& controller) override;
};

/// Neighbouring matches wear it down only in its own colour.
class ColorBlockerPiece
    : public OfOneColor<Blocker<DurabilityAndColorParameter, Mobility::Swaps, HitRules{.whileBusy = HitResult::NONE, .shields = false}>>
{
    ENTITY(ColorBlockerPiece)

public:
    explicit ColorBlockerPiece(int durability = 1, ColorIndex color = ColorIndex::RANDOM)
        : OfOneColor(EntityIndex::COLOR_BLOCKER_PIECE, durability)
    {
        parameter.Color = color;
    }
};

}
