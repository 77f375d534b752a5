#pragma once

#include "game/events/win_streak/WinStreakHelper.h"
#include "match3/play/AfterMatchStep.h"

namespace Custom
{

class CustomPlayGameView;

/// Puts what the player's streak has earned onto the board of the next level, as soon as it has room. A level that is restored has had it.
class CheckWinStreakBoosterStep final : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
    using AfterMatchStep::IsValidForStep;
    bool IsValidForStep(IPlayGameController& controller) const override { return true; }

private:
    bool CanCreate(IPlayGameController& controller);
    std::vector<Tile*> ChooseTiles(IPlayGameController& controller) const;

    std::optional<WinStreakRewardData> reward; // it is taken when the level begins, and empty once it is placed
};

/// One booster and its place.
struct CreateBoosterInfo
{
    Ref<Tile> tile;
    Ref<Entity> entity;

    void Place(IPlayGameController& controller) const;
};

/// A cone opens over the board, with the boosters as its scoops. From there they jump to their places.
class WinStreakAnimator
{
public:
    /// Ends when all are placed; the moves are added then, too.
    static Task<> Animate(CustomPlayGameView& view, std::vector<CreateBoosterInfo> boosters, int moveCount);
};

}
