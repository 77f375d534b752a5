#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

// Blockers whose last hit does more than remove them.

/// Leaves shade on and around the tile on which it broke.
class MovableDestroyWithShadeBlockerPiece
    : public Blocker<DurabilityParameter, Mobility::Swaps, HitRules{.splashedBy = SplashedBy::Match, .whileBusy = HitResult::NONE}>
{
    ENTITY(MovableDestroyWithShadeBlockerPiece)

public:
    explicit MovableDestroyWithShadeBlockerPiece(int durability = 1)
        : Blocker(EntityIndex::MOVABLE_DESTROY_WITH_SHADE_BLOCKER_PIECE, durability)
    {}

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
    Ref<Ability> CreateAbility(IPlayGameController& controller) override;
    virtual std::vector<Tile*> GetAffectedTiles(IPlayGameController& controller) const;

private:
    int destroyedTileIndex = -1;
};

/// Hits the tiles around it.
class SquareExplosionPiece : public Blocker<DurabilityParameter, Mobility::Fixed, HitRules{.splashedBy = SplashedBy::Match}>
{
    ENTITY(SquareExplosionPiece)

public:
    explicit SquareExplosionPiece(int durability = 1);
};

/// The line that breaks it goes no further.
class LineResistancePiece : public Blocker<DurabilityParameter, Mobility::Swaps, HitRules{.splashedBy = SplashedBy::Match}>
{
    ENTITY(LineResistancePiece)

public:
    explicit LineResistancePiece(int durability = 1) : Blocker(EntityIndex::LINE_RESISTANCE_PIECE, durability) {}

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
};

/// Sends out flyers.
class FlyAwayBlockerPiece : public Blocker<CountAndDurabilityParameter, Mobility::Fixed, HitRules{.splashedBy = SplashedBy::Match}>
{
    ENTITY(FlyAwayBlockerPiece)

public:
    explicit FlyAwayBlockerPiece(int durability = 1, int flyCount = 1) : Blocker(EntityIndex::FLY_AWAY_BLOCKER_PIECE, durability)
    {
        parameter.count = flyCount;
    }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
};

/// All of them stand as long as the mission about them wants hits, and go together with its last. Without one, hits pass them by.
class HitMissionBlockerPiece : public Obstacle<Hittable<Piece<ZeroParameter>>>
{
    ENTITY(HitMissionBlockerPiece)

public:
    HitMissionBlockerPiece() : Obstacle(EntityIndex::HIT_MISSION_BLOCKER_PIECE) {}

    bool OutlastsHits() const override { return true; }

protected:
    HitResult CheckHit(const IncomingHit& hit) override;
};

}
