#pragma once

#include "engine/animation/Tween.h"
#include "game/Prelude.h"

namespace Custom
{

/// Across and up each in its own way, so that the path is bent.
Tween& FlyBent(Node& node, Vector3 goal, float duration, Ease across, Ease up);

}
