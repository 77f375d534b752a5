#pragma once

#include "game/views/effects/LineHandlers.h"

namespace Custom
{

// What clears a colour. The player waits for the rainbow.

class RainbowByHitAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};
/// Colours change under the same beams.
using CustomChangeColorAbilityHandler = RainbowByHitAbilityHandler;

class RainbowByMergeAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// A blocker that clears its colour when it goes.
class CustomHitSameColorByColorChangerAbilityHandler final : public AbilityHandler
{
public:
    HANDLES_ABILITY
};

/// The view of such a blocker.
class IBeamSource
{
public:
    virtual Vector3 GetBeamStartPos() const = 0; // in the world

protected:
    ~IBeamSource() = default;
};

}
