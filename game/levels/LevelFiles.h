#pragma once

#include "engine/core/OrderedList.h"

#include <string>

/// The files of levels that have no board. Their features say what is wrong with them, if anything is, and then the build fails.
struct LevelFiles
{
    static inline Engine::OrderedList<std::string()> Faults;
};
