#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace Engine
{

/// For each character of a piece of one line, odd where it is written from right to left, and higher where something goes the other way
/// inside that: numbers in Arabic.
std::vector<uint8_t> ReadingLevels(std::u32string_view characters);

}
