/*
 * Doubles the speed of game time on a touch while at least one request for it is open, and sets it
 * back when the last request ends or on a reset.
 */
#include "game/ui/PageSpeedHandler.h"

#include "engine/core/TimeScale.h"
#include "engine/input/Input.h"
#include "game/Prelude.h"

REGISTER(PageSpeedHandler)

[[clang::no_destroy]] static TimeScale speed;

void PageSpeedHandler::SpeedDown()
{
    // Held at 0, because a Hurry may end after Reset has already cleared the count.
    speedUpCall = std::max(speedUpCall - 1, 0);
    if (speedUpCall == 0) speed.SetFactor(1);
}

void PageSpeedHandler::Reset()
{
    speedUpCall = 0;
    needToIgnoreTouch = false;
    speed.SetFactor(1);
}

void PageSpeedHandler::OnUpdate()
{
    if (speedUpCall > 0 && !needToIgnoreTouch && Input::IsAnyDown()) speed.SetFactor(2);
}
