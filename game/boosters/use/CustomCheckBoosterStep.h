#pragma once

#include "game/Prelude.h"
#include "match3/abilities/BoosterCreator.h"

namespace Custom
{

/// Places the boosters that were chosen for the level, all of them or none yet. One possible move stays free of them.
class CustomCheckBoosterStep : public CheckBoosterStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool timePaused) override;
};

}
