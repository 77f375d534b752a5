#pragma once

#include "engine/animation/Tween.h"

namespace Custom
{

/// Across and up each in its own way, so that the path is bent.
Engine::Tween& FlyBent(Engine::Node& node, Engine::Vector3 goal, float duration, Engine::Ease across, Engine::Ease up);

}
