#pragma once

#include "engine/core/Event.h"
#include "engine/scene/Node.h"
#include "game/Prelude.h"

namespace UITutorial
{

/// A screen says here that the player has done something that a tutorial may wait for:
///     UITutorial::SetTrigger("SeasonPassClaim");
inline Event<const std::string&> SetTrigger;

/// One thing that a tutorial shows, and what ends it.
struct Step
{
    bool showCurtain = false;
    bool showTapToContinue = false;
    Weak<Node> showOnMask; // lifted above the curtain
    bool showShineEffect = false;
    bool enableTouchOnMask = false;
    std::optional<Vector3> fingerPosition; // in the world
    std::function<void()> callbackBefore; // when the step is laid out, before the curtain changes
    std::function<void()> callbackAfter;
    std::string message;
    Vector2 messagePosition;
    float fontSize = 0; // 0 for the bubble's own
    float fingerRotation = 0;
    Task<> waitFor = Task<>::Done(); // after the tap or the trigger
    std::string triggerKey; // without one, any tap ends the step
    bool allowedToTouchOtherPlace = true; // instead of the trigger, the back key ends it too, or a tap after three seconds
};

}
