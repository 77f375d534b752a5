#pragma once

#include "engine/core/Task.h"

#include <functional>
#include <string>

namespace Q7NPlatform::Core
{

/// How the services wait for one another: fifteen looks, the first at once, each followed by a second of game time. False after that.
/// The names are those of its log lines; the second stands in the last line.
Engine::Task<bool> WaitForReadiness(std::string name, std::string nameOnTimeout, std::function<bool()> isReady);

}
