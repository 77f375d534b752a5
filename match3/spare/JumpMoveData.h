#pragma once

#include "match3/model/IPlayGameController.h"

namespace Gildrake
{

/// One jump of a boss.
struct JumpMoveData
{
    Ref<Entity> targetEntity;
    Ref<Tile> fromTile, toTile; // where its rectangle begins; a new boss comes from nowhere
    Direction initialDirection = Direction::NONE; // the boss's own as it leaves
    Direction newMoveDirection = Direction::NONE; // after it left the board and came back

    bool IsOutAndIn() const { return newMoveDirection != Direction::NONE; }
    bool IsNewSpawn() const { return !fromTile.Get(); }
    bool ComeFromOutOfBoard() const { return IsOutAndIn() || IsNewSpawn(); }

    std::vector<Tile*> CalculateFromTiles(const IGameController& controller) const { return Covered(controller, fromTile); }
    std::vector<Tile*> CalculateToTiles(const IGameController& controller) const { return Covered(controller, toTile); }

private:
    std::vector<Tile*> Covered(const IGameController& controller, Ptr<Tile> root) const
    {
        if (!root.Get()) return {};
        const IRect* rect = targetEntity->As<IRect>();
        if (!rect) return {root.Get()};
        std::vector<Tile*> tiles;
        for (Tile* tile : controller.GetRectAreaTiles(root->X(), root->Y(), rect->Width(), rect->Height())) tiles.push_back(tile);
        return tiles;
    }
};

/// The ability that carries out such a jump.
class IJumpMove
{
public:
    virtual const JumpMoveData& MoveData() const = 0;

protected:
    ~IJumpMove() = default;
};

}
