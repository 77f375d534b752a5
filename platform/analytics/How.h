#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::CommonLog
{

/// How an offer came to be shown.
NAMED_ENUM(How, NONE, START_EXPOSURE, EVENT_EXPOSURE, LACK_OF_COIN, ICON_TOUCH)

}
