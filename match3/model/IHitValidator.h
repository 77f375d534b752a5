#pragma once

#include "match3/model/EntityEnums.h"
#include "match3/model/HitResult.h"

#include <boost/container/small_vector.hpp>

namespace Gildrake
{

/// How a hit goes down the stack of a tile. It hits the entities one by one and notes their answers.
class IHitValidator
{
public:
    struct Answer
    {
        HitResult result;
        Ref<Entity> entity;
    };

    virtual ~IHitValidator();
    virtual void Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility) = 0;

    /// Of the last walk: whether nothing shielded the bottom of the stack, and one answer a hit, in order.
    bool traverseAllEntities = false;
    boost::container::small_vector<Answer, 4> hitResults;

protected:
    void Begin()
    {
        traverseAllEntities = true;
        hitResults.clear();
    }

    /// Hits until the entity is destroyed or does not change any more. One that outlasts all hits takes a single one.
    void HitRepeatedly(Tile& tile, IPlayGameController& controller, const Ref<Entity>& entity, HitType hitType, Ability* hitAbility);
};

/// One hit for each, until one of them shields the rest.
class DefaultHitValidator final : public IHitValidator
{
public:
    void Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility) override;
};

/// The same, for a tile that is locked.
class HitOnLockValidator final : public IHitValidator
{
public:
    void Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility) override;
};

/// Hits everything that can be destroyed until it is.
class InfiniteHitValidator : public IHitValidator
{
public:
    void Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility) override;
};

/// Hits everything from the top down to the piece until it is destroyed.
class DestroyPieceHitValidator final : public IHitValidator
{
public:
    void Validate(Tile& tile, IPlayGameController& controller, HitType hitType, Ability* hitAbility) override;
};

}
