#pragma once

#include "engine/core/Generator.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace Q7NModule::Utility
{

/// The same on every device: h = h * 33 + unit over the UTF-16 units of the text, from 5381.
uint64_t Hash(std::string_view str);

/// Every occurrence, from left to right.
std::string Replace(std::string text, std::string_view from, std::string_view to);

/// The text between the global prefix and postfix of log texts, which are cleared afterwards when that is asked for.
std::string WrapLog(std::string_view str, bool clearFixes = false);

/// Reads "1-10,15,20-", piece by piece while it is walked: a lone hyphen stands for two thousand million numbers. The bounds stand in for
/// the missing start or end of a range. Pieces that cannot be read are logged and left out. Throws std::out_of_range at a range of more
/// numbers than an int can count.
Engine::Generator<int> QueryToIndices(std::string query, int min = 0, int max = 2147483646);

}
