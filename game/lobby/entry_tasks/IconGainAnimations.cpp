#include "game/lobby/entry_tasks/IconGainAnimations.h"

#include "engine/core/Clock.h"
#include "game/lobby/LevelPage.h"

using namespace Engine;

Task<bool> IconGainAnimations::Run()
{
    const auto run = New<IconGainAnimations>();
    const bool isIconMissing = co_await Icons.RunAsync(LevelPage::WhileEntered(), run);
    if (!isIconMissing && run->anyAnimationShow) co_await Frame.Delay(0.7);
    run->hurry.reset();
    co_return !isIconMissing;
}

Task<> IconGainAnimations::Await(Task<> animation)
{
    anyAnimationShow = true;
    return animation;
}

Task<> IconGainAnimations::Overlap(Task<>, float headStart)
{
    anyAnimationShow = true;
    co_await Frame.Delay(headStart);
}

Task<> IconGainAnimations::WithoutHurry(Task<> sequence)
{
    hurry.reset();
    co_await sequence;
    hurry.emplace();
}
