/*
 * Ends at once if the mission is complete or a move is left in the area the camera shows;
 * otherwise it tells the controller and waits for the shuffle, whose result becomes its own.
 */
#include "match3/matching/CheckShuffleStep.h"

#include "match3/matching/InteractionHelper.h"
#include "match3/matching/ShuffleRule.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

Task<StepResult> CheckShuffleStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (controller.IsMissionCompleted() || InteractionHelper::IsInteractable(controller, controller.CreateCurrentCameraBoardArea()))
        co_return StepResult::FINISHED;
    controller.OnShuffle();
    co_return co_await ShuffleImplementation::Shuffle(controller, ShuffleReason::NO_MATCH, false);
}

}
