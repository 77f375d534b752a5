#pragma once

#include "engine/animation/Animation.h"
#include "game/Prelude.h"

namespace Utility
{

/// Waits, in game time, for as long as a clip is written to be: however much of it has played, and at whatever speed it runs.
struct AnimatorExtension
{
    static Task<> WaitForCurrentClip(Animation& animator, int layerIndex = 0); // the one that plays a frame from now
    static Task<> WaitUntilIdleClip(Animation& animator, int layerIndex = 0); // until one is still on after its length
    static int ToMilliseconds(float valueInSecond) { return int(valueInSecond * 1000); }
};

}
