#pragma once

#include "game/rules/board/FlyawayPriority.h"
#include "match3/abilities/DynamicFlyAwayAbility.h"
#include "match3/abilities/IFlyAwayPieceAttackStrategy.h"

#include <deque>

namespace Custom
{

/// Rates the board once a move, and lets all flyers of that move take their goals from what it found, the most wanted ones first. What
/// needs several hits can get several flyers. A flyer that brings a blast goes where that reaches most.
class CustomFlyawayStrategy : public IFlyAwayPieceAttackStrategy, public IDynamicFlyawayAttackStrategy
{
public:
    std::vector<Tile*> GetTargetTilesOrderByPriority(IPlayGameController& controller, int searchCount,
                                                     const std::vector<Tile*>& ignoreTiles, Ability* ability) override;
    std::vector<Ref<FlyAwayAttackData>> GetDynamicFlyAwayData(IPlayGameController& controller, int searchCount,
                                                              const std::vector<Tile*>& ignoreTiles, DynamicFlyAwayAbility* ability,
                                                              Tile* startTile) override;

    /// A flyer has lost its goal, or a level begins: the next flyer sees the board as it is then. After each move it does by itself.
    static void ResetCachedData();

    /// All that a landing would hit: what the ability reaches without the tiles that a resistance piece shields, and then the tile itself.
    static std::vector<Tile*> GetAdditionalHitTiles(IPlayGameController& controller, Tile& hitTile, Ability* landAbility);

private:
    class RatedBoard;
    [[clang::no_destroy]] static inline std::unique_ptr<RatedBoard> cache;
    static RatedBoard& Rate(IPlayGameController& controller, Ability* ability);
};

}
