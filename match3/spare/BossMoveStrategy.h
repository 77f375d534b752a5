#pragma once

#include "match3/gimmicks/BossPiece.h"
#include "match3/spare/JumpMoveData.h"

namespace Gildrake
{

/// Where a boss goes: straight on, and when it cannot, off the board and in again from an edge. No two bosses share a lane.
class BossMoveStrategy : public Object
{
public:
    /// Nothing when there is no place for it.
    std::optional<JumpMoveData> CreateMoveData(IPlayGameController& controller, BossPiece& bossPiece,
                                               const std::vector<Ref<BossPiece>>& allBosses);

protected:
    /// Whether the boss may stand with its root there.
    virtual bool CanPlace(IPlayGameController& controller, const BossPiece& bossPiece, int x, int y) const;

private:
    static std::vector<bool> CalculateOccupiedTileMap(const IGameController& controller, const BossPiece& me,
                                                      const std::vector<Ref<BossPiece>>& allBosses);
    Tile* SearchFromCurrentBossDirection(IPlayGameController& controller, const BossPiece& bossPiece) const;
    Tile* SearchFromNewDirection(IPlayGameController& controller, const BossPiece& bossPiece, Direction newBossDirection) const;

    std::vector<bool> occupiedTileMap; // the lanes of the others during one request, by tile
};

}
