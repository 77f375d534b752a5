#pragma once

#include "engine/animation/Animation.h"

namespace Utility
{

/// Waits, in game time, for as long as a clip is written to be: however much of it has played, and at whatever speed it runs.
struct AnimatorExtension
{
    static Engine::Task<> WaitForCurrentClip(Engine::Animation& animator, int layerIndex = 0); // the one that plays a frame from now
    static Engine::Task<> WaitUntilIdleClip(Engine::Animation& animator, int layerIndex = 0); // until one is still on after its length
    static int ToMilliseconds(float valueInSecond) { return int(valueInSecond * 1000); }
};

}
