#pragma once

#include "engine/core/Event.h"

namespace Engine
{

struct Memory
{
    static inline Event<> RunsLow; // the system's warning

    // Of the program's heap: what is in use, and what it has taken from the system.
    static int64_t AllocatedBytes();
    static int64_t ReservedBytes();
};

}
