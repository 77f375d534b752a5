#pragma once

#include "match3/model/Declarations.h"

namespace Gildrake
{

/// A number of an entity after the level editor's wheel was turned on it.
inline int Scrolled(int value, int scrollAmount, int least, int most = std::numeric_limits<int>::max())
{
    return int(std::clamp<int64_t>(int64_t(value) + scrollAmount, least, most));
}

}
