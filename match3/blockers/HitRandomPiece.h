#pragma once

#include "match3/abilities/HitAbility.h"
#include "match3/model/EntityWithParameter.h"

namespace Gildrake
{

/// Carries a booster's ability, and does nothing on the board itself.
class HitRandomPiece : public EntityWithParameter<ZeroParameter>
{
    ENTITY(HitRandomPiece)

public:
    explicit HitRandomPiece(int hitTileCount = 20)
        : EntityWithParameter(EntityIndex::HIT_RANDOM_PIECE), Ability(New<HitRandomAbility>(hitTileCount))
    {}
    HitRandomPiece(const HitRandomPiece& other) : EntityWithParameter(other), Ability(other.Ability->Clone()) {}

    /// Not the one that runs when an entity is destroyed.
    Ref<Gildrake::Ability> Ability;
};

}
