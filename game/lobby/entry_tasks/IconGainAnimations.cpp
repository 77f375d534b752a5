/*
 * Plays the icons' gain animations in order, then gives those that overlap a limited time to
 * finish before the entry goes on.
 */
#include "game/lobby/entry_tasks/IconGainAnimations.h"

#include "engine/core/Clock.h"
#include "engine/core/Patience.h"
#include "game/lobby/Lobby.h"

Task<bool> IconGainAnimations::Run()
{
    const auto run = New<IconGainAnimations>();
    const bool isIconMissing = co_await Icons.RunAsync(Lobby::WhileEntered(), run);
    // The pause is left out when nothing moved or an icon was missing.
    if (!isIconMissing && run->anyAnimationShow) co_await Frame.Delay(0.7);
    const auto haveEnded = [run] { return std::ranges::all_of(run->overlapping, &Task<>::IsDone); };
    constexpr double longest = 2;
    // After two seconds the run goes on even if an animation has not ended.
    if (!haveEnded()) co_await AtMost(longest, haveEnded); // a gauge that still fills holds the screen
    // Ended by hand, because another holder of the Ref could keep the run, and with it the hurry,
    // alive.
    run->hurry.reset();
    co_return !isIconMissing;
}

Task<> IconGainAnimations::Await(Task<> animation)
{
    anyAnimationShow = true;
    return animation;
}

Task<> IconGainAnimations::Overlap(Task<> animation, float headStart)
{
    anyAnimationShow = true;
    overlapping.push_back(std::move(animation));
    co_await Frame.Delay(headStart);
}

Task<> IconGainAnimations::WithoutHurry(Task<> sequence)
{
    hurry.reset();
    co_await sequence;
    hurry.emplace();
}
