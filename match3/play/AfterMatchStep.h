#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

class Entity;
class IPlayGameController;
class Tile;

enum class StepResult {
    FINISHED, // let the board settle, then the next step
    NEED_REFRESH, // let the board settle, then this step again
    WAIT_UPDATE, // as FINISHED, but the board begins to settle with the next frame
    GAME_OVER, // the level is lost
    ERROR // leave out the steps that follow
};

/// One thing that the board does by itself after a move. The steps run in the order of the after-play state's list,
/// and the board settles after each.
class AfterMatchStep : public Object
{
public:
    /// With timePaused the pass is no turn: it stands at the start of a level or follows a booster.
    virtual Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) = 0;

    /// Whether the step works on this tile.
    virtual bool IsValidForStep(Tile& tile) const { return true; }

    /// Whether the level holds anything for the step.
    virtual bool IsValidForStep(IPlayGameController& controller) const { return false; }

    /// Told at any time of the level, not only while the step runs.
    virtual void OnDestroyEntity(Tile& tile, Entity& entity) {}
    virtual void OnHitEntity(Entity& entity) {}

    /// The step for a copy of the level. One that remembers anything between its runs returns a copy of itself.
    virtual Ref<AfterMatchStep> Clone() { return Ref<AfterMatchStep>(this); }

protected:
    /// Those of the tiles on which the step works.
    std::vector<Tile*> ValidTiles(std::vector<Tile*> tiles) const
    {
        std::erase_if(tiles, [this](Tile* tile) { return !IsValidForStep(*tile); });
        return tiles;
    }
};

}
