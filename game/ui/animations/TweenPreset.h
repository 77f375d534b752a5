#pragma once

#include "engine/animation/Tween.h"
#include "game/Prelude.h"

struct TweenPreset
{
    /// Flies a badge to a place in the world: first across, then up or down.
    static Sequence& MoveBadge(Node& badgeTr, Vector3 goalPosition);
};
