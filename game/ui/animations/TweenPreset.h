#pragma once

#include "engine/animation/Tween.h"

struct TweenPreset
{
    /// Flies a badge to a place in the world: first across, then up or down.
    static Engine::Sequence& MoveBadge(Engine::Node& badgeTr, Engine::Vector3 goalPosition);
};
