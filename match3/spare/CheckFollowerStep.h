#pragma once

#include "match3/gimmicks/Followers.h"
#include "match3/play/AfterMatchStep.h"
#include "match3/spare/Roads.h"

namespace Gildrake
{

/// Lets all followers spend the steps that they have earned: each moves one on along its road, or hits what bars the way.
class CheckFollowerStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    bool IsValidForStep(Tile& tile) const override { return HasFollower(tile); }

protected:
    virtual bool HasFollower(const Tile& tile) const;

    /// Spends all steps of the follower there. False when it had nothing to do.
    virtual Task<bool> CheckFollowerTile(IPlayGameController& controller, Tile& tile);
    virtual bool CanMoveToNextTile(const Tile& nextTile) const;
    virtual Task<> MoveNextTile(IPlayGameController& controller, Tile& tile, FollowerPiece& follower, Road& road, Tile& nextTile);
    virtual bool RemoveRoad(Tile& tile, const Road& road);

    /// What is left of the road begins there now.
    virtual void ChangeRoad(IPlayGameController& controller, Tile& nextTile);
    virtual bool ArriveGoal(Tile& tile, FollowerPiece& follower);

private:
    Task<> HitNextTile(IPlayGameController& controller, FollowerPiece& follower, Tile& nextTile);
};

}
