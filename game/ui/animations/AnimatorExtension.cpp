/*
 * Turns the written lengths of clips into delays, either for one clip or for one after another
 * until the state no longer changes.
 */
#include "game/ui/animations/AnimatorExtension.h"

#include "engine/core/Clock.h"

namespace Utility
{

Task<> AnimatorExtension::WaitForCurrentClip(Animation& animator, int layerIndex)
{
    co_await Frame.Next();
    if (!animator.State(layerIndex).empty()) co_await Frame.Delay(ToMilliseconds(animator.ClipLength(layerIndex)) / 1000.0);
}

Task<> AnimatorExtension::WaitUntilIdleClip(Animation& animator, int layerIndex)
{
    // A layer that goes from A to B and stays there waits for A, then for B, and ends on finding B
    // again.
    for (std::string previous; !animator.State(layerIndex).empty() && animator.State(layerIndex) != previous;)
    {
        previous = animator.State(layerIndex);
        co_await Frame.Delay(ToMilliseconds(animator.ClipLength(layerIndex)) / 1000.0);
        co_await Frame.Next(FramePhase::Late); // this frame may still lead into the next clip
    }
}

}
