#pragma once

#include "engine/core/DateTime.h"

namespace Sandbox
{

/// What time it is for the servers: the true time, moved by "sandbox date". The phone's own clock has no say. Any thread may ask.
Engine::DateTime WorldTime();

}
