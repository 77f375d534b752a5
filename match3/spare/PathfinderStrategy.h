#pragma once

#include "match3/gimmicks/Pathfinder.h"

namespace Gildrake
{

struct PathfindingResult
{
    std::vector<Tile*> Path; // from the first step on
    Tile* CurrentDest = nullptr; // how far it could get now
    bool CanGoGoalNow = false;
    int Cost = 0;
};

/// Finds a pathfinder's way. The tile of one that covers a rectangle is its root.
class IPathfinderStrategy : public Object
{
public:
    virtual bool CanMovePathfinderNow(IPlayGameController& controller, const Tile& targetTile, IPathfinderEntity& pathfinder) const = 0;

    /// Now, or when what is in the way was cleared.
    virtual bool CanPathfinderPotentiallyMove(IPlayGameController& controller, const Tile& targetTile,
                                              IPathfinderEntity& pathfinder) const = 0;
    virtual bool IsOnGoal(IPlayGameController& controller, IPathfinderEntity& pathfinder, const Tile& pathfinderTile,
                          const Tile& destination) const = 0;

    /// To the goal, else as near to it as one gets. Nothing when that is where it stands.
    virtual std::optional<PathfindingResult> FindPath(IPlayGameController& controller, IPathfinderEntity& pathfinder, Tile& from,
                                                      Tile& to) const = 0;
};

/// A search for the cheapest route, where each step costs its distance from the goal. The kinds say which tiles can be entered.
class BasePathfinderStrategy : public IPathfinderStrategy
{
public:
    bool CanMovePathfinderNow(IPlayGameController& controller, const Tile& targetTile, IPathfinderEntity& pathfinder) const override;
    bool CanPathfinderPotentiallyMove(IPlayGameController& controller, const Tile& targetTile,
                                      IPathfinderEntity& pathfinder) const override;
    bool IsOnGoal(IPlayGameController& controller, IPathfinderEntity& pathfinder, const Tile& current,
                  const Tile& destination) const override;
    std::optional<PathfindingResult> FindPath(IPlayGameController& controller, IPathfinderEntity& pathfinder, Tile& from,
                                              Tile& to) const override;

protected:
    struct TileNode
    {
        Tile* tile = nullptr;
        int cost = 0;
    };

    /// For each tile that was reached the node from which, and the tiles in the order in which they were.
    struct Traces
    {
        std::vector<TileNode> parents; // by the tile's number
        std::vector<Tile*> reached;

        std::vector<Tile*> RouteTo(Tile& end) const;
    };

    virtual bool CanMoveNow(const Tile& targetTile, IPathfinderEntity& pathfinder) const = 0;
    virtual bool CanMoveNowOrPotentially(const Tile& targetTile, IPathfinderEntity& pathfinder) const = 0;
    virtual int GetDistance(const Tile& current, const Tile& other) const;
    virtual int GetMoveCost(const Tile& current, const Tile& destination) const;
    virtual std::optional<PathfindingResult> FindPathFallback(IPlayGameController& controller, IPathfinderEntity& pathfinder, Tile& from,
                                                              Tile& to, const Traces& traces) const;

private:
    std::optional<PathfindingResult> Arrival(IPathfinderEntity& pathfinder, const TileNode& goal, const Traces& traces) const;
};

/// Walks over some kinds of pieces and over empty tiles.
class OnlyPiecePathfinderStrategy : public BasePathfinderStrategy
{
public:
    explicit OnlyPiecePathfinderStrategy(std::vector<EntityIndex> allowedPiece = {EntityIndex::NORMAL_PIECE, EntityIndex::LINE_PIECE,
                                                                                  EntityIndex::BOMB_PIECE, EntityIndex::CROSS_PIECE,
                                                                                  EntityIndex::RAINBOW_PIECE})
        : allowedPiece(std::move(allowedPiece))
    {}

    const std::vector<EntityIndex>& AllowedPiece() const { return allowedPiece; }

protected:
    bool CanMoveNow(const Tile& targetTile, IPathfinderEntity& pathfinder) const override;
    bool CanMoveNowOrPotentially(const Tile& targetTile, IPathfinderEntity& pathfinder) const override { return targetTile.Visible(); }

private:
    std::vector<EntityIndex> allowedPiece;
};

/// Keeps to the lane of guides.
class TraceGuidePathfinderStrategy : public BasePathfinderStrategy
{
protected:
    bool CanMoveNow(const Tile& targetTile, IPathfinderEntity& pathfinder) const override;
    bool CanMoveNowOrPotentially(const Tile& targetTile, IPathfinderEntity& pathfinder) const override;
};

}
