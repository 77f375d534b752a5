#pragma once

#include "match3/model/Entity.h"
#include "match3/model/Tile.h"

namespace Gildrake
{

class DynamicFlyAwayAbility;

/// One flight to an entity, or to a tile where there is none. It watches both: neither it nor they keep one another on the board.
class FlyAwayAttackData : public IComingFlyAway
{
public:
    FlyAwayAttackData(Ptr<DynamicFlyAwayAbility> ability, Ptr<Tile> startTile, Ptr<Tile> targetTile, Ptr<Entity> targetEntity);
    ~FlyAwayAttackData() override;

    int Id() const { return id; } // by which a view tells flights apart
    DynamicFlyAwayAbility* GetAbility() const { return ability.IfAlive(); }
    Tile* StartTile() const { return startTile.IfAlive(); }
    Tile* TargetTile() const { return targetTile.IfAlive(); }
    Entity* TargetEntity() const { return targetEntity.IfAlive(); }

    /// Another goal; only for a flight that is not announced.
    void SetTarget(Tile* tile, Entity* entity);

    /// Tells the goal that the flight is on its way, until it is withdrawn: the entity knows the flight, and follows it to its end.
    /// Where there is no entity, or none for long, the tile is kept free instead.
    void Announce();
    void Withdraw();

    /// The entity is about to go: the ability looks for another goal.
    void OnDestroyEntity(IPlayGameController& controller) override;

private:
    int id;
    Weak<DynamicFlyAwayAbility> ability;
    Weak<Tile> startTile, targetTile;
    Weak<Entity> targetEntity;
    TileHold mark;
};

}
