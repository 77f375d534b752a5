/*
 * Destroys the first Churros strip of type SINGLE that it meets and returns NEED_REFRESH at once;
 * FINISHED comes only from a pass that finds none.
 */
#include "game/rules/overlays/CustomCheckChurrosStep.h"

#include "game/rules/overlays/CustomRollUp.h"

namespace Custom
{

Task<StepResult> CustomCheckChurrosStep::Activate(IPlayGameController& controller, bool timePaused)
{
    for (Tile* tile : controller.PlayingTiles())
    {
        auto* strip = tile->GetEntity<CustomRollUp>();
        if (!strip || !strip->Is(CustomRollUp::EntityType::Churros) || strip->Type() != PathType::SINGLE) continue;
        tile->DestroyEntity(*strip);
        co_return StepResult::NEED_REFRESH;
    }
    co_return StepResult::FINISHED;
}

}
