#pragma once

#include "engine/drawing/Quality.h"
#include "game/Prelude.h"

namespace Optimization
{

/// Draws at this quality, and with no more dots an inch than this share of Quality::TargetDpi.
void SetSettingAndDPIFactor(Quality::Level option, float targetResolutionScale);

}
