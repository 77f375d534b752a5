#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Engine
{

std::array<uint8_t, 16> Md5(std::string_view bytes);

}
