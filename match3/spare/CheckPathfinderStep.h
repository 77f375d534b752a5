#pragma once

#include "match3/play/AfterMatchStep.h"
#include "match3/spare/PathfinderStrategy.h"

namespace Gildrake
{

/// Walks one pathfinder after the other towards a goal, as far as the way is open. They take over the tiles that they enter.
class CheckPathfinderStep : public AfterMatchStep
{
public:
    explicit CheckPathfinderStep(Ref<IPathfinderStrategy> strategy) : Strategy(std::move(strategy)) {}

    Ref<IPathfinderStrategy> Strategy;

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;

protected:
    /// One step of an entity that is an IPathfinderEntity.
    virtual Task<> MovePathfinderAsync(IPlayGameController& controller, Entity& pathfinder, Tile& fromTile, Tile& toTile, bool canGoGoal);

private:
    std::optional<PathfindingResult> ChooseRoute(IPlayGameController& controller, IPathfinderEntity& pathfinder, Tile& from,
                                                 const std::vector<Tile*>& endTiles) const;
    Task<> Walk(IPlayGameController& controller, Tile& start, std::vector<Tile*> endTiles);
    static void ChangeEntityToPathfinder(Tile& tile, IPlayGameController& controller, Entity& pathfinder);
};

}
