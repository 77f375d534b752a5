#pragma once

#include "game/rules/spreaders/CustomPermanentNormalPieceSpreader.h"
#include "game/rules/spreaders/CustomSpecialHitAdjacentPieceSpreader.h"
#include "match3/play/AfterMatchStep.h"

namespace Custom
{

/// Once one spreader of a kind has nothing left to throw, all of them are shown closed.
template <std::derived_from<Entity> T> class CustomPieceSpreaderCloseStep : public AfterMatchStep
{
public:
    using AfterMatchStep::IsValidForStep;
    bool IsValidForStep(Tile& tile) const override { return dynamic_cast<const T*>(tile.Piece()) != nullptr; }

    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override
    {
        const auto isSpent = [&](Tile* tile) { return IsValidForStep(*tile) && !tile->GetEntity<T>()->IsActive(controller); };
        // A simulated move shows nothing, and that is no fault to report.
        if (controller.View() && std::ranges::any_of(controller.PlayingTiles(), isSpent)) CloseAllSpreaders(controller);
        co_return StepResult::FINISHED;
    }

protected:
    virtual void CloseAllSpreaders(IPlayGameController& controller) = 0;
};

class CustomPermanentNormalPieceSpreaderCloseStep : public CustomPieceSpreaderCloseStep<CustomPermanentNormalPieceSpreader>
{
protected:
    void CloseAllSpreaders(IPlayGameController& controller) override;
};

class CustomSpecialHitAdjacentPieceSpreaderCloseStep : public CustomPieceSpreaderCloseStep<CustomSpecialHitAdjacentPieceSpreader>
{
protected:
    void CloseAllSpreaders(IPlayGameController& controller) override;
};

}
