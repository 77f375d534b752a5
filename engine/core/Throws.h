#pragma once

#include <exception>
#include <vector>

namespace Engine
{

/// The calls that led to a failure, innermost first; empty when it is long ago.
std::vector<void*> CallsThatThrew(const std::exception& failure);

}
