/*
 * Lets the lock wear down once per frame by keeping the frame of its last change in hitFrame;
 * infinite hits skip both checks.
 */
#include "match3/gimmicks/Locks.h"

#include "match3/model/IPlayGameController.h"

using namespace Engine;

namespace Gildrake
{

HitResult CaptureLock::CheckHit(const IncomingHit& hit)
{
    const int64_t frame = hit.controller.FrameCount();
    if (hit.type != HitType::INFINITE)
    {
        if (GetMatchState() != MatchState::READY) return HitResult::PREVENT;
        if (hitFrame == frame) return HitResult::NONE;
    }
    const HitResult result = WearDown();
    if (result.Changed) hitFrame = frame;
    return result;
}

}
