/*
 * Rectangular blockers with a maximum durability that leave something behind. Hits are handled by
 * the base classes; these add CreateAbility, which Hittable calls from OnBeforeDestroy, storing
 * the result as the entity's ability.
 */
#pragma once

#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/RectParameters.h"

namespace Gildrake
{

/// Lays shade on and around its cells when it breaks.
class DestroyWithShadeBlockerPiece : public EntityWithRectBlockerPiece<DurabilityAndRectParameter>
{
    ENTITY(DestroyWithShadeBlockerPiece)

public:
    // The starting durability goes into the record as given. SetDurability clamps later values:
    // with a maximum of 1, setting 3 leaves 1.
    explicit DestroyWithShadeBlockerPiece(int durability = 1, int durabilityMax = 1, int width = 1, int height = 1)
        : EntityWithRectBlockerPiece(EntityIndex::DESTROY_WITH_SHADE_BLOCKER_PIECE, durability, durabilityMax, width, height)
    {}

protected:
    // Asked when the ability is made, so an override changes the shaded area without touching the
    // rest.
    virtual std::vector<Tile*> GetAffectedTiles(IPlayGameController& controller) const;
    Ref<Ability> CreateAbility(IPlayGameController& controller) override;
};

/// Scatters treasures over the board when it breaks.
class DestroyWithSpreadTreasurePiece : public EntityWithRectBlockerPiece<DurabilityAndRectParameter>
{
    ENTITY(DestroyWithSpreadTreasurePiece)

public:
    explicit DestroyWithSpreadTreasurePiece(int durability = 1, int durabilityMax = 1, int width = 1, int height = 1)
        : EntityWithRectBlockerPiece(EntityIndex::DESTROY_WITH_SPREAD_TREASURE_PIECE, durability, durabilityMax, width, height)
    {}

    // Read as the blocker goes, not when it is created.
    virtual int SpreadCount() const { return 3; }

protected:
    Ref<Ability> CreateAbility(IPlayGameController& controller) override;
};

}
