/*
 * Takes a tap on one tile from the object pool and turns its execution into a hit on that tile.
 */
#include "match3/matching/SingleTouchInteraction.h"

#include "match3/abilities/Ability.h"
#include "match3/matching/MatchConditions.h"
#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

Ref<SingleTouchInteraction> SingleTouchInteraction::Get(IPlayGameController& controller, Gildrake::Tile& tile)
{
    const Ref<SingleTouchInteraction> tap = PoolHelper::Get<SingleTouchInteraction>();
    // A pooled object may bring values from its last use, so each field is set; without a
    // NoColorMatchCondition the priority stays 0.
    tap->tile = &tile;
    tap->inputTiles = {&tile};
    tap->priority = 0;
    for (const Ref<MatchCondition>& condition : controller.MatchConditions())
        if (CachedCast<const NoColorMatchCondition>(condition.Get()))
        {
            tap->priority = condition->GetHintPriority();
            break;
        }
    return tap;
}

void SingleTouchInteraction::Execute(IPlayGameController& controller, int combo)
{
    // Started but not awaited, so Execute may return before the hit has run its course.
    tile->Hit(controller, HitType::SINGLE_TOUCH_ACTIVATION, {}, tile->CanInfectSpread()).Start();
}

}
