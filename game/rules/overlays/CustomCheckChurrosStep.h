#pragma once

#include "game/Prelude.h"
#include "match3/play/AfterMatchStep.h"

namespace Custom
{

/// For the mini game: takes away the churros of which a single tile is left, one at a time.
class CustomCheckChurrosStep : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
};

}
