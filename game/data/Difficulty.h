#pragma once

#include "engine/core/Describe.h"

namespace Custom
{

/// How a level is announced. The tables of the levels have it as this number.
enum class Difficulty : int { NORMAL, HARD, SUPER_HARD };
DESCRIBE_ENUM(Difficulty, NORMAL, HARD, SUPER_HARD)

}
