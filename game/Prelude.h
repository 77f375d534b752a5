#pragma once

// The one header that opens namespaces: the game speaks the words of the engine and of the board framework without their prefixes.

#include "foundation/localization/LocalizationHelper.h"
#include "foundation/logging/Q7NLogger.h"
#include "match3/model/Declarations.h"

// The game's one logger.
using Q7NPlatform::Diagnostics::Assertion, Q7NPlatform::Diagnostics::Q7NLogger;

using namespace Engine;

namespace Custom
{

using namespace Gildrake;

}
