#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

/// Spreads over the board and gets stronger in every turn in which no grow piece of its display type was harmed.
class GrowPiece : public Durable<Piece<DurabilityParameter>, HitRules{.whileBusy = HitResult::NONE, .shields = false}>
{
    ENTITY(GrowPiece)

public:
    explicit GrowPiece(int durability = 1, int maxDurability = 1) : Durable(EntityIndex::GROW_PIECE), maxDurability(maxDurability)
    {
        parameter.Durability = durability;
    }

    int MaxDurability() const { return maxDurability; }

    /// It came in this turn, and doesn't spread yet.
    bool justCreated = false;

    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool CanSplashHitByHitType(HitType hitType) const override
    {
        return hitType == HitType::MATCH || hitType == HitType::ABILITY || hitType == HitType::RAINBOW || hitType == HitType::LINE;
    }
    void OnCreateInGame(IPlayGameController& controller) override;

protected:
    HitResult CheckHit(const IncomingHit& hit) override;

private:
    int maxDurability;
    int64_t createdFrame = 0;
};

/// Grow pieces come from it all through the level.
class GenerateGrowPiece : public Piece<ZeroParameter>
{
    ENTITY(GenerateGrowPiece)

public:
    GenerateGrowPiece() : Piece(EntityIndex::GENERATE_GROW_PIECE) {}

    bool CanMove() const override { return false; }
    bool PreventSwap() const override { return true; }
    bool PreventMatch() const override { return true; }
    bool PreventSplashHit() const override { return true; }
    bool PreventSpread() const override { return true; }
    bool CanDestroy() const override { return false; }
};

/// Moves with the pieces, and leaves a grow piece when it breaks.
class MakeGrowPiece : public Blocker<DurabilityParameter, Mobility::Swaps, HitRules{.splashedBy = SplashedBy::Anything}>
{
    ENTITY(MakeGrowPiece)

public:
    explicit MakeGrowPiece(int durability = 1) : Blocker(EntityIndex::MAKE_GROW_PIECE) { parameter.Durability = durability; }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
};

/// Has a kind of its own, and no behaviour.
class PropagatePiece : public Piece<DurabilityParameter>, public IDurability
{
    ENTITY(PropagatePiece)

public:
    explicit PropagatePiece(EntityIndex index = EntityIndex::PROPAGATE_PIECE) : Piece(index) {}

    int Durability() const override { return 0; }
};

}
