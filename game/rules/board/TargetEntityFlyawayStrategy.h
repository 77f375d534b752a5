#pragma once

#include "game/rules/board/CustomTile.h"
#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/IFlyAwayPieceAttackStrategy.h"

#include <deque>

namespace Custom
{

/// Targets that are chosen ahead, for many flyers that leave together.
class IFlyawayTargetCache
{
public:
    virtual void CacheTiles(IPlayGameController& controller, int count, const std::vector<Tile*>& ignoreTiles) = 0;
    virtual void ClearCache() = 0;

protected:
    ~IFlyawayTargetCache() = default;
};

/// Sends flyers to the best rated tiles. Those of one move share a queue, so that each gets a tile of its own. A flyer that brings a blast
/// goes where that hits most.
class TargetEntityFlyawayStrategy : public IFlyAwayPieceAttackStrategy, public IDynamicFlyawayAttackStrategy, public IFlyawayTargetCache
{
public:
    std::vector<Tile*> GetTargetTilesOrderByPriority(IPlayGameController& controller, int searchCount,
                                                     const std::vector<Tile*>& ignoreTiles, Ability* ability) override;
    std::vector<Ref<FlyAwayAttackData>> GetDynamicFlyAwayData(IPlayGameController& controller, int searchCount,
                                                              const std::vector<Tile*>& ignoreTiles, DynamicFlyAwayAbility* ability,
                                                              Tile* startTile) override;
    void CacheTiles(IPlayGameController& controller, int count, const std::vector<Tile*>& ignoreTiles) override;
    void ClearCache() override { cachedTargetTiles.clear(); }

    /// The further tiles that the ability would hit from there, without those behind a resistance piece.
    static std::vector<Tile*> GetAdditionalHitTiles(IPlayGameController& controller, Tile& hitTile, Ability* landAbility);

private:
    static constexpr int CachedAtOnce = 10;
    using Queue = std::deque<Weak<Tile>>;

    static Queue FindTargets(IPlayGameController& controller, int searchCount, const std::vector<Tile*>& ignoreTiles, bool hasSpread,
                             Ability& landAbility);

    Queue cachedTargetTiles;
    Weak<IPlayGameController> controllerOnCache; // whose tiles they are,
    int moveOnCache = -1; // and the moves that it had left when the queue was filled
};

}
