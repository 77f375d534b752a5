#pragma once

#include "match3/abilities/Ability.h"
#include "match3/model/Entity.h"

namespace Gildrake
{

/// Lets an entity that covers a rectangle climb one row. The pieces above it drop to its other side; when one of them cannot,
/// nothing moves.
class RiseRectEntityAbility : public Ability
{
    ABILITY(RiseRectEntityAbility)

public:
    explicit RiseRectEntityAbility(Entity& rectEntity) : riseEntity(&rectEntity) {}

    bool CanUseAbility(IPlayGameController& controller, const std::vector<Tile*>& targets) override { return true; }
    Task<> Run(IPlayGameController& controller, std::vector<Tile*> targets) override;

protected:
    /// Whether what stands on a tile above the rectangle can change places with it.
    virtual bool CanSwapWith(IPlayGameController& controller, const Tile* candidateTile);

    /// Shows one move, and keeps the board still where it ends.
    virtual Task<> OnMoveAsync(Entity& canMoveEntity, Tile& toTile, IPlayGameController& controller, Tile& fromTile);

    Entity* RiseEntity() const { return riseEntity.IfAlive(); }

private:
    Weak<Entity> riseEntity;
};

}
