#pragma once

#include "match3/play/AfterMatchStep.h"

namespace Gildrake
{

/// Shuffles a board on which the player has no move left.
class CheckShuffleStep : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;

    using AfterMatchStep::IsValidForStep;
    bool IsValidForStep(IPlayGameController& controller) const override { return true; }
};

}
