#pragma once

#include "match3/model/Tile.h"
#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// Runs every loop of conveyors one tile on. A loop with one tile that cannot stands still as a whole.
class ConveyorStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override { return tile.Conveyor() != nullptr; }

    static bool CanConveyor(const Tile* tile) { return tile && !tile->IsLocked() && tile->CanMoveOnConveyor(); }

private:
    /// Upstream from an end, and on through the belts that are linked to it, whose ends it takes off the list. Empty when it cannot run.
    static std::vector<Tile*> FindLoop(Tile& end, std::vector<Tile*>& endTiles);
    static void Shift(const std::vector<Tile*>& loop);
};

}
