#pragma once

namespace Engine
{

/// How often the main thread has asked for memory since the program started. Measures compare it; under the sanitizers it stays 0.
long Allocations();

}
