#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

class DynamicFlyAwayAbility;
class FlyAwayAttackData;

/// Where fly-away pieces fly to.
class IFlyAwayPieceAttackStrategy : public Object
{
public:
    /// At most searchCount tiles, the best first.
    virtual std::vector<Tile*> GetTargetTilesOrderByPriority(IPlayGameController& controller, int searchCount,
                                                             const std::vector<Tile*>& ignoreTiles, Ability* ability) = 0;
};

/// A strategy that plans whole flights, each to an entity. Dynamic fly-away abilities need one.
class IDynamicFlyawayAttackStrategy
{
public:
    /// At most searchCount flights. They start from startTile, if that is given.
    virtual std::vector<Ref<FlyAwayAttackData>> GetDynamicFlyAwayData(IPlayGameController& controller, int searchCount,
                                                                      const std::vector<Tile*>& ignoreTiles, DynamicFlyAwayAbility* ability,
                                                                      Tile* startTile) = 0;

protected:
    ~IDynamicFlyawayAttackStrategy() = default;
};

}
