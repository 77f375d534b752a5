/*
 * Lends two piece views to moving nodes and gives them back when the merge is over. Setup comes
 * first: it hangs each view under its carrying node and notes the old parent. DestroyAsync waits,
 * returns the views with that note and gives its own node back to the pool.
 */
#include "game/views/effects/CombineAnimations.h"

#include "game/data/SimpleSound.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

REGISTER(SpinCombineAnimationHandler)
REGISTER(BombBombCombinationHandler)

void SpinCombineAnimationHandler::Setup(Ptr<CustomEntityView> first, Ptr<CustomEntityView> second)
{
    carried.clear();
    if (!first || !second) return Q7NLogger::LogError("(Setup) view1 or view2 is null!");
    carried = {Carry(*first, *item1), Carry(*second, *item2)};
    animator->Play("play");
    SimpleSound::Play("bigfirerocket");
}

SpinCombineAnimationHandler::Carried SpinCombineAnimationHandler::Carry(CustomEntityView& view, Node& place)
{
    Node* const home = view.Transform().Parent();
    view.Transform().SetParent(place);
    view.Transform().SetLocalPosition({});
    view.ResetRenderers(SortingLayer::GameEffect, "MaskSprite0", 5);
    return {&view, home};
}

Task<> SpinCombineAnimationHandler::DestroyAsync()
{
    co_await Frame.Delay(0.6);
    // The list is emptied before the loop, so a second call finds no view to return twice.
    for (const auto& [view, home] : std::exchange(carried, {}))
    {
        if (!view) continue;
        if (!home || !home->IsActive()) // the board was cleared meanwhile
        {
            view->DestroySelf();
            continue;
        }
        view->ResetRenderers(SortingLayer::Game, "MaskSprite3", 0); // not lower: the pool gives it out again in this order
        view->Transform().SetParent(home, false);
        // The local place is kept and only the scale hides the piece.
        view->Transform().SetScale(0);
    }
    Q7NModule::VQPool::Pool::Abandon(GetNode());
}

void BombBombCombinationHandler::PlayStartSound() { SimpleSound::Play("bigfirerocket"); }
void BombBombCombinationHandler::PlaySound() { SimpleSound::Play("bombbomb"); }

}
