/*
 * Registers a step among those that follow a move, which creates the chosen boosters once enough
 * tiles can take them. It reports that it has finished in either case, so a lack of room does not
 * hold up the steps after it.
 */
#include "game/boosters/use/CustomCheckBoosterStep.h"

#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/rules/abilities/CustomBoosterCreator.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "match3/model/IPlayGameController.h"

namespace Custom
{

static const ListEntry placesBoosters(AfterMoveSteps, AfterMove::Boosters, New<CustomCheckBoosterStep>);

Task<StepResult> CustomCheckBoosterStep::Activate(IPlayGameController& controller, bool timePaused)
{
    if (controller.IsCloned()) CharacterBoosterHelper::OnAfterBoosterStep();
    if (!CanCreate(controller)) co_return StepResult::FINISHED;

    // The match is looked up once, so counting and creating judge the tiles by the same move.
    const auto canCreate = [match = CustomBoosterCreator::TilesOfAnyMatch(controller)](const Tile& tile)
    { return CustomBoosterCreator::CanCreateBoosterBeside(match, tile); };
    const auto room = std::ranges::count_if(controller.PlayingTiles(), [&](const Tile* tile) { return canCreate(*tile); });
    // With three boosters and two fitting tiles nothing is created; a third tile is enough.
    if (size_t(room) >= BoosterCount())
        co_await CustomBoosterCreator::CreateIf(canCreate, controller, *this, CreateBoosterReason::BOOSTER_STEP);
    co_return StepResult::FINISHED;
}

}
