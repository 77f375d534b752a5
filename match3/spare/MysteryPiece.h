/*
 * A coloured piece that takes hits until its durability is used up and carries a MysteryAbility
 * from construction on.
 */
#pragma once

#include "match3/abilities/CreateEntityAbility.h"
#include "match3/blockers/Blocker.h"
#include "match3/model/parameters/DurabilityParameters.h"

namespace Gildrake
{

/// Matches like a normal piece, and leaves one of the level's surprises.
class MysteryPiece : public Durable<ColoredPiece<DurabilityAndColorParameter>, HitRules{.splashedBy = SplashedBy::Nothing}>
{
    ENTITY(MysteryPiece)

public:
    explicit MysteryPiece(ColorIndex color = ColorIndex::RANDOM, int durability = 1) : Durable(EntityIndex::MYSTERY_PIECE, color)
    {
        parameter.Durability = durability;
        SetAbility(New<MysteryAbility>());
    }

    void SetParameter(const Parameter& value) override
    {
        Durable::SetParameter(value);
        // A stored durability of 0 is raised to 1, so the piece always has a hit to take.
        if (Durability() == 0) SetDurability(1);
    }

protected:
    HitResult CheckHit(const IncomingHit& hit) override
    {
        if (IsBusy()) return HitResult::NONE;
        WearDown();
        // Durability is read after the wear, so the hit that uses up the last point is the one
        // that reports it.
        return {true, Durability() < 1, false};
    }
};

}
