#pragma once

#include "engine/core/Guard.h"

#include <iterator>

namespace Engine
{

/// Calls the step for each element. One that fails is logged like a Guard's, and the next have their turn all the same. It costs what one
/// Guard does, however many elements there are.
template <class Range, class Step> void GuardEach(Range&& range, Step&& step, std::source_location where = std::source_location::current())
{
    const auto end = std::end(range);
    for (auto next = std::begin(range); next != end;)
        Guard([&]
        {
            while (next != end) step(*next++);
        }, where);
}

}
